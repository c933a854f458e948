import { hasUserKey } from '@/api/accounts'
import Tool from '@/common/tool'

/** Whether the number can still get an account; says so when it can't. */
export async function isFree(phone: string) {
  const isTaken = await hasUserKey(phone)
  if (isTaken) Tool.info('此手机号已经被注册，请更换手机号注册')
  return !isTaken
}

/** Shows a message, then opens a page, unless this one has been left by then. */
export async function tellAndOpen(text: string, ms: number, ...to: Parameters<typeof Tool.toPage>) {
  await new Promise<void>((next) => Tool.info(text, next, ms))
  await Tool.toPage(...to)
}
