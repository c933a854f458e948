import { withQuery } from '@/platform/http'

export type Query = Record<string, string>

/**
 * A page's address as the browser shows it behind the "#". Each value is encoded once, here. The login that an app
 * lends to its web view never stands there: `launch` has it.
 */
export const writeAddress = (path: string, query?: Query) => withQuery(path, { ...query, Token: undefined })

/** The reverse: each value is decoded once. "+" stays "+", a malformed "%" as it stands. */
export function readAddress(address: string): { path: string; query: Query } {
  const [, path = '', pairs = ''] = /^([^?]*)\??(.*)$/s.exec(address) ?? []
  const query: Query = {}
  for (const pair of pairs.split('&')) {
    const [, name, value] = /^([^=]+)=?(.*)$/s.exec(pair) ?? []
    if (name) query[decode(name)] = decode(value ?? '')
  }
  return { path, query }
}

const decode = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
