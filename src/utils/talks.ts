import dayjs from 'dayjs'
import type { Row } from './records'

/** A message of the user center. */
export interface Talk {
  F_Id: string
  Talk_Id: string
  /** The JSON text of its content. */
  Talk_Context: string
  Talk_Done?: boolean
  Talk_ToUser: string
  CreateTime: string
}

export interface TalkContent {
  code: number | string
  /** The first element names the group, the others fill the text. */
  context: unknown[]
  /** The audit record of the document that the message is about. */
  interactiveData?: Row | null
}

/** All messages about one person, account book or form. */
export interface MessageGroup {
  name: string
  contextArr: Talk[]
  noReadCount: number
  /** In milliseconds. */
  maxCreateTime: number
}

/** The content of a message; nothing, with a line in the log, when it is no content. */
export function talkContent({ Talk_Context }: Talk): TalkContent | undefined {
  try {
    const content = JSON.parse(Talk_Context)
    if (Array.isArray(content?.context)) return content
    throw new TypeError('no context')
  } catch (error) {
    console.error('Error processing item:', error)
  }
}

/** Groups in which something is unread come first, then the newer ones. Messages without content are left out. */
export function groupTalks(talks: readonly Talk[]): MessageGroup[] {
  const groups = new Map<string, MessageGroup>()
  for (const talk of talks) {
    const content = talkContent(talk)
    if (!content) continue
    const name = String(content.context[0] ?? '')
    const group = groups.get(name) ?? { name, contextArr: [], noReadCount: 0, maxCreateTime: 0 }
    groups.set(name, group)
    group.contextArr.push({ ...talk })
    if (!talk.Talk_Done) group.noReadCount++
    // as text, since the library takes an absent date for now
    const time = dayjs(String(talk.CreateTime)).valueOf()
    if (time > group.maxCreateTime) group.maxCreateTime = time
  }
  return [...groups.values()].sort(
    (a, b) => Number(!a.noReadCount) - Number(!b.noReadCount) || b.maxCreateTime - a.maxCreateTime,
  )
}
