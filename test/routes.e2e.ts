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

test('each page opens under its title without a script error', async () => {
  const page = await openApp({ storage: await loggedIn() })
  const titles = await page.evaluate(async (paths) => {
    // an address that was typed gets its entry of the history once its page opens
    const arrive = async (address: string) => {
      for (const start = Date.now(); Date.now() - start < 5000;)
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
  }, inOrder)
  expect(titles).toEqual(Object.fromEntries(inOrder.map((path) => [path, routes[path].title])))
})
