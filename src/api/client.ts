import { toast, topPage } from '@/host'
import { cache } from '@/session/cache'
import { watchSession } from '@/session/toLogin'
import type { Row } from '@/utils/records'
import { baseAddress, type Base } from './addresses'
import { askServer } from './askErp'
import { rowsIn, type PagedList, type Question, type Values } from './send'

/** Gives `Data`; rejects with the server's message, or with {errMsg} after a message when there was no answer. */
async function fetchData<T>(question: Question): Promise<T> {
  if (!cache.get('uToken')) watchSession()()
  const outcome = await askServer<T>(question)
  if (outcome.end === 'answered') return outcome.data
  if (outcome.end === 'unreachable') {
    tellUnreachable(`请求接口失败! ${outcome.errMsg}`)
    throw { errMsg: outcome.errMsg }
  }
  const message = outcome.envelope?.Message
  if (message === '用户名不存在或密码错误！' && outcome.status !== 401) toast(message)
  throw message
}

/** What has just been done stays told, and isn't taken for what has failed. */
function tellUnreachable(text: string) {
  const page = topPage()
  if (page?.tellsSuccess) page.showMsg(text)
  else toast(text)
}

interface RequestRecord {
  url: string
  method?: string
  data?: Values
}
const question = ({ url, method = 'GET', data }: RequestRecord): Question => ({
  path: url,
  method: method.toUpperCase() as Question['method'],
  data,
})

/** Asks a whole address. */
export const request = <T = unknown>(record: RequestRecord) => fetchData<T>(question(record))

/** Asks one of the servers of the chosen host. */
export function requestTmp(base: Base) {
  const under = ({ path, ...rest }: Question) => ({ ...rest, base, path: path.replace(/^\//, '') })
  return {
    get baseUrl() {
      return baseAddress(base)
    },
    request: <T = unknown>(record: RequestRecord) => fetchData<T>(under(question(record))),
    get: <T = unknown>(path: string, query?: Values) => fetchData<T>(under({ path, query })),
    /** The rows of a list, all of which come at once. */
    list: <T = Row>(path: string, query?: Values) =>
      fetchData<PagedList<T> | T[] | null>(under({ path, query })).then(rowsIn<T>),
    post: <T = unknown>(path: string, data?: unknown, query?: Values) =>
      fetchData<T>(under({ path, query, method: 'POST', data })),
  }
}

export const erp = requestTmp('erp')
export const userCenter = requestTmp('server')
export const $get = erp.get
