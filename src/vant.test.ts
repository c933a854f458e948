/*
 * Collects the names that the sources under src import from vant, reads in the installed package
 * which style sheets each widget pulls in, and expects src/vant.css to name them all.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

test('every widget that is imported has its styles, and those of what it is made of', () => {
  const read = (file: string) => readFileSync(file, 'utf8')
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) =>
    /\.(ts|vue)$/.test(file),
  )
  const code = files.map((file) => read(`src/${file}`)).join('\n')
  const imported = [...code.matchAll(/import \{([^}]*)\} from 'vant'/g)].flatMap(([, names = '']) =>
    names.split(',').map((name) => name.trim()),
  )
  const widgets = new Set(imported.filter((name) => name && !name.startsWith('type ')))
  const needed = [...widgets].flatMap((name) => {
    // PullRefresh becomes pull-refresh; a name without such a folder makes the read below throw.
    const folder = name.replace(/\B[A-Z]/g, '-$&').toLowerCase()
    const styles = read(`node_modules/vant/es/${folder}/style/index.mjs`)
    // A sheet given as `..` is the widget's own.
    return [...styles.matchAll(/([\w-]+|\.\.)\/index\.css/g)].map(([, of]) => (of === '..' ? folder : of))
  })
  expect(needed.length).toBeGreaterThan(0)
  const styles = read('src/vant.css')
  expect(needed.filter((style) => !styles.includes(`/${style}/index.css`))).toEqual([])
})
