export type Headers = Record<string, string | number>
export interface HttpRequest {
  method?: 'GET' | 'POST'
  url: string
  /** Joins the query of a GET; the JSON body of a POST. */
  data?: unknown
  headers?: Headers
}
/** No answer: a reason that users understand. */
export interface NoAnswer {
  errMsg: string
  statusCode?: undefined
  data?: undefined
  file?: undefined
}
export interface Answer {
  statusCode: number
  /** The parsed body when it is JSON, else its text. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- the callers know what they asked for
  data: any
  errMsg?: undefined
}
export type HttpAnswer = Answer | NoAnswer
export interface Http {
  /** Every status is an answer. Never rejects. */
  request(request: HttpRequest): Promise<HttpAnswer>
}

export const browserHttp: Http = {
  async request({ method = 'GET', url, data, headers }) {
    const asked =
      method === 'GET'
        ? await exchange(20000, withQuery(url, data as Record<string, unknown>), { headers }, readText)
        : await exchange(
            20000,
            url,
            {
              method,
              headers: { 'Content-Type': 'application/json', ...headers },
              body: JSON.stringify(data ?? {}),
            },
            readText,
          )
    return 'errMsg' in asked ? asked : { statusCode: asked.statusCode, data: parsed(asked.body) }
  },
}

/** The address with the values in its query, each encoded once. Undefined ones are left out, null is empty. */
export function withQuery(url: string, values: Record<string, unknown> = {}) {
  const pairs = Object.entries(values)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${encode(name)}=${encode(value)}`)
  if (!pairs.length) return url
  const joint = !url.includes('?') ? '?' : /[?&]$/.test(url) ? '' : '&'
  return url + joint + pairs.join('&')
}

function encode(value: unknown) {
  const text = typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '')
  // half an emoji, as a length limit leaves it, can't be encoded
  return encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'))
}

/** One request with the whole of its answer's body, within a time. Never rejects. */
export async function exchange<T>(
  ms: number,
  url: string,
  init: Omit<RequestInit, 'headers'> & { headers?: Headers },
  read: (response: Response) => Promise<T>,
): Promise<{ statusCode: number; body: T } | NoAnswer> {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), ms)
  try {
    const headers = init.headers as Record<string, string>
    const response = await fetch(url, { cache: 'no-store', ...init, headers, signal: abort.signal })
    return { statusCode: response.status, body: await read(response) }
  } catch {
    return { errMsg: abort.signal.aborted ? '请求超时，请稍后重试' : '网络连接失败，请检查网络' }
  } finally {
    clearTimeout(timer)
  }
}

export const readText = (response: Response) => response.text()

function parsed(text: string) {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
