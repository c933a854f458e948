/*
 * Describes the input rows for reporting work and for sending goods out to a supplier or taking
 * them back, as data that a form draws. `reportRows` serves the report on both phone and tablet,
 * `transferRows` the two directions of a transfer. A row either returns the fields that its choice
 * changes, through `taken`, or returns undefined and leaves the change to the callbacks of `Form`.
 * Titles and visibility come from `columns`, so a user's settings reach the rows without their
 * being listed twice.
 */
import type { FieldItem } from '@/component/field-row/fieldItem'
import type { useColumns } from '@/component/useColumns'
import DateTimeField from '@/component/data-form/DateTimeField.vue'
import { belowZero } from '@/lines/lineFault'
import { employeeField, marks, taken } from '@/record/fields'
import { choose, pick } from '@/selection'
import { showNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { Place, Process } from './process'
import { continueTransfer } from './transfer'
import { chosenFaults, continueReport, operators, type WorkReport } from './workReport'

// The rows of the three popups that report work.

/** The rows that can be hidden and renamed. */
export const titles = {
  ReportEntry_Employee: '操作人',
  ReportEntry_Quantity: '实做数',
  ReportEntry_Qualified: '良品数',
  ReportEntry_Scrap: '不良品数',
  ReportEntry_Fault: '不良品原因',
  ReportEntry_StartTime: '开工时间',
  ReportEntry_Deadline: '完工时间',
  ReportEntry_Stime: '工时(h)',
  ReportEntry_Parent: '上道工序',
  ReportEntry_BatchNo: '本道批号',
  ReportEntry_Stock: '预入仓库',
  ReportEntry_Station: '机台',
  ReportEntry_IsEnd: '末道工序',
  ReportEntry_Type: '类型',
  Remark: '备注',
}

/**
 * What a popup hands to its rows: the data they read and the ways to act beyond a single field.
 * `transferRows` uses no more than `columns` and `replace`.
 */
interface Form {
  columns: ReturnType<typeof useColumns>
  process: Process
  place: Place
  /** Replaces all that was entered. */
  replace(change: (record: Row) => Row): void
  /**
   * Opens the popup of the workers, whose result reaches the report by itself and not through the
   * row.
   */
  openWorkers(): void
  openFaults(): void
  chooseUnit(): Promise<void>
}

/** 100 pieces are 8.3333 boxes of twelve; a proposal keeps its other decimals. */
const quantity: Partial<FieldItem> = { type: 'number', digits: 4, placeholder: '请填写' }
const batch: Partial<FieldItem> = { scan: true, placeholder: '请填写' }
const supplier: FieldItem = {
  label: '委外供应商',
  fieldName: 'ReportEntry_Supplier',
  type: 'choose',
  required: true,
  placeholder: '请选择委外供应商',
  text: ({ Supplier_Nick: nick }) => String(nick ?? ''),
  choose: async () => taken('ReportEntry_Supplier', await pick('supplier'), 'Supplier_Nick'),
}

export function reportRows({ columns, process, place, replace, ...form }: Form): FieldItem[] {
  // A station is what tells a tablet from a phone.
  const isTablet = !!place.station
  // Builds a row whose label is the user's own title, else the one given here, else that in
  // `titles`; so the fault row reads 不良原因 although `titles` has 不良品原因. The placeholder can be
  // overridden by `own`, but label and `shown` come after it and can't.
  const row = (column: keyof typeof titles, own: Partial<FieldItem>): FieldItem => ({
    fieldName: column,
    placeholder: '请选择',
    ...own,
    label: columns.titleOf(column) ?? own.label ?? titles[column],
    // A function, so that visibility is asked again whenever the form draws and not fixed when the
    // rows are built.
    shown: () => columns.isShown(column),
  })
  const opens = (open: () => void): Partial<FieldItem> => ({
    type: 'choose',
    // The cast is for the type alone: the row has no changes to hand back, as the popup makes
    // them.
    choose: async () => open() as undefined,
  })
  const time: Partial<FieldItem> = { type: 'control', control: DateTimeField, required: true }
  // A row that stores an id but shows a name, which is read from the field `nick` of the report.
  const named = (nick: string, choose: FieldItem['choose']): Partial<FieldItem> => ({
    type: 'choose',
    text: (report) => String(report[nick] ?? ''),
    choose,
  })

  return [
    row('ReportEntry_Employee', {
      ...opens(form.openWorkers),
      label: isTablet ? '操作员' : '操作人',
      required: true,
      text: (report) => operators(report, place.user),
    }),
    row('ReportEntry_Quantity', {
      ...quantity,
      mark: { text: '总', color: '#1890ff' },
      unit: 'ReportEntry_UnitNick',
      choose: () => form.chooseUnit() as Promise<undefined>,
    }),
    row('ReportEntry_Qualified', { ...quantity, mark: marks.good }),
    row('ReportEntry_Scrap', { ...quantity, mark: marks.bad }),
    row('ReportEntry_Fault', {
      label: '不良原因',
      ...(isTablet
        ? named('Fault_Nick', async () => {
            // Faults are offered for the process at hand. The tablet takes a single one here,
            // while the phone opens a popup for several.
            const kind = String(process.AssignProductCraftProcess)
            return taken('ReportEntry_Fault', await pick('processFault', { process: kind }), 'Fault_Nick')
          })
        : {
            ...opens(form.openFaults),
            // Several faults are shown in one line, as in 划伤、变形.
            text: (report) =>
              chosenFaults(report)
                .map((fault) => fault.InspectionDetail_FaultNick)
                .join('、'),
          }),
    }),
    row('ReportEntry_StartTime', time),
    row('ReportEntry_Deadline', time),
    row(
      'ReportEntry_Stime',
      isTablet
        ? { type: 'read', text: ({ ReportEntry_Stime: hours }) => showNumber(hours || 0, 2, 'plain') }
        : { type: 'number', min: 0, placeholder: '请填写' },
    ),
    row(
      'ReportEntry_Stock',
      named('Stock_Nick', async () => taken('ReportEntry_Stock', await pick('warehouse'), 'Stock_Nick')),
    ),
    row('ReportEntry_Parent', {
      type: 'choose',
      // An absent name or nick is dropped before joining, so that no dash is left at either end.
      text: ({ ReportEntry_ParentName: name, ReportEntry_ParentNick: nick }) =>
        [name, nick].filter(Boolean).join('-'),
      async choose() {
        const earlier = await choose('reportEntry', { search: String(process.AssignProductName ?? '') })
        // Continuing an earlier report touches more than this field, so the whole record is
        // replaced and undefined returned. Backing out of the choice leaves everything as it was.
        if (earlier) replace((report) => continueReport(report as WorkReport, earlier))
        return undefined
      },
    }),
    row('ReportEntry_BatchNo', batch),
    row(
      'ReportEntry_Station',
      named('Station_Nick', async () => taken('ReportEntry_Station', await pick('station'), 'Station_Nick')),
    ),
    row('ReportEntry_IsEnd', { type: 'switch' }),
    row('Remark', { placeholder: '请填写' }),
    row('ReportEntry_Type', {
      ...named('Type_Nick', async () =>
        taken('ReportEntry_Type', await pick('reportCraftType'), 'Type_Nick'),
      ),
      // Comes after the spread to take the place of the text from `named`. With `||` an empty name
      // also reads 正常.
      text: ({ Type_Nick: nick }) => String(nick || '正常'),
    }),
  ]
}

/**
 * The rows of a transfer. What comes in is counted as good and defective pieces; what goes out is
 * one quantity, taken from an earlier report that must be chosen.
 */
export function transferRows(kind: 'out' | 'in', { columns, replace }: Form): FieldItem[] {
  const operator: FieldItem = {
    ...employeeField('操作员', 'ReportEntry_Employee', '请选择'),
    required: true,
    // Hidden by the same setting as the worker's row of a report; the other rows of a transfer
    // can't be hidden.
    shown: () => columns.isShown('ReportEntry_Employee'),
  }
  const rest: FieldItem[] = [
    { label: '本道批号', fieldName: 'ReportEntry_BatchNo', scan: true, placeholder: '请填写本道批号' },
    { label: '备注', fieldName: 'Remark', placeholder: '请输入备注' },
  ]
  if (kind === 'in')
    return [
      supplier,
      operator,
      { label: '良品数', fieldName: 'ReportEntry_Qualified', type: 'number', mark: marks.good },
      { label: '不良品数', fieldName: 'ReportEntry_Scrap', type: 'number', mark: marks.bad },
      ...rest,
    ]
  const earlier: FieldItem = {
    label: '上道工序',
    fieldName: 'ReportEntry_Parent',
    type: 'choose',
    required: true,
    placeholder: '请选择上道工序',
    text: ({ ReportEntry_ParentNick: nick }) => String(nick ?? ''),
    async choose(line) {
      // Narrows the earlier reports to the same product of the same order, with `HasHold` set.
      const filter = {
        AssignProduct_Name: line.AssignProductName,
        Assign_Name: line.ReportEntry_AssignName,
        HasHold: true,
      }
      const earlier = await choose('reportEntry', { filter })
      // This `line` is the record that `replace` hands over, not the outer one from which the
      // filter was read, so the change builds on what the form holds by then.
      if (earlier) replace((line) => continueTransfer(line, earlier))
      return undefined
    },
  }
  const sent: FieldItem = {
    label: '数量',
    fieldName: 'ReportEntry_Receive',
    type: 'number',
    placeholder: '请输入数量',
    fault: belowZero,
  }
  return [earlier, supplier, operator, sent, ...rest]
}
