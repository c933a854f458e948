/*
 * Checks which buttons a document offers, when it can be edited, and how audit rows become
 * permissions, progress lines and steps to go back to. A short text notation builds the rows,
 * `buildProgress` turns them into a user's permissions, and these go into `documentButtons`, so
 * the button table exercises both functions together. The steps, nicknames and rows are shared
 * fixtures: changing one shifts the expectations of several tests.
 */
import { expect, test } from 'vitest'
import { documentButtons, isEditable } from './buttons'
import { kinds, type DocumentKind } from './kinds'
import { buildProgress, type AuditRecordRow, type FlowStep, type ProgressInput } from './progress'

/**
 * `check` has two approvers, so that a step can be half done. `start` names nobody, so whoever is
 * shown there must come from the user or the records.
 */
const steps: FlowStep[] = [
  { Key: 'start', Title: '提交', StepIsStart: true, AuthUser: [] },
  {
    Key: 'check',
    Title: '审批',
    AuthUser: [
      { UserId: 'b', UserNick: '周' },
      { UserId: 'c', UserNick: '林' },
    ],
  },
  { Key: 'end', Title: '复核', AuthUser: [{ UserId: 'd', UserNick: '何' }] },
]
const nicks: Record<string, string> = { a: '陈', b: '周', c: '林', d: '何' }

/** "check b 1": agreed by b; result 0 is open, and nothing stands for a step that hasn't begun. */
function rows(text: string, stepsDone = '', version = 1): AuditRecordRow[] {
  // A doubled space leaves the approver empty and so without a nickname: "check  0" is an open row
  // that names nobody.
  return text.split(', ').map((row) => {
    const [StepId = '', ApproverId = '', result] = row.split(' ')
    // A missing result and "0" both give ApproverResult 0 and differ only in status and progress.
    // With `stepsDone` "start", "end d" gets progress 0 and status 0, "check b 0" gets 1 and 1,
    // and "start a 1" gets 2 and 2.
    return {
      AuditRecordId: `${version}${StepId}${ApproverId}`,
      StepId,
      StepNick: steps.find((step) => step.Key === StepId)!.Title,
      StepIsFirst: StepId === 'start',
      StepIsLast: StepId === 'end',
      StepReviewProgress: stepsDone.includes(StepId) ? 2 : result === undefined ? 0 : 1,
      Version: version,
      ApproverId,
      ApproverNick: nicks[ApproverId],
      ApproverStatus: result === undefined ? 0 : result === '0' ? 1 : 2,
      ApproverResult: Number(result ?? 0),
    }
  })
}
const submitted = rows('start a 1, check b 0, check c 0, end d', 'start')
/**
 * The id follows the pattern of AuditRecordId in `rows`, and its last letter is the approver:
 * "1checkb" is version 1, step check, approver b.
 */
const entity = (id: string, result: number, more = {}) => ({
  entity: { F_Id: id, OrderAudit_Approver: id.at(-1), OrderAudit_ApproverResult: result, ...more },
})

/**
 * The order of these entries is the order of the five texts in the table below.
 */
const people: Record<string, Partial<ProgressInput>> = {
  nobody: {},
  maker: { ...entity('1starta', 1, { OrderAudit_FlowStepIsFirst: true }), withdraw: true },
  approver: entity('1checkb', 0),
  'later approver': entity('1endd', 0),
  // the maker's own row waits: that is no right to agree
  'maker to go on': {
    ...entity('1starta', 0, { OrderAudit_FlowStepIsFirst: true }),
    records: rows('start a 0, check b'),
  },
}

// A star marks a primary button, and an empty text means that no button is offered.
test.each<
  [kind: keyof typeof kinds, status: string | number, closed: boolean | null | undefined, ...texts: string[]]
>([
  // the same for everybody; or for nobody, maker, approver, later approver, maker to go on
  ['salesOrder', '', undefined, '暂存 提交*'],
  ['salesOrder', 10000, false, '删除 暂存 提交*'],
  ['salesOrder', '11100', false, '', '撤回', '拒绝 同意*', '', ''],
  ['salesOrder', '11300', false, '暂存 提交*'],
  ['salesOrder', '11500', false, '关闭订单 反审核'],
  // not read again yet: it may be closed
  ['salesOrder', '11500', undefined, '反审核'],
  ['salesOrder', 11500, true, '反关闭'],
  ['salesOrder', 11000, null, '反关闭'],
  ['salesOrder', '11200', false, ''],
  ['countBill', '11100', false, '', '撤回*', '拒绝 同意*', '', ''],
  ['countBill', '11500', true, ''],
  ['overuse', '11100', false, '删除', '删除', '删除 同意* 拒绝', '删除', '删除'],
  ['productIn', '11400', false, '暂存 提交*'],
])('%s at %s, closed %s', (name, status, closed, ...texts) => {
  const offered = Object.values(people).map((own) => {
    // `own` comes last so that a person can replace the shared records, as "maker to go on" does.
    const { ownPermission } = buildProgress({ user: {}, steps, records: submitted, ...own })
    const state = { stored: !!status, status, closed }
    return documentButtons(kinds[name], state, ownPermission)
      .map((button) => button.text + (button.primary ? '*' : ''))
      .join(' ')
  })
  expect(offered).toEqual(texts.length > 1 ? texts : offered.map(() => texts[0]))
})

