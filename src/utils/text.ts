/** A stored path with slashes instead of backslashes. */
export const transUrl = (path?: string | null): string => (path ?? '').replace(/\\/g, '/')

/** Whether a text contains an id of the server (8-4-4-4-12 hexadecimal digits). */
export const isId = (value: unknown): boolean =>
  typeof value === 'string' && /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/i.test(value)

/** Whether a text is bracketed like JSON; what lies between the brackets isn't looked at. */
export const isJsonStr = (value: unknown): boolean =>
  typeof value === 'string' && /^(\{[^]*\}|\[[^]*\])$/.test(value)

/** The value of a JSON text, '' for an empty or broken one; anything else comes back as it is. */
export function dataparse(value: unknown): unknown {
  if (typeof value !== 'string' || !/^[{[]/.test(value)) return value
  if (value === '{}' || value === '[]') return ''
  try {
    return JSON.parse(value)
  } catch {
    return ''
  }
}

/** The `id` in a scanned address; nothing when it has none. */
export const scannedId = (text: string): string | undefined =>
  /\?(?:[^#?]*&)?id=([^&#?=]+)/.exec(text)?.[1]?.trim()

/** Base64 of a text's UTF-8 bytes; null, with a line in the log, for what is no text. */
export function encodeToBase64(text: unknown): string | null {
  if (typeof text !== 'string') {
    console.error('Base64 encoding failed:', new TypeError('not a text'))
    return null
  }
  const bytes = new TextEncoder().encode(text)
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}

/** Tests the length of a telephone number alone; `isMobile` tests the number. */
export const verifyPhone = (text: unknown): boolean => String(text ?? '').length === 11

export const isMobile = (text: unknown): boolean => /^1[3-9]\d{9}$/.test(String(text ?? ''))

/** The badge of the messages tab: how many are marked as unread, "99+" from 99 on, '' for none. */
export function unreadBadge(messages: { Talk_Done?: boolean }[] | null | undefined): string {
  const unread = (messages ?? []).filter((message) => message.Talk_Done === false).length
  return unread > 98 ? '99+' : unread ? String(unread) : ''
}
