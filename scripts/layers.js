/*
 * A lint rule that compares the layer of a linted file with the layer of each module it names in
 * an import, a re-export or a dynamic import. Both are turned into path segments below src, and
 * the first segment gives a position in `order`, where a larger index means a lower layer. An
 * import is reported when its target has the smaller index, so moving a folder between rows
 * changes what it may import.
 */
import { dirname, relative, resolve, sep } from 'node:path'

// The folders of src, highest first. A file imports from its own layer and those below.
const order = [
  ['main.ts', 'App.vue'],
  ['pages', 'pagesA'],
  ['list', 'document', 'record', 'selection'],
  ['component', 'lines'],
  ['common', 'api', 'store', 'session'],
  ['utils', 'config', 'platform', 'host'],
  ['routes.ts', 'settings.ts'],
]
const src = resolve(import.meta.dirname, '../src')
const parts = (file) => relative(src, file).split(sep)
/**
 * Imports name a root file without its ending, so `@/settings` is also tried as `settings.ts` and
 * gets 6. A folder in no row gives -1, which `check` never reports as standing higher.
 */
const level = ([top]) => order.findIndex((names) => names.includes(top) || names.includes(`${top}.ts`))
const isPage = ([top]) => top === 'pages' || top === 'pagesA'

const down = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      up: '{{from}} stands below {{to}}: hand in what it needs.',
      page: 'A page imports no other page: shared parts lie in subComponents/ or in a shared module.',
    },
  },
  create(context) {
    const file = context.filename
    const from = parts(file)
    if (/\.test\.ts$/.test(file)) return {}
    const check = ({ source }) => {
      // A plain `export { a }` has no source, and a computed `import(x)` has no text to resolve.
      if (typeof source?.value !== 'string') return
      const name = source.value
      const path = name.startsWith('@/')
        ? resolve(src, name.slice(2))
        : name.startsWith('.')
          ? resolve(dirname(file), name)
          : undefined
      if (!path?.startsWith(src)) return
      const to = parts(path)
      // With `utils` at 5 and `store` at 4, utils importing store is reported, and the reverse
      // passes. The page rule looks only at .vue targets, so a .ts file of another page may be
      // imported.
      if (level(from) > level(to) && level(to) >= 0)
        context.report({ node: source, messageId: 'up', data: { from: from[0], to: to[0] } })
      else if (isPage(from) && path.endsWith('.vue') && isPage(to) && !to.includes('subComponents'))
        context.report({ node: source, messageId: 'page' })
    }
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    }
  },
}

/** The lint rule that keeps imports pointing down the layers, and pages apart. */
export const layers = { rules: { down } }
