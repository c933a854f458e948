import { books } from '../accounts'
import { routerMap } from '../../src/session/routerMap'
import { id, type Functions } from '../engine'
import { staff } from '../entities/staff'

interface Node {
  id: string
  path: string
  nick?: string
  isApp: boolean
  btns: { name: string; nick: string }[]
  routes: Node[]
}

/** The menu paths of the phone app's workbench; one is written without its first slash. */
const appPaths = [...new Set(Object.values(routerMap).flatMap((entries) => entries.map(({ path }) => path)))]

/** Pages that only the web client has: they stand in the tree all the same. */
const webPaths = ['/sales/report-group/ranking', '/settings/print-templates', '/sales/manage/import']

/** A trading company makes nothing: no production, quality or machines. Ours keeps no leads, either. */
const tradePaths = appPaths.filter((path) =>
  /^\/(sales(?!\/lite-crm)|purchase|arap|flowcenter)|^finance|products$/.test(path),
)

/** Nodes that pages and approval flows know by their id. */
const ids: Record<string, string> = {
  '/sales/manage': '32fd0b12-85e0-4f63-999e-2f00884c1f2c',
  '/inventory/otherin': '2bbccf64-0f0c-439a-b25c-265911a8c296',
  '/manufacture': 'f1d6a4e3-304a-4466-ac91-a34968ca42e5',
  '/manufacture/manage': 'f3bd678b-f569-4923-ac8e-0be291660602',
}

const buttons = {
  'Add-Btn': '新增',
  'Submit-Btn': '提交',
  'Remove-Btn': '删除',
  'RollBackAudit-Btn': '反审核',
}
const ownButtons: Record<string, Record<string, string>> = {
  '/manufacture/manage': {
    'Issue-Btn': '下达',
    'Start-Btn': '开工',
    'Finish-Btn': '完工',
    'Recall-Btn': '撤回',
  },
}

/** By which flows name the page of their document. */
export const menuId = (path: string) => ids[path] ?? id('menu', path)

const node = (path: string): Node => ({
  id: menuId(path),
  path,
  isApp: false,
  btns: [],
  routes: [],
})

/** A worker only looks at the drawings. */
const isOnlyShown = (path: string, user: string) =>
  path === '/basicdata/productdata/imganddocmgtlist' && user === staff('孙大勇')

/** The tree that the paths describe: each part of a path is a level. */
function menuTree(paths: string[], user: string): Node {
  const root = node('/')
  for (const path of [...paths, ...webPaths]) {
    const levels = path.split('/').filter(Boolean)
    let parent = root
    levels.forEach((_, depth) => {
      const isLast = depth === levels.length - 1
      const own = isLast ? path : `/${levels.slice(0, depth + 1).join('/')}`
      let next = parent.routes.find((one) => one.path === own)
      if (!next) parent.routes.push((next = node(own)))
      if (isLast) {
        next.isApp = appPaths.includes(path)
        const own = isOnlyShown(path, user) ? {} : { ...buttons, ...ownButtons[path] }
        next.btns = Object.entries<string>(own).map(([name, nick]) => ({ name, nick }))
      }
      parent = next
    })
  }
  return root
}

const pathsIn = (book: string) => (book === books.trade ? tradePaths : appPaths)

/** Whether the users of a company have that entry in their menu. */
export const isInMenu = (book: string, path: string) => pathsIn(book).includes(path)

export const functions: Functions = {
  'api/SystemManager/User/GetUserMenus': ({ book, user }) => [menuTree(pathsIn(book), user)],
}
