/*
 * Shows calls, moves them from one status to the next and sends new ones. `callCard` and
 * `nextStep` both read Call_Status and Call_Nature, so what a card says and what may be done
 * follow from the same two fields. `takeStep` asks the user and passes the new status to
 * `changeCall`, while new calls go out through `useCall`, which has a form, or `useShortageCall`,
 * which needs only a station. Both of these hold on to one `sendNew` until their call was sent, or
 * the form was closed.
 */
import { ref } from 'vue'
import { baseList } from '@/api/lists'
import { saveTwice } from '@/api/saveTwice'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { ask, usePage, whileCovered, type HostPage } from '@/host'
import type { Card, Cell } from '@/list'
import { sendChange } from '@/record/changes'
import { employeeField } from '@/record/fields'
import { currentUser } from '@/session/currentUser'
import { waitingText } from '@/utils/dates'
import type { Row } from '@/utils/records'
import type { Station } from './useStation'
import { machineOf } from './process'

// Calls from machines: for material (nature 1), for an inspector (2), or because something is wrong (3).

const states: Record<string, [text: string, color: string]> = {
  10000: ['待应答', '#ee0a24'],
  11000: ['已应答', '#ff8318'],
  11500: ['已完工', '#07c160'],
}
/**
 * A status that isn't listed is shown like 11500. The keys are text, so a number and its text find
 * the same entry.
 */
const stateOf = ({ Call_Status }: Row) => states[String(Call_Status)] ?? states[11500]!

const natures: Record<string, [text: string, color: string]> = {
  1: ['缺料呼叫', '#ff8318'],
  3: ['异常', '#ee0a24'],
}
/**
 * Nature 2 has no entry above and gets its text from this fallback, as would an unknown nature.
 */
const natureOf = ({ Call_Nature }: Row) => natures[String(Call_Nature)] ?? ['检查呼叫', '#1890ff']
const isTrouble = ({ Call_Nature }: Row) => Number(Call_Nature) === 3

/**
 * `own` comes last, so a cell can replace the caption, the field or `ifFilled`.
 */
const detail = (caption: string, field: string, own?: Cell): Cell => ({
  caption,
  field,
  ifFilled: true,
  ...own,
})
const person = { nameIn: 'userListToSelectList', orId: true } as const

export const callCard: Card = {
  title: [
    {
      // The code is added only if it differs from the name: A1 with A1 gives "A1", Press with A1
      // gives "Press A1".
      text: ({ Station_Nick: nick, Station_Name: code }) =>
        [nick, code !== nick && code].filter(Boolean).join(' '),
    },
    {
      // Trouble shows its specific type if it has one; the colour still follows the nature.
      text: (call) => String((isTrouble(call) && call.Call_ExceptionTypeNick) || natureOf(call)[0]),
      tag: true,
      color: (call) => natureOf(call)[1],
    },
    { text: (call) => stateOf(call)[0], tag: true, color: (call) => stateOf(call)[1] },
  ],
  lines: [
    [
      'Create_Time',
      {
        caption: '已等待',
        text: ({ Create_Time }) => waitingText(Create_Time),
        // A finished call waits no longer, and without a waiting text the caption would stand
        // alone.
        shown: ({ Create_Time, Call_Status }) =>
          String(Call_Status) !== '11500' && !!waitingText(Create_Time),
      },
    ],
  ],
  cells: [
    { caption: '呼叫人', field: 'Create_User', ...person },
    detail('部门', 'Call_Department', { nameIn: ['departmentList', 'DepartmentId', 'DepartmentNick'] }),
    detail('班次', 'Call_Shift'),
    detail('异常原因', 'Call_Reason'),
    detail('异常部位', 'Call_Part'),
    detail('异常备注', 'Call_Remark'),
    detail('应答人', 'Call_AnswerUserNick'),
    detail('应答时间', 'Call_AnswerTime'),
    detail('维修人', 'Call_RepaireUser', person),
    detail('维修时间', 'Call_RepaireTime'),
    detail('维修说明', 'Call_Repaire'),
    detail('问题类型', 'Call_RepaireType'),
  ],
}

