/*
 * Describes what an inspection shows and lets the user change: its header, the table of its lines,
 * and the card and sheet of a single line. A column gets its value by typing or by `choose`, and
 * `follow` works out what else changes in the line, with the arithmetic left to `inspectionLine`
 * and `measurements`. Input that can't stand goes through `refuse`, which shows a message and
 * holds the document. The sheet reuses columns of the table, so a change to one of these reaches
 * both.
 */
import { dictionary } from '@/api/lists'
import type { FieldItem } from '@/component/field-row/fieldItem'
import type { LineColumn } from '@/document/LineTable.vue'
import { summary } from '@/document/stockFields'
import type { useDocumentPage } from '@/document/useDocumentPage'
import { usePage } from '@/host'
import type { Card } from '@/list'
import { departmentField, dictionaryField, marks, taken } from '@/record/fields'
import { choose, pick } from '@/selection'
import { store } from '@/store'
import { showNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { divided, inUnit, type Quantity } from './inspectionLine'
import { planned, resampled } from './measurements'
import { planChoice } from './plans'

/** Samples are measured by a plan: SIP 方案抽检. */
const planMethod = '06466DA0-E5C9-47F2-ACFC-EDAE1734731C'

/** The largest sample of the usual plans. */
const mostSamples = 2000

/** What still waits, in the unit of the line. */
const waiting = ({ InspectionEntry_WaitQuantity: quantity }: Row) => showNumber(quantity, 4, 'plain')

/** For setup(): the name of a type by its id, which comes in any case. */
export function inspectionType() {
  const types = dictionary('InspectionApply_Type')
  const plain = (id: unknown) => String(id).toLowerCase()
  // Reads the list anew at each call, so names can appear once it is filled. An unknown id gives
  // an empty string, on which the header falls back to the stored name.
  return (id: unknown) => types.value.find(({ value }) => plain(value) === plain(id))?.label ?? ''
}

/** For setup(): the fields of an inspection, of its lines in their table, and of a single line on its sheet. */
export function inspectionFields(doc: ReturnType<typeof useDocumentPage>) {
  const page = usePage()
  const choosePlan = planChoice(doc)
  const typeOf = inspectionType()
  const head: FieldItem[] = [
    {
      ...dictionaryField(
        '检验类型',
        'Inspection_ApplyType',
        'InspectionApply_Type',
        'inspectionApplyType',
        'Inspection_ApplyTypeNick',
      ),
      placeholder: '请选择检验类型',
      text: (record) => typeOf(record.Inspection_ApplyType) || String(record.Inspection_ApplyTypeNick ?? ''),
    },
    departmentField('部门', 'Inspection_Department', '请选择部门', 'Inspection_DepartmentNick'),
    { label: '单据日期', fieldName: 'Inspection_DateTime', type: 'date' },
    { label: '单据编号', fieldName: 'Inspection_Name', type: 'read' },
    summary,
  ]

  /** Made elsewhere, and only shown. */
  const given = (label: string, fieldName: string, placeholder: string, width: number): LineColumn => ({
    label,
    fieldName,
    type: 'choose',
    placeholder,
    width,
  })
  // `own` comes last and can replace anything set here, `text` and `min` included; `quantity` adds
  // its `follow` this way.
  const number = (label: string, name: string, own: Partial<LineColumn>): LineColumn => ({
    label,
    fieldName: `InspectionEntry_${name}`,
    type: 'number',
    placeholder: '请填写',
    min: 0,
    // once nobody can type it
    text: (line) => showNumber(line[`InspectionEntry_${name}`], 8, 'plain'),
    ...own,
  })
  /** The tap that leaves the field may be one on 提交, which must not send what the user hasn't seen yet. */
  function refuse(text: string) {
    page.showMsg(text)
    // `setTimeout` hands `text` on to `reject`, so after 300 ms the promise fails with the message
    // itself as its reason.
    doc.hold(new Promise((_, reject) => setTimeout(reject, 300, text)))
  }
  const quantity = (label: string, name: Quantity, own?: Partial<LineColumn>) =>
    number(label, name, {
      // The four quantities depend on each other, so typing one changes others: of 10 sent, 2
      // rejected and 1 accepted leave 7 good.
      follow(value, line) {
        const changes = divided(name, value, line)
        // More good pieces than were sent can be right, as they raise the quantity sent: 12 of 10
        // make it 12. So this field gives no message.
        if (changes.slip && name !== 'Qualified')
          refuse('合格数量、不合格数量、让步接收数量之和不能小于送检数')
        // Returned after a slip as well: `slip` has to get into the line, or a correction couldn't
        // bring back the numbers from before.
        return changes
      },
      ...own,
    })
  const sent = quantity('送检数量', 'Quantity')
  const good = quantity('合格数量', 'Qualified', { required: true, mark: marks.good })
  const bad = quantity('不合格数量', 'Unqualified', { required: true, mark: marks.bad })
  const accepted = quantity('让步接收数', 'Reluctant')
  const method: LineColumn = {
    ...dictionaryField(
      '检验方式',
      'InspectionEntry_Method',
      'Inspection_Type',
      'inspectionType',
      'InspectionEntry_MethodNick',
    ),
    required: true,
    placeholder: '请选择',
    all: true,
    width: 124,
  }
  const results = [
    { value: '1', label: '合格' },
    { value: '2', label: '不合格' },
  ]
  const result: LineColumn = {
    label: '检验结果',
    fieldName: 'InspectionEntry_Result',
    type: 'choose',
    required: true,
    placeholder: '请选择检验结果',
    // Compared as text, so the number 1 and '1' both mean 合格. Any other filled value reads as 不合格.
    text: ({ InspectionEntry_Result: value }) => (value ? results[String(value) === '1' ? 0 : 1]!.label : ''),
    choose: async () =>
      taken('InspectionEntry_Result', await pick('inspectionResult', { showList: results })),
    all: true,
    width: 124,
  }
  const samples = number('抽检数量', 'SerialCount', {
    follow(count, line) {
      // 2000 still passes and 2001 doesn't. The false stands in place of changes, so the samples
      // aren't worked out anew.
      if (Number(count) > mostSamples) {
        refuse(`抽检数量不能超过${mostSamples}`)
        return Promise.resolve(false)
      }
      // An emptied field counts as 0 samples. What `resampled` returns is spread last and wins
      // over that 0.
      return { ...(count === '' && { InspectionEntry_SerialCount: 0 }), ...resampled(count, line) }
    },
  })
  const warehouse: LineColumn = {
    label: '预入仓库',
    fieldName: 'InspectionEntry_Stock',
    type: 'choose',
    placeholder: '请选择',
    // The line has only the id, so a warehouse that isn't in the stored list shows no name.
    text: ({ InspectionEntry_Stock: id }) => store.stockList.find(({ value }) => value === id)?.label,
    choose: async () => taken('InspectionEntry_Stock', await pick('warehouse')),
    all: true,
    width: 130,
  }
  const remark: LineColumn = { label: '备注', fieldName: 'Remark', placeholder: '请填写', width: 150 }

  // The field takes only the name of a plan, but `planned` needs all of it. This carries the plan
  // from `choose` to `follow`, so `choose` has to come first. A cancelled choice leaves the former
  // plan here.
  let chosenPlan: Row = {}
  const plan: LineColumn = {
    label: 'SIP抽检方案',
    fieldName: 'InspectionEntry_Plan',
    type: 'choose',
    placeholder: '请选择',
    async choose(line) {
      const { record } = doc
      // The first filled one counts: the type in the header comes before that of the line.
      const applyType = [
        record.Inspection_ApplyType,
        record.InspectionEntry_ApplyType,
        line.InspectionEntry_ApplyType,
      ]
      // the header stands for all lines
      const lines = line.F_Id ? [line] : record.Details!
      const found = await choosePlan(String(applyType.find(Boolean) ?? ''), lines)
      if (!found) return
      chosenPlan = found
      return { InspectionEntry_Plan: found.Plan_Name }
    },
    // each line keeps its number of samples
    follow(_, line) {
      const changes = planned(chosenPlan, line)
      // A line that takes the plan also gets the method that belongs to it; where `planned` gives
      // nothing, the method stays.
      return changes && { ...changes, InspectionEntry_Method: planMethod }
    },
    all: true,
    actions: [{ text: '测量', icon: 'edit', act: measure }],
    width: 150,
  }

  const columns: LineColumn[] = [
    {
      ...given('检验类型', 'InspectionEntry_ApplyType', '请选择检验类型', 110),
      text: (line) => typeOf(line.InspectionEntry_ApplyType),
    },
    given('源单号', 'InspectionEntry_ApplyName', '请选择源单', 150),
    {
      ...given('物料', 'InspectionEntry_Material', '请选择物料', 220),
      text: (line) =>
        [line.Material_Nick, line.Material_Name, line.Material_Specifications].filter(Boolean).join(' '),
    },
    {
      label: '单位',
      fieldName: 'InspectionEntry_UnitNick',
      type: 'choose',
      async choose(line) {
        const unit = await choose('unit', { material: String(line.InspectionEntry_Material ?? '') })
        // What waits is converted and what was typed is not: 10 waiting boxes of 12 become 120
        // pieces, but a typed 5 stays 5.
        return unit && inUnit(unit, line)
      },
      width: 70,
    },
    {
      label: '未检数量',
      fieldName: 'InspectionEntry_WaitQuantity',
      type: 'read',
      // Nothing left, or an unknown quantity, gives an empty cell and not a 0.
      text: (line) => (line.InspectionEntry_WaitQuantity ? waiting(line) : ''),
    },
    sent,
    good,
    bad,
    accepted,
    method,
    result,
    { label: '批号', fieldName: 'InspectionEntry_BatchNo', placeholder: '请填写批号', width: 120 },
    given('不良原因记录', 'Fault_Nick', '请选择', 120),
    plan,
    samples,
    warehouse,
    remark,
  ]
  /** The same for a single line; "数量" is shorter there. */
  const lineRows = [method, result, sent, good, bad, accepted, samples, warehouse, remark].map((column) => ({
    ...column,
    label: column.label.replace('数量', '数'),
  }))

  async function measure(line: Row) {
    // Gets a copy of the line, so the line itself changes only when a result comes back. `canEdit`
    // is passed as the text 'true' or 'false'.
    const changed = await choose('measurements', {
      line: { ...line, chooseSerial: 1 },
      canEdit: `${doc.editable}`,
    })
    // Asked again because the document may have stopped being editable while the user was
    // measuring. The changes go straight into the line object.
    if (changed && doc.editable) Object.assign(line, changed)
  }

  const lineCard: Card = {
    title: 'Material_FullName',
    lines: [
      { caption: '检验类型：', text: (line) => typeOf(line.InspectionEntry_ApplyType), ifFilled: true },
      { caption: '未检数：', text: waiting, unit: 'InspectionEntry_UnitNick' },
      { caption: '源单号：', field: 'InspectionEntry_ApplyName', ifFilled: true },
    ],
  }
  return { head, columns, lineCard, lineRows }
}
