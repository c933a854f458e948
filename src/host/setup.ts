import type { Path, Route } from '@/routes'

/** What the app hands to the host: the host itself knows no page. */
export interface HostSetup {
  routes: Readonly<Partial<Record<Path, Route>>>
  /** The tab bar, from left to right. */
  tabs: readonly Tab[]
  /** The page that the app opens with, and that lies below a page opened by its address. */
  home: Path
  /** Whether a page opens for the user at all. Missing: each does. */
  permits?(route: Route): boolean
  /** The way to a page's file. */
  load(path: Path): () => Promise<unknown>
}

export interface Tab {
  path: Path
  text: string
  icon: string
  selectedIcon: string
}