test('what can be edited', () => {
  const open = (kind: DocumentKind) =>
    ['', '10000', '11000', '11100', '11200', '11300', '11400', '11500'].filter((status) =>
      isEditable(kind, { stored: !!status, status }),
    )
  expect(open(kinds.salesOrder)).toEqual(['', '10000', '11300', '11400'])
  // The table above offers submit for this kind at 11400 too; `isEditable` still says no, because
  // the kind locks that status.
  expect(open(kinds.productIn)).toEqual(['', '10000', '11300'])
  expect(isEditable(kinds.inspectionPlan, { stored: true })).toBe(true)
})

const last = rows('start a 1, check b 1, check c 1, end d 1', 'start check end')
// Rows of version 2 belong to the earlier cycle and come first. Its open row is dropped for an
// ordinary document, but stays for a custom form.
test.each<[string, Partial<ProgressInput>, string[]]>([
  ['a new document', {}, ['wait 提交: 我', 'wait 审批: 周，林', 'wait 复核: 何']],
  ['just submitted', { records: submitted }, ['finish 提交: 陈', 'wait 审批: 周，林', 'wait 复核: 何']],
  [
    'one of two has agreed',
    { records: rows('start a 1, check b 1, check c 0, end d', 'start') },
    ['finish 提交: 陈', 'finish 审批: 周', 'wait 审批: 林', 'wait 复核: 何'],
  ],
  [
    'open rows without names',
    { records: rows('start a 1, check  0', 'start') },
    ['finish 提交: 陈', 'wait 审批: 周，林'],
  ],
  [
    'approved',
    { records: last },
    ['finish 提交: 陈', 'finish 审批: 周', 'finish 审批: 林', 'finish 复核: 何'],
  ],
  [
    'refused by the last',
    { records: rows('start a 1, end d 3', 'start end') },
    ['finish 提交: 陈', 'error 复核: 何', 'wait 提交: 陈', 'wait 审批: 周，林', 'wait 复核: 何'],
  ],
  [
    'submitted again; who was waiting before has gone',
    { records: [...rows('start a 1, check b 3, check c 0', 'start check', 2), ...submitted] },
    ['finish 提交: 陈', 'error 审批: 周', 'finish 提交: 陈', 'wait 审批: 周，林', 'wait 复核: 何'],
  ],
  [
    'sent back',
    { records: rows('start a 4', 'start') },
    ['error : 陈', 'wait 提交: 陈', 'wait 审批: 周，林', 'wait 复核: 何'],
  ],
  [
    'a custom form sent back, with an earlier cycle',
    {
      customForm: true,
      records: [...rows('check c 0', '', 2), ...rows('start a 4, check b', 'start')],
    },
    ['wait 审批: 林', 'error 提交: 陈', 'wait 审批: 周'],
  ],
  ['a new custom form', { customForm: true }, ['wait 提交: ', 'wait 审批: 周，林', 'wait 复核: 何']],
])('the progress of %s', (_name, input, lines) => {
  // User x is in no record or step, so 我 appears only where the line is filled from the current
  // user.
  const { progress } = buildProgress({ user: { UserId: 'x', UserNick: '我' }, steps, ...input })
  const shown = progress.map((line) => `${line.ProgressStatus} ${line.ProgressTitle}: ${line.ApproverNick}`)
  expect(shown).toEqual(lines)
})

test('who may save again and send back', () => {
  const own = (status: string, result: number) =>
    buildProgress({
      user: { UserId: 'a' },
      ...entity('1starta', result, { OrderAudit_FlowStepIsFirst: true, OrderAudit_OrderStatus: status }),
    }).ownPermission.SaveAndSubmit
  // At 11300 the first step's row gives the right while it is open (0) or sent back (4), not once
  // agreed (1). At 10000 an open row isn't enough.
  expect([own('11300', 4), own('11300', 0), own('11300', 1), own('10000', 0)]).toEqual([
    true,
    true,
    undefined,
    undefined,
  ])

  const back = (CurrentStepBackMode: number) => {
    const records = rows('start a 1, check b 1, check c 1, end d 0', 'start check')
    const input = { user: {}, steps, records, ...entity('1endd', 0), currentStep: { CurrentStepBackMode } }
    const { ownPermission, backSteps } = buildProgress(input)
    return [ownPermission.Back, backSteps]
  }
  expect(back(1)).toEqual([undefined, []])
  // Steps are listed per record, not merged: b and c both agreed in `check`, so it appears twice.
  expect(back(3)).toEqual([true, ['start', 'check', 'check']])
})
