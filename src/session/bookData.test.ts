// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform'
import { changeVuex, store } from '@/store'
import { collectAppPaths, splitViews, storeBookData } from './bookData'
import { emptyStorage } from './ownLogin'
import type { MenuNode, SessionUser, UserViewEntry } from './records'

/**
 * `vi.mock` is lifted above the imports, so the mock that its factory uses has to be hoisted with
 * it.
 */
const { removeBadge } = vi.hoisted(() => ({ removeBadge: vi.fn() }))
vi.mock('@/host', () => ({ removeBadge }))

const node = (path: string, isApp?: boolean, routes?: MenuNode[]): MenuNode => ({
  id: path,
  path,
  isApp,
  routes,
})
const view = (type: string, identity: string, id: string): UserViewEntry => ({
  F_Id: id,
  UserView_Type: type,
  UserView_Identity: identity,
  UserView_Config: `config of ${id}`,
})
const kept = (id: string) => ({ id, config: `config of ${id}` })

// The root's own path is never listed, even when it is an app entry, because the walk starts at
// its children. A node that is no app entry is left out itself but still searched: `web` yields
// `web/app`.
test.each([
  ['no menu', undefined, []],
  ['a root alone', node('/', true), []],
  [
    'nodes before their children',
    node('/', true, [node('a', true, [node('a/b', true)]), node('c', true)]),
    ['a', 'a/b', 'c'],
  ],
  [
    'entries below what is none',
    node('/', false, [node('web', false, [node('web/app', true)])]),
    ['web/app'],
  ],
  ['empty children', node('/', false, [node('a', true, [])]), ['a']],
])('the permitted paths of %s', (_name, root, paths) => {
  expect(collectAppPaths(root)).toEqual(paths)
})

// Views 1 and 6 share type and identity, so 6 replaces 1. The type `whatever` matches no key and
// falls back to the column settings, where view 5 stands beside view 4.
test('saved views are sorted by their type, the later one holds', () => {
  expect(
    splitViews([
      view('search', 'a', '1'),
      view('sorterConfig', 'a', '2'),
      view('field', 'a', '3'),
      view('column', 'a', '4'),
      view('whatever', 'b', '5'),
      view('search', 'a', '6'),
    ]),
  ).toEqual({
    userSearchSettings: { a: kept('6') },
    userSorterConfig: { a: kept('2') },
    userFieldSettings: { a: kept('3') },
    userColumnSettings: { a: kept('4'), b: kept('5') },
  })
})

const user = (name: string, UserBook: string) => ({ UserId: name, UserBook }) as SessionUser
const erpUser = (name: string) => ({ UserInfo: { UserId: name } }) as never

beforeEach(() => {
  storage.clear()
  // `storeBookData` doesn't write the token, so the tests can expect this very value to outlast
  // the login.
  storage.set('uToken', 'token')
  storeBookData(user('old', 'A'), {
    erpUserInfo: erpUser('old'),
    views: [view('search', 'a', '1')],
    menu: node('/', false, [node('old', true)]),
  })
  storage.set('paramMap', { SalesTaxRate: '13' })
  changeVuex({ name: 'customerList', data: [{ F_Id: 'old' }] })
  // The setup has itself gone through `storeBookData`, which clears the badge. Without this reset
  // the assertion on `removeBadge` would pass even if the login under test never called it.
  removeBadge.mockReset()
})
afterEach(() => void vi.useRealTimers())

// The last two columns are the raw stored texts of `permissionIds` and `userSearchSettings`. A
// company without menu or views still gets both keys, as an empty list and an empty record, while
// a login without a company removes them.
test.each([
  [
    'another company',
    { erpUserInfo: erpUser('new'), views: [], menu: node('/', false, [node('new', true)]) },
    '["new"]',
    '{}',
  ],
  ['a company without menu and views', { erpUserInfo: erpUser('new'), views: null }, '[]', '{}'],
  ['no company', undefined, '', ''],
])('nothing of the last user is left after a login into %s', (_name, book, permissionIds, views) => {
  storeBookData(user('new', book ? 'B' : ''), book)
  expect(store.customerList).toEqual([])
  expect(removeBadge).toHaveBeenCalledWith(0)
  expect(storage.get('paramMap')).toBe('')
  expect([storage.get('permissionIds'), storage.get('uToken')]).toEqual([permissionIds, 'token'])
  expect(JSON.parse(storage.get('userInfo')).UserId).toBe('new')
  expect(storage.get('erpUserInfo')).toBe(book ? '{"UserInfo":{"UserId":"new"}}' : '')
  expect(storage.get('userSearchSettings')).toBe(views)
  // `userMenus` is stored as a record and not as JSON text, so it is turned into text here to
  // search the whole tree for the old path. That also works when the key is gone.
  expect(JSON.stringify(storage.get('userMenus'))).not.toContain('old')
})

test('the first login of each user on a day outlasts the others', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const logIn = (name: string, time: string) => {
    emptyStorage()
    // A time without an offset is read as local time, so the day and hour are the same in whatever
    // zone the test runs.
    vi.setSystemTime(`2027-01-05T${time}`)
    storeBookData(user(name, 'A'), { erpUserInfo: erpUser(name), views: null })
  }
  // of yesterday, and by a clock that was wrong
  storage.set('present', { u2: '2027-01-04 08:00:00', u1: '2027-01-05 12:00:00' })
  // Both prepared entries give way: that of `u2` is from the day before, and that of `u1` says
  // 12:00 when it is only 08:00. In the later logins `u2` is added at 09:00, and `u1` keeps 08:00
  // although he comes again at 10:00.
  logIn('u1', '08:00:00')
  expect(storage.get('present')).toEqual({ u1: '2027-01-05 08:00:00' })
  logIn('u2', '09:00:00')
  logIn('u1', '10:00:00')
  expect(storage.get('present')).toEqual({ u1: '2027-01-05 08:00:00', u2: '2027-01-05 09:00:00' })
})
