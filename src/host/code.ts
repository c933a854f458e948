import type { Component } from 'vue'
import type { Path } from '@/routes'
import type { HostSetup } from './setup'

const views = new Map<Path, Component>()

/** The component of a page; nothing when its code can't be fetched now. */
export async function fetchView(path: Path, { load }: HostSetup): Promise<Component | undefined> {
  const known = views.get(path)
  if (known) return known
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, 20_000))
  const view = await Promise.race([fetchCode(load(path)), late])
  if (view) views.set(path, view)
  return view
}

/** A component that loads when it is first used; nothing when its code can't be fetched now. */
export async function fetchCode<T extends Component>(fetch: () => Promise<unknown>): Promise<T | undefined> {
  try {
    return defaultOf(await fetch())
  } catch (error) {
    // Some browsers remember that a module failed: under another address they ask for it again.
    const address = /https?:\S+/.exec(String(error))?.[0]
    if (!address) reportError(error)
    if (!address || address.endsWith('.css')) return
    const again = `${address}${address.includes('?') ? '&' : '?'}t=${Date.now()}`
    return import(/* @vite-ignore */ again).then(defaultOf<T>, () => undefined)
  }
}

const defaultOf = <T>(code: unknown) => (code as { default: T }).default
