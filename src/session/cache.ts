import { storage } from '@/platform'
import { heldValue } from './heldSession'
import type {
  ErpUserInfo,
  HostRecord,
  MenuNode,
  ServerAddress,
  SessionUser,
  SysParam,
  UserViews,
} from './records'

interface Key<T> {
  json: boolean
  type?: T
}
/** Stored as it is: a text, a number, a record. */
const plain = <T = string>(): Key<T> => ({ json: false })
/** Stored as JSON text, since its readers parse it. */
const json = <T>(): Key<T> => ({ json: true })

/** What the session keeps in the storage, with its form and type. What pages hand to each other is told in `selection`. */
const keys = {
  /** `Authorization` of nearly every request: first the user center's token, then the ERP's. */
  uToken: plain(),
  loginToken: plain(),
  loginUserId: plain(),
  userInfo: json<SessionUser>(),
  erpUserInfo: json<ErpUserInfo>(),
  userMenus: plain<MenuNode>(),
  /** The paths of the menu entries that the user may open in the app. */
  permissionIds: json<string[]>(),

  chooseHost: plain<Partial<HostRecord>>(),
  defaultHost: plain<HostRecord>(),
  hostList: plain<HostRecord[]>(),
  /** The name of the last login, for a fresh one on another host. */
  loginPayload: plain<{ User_Name: string }>(),
  /** The token of which it isn't sure that the server has it work on the stored account book. */
  leftBook: plain(),
  /** 1 after a login or a switch of account book, until the workbench has built its menu anew. */
  switchAccount: plain<number>(),
  /** The route last opened by `toPage` or `redirecToPage`. */
  nowPage: plain(),
  unionid: plain(),
  openid: plain(),
  /** The SMS code of a registration, from where it is typed to where it is sent. */
  yzmCode: plain(),
  /** When the update dialog was closed, in milliseconds. */
  updateTime: plain<number>(),

  paramList: plain<SysParam[]>(),
  paramMap: plain<Record<string, string>>(),

  userSearchSettings: json<UserViews>(),
  userSorterConfig: json<UserViews>(),
  userFieldSettings: json<UserViews>(),
  userColumnSettings: json<UserViews>(),

  /** Server addresses that the user has added, and the one that he has chosen. */
  userAddress: plain<ServerAddress[]>(),
  address: plain<ServerAddress>(),

  /** Something has changed on the server since a list was shown; `changes.ts` tells it to all of them. */
  changeOrder: plain<boolean>(),
  /** When each user first logged in today. */
  present: plain<Record<string, string>>(),
  /** The label printer that was chosen last. */
  lastBleAddress: plain(),
  /** The address that the web view is to show. */
  openUrl: plain(),
}

type KeyName = keyof typeof keys
export type Kept<Name extends KeyName> = (typeof keys)[Name] extends Key<infer T> ? T : never
/** The keys that hold saved views, each with the type that these have on the server. */
export const viewTypes = {
  userSearchSettings: 'search',
  userSorterConfig: 'sorterConfig',
  userFieldSettings: 'field',
  userColumnSettings: 'column',
} as const satisfies Partial<Record<KeyName, string>>
export type ViewKey = keyof typeof viewTypes
export const viewKeys = Object.keys(viewTypes) as ViewKey[]

/** By these the pages that are still open go on when the session has ended: nothing that they show changes by that. */
const outliving: readonly KeyName[] = ['erpUserInfo', 'userMenus', 'paramList', 'paramMap', ...viewKeys]

/** What the session keeps, each key in its form. An absent one reads as undefined. */
export const cache = {
  get<Name extends KeyName>(name: Name): Kept<Name> | undefined {
    let stored = storage.get(name)
    if (stored === '' && outliving.includes(name)) stored = heldValue(name)
    if (stored === '') return undefined
    return keys[name].json ? JSON.parse(stored) : stored
  },
  set: <Name extends KeyName>(name: Name, value: Kept<Name>) =>
    write(name, keys[name].json ? JSON.stringify(value) : value),
  remove: (name: KeyName) => storage.remove(name),
}

/** Writes a value as it is. A full storage must not stop a page. */
export function write(key: string, value: unknown) {
  try {
    storage.set(key, value)
  } catch {
    // the page goes on without it
  }
}

/** A system parameter, such as the default tax rate, as it is now: another account book has others. */
export const sysParam = (name: string) => cache.get('paramMap')?.[name]
