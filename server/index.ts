/**
 * The stand-in server: plays the user center (`/dc/NAME`) and the ERP hosts (`/erp/main`, `/erp/p1`, `/erp/p2`).
 * All data is in memory and starts afresh with the process, and whenever a file of this folder changes.
 *
 * Every file in `entities/` and `logic/` joins by itself. Import what you need from '../engine'; export:
 *
 *   export const entities: Entity[] = [{ name: 'Truck', modules: ['PSISales'], seed: [{ Truck_Name: 'T1' }] }]
 *     lists, records, options, Add, Edit, Remove, Close … under api/PSISales/Truck/. A document has its lines in
 *     `Details`, or where `lines` tells; `asDocument` of logic/approval gives it its number, its states and its way
 *     through the approval flow of its form. GetTruckToSelectList is there too, `option` adds fields to it; another action of
 *     its own is a row in `actions`. `table` writes many seed rows shortly. All options are told at `Entity`.
 *   export const dictionaries: Dictionaries = { PSISalesOrder_Type: ['标准销售', '样品'] }
 *     what GetDictionaryToSelectList answers by name; `id('PSISalesOrder_Type', '样品')` is that entry's id.
 *   export const functions: Functions = { 'api/PSIBase/BatchNo/GetNext': (ask) => … }
 *     logic of its own for a path; comes before the table.
 *   export const open: Functions = { 'uCenter/api/User/Login': … }
 *     the same for addresses that need no login. A path that starts with "/" lies beside the ERP host's /api/.
 *
 * A function gets `ask`: `param(name)`, `body`, `user` (id) and `book` (code) of who asks, `note(text)` for the
 * log. What it gives back is `Data`; `refuse(message)` ends it with the server's words. `rows(ask.book, 'Truck')`
 * are an entity's stored rows, `find(book, name, id)` is one of them, `page(ask, rows)` filters and pages any
 * rows; `query` and `cut` do one of it each. `kept` and `keptPerBook` hold state of your own, which a reset empties.
 * `refuseNamed` keeps a record that others name from being removed. `id(…)` gives seeds fixed ids.
 *
 * Quantities and amounts that change with later documents are never stored beside a line: logic/links has the table
 * of who takes what from whom, `taken` gives the sums, and `refuseExcess` and `refuseFollowed` keep to them. Approved
 * stock bills move the stock by a word in logic/billTypes, and logic/openGoods lets no goods move twice; what is paid
 * is worked out in logic/settlement, and what is owed in logic/balances. `derived` holds what follows from stored rows
 * until something changes; seeds are made of `rows` alone.
 *
 * For tests: `GET /stand-in/log` has all requests; POST `/stand-in/next` {path, outcome, message, ms, times} lets
 * the next ones fail ("refuse", "unauthorized", "expired", "delay", "drop"), `/stand-in/fill` {entity, rows, book}
 * makes up rows (a number, or a list of fields to lay over them), `/stand-in/reset` starts afresh. `testing.ts`
 * asks without a port.
 */
import { apps, whoAsks } from './accounts'
import { Refusal, refused, unauthorized, type Answer, type Ask, type Functions } from './engine/ask'
import { control, log, switched, type Logged } from './engine/control'
import { registerDictionaries, type Dictionaries } from './engine/dictionary'
import { entityAction, register, type Entity } from './engine/entity'
import { changed, reset, type Row } from './engine/state'

type Part = { entities?: Entity[]; functions?: Functions; open?: Functions; dictionaries?: Dictionaries }

const open = new Map<string, Answer>()
const functions = new Map<string, Answer>()

const parts = import.meta.glob<Part>(['./{entities,logic}/*.ts', '!**/*.test.ts'], { eager: true })
for (const part of Object.values(parts)) {
  register(part.entities ?? [])
  registerDictionaries(part.dictionaries ?? {})
  for (const [path, answer] of Object.entries(part.open ?? {})) open.set(path.toLowerCase(), answer)
  for (const [path, answer] of Object.entries(part.functions ?? {})) functions.set(path.toLowerCase(), answer)
}
reset()

