import type { Component } from 'vue'
import type { Path } from '@/routes'
import type { HostSetup } from './address'
import { toast } from './messages'
import UnbuiltPage from './UnbuiltPage.vue'

const views = new Map<Path, Component>()

/** The component of a page. When its code can't be fetched a message says so, and nothing is given. */
export async function fetchView(path: Path, setup: HostSetup): Promise<Component | undefined> {
  const known = views.get(path)
  if (known) return known
  try {
    const load = setup.load(path)
    const view = load ? ((await load()) as { default: Component }).default : UnbuiltPage
    views.set(path, view)
    return view
  } catch {
    toast('页面加载失败，请检查网络后重试')
  }
}
