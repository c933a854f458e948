import { entityOf, fill } from './entity'
import { refused, Refusal, unauthorized } from './ask'
import { kept, reset, type Row } from './state'

/** A request as `GET /stand-in/log` shows it. */
export interface Logged {
  method: string
  address: string
  headers: Row
  body?: unknown
  /** missing while the request has no answer */
  status?: number
  /** the address is served by nobody */
  unknown?: true
  notes?: string[]
}

const requests = kept<Logged[]>(() => [])

export function log(entry: Logged): Logged {
  requests().push(entry)
  // a server that runs for days keeps the latest
  if (requests().length > 20_000) requests().splice(0, 10_000)
  return entry
}

const outcomes = {
  refuse: ({ message }: Switch) => refused(new Refusal(message ?? '操作失败')),
  unauthorized,
  expired: () => refused(new Refusal('Token过期！', 'Token过期！')),
  delay: () => undefined,
  drop: () => new Promise<never>(() => {}),
}

interface Switch {
  path: string
  outcome: keyof typeof outcomes
  message?: string
  ms?: number
  times?: number
}

const switches = kept<Switch[]>(() => [])

const parts = (path: string) => `/${path.replace(/\?.*/, '').replace(/^\/+/, '').toLowerCase()}`

/** What a test has laid down for this request: an answer, or nothing after a delay at most. */
export async function switched(path: string): Promise<Response | undefined> {
  const found = switches().find((one) => parts(path).endsWith(parts(one.path)))
  if (!found) return
  found.times = (found.times ?? 1) - 1
  if (found.times < 1) switches().splice(switches().indexOf(found), 1)
  if (found.ms) await new Promise((done) => setTimeout(done, found.ms))
  return outcomes[found.outcome](found)
}

/** The addresses under /stand-in/, for tests. */
export function control(action: string, body: Row, firstBook: string): unknown {
  if (action === 'log') return requests()
  if (action === 'next') {
    if (!body.path || !Object.hasOwn(outcomes, body.outcome)) throw new Error('path or outcome missing')
    return switches().push(body as Switch)
  }
  if (action === 'fill') return fill(body.book ?? firstBook, entityOf(body.entity).name, body.rows)
  if (action === 'reset') return reset() ?? true
  throw new Error(`no ${action}`)
}
