import { passwordEncryption } from '../src/utils/password'
import { day, id, kept, newId, type Row } from './engine/state'

/** An account of the user center. Its id is also the user's id on the ERP server. */
export interface Account {
  User_Id: string
  User_Name: string
  User_Nick: string
  User_Phone: string
  User_Icon: string
  /** in the form in which passwords arrive; without one it is abc123 */
  password?: string
  /** union id and open id of the linked WeChat user */
  User_WeChat?: string
  User_WeOpen?: string
  /** id of the default data centre */
  host?: string
  /** codes of the account books that the user belongs to, the default one first */
  books: string[]
}

/** The two companies with data; a third one is there to be joined. */
export const books = { parts: 'HT2103', trade: 'LA2207', closed: 'XC1911' }

export const apps = kept(() => [
  {
    App_Id: id('app', books.parts),
    App_Name: books.parts,
    App_Nick: '宁波恒拓精密五金有限公司',
    App_Icon: '',
    App_Deadline: '',
  },
  {
    App_Id: id('app', books.trade),
    App_Name: books.trade,
    App_Nick: '深圳市蓝岸电子贸易有限公司',
    App_Icon: '',
    App_Deadline: day(212).slice(0, 10),
  },
  {
    App_Id: id('app', books.closed),
    App_Name: books.closed,
    App_Nick: '苏州新程包装材料有限公司',
    App_Icon: '',
    App_Deadline: day(30).slice(0, 10),
  },
])

const demo = (
  User_Phone: string,
  User_Name: string,
  User_Nick: string,
  own: Partial<Account> = {},
): Account => ({
  User_Id: id('user', User_Phone),
  User_Name,
  User_Nick,
  User_Phone,
  User_Icon: '',
  books: [books.parts, books.trade],
  ...own,
})

/**
 * 13800000001 makes documents, 13800000002 approves them, 13800000003 comes last where a flow has two
 * approvers and is linked to the WeChat user "union-13800000003"; 13800000004 belongs to no company, and
 * 13800000005 works in the machining workshop.
 */
const demos = () => [
  demo('13800000001', 'chenyu', '陈雨'),
  demo('13800000002', 'zhouwei', '周伟', { User_Icon: '\\erp\\main\\api\\FileServer\\picture\\周伟.svg' }),
  demo('13800000003', 'linhaiyan', '林海燕', {
    User_WeChat: 'union-13800000003',
    User_WeOpen: 'open-13800000003',
  }),
  demo('13800000004', 'wuhao', '吴昊', { books: [] }),
  demo('13800000005', 'sundayong', '孙大勇', { books: [books.parts] }),
]
export const accounts = kept(demos)

const atFirst = demos()
/** The demo user who began with that name: he may have changed it before a company's staff is needed. */
export const demoUser = (nick: unknown) => atFirst.find((one) => one.User_Nick === nick)

export const account = (userId: unknown) => accounts().find((one) => one.User_Id === userId)

/** The account with that login name or telephone number. */
export const accountOf = (name: unknown) =>
  name ? accounts().find((one) => one.User_Name === name || one.User_Phone === name) : undefined

const demoPassword = passwordEncryption('abc123', 'abc123')

export const isPassword = async (user: Account, password: unknown) =>
  password === (user.password ?? (await demoPassword))

/**
 * A token names its kind, user and account book itself, so that a login outlives a restart of the server.
 * The user center's kind opens uCenter/, the ERP's kind server/ and the ERP.
 */
export const newToken = (kind: 'center' | 'erp', user: Account) =>
  [kind, user.User_Id, user.books[0] ?? '', newId().slice(0, 8)].join('.')

const ended = kept(() => new Set<string>())
const switchedBooks = kept(() => new Map<string, string>())

export const endToken = (token: string) => void ended().add(token)

export function whoAsks(token: string, kind: 'center' | 'erp'): { user: string; book: string } | undefined {
  const [own, user, book] = token.split('.')
  if (own !== kind || !account(user) || ended().has(token)) return
  return { user: user!, book: switchedBooks().get(token) ?? book! }
}

/** From now on the token works on that account book. */
export const switchBook = (token: string, book: string) => void switchedBooks().set(token, book)

/** The token record that a login ends with. */
export function tokenRecord(user: Account): Row {
  const book = apps().find((one) => one.App_Name === user.books[0])
  return {
    Token: newToken('erp', user),
    UserId: user.User_Id,
    UserName: user.User_Name,
    UserNick: user.User_Nick,
    UserIcon: user.User_Icon,
    UserPhone: user.User_Phone,
    UserBook: book?.App_Name ?? '',
    UserBookNick: book?.App_Nick ?? '',
  }
}
