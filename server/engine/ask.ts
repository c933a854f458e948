import type { Row } from './state'

/** What a function gets to know of a request. */
export interface Ask {
  method: string
  /** the path as pages write it: `api/PSIBase/Customer/GetList`, `uCenter/api/User/Login` */
  path: string
  /** a parameter from the query, else from the body, whatever the case of its name; '' when there is none */
  param(name: string): any // eslint-disable-line @typescript-eslint/no-explicit-any
  /** the JSON body; {} when there is none */
  body: Row
  /** the parts of a multipart body */
  form?: FormData
  /** the request's own scheme and host, for answers that hold whole addresses */
  origin: string
  query: URLSearchParams
  headers: Headers
  /** id of the user who asks, '' on the addresses open to all */
  user: string
  /** code of the account book that the user works on */
  book: string
  token: string
  /** writes a line to the console and into the request log, as for an SMS that nobody sends */
  note(text: string): void
}

/** Answers `Data`; a Response goes out as it is. */
export type Answer = (ask: Ask) => unknown
/** Functions by path. Among the open ones `*` at a path's end stands for the rest. */
export type Functions = Record<string, Answer>

export class Refusal extends Error {
  constructor(
    message: string,
    readonly data: unknown = null,
    readonly more: Row = {},
    readonly status = 200,
  ) {
    super(message)
  }
}

/** Ends the request with `Succeed` false. Some pages look for the words in `Data`: hand them over twice then. */
export function refuse(message: string, data?: unknown, more?: Row): never {
  throw new Refusal(message, data, more)
}

export const refused = ({ message, data, more, status }: Refusal) =>
  Response.json({ Succeed: false, Data: data, Message: message, ...more }, { status })

/** The answer to whoever has no valid session. */
export const unauthorized = () => refused(new Refusal('授权失败！', '授权失败！', {}, 401))

/** A page for frames: the title and a body of ready HTML. */
export const htmlPage = (title: string, body: string) =>
  new Response(
    `<!doctype html><html lang="zh"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title><style>body{font:15px/1.6 sans-serif;margin:16px;color:#333}
img{max-width:100%}pre{white-space:pre-wrap;word-break:break-all}</style>${body}</html>`,
    { headers: { 'content-type': 'text/html; charset=utf-8' } },
  )

export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (char) => `&#${char.charCodeAt(0)};`)
