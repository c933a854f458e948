import type { FloatButton } from '@/component/floatBtns.vue'
import type { Action, DocumentKind } from './kinds'
import type { OwnPermission } from './progress'

export type DocumentButton = FloatButton & { action: Action }

/** What decides about a document's buttons, as the server last told it. */
interface DocumentState {
  /** It is stored on the server. */
  stored: boolean
  status?: string | number | null
  closed?: boolean | null
}

const looks: Record<Action, Pick<FloatButton, 'text' | 'icon' | 'type'>> = {
  remove: { text: '删除', icon: 'trash', type: 'default' },
  refuse: { text: '拒绝', icon: 'closeempty', type: 'default' },
  close: { text: '关闭订单', icon: 'closeempty', type: 'default' },
  reopen: { text: '反关闭', icon: 'closeempty', type: 'default' },
  withdraw: { text: '撤回', icon: 'undo', type: 'default' },
  draft: { text: '暂存', icon: 'cloud-download', type: 'default' },
  agree: { text: '同意', icon: 'checkmarkempty', type: 'primary' },
  reverse: { text: '反审核', icon: 'undo', type: 'default' },
  submit: { text: '提交', icon: 'checkmarkempty', type: 'primary' },
  print: { text: '打印', icon: 'printer', type: 'primary' },
  release: { text: '下达', icon: 'checkmarkempty', type: 'primary' },
  start: { text: '开工', icon: 'checkmarkempty', type: 'primary' },
  withdrawLines: { text: '撤回', icon: 'undo', type: 'default' },
}

const offers: Record<string, Action[]> = {
  '': ['draft', 'submit'],
  10000: ['remove', 'draft', 'submit'],
  11100: ['agree', 'refuse'],
  11300: ['draft', 'submit'],
  11400: ['draft', 'submit'],
  11500: ['reverse', 'close'],
  closed: ['reopen'],
}

/** The status by which a document is treated; codes arrive as text or number. */
function statusOf(kind: DocumentKind, { stored, status, closed }: DocumentState): string {
  const code = String(status || (stored && kind.noStatus ? '10000' : ''))
  return code === '11000' || (code === '11500' && closed) ? 'closed' : code
}

/** Whether header and lines may be changed. */
export function isEditable(kind: DocumentKind, state: DocumentState) {
  const status = statusOf(kind, state)
  return offersOf(kind, status).includes('submit') && !kind.locked?.includes(status)
}

/** The buttons that a document offers to a user, in the order of its bar. `more` are those that the page decides. */
export function documentButtons(
  kind: DocumentKind,
  state: DocumentState,
  permission: OwnPermission = {},
  more: Action[] = [],
): DocumentButton[] {
  const status = statusOf(kind, state)
  const offered = new Set([...offersOf(kind, status), ...more])
  if (permission.Withdraw && status === '11100') offered.add('withdraw')
  if (!permission.Agreed) offered.delete('agree')
  if (!permission.Rejected) offered.delete('refuse')
  if (!state.stored) offered.delete('remove')
  // a missing mark may mean that the document hasn't been read again yet
  if (!kind.closable || state.closed !== false) offered.delete('close')
  if (!kind.closable) offered.delete('reopen')
  return buttonsOf(
    kind.bar.order.filter((action) => offered.has(action)),
    kind.bar.main,
  )
}

/** The look of these actions on a bar; `main` are those that stand on it instead of in its menu. */
export const buttonsOf = (actions: Action[], main: Action[]): DocumentButton[] =>
  actions.map((action) => ({ ...looks[action], action, size: 'small', primary: main.includes(action) }))

const offersOf = (kind: DocumentKind, status: string): Action[] => [
  ...(offers[status] ?? []),
  ...(kind.also?.[status] ?? []),
]
