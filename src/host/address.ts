import type { Path, Route } from '@/routes'

export type Query = Record<string, string>

/** A page's address as the browser shows it behind the "#". Each value is encoded once, here. */
export const writeAddress = (path: string, query: Query = {}) => {
  const pairs = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return pairs.length ? `${path}?${pairs.join('&')}` : path
}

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

/** What the app hands to the host: the host itself knows no page. */
export interface HostSetup {
  routes: Readonly<Partial<Record<Path, Route>>>
  /** The tab bar, from left to right. */
  tabs: readonly Tab[]
  /** The page that the app opens with, and that lies below a page opened by its address. */
  home: Path
  /** The way to a page's file; none for a page that isn't built yet. */
  load(path: Path): (() => Promise<unknown>) | undefined
}

export interface Tab {
  path: Path
  text: string
  icon: string
  selectedIcon: string
}
