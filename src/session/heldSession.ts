import { storage } from '@/platform'
import type { HostRecord, SessionUser } from './records'

// A session that ends takes nothing from its user: what the storage held stays here until it is known who logs in.

let held: Record<string, unknown> | undefined

/** Before the storage is emptied. While nobody is logged in, what was held before stays. */
export function holdSession() {
  if (storage.get('userInfo')) held = Object.fromEntries(storage.keys().map((key) => [key, storage.get(key)]))
}

/** For a user who leaves by himself, and for whoever comes in his place. */
export function dropSession() {
  held = undefined
}

/** What the storage held under a key; '' when there is none. */
export const heldValue = (key: string) => held?.[key] ?? ''

/** The user whose session has ended, and his data centre, if he is the one with that id. */
export function heldUser(id: string) {
  if (!held) return undefined
  const user: SessionUser = JSON.parse(String(held.userInfo))
  // the user center and the ERP server may know him by different ones
  return [held.loginUserId, user.UserId].includes(id)
    ? { user, host: (held.chooseHost || undefined) as Partial<HostRecord> | undefined }
    : undefined
}

/** Puts everything back but the tokens, which the new login has brought. */
export function resumeSession() {
  for (const [key, value] of Object.entries(held ?? {})) if (!/token$/i.test(key)) storage.set(key, value)
  dropSession()
}
