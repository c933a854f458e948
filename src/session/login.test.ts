// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { pickHost, sessionUser } from './login'
import type { HostRecord } from './records'

// Neither `pickHost` nor `sessionUser` calls the host, so an empty module is enough to load
// `login.ts`.
vi.mock('@/host', () => ({}))

const host = (name: string, address = `https://${name}`) =>
  ({ Host_Name: name, Host_Url: address }) as Partial<HostRecord>
const [stored, own, first, second] = ['stored', 'own', 'first', 'second'].map((name) => host(name))
const lame = host('lame', '')

// The order is chosen host, default, then list, and a host without an address counts as absent. In
// the third case `lame` is passed over twice, as the default and at the head of the list, before
// `first` is taken.
test.each([
  ['the chosen one', stored, own, [first], stored],
  ['the default, where the chosen one has no address', {}, own, [first], own],
  ['the first of the list that has an address', undefined, lame, [lame, first, second], first],
  ['none', undefined, undefined, undefined, {}],
  ['none of an empty list', undefined, undefined, [], {}],
])('a login goes to %s', (_name, stored, own, list, picked) => {
  expect(pickHost(stored, own, list as HostRecord[])).toEqual(picked)
})

const token = { Token: 't', UserId: '1', UserBook: 'A', UserName: 'login', UserNick: 'nick' }

// An empty field of the user center doesn't overwrite the token's: `User_Nick` is blank, so `nick`
// stays. A field that neither record has becomes an empty text instead of being left undefined.
test.each([
  ['the token record alone', undefined, ['login', 'nick', '', '']],
  [
    'what the user center knows better',
    { User_Name: 'new', User_Nick: '', User_Icon: 'a.png', User_Phone: '138' },
    ['new', 'nick', 'a.png', '138'],
  ],
])('the session user holds %s', (_name, entity, [UserName, UserNick, UserIcon, UserPhone]) => {
  expect(sessionUser(token, entity)).toEqual({ ...token, UserName, UserNick, UserIcon, UserPhone })
})