/** Answers a standard Request, so that tests call it without a port. */
export async function handle(request: Request): Promise<Response> {
  const url = new URL(request.url)
  const path = decode(url.pathname).replace(/\/+/g, '/')
  const { body, form } = await readBody(request)
  const action = /^\/stand-in\/(.*)/i.exec(path)?.[1]
  if (action) {
    try {
      return Response.json(control(action, body as Row, apps()[0]!.App_Name))
    } catch (error) {
      return new Response(String(error), { status: 400 })
    }
  }
  const entry = log({
    method: request.method,
    address: url.pathname + url.search,
    headers: Object.fromEntries(request.headers),
    body: form ? [...form].map(([name, part]) => [name, part instanceof Blob ? part.name : part]) : body,
  })
  const response =
    (await switched(path)) ??
    (await answer(path, entry, {
      method: request.method,
      path: '',
      param: (name) =>
        find([...url.searchParams], name) ?? find([...(form ?? Object.entries(body ?? {}))], name) ?? '',
      body: (body ?? {}) as Row,
      form,
      origin: url.origin,
      query: url.searchParams,
      headers: request.headers,
      user: '',
      book: '',
      token: request.headers.get('authorization') ?? '',
      note(text) {
        console.info(text)
        ;(entry.notes ??= []).push(text)
      },
    }))
  entry.status = response.status
  return response
}

/** The value of that name, whatever its case; an empty one counts as none. */
const find = (values: [string, unknown][], name: string) =>
  values.find(
    ([own, value]) => own.toLowerCase() === name.toLowerCase() && value !== '' && value != null,
  )?.[1]

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

async function readBody(request: Request): Promise<{ body?: unknown; form?: FormData }> {
  if (request.method === 'GET') return {}
  if (/multipart|urlencoded/.test(request.headers.get('content-type') ?? ''))
    return { form: await request.formData() }
  const text = await request.text()
  try {
    return { body: text ? JSON.parse(text) : undefined }
  } catch {
    return { body: text }
  }
}

/** The path as pages write it; nothing when no server of that address would know it. */
function pagePath(path: string): string | undefined {
  const [, server, name = '', rest = ''] = /^\/(dc|erp)\/([^/]+)\/(.*)$/i.exec(path) ?? []
  const isCenter = /^(ucenter|server)\/api\//i.test(rest)
  if (server?.toLowerCase() === 'dc' && isCenter) return rest
  // the address of a host outside the known families is its ERP server too
  const isErp = server?.toLowerCase() === 'erp' ? /^(main|p1|p2)$/i.test(name) : !/user|www1|www2/i.test(name)
  if (!server || !isErp || isCenter) return
  return /^api\//i.test(rest) ? rest.slice(4) : `/${rest}`
}

async function answer(address: string, entry: Logged, ask: Ask): Promise<Response> {
  const path = pagePath(address)
  const found = path && serving(path)
  if (!found) {
    entry.unknown = true
    return refused(new Refusal(`${address} is not served`))
  }
  const session = whoAsks(ask.token, /^ucenter\/api\//i.test(path) ? 'center' : 'erp')
  if (!session && !found.open) return unauthorized()
  try {
    const data = await found.answer({ ...ask, path, ...session })
    if (data instanceof Response) return data
    const text = JSON.stringify({ Succeed: true, Data: data ?? null, Message: '' }, withNulls)
    return new Response(text, { headers: { 'content-type': 'application/json' } })
  } catch (error) {
    if (error instanceof Refusal) return refused(error)
    console.error(error)
    return refused(new Refusal(String(error), null, {}, 500))
  } finally {
    if (ask.method !== 'GET') changed()
  }
}

/** An empty field is null in every answer. Only the parents at the top of a tree are empty texts. */
const withNulls = (name: string, value: unknown) =>
  value === '' && !/Parent(Department)?$/.test(name) ? null : value

function serving(path: string): { answer: Answer; open?: true } | undefined {
  const key = path.toLowerCase()
  const free =
    open.get(key) ?? [...open].find(([own]) => own.endsWith('*') && key.startsWith(own.slice(0, -1)))?.[1]
  if (free) return { answer: free, open: true }
  const [, module, name, action] = /^api\/(\w+)\/(\w+)\/(\w+)$/i.exec(path) ?? []
  const own = functions.get(key) ?? (action && entityAction(module!, name!, action))
  return own ? { answer: own } : undefined
}
