import { reactive } from 'vue'
import { baseList } from '@/api/lists'
import { failureText } from '@/api/send'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { toast } from '@/host'
import { otherBill } from '@/lines/kinds/otherBill'
import { belowZero, lineFault } from '@/lines/lineFault'
import { store, type SelectItem } from '@/store'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { leaveField } from '@/utils/taps'
import { counted, type ScanRules } from './scanLines'

/** Where the goods of a line lie, as the list of warehouses has it, whenever that comes. */
export const warehouseOf = (line: Row) =>
  store.stockList.find(({ value }) => value === line.StockBillEntry_Stock)
export const placesOf = (line: Row) => warehouseOf(line)?.PlaceList ?? []

/** A place belongs to its warehouse. */
export const movedTo = (line: Row, warehouse: unknown): Row => ({
  StockBillEntry_Stock: warehouse,
  ...(warehouse !== line.StockBillEntry_Stock && {
    StockBillEntryPlaceDetail_PlaceId: '',
    StockBillEntryPlaceDetail_Name: '',
  }),
})

/**
 * How a scanned line is corrected: in a popup, whose `fields` a page chooses from, or warehouse and place alone, by
 * their labels. `complete` hears of each line that has changed, `scanned` of a label that was scanned into the quantity.
 */
export function lineEdit(
  rules: ScanRules,
  lines: () => Row[],
  complete: (line: Row) => void,
  scanned: (label: string) => void,
) {
  const state = reactive({
    isEditing: false,
    /** A copy, of which nothing reaches the line before `confirm`. */
    edited: { at: 0, line: {} as Row, before: {} as Row },
    isChecking: false,
    /** The label that is asked for, for a line or its copy. */
    checked: { kind: 'warehouse' as 'warehouse' | 'place', options: [] as readonly SelectItem[] },
  })
  let chosen: (option?: SelectItem) => void = () => {}
  function check(kind: 'warehouse' | 'place', options: readonly SelectItem[]) {
    state.isChecking = true
    state.checked = { kind, options }
    return new Promise<SelectItem | undefined>((resolve) => (chosen = resolve))
  }
  const fields = {
    quantity: {
      label: '数量',
      fieldName: 'StockBillEntry_Quantity',
      required: true,
      placeholder: '请输入数量',
      type: 'number',
      fault: belowZero,
      unit: 'Unit',
      stray: scanned,
    },
    warehouse: {
      label: '仓库',
      fieldName: 'StockBillEntry_Stock',
      required: true,
      placeholder: '请选择',
      type: 'choose',
      text: (line) => warehouseOf(line)?.label,
      async choose(line) {
        // asks once more where it couldn't be had
        const warehouse = await check('warehouse', await baseList('stockList').then(undefined, () => []))
        return warehouse && movedTo(line, warehouse.value)
      },
    },
    place: {
      label: '仓位',
      fieldName: 'StockBillEntryPlaceDetail_PlaceId',
      required: true,
      placeholder: '请选择',
      type: 'choose',
      shown: (line) => !!placesOf(line).length,
      text: ({ StockBillEntryPlaceDetail_Name: name }) => name as string,
      async choose(line) {
        const place = await check('place', placesOf(line))
        return (
          place && {
            StockBillEntryPlaceDetail_PlaceId: place.value,
            StockBillEntryPlaceDetail_Name: place.label,
          }
        )
      },
    },
    batch: { label: '批号', fieldName: 'StockBillEntry_BatchNo', placeholder: '请输入批号' },
    remark: { label: '备注', fieldName: 'Remark', placeholder: '请输入备注' },
  } satisfies Record<string, FieldItem>
  const choose = (option?: SelectItem) => chosen(option)
  return Object.assign(state, { fields, choose, edit, confirm, relocate })

  function edit(at: number) {
    const before = { ...lines()[at] }
    state.edited = { at, line: { ...before }, before }
    state.isEditing = true
  }

  /** What was edited alone: the line may have grown meanwhile. */
  function confirm() {
    leaveField()
    const { at, line, before } = state.edited
    const changes = Object.fromEntries(Object.entries(line).filter(([name, value]) => value !== before[name]))
    const whole = { ...lines()[at], ...changes }
    const { StockBillEntry_Quantity: quantity } = changes
    try {
      const next = quantity === undefined ? whole : counted(rules, whole, readNumber(quantity))
      const fault = quantity !== undefined && lineFault(next, otherBill)
      if (fault) throw fault
      apply(at, next)
      state.isEditing = false
    } catch (fault) {
      toast(failureText(fault))
    }
  }

  async function relocate(at: number, what: 'warehouse' | 'place') {
    apply(at, await fields[what].choose(lines()[at]!))
  }

  function apply(at: number, changes?: Row) {
    if (changes) complete(Object.assign(lines()[at]!, changes))
  }
}
