import type { Route } from '@/routes'
import { cache } from './cache'
import type { MenuNode } from './records'

/** The first entry of a menu that passes the test, depth first; without one, of the user's own as it is stored. */
export function findNode(
  test: (node: MenuNode) => boolean,
  nodes = cache.get('userMenus')?.routes,
): MenuNode | undefined {
  for (const node of nodes ?? []) {
    const found = test(node) ? node : findNode(test, node.routes ?? [])
    if (found) return found
  }
}

/** The names of the buttons that the user may use on a page, in lower case, by the page's route id. */
export const getPermissionbutton = (id: string) =>
  (findNode((node) => node.id === id)?.btns ?? []).map((button) => button.name.toLowerCase())

/** The buttons that the user may use on a page, as his menu has them, by the menu path. */
export const getRouteBtns = (path: string) => findNode((node) => node.path === path)?.btns ?? []

const buttonNames = { remove: 'Remove-Btn', submit: 'Submit-Btn', reverse: 'RollBackAudit-Btn' }

/** Whether the user's menu has what an action needs, by the menu path; the others are everybody's. */
export const isPermitted = (path: string, action: string) =>
  !Object.hasOwn(buttonNames, action) ||
  getRouteBtns(path).some(({ name }) => name === buttonNames[action as keyof typeof buttonNames])

/** Whether a page opens for the user: a few do only with their entry in his menu. */
export const permits = ({ menu }: Route) => !menu || !!findNode(({ path, isApp }) => !!isApp && path === menu)
