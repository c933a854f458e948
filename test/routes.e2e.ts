import { expect, test } from 'vitest'
import { routes, type Path } from '../src/routes'
import { openApp } from './app'
import { loggedIn } from './session'

// opened last: it empties the storage
const login: Path = '/pages/login/index'
// leads on to another page at once
const transfer: Path = '/pagesA/flowcenter/transfer'

const paths = Object.keys(routes) as Path[]
const inOrder = [...paths.filter((path) => path !== login && path !== transfer), login]

/** The phones that share the pages among them. */
const phones = 4

test('each page opens under its title without a script error', async () => {
  const storage = await loggedIn()
  const opened: Promise<Record<string, string>>[] = []
  for (let phone = 0; phone < phones; phone++) {
    const page = await openApp({ storage })
    const share = inOrder.filter((_, i) => i % phones === phone)
    opened.push(page.evaluate(openAll, share))
  }
  const titles = await Promise.all(opened)
  expect(Object.assign({}, ...titles)).toEqual(
    Object.fromEntries(inOrder.map((path) => [path, routes[path].title])),
  )
})

/** Runs in the app: one page after the other, with the title that each has. */
async function openAll(paths: string[]) {
  // an address that was typed gets its entry of the history once its page opens
  const arrive = async (address: string) => {
    for (const start = Date.now(); Date.now() - start < 20_000;)
      if (location.hash === address && history.state && !document.querySelector('.host-progress')) return
      else await new Promise((resolve) => setTimeout(resolve, 5))
    throw new Error(`${address} doesn't open`)
  }
  const titles: Record<string, string> = {}
  let tab = location.hash
  for (const path of paths) {
    location.hash = `#${path}`
    await arrive(`#${path}`)
    titles[path] = document.querySelector('.host-title h1')!.textContent
    const { depth } = history.state
    if (!depth) tab = location.hash
    if (depth < 20) continue
    history.go(-depth)
    await arrive(tab)
  }
  return titles
}
