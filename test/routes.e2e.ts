import { expect, test } from 'vitest'
import { routes, type Path } from '../src/routes'
import { openApp } from './app'
import { atRest } from './rest'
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
  const titles: Record<string, string> = {}
  const openAll = async (phone: number) => {
    const page = await openApp({ storage })
    for (const path of inOrder.filter((_, i) => i % phones === phone)) {
      titles[path] = await page.evaluate(open, path)
      // with what it shows
      await atRest(page.locator('.host-title').last())
    }
  }
  await Promise.all(Array.from({ length: phones }, (_, phone) => openAll(phone)))
  expect(titles).toEqual(Object.fromEntries(inOrder.map((path) => [path, routes[path].title])))
})

/** Runs in the app: opens a page, and gives its title. */
async function open(path: string) {
  // an address that was typed gets its entry of the history once its page opens
  const arrive = async (address: string) => {
    for (const start = Date.now(); Date.now() - start < 20_000;)
      if (location.hash === address && history.state && !document.querySelector('.host-progress')) return
      else await new Promise((resolve) => setTimeout(resolve, 5))
    throw new Error(`${address} doesn't open`)
  }
  const { depth } = history.state
  if (depth >= 20) {
    history.go(-depth)
    await new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
    await arrive(location.hash)
  }
  location.hash = `#${path}`
  await arrive(`#${path}`)
  return document.querySelector('.host-title h1')!.textContent
}