/** What is to be done about a call: only trouble is answered first. */
export function nextStep(call: Row): '应答' | '结束' | '完成' | undefined {
  // Trouble takes two steps, 10000 to 11000 to 11500, while natures 1 and 2 go from 10000 straight
  // to 11500. A call in another status has no next step, and the result is undefined.
  if (String(call.Call_Status) === '11000') return '完成'
  if (String(call.Call_Status) === '10000') return [1, 2].includes(Number(call.Call_Nature)) ? '结束' : '应答'
}

/** Answers a call, or ends it, once the user has agreed. */
export const takeStep = (page: HostPage, call: Row) =>
  ask({
    title: `确定要${nextStep(call)}吗？`,
    // Only 应答 leads to 11000; 结束 and 完成 both lead to 11500.
    onOk: () =>
      changeCall(page, call, { Call_Status: nextStep(call) === '应答' ? '11000' : '11500' }, '应答'),
  })

/** Gives whether the server was asked; what became of it, the page tells. */
export async function changeCall(page: HostPage, { F_Id }: Row, changes: Row, action: '应答' | '维修') {
  const path = 'api/Manufacture/Call/EditStatus'
  // F_Id comes last, so `changes` can't direct the request to another call.
  const changed: Row | undefined = await sendChange(page, path, { ...changes, F_Id })
  // somebody else may have been faster
  if (changed?.Call_Status) page.showMsg(`${action}成功`, 'success')
  else if (changed) page.showMsg(`${action}失败`)
  // True also when the answer had no Call_Status and the failure message was shown: it means that
  // an answer came, not that the change was made.
  return !!changed
}

/** For setup(): the form of a call. What was entered stays until it was sent or cancelled. */
export function useCall(nature: Row) {
  const page = usePage()
  const shown = ref(false)
  const call = ref(newCall())
  // Kept over repeated tries of the same form and replaced in `close`, so the next call doesn't
  // share it.
  let sendNew = saveTwice()
  void baseList('userListToSelectList')
  return { shown, call, open, close, submit }

  function newCall(): Row {
    // A new object each time, so what is entered never ends up in `nature`.
    return { ...nature, Call_Biller: currentUser().UserId ?? '' }
  }

  function open(known: Row) {
    // Merges into what is already entered: a field that `known` doesn't name keeps its value.
    Object.assign(call.value, known)
    shown.value = true
  }

  function close() {
    shown.value = false
    call.value = newCall()
    sendNew = saveTwice()
  }

  async function submit() {
    if (!call.value.Call_StationNick) return page.showMsg('请选择设备')
    const isSent = await whileCovered('请稍后', () =>
      sendChange(page, 'api/Manufacture/Call/Add', call.value, { sendNew }),
    )
    // After a failure the form stays open with its contents and the same `sendNew`, ready for
    // another try.
    if (!isSent) return
    page.showMsg('提交成功', 'success')
    close()
  }
}

/** What is typed about a call. */
export const callText = (label: string, fieldName: string, placeholder: string): FieldItem => ({
  label,
  fieldName,
  placeholder,
  clearable: true,
})
/** Remark and caller. */
export const callFoot: readonly FieldItem[] = [
  callText('备注', 'Call_Remark', '请填写备注'),
  { ...employeeField('报送人', 'Call_Biller', ''), type: 'read' },
]

/** For setup(): gives what calls for material at a machine, once the user has agreed. */
export function useShortageCall() {
  const page = usePage()
  let sendNew = saveTwice()
  return async function callShortage(station: Station) {
    if (!(await ask({ title: '确定要呼叫缺料吗？' }))) return
    // Station and department come from the argument, so one function serves any number of
    // machines.
    const call = {
      Call_Nature: 1,
      Call_Station: machineOf(station),
      Call_Department: station.Station_Department,
    }
    const manner = { sendNew, ownText: '操作失败' }
    const isSent = await whileCovered('请稍后', () =>
      sendChange(page, 'api/Manufacture/Call/Add', call, manner),
    )
    if (!isSent) return
    // Renewed only after success: a try that failed is repeated with the same `sendNew`, and the
    // next shortage gets its own.
    sendNew = saveTwice()
    page.showMsg('操作成功', 'success')
  }
}
