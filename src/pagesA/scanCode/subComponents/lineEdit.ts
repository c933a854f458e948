import { reactive } from 'vue'
import { baseList } from '@/api/lists'
import { failureText } from '@/api/send'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { toast, whileCovered } from '@/host'
import { otherBill } from '@/lines/kinds/otherBill'
import { belowZero, lineFault } from '@/lines/lineFault'
import { batchFinder } from '@/lines/stockOnHand'
import { store, type SelectItem } from '@/store'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { goodsOf } from './goodsLabel'
import { counted, labelBatch } from './scanLines'
import type { ScanKind } from './useScanBill'

/** Where the goods of a line lie, as the list of warehouses has it, whenever that comes. */
export const warehouseOf = (line: Row) =>
  store.stockList.find(({ value }) => value === line.StockBillEntry_Stock)
export const placesOf = (line: Row) => warehouseOf(line)?.PlaceList ?? []

const inPlace = ({ value = '', label = '' }: Partial<SelectItem> = {}): Row => ({
  StockBillEntryPlaceDetail_PlaceId: value,
  StockBillEntryPlaceDetail_Name: label,
})

/** A place belongs to its warehouse. Nothing changes for a line that is there already. */
export const movedTo = (line: Row, warehouse: unknown): Row | undefined =>
  warehouse === line.StockBillEntry_Stock ? undefined : { StockBillEntry_Stock: warehouse, ...inPlace() }

/** The place of a row of the stock, for a line in the same warehouse. */
export const placeIn = (line: Row, { InventoryPlaceId: id }: Row = {}) =>
  inPlace(placesOf(line).find(({ value }) => value === id))

/**
 * How a scanned line is corrected: in a popup, whose `fields` a page chooses from, or warehouse and place alone, by
 * their labels. `complete` hears of each line that has changed, `scanned` of a label that was scanned into quantity,
 * batch or remark. Where the goods leave, the place in the popup follows from batch and warehouse.
 */
export function lineEdit(
  { rules, direction, labels }: Pick<ScanKind, 'rules' | 'direction' | 'labels'>,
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
  let finder: ReturnType<typeof batchFinder>
  /** Whether the texts that were entered are labels. */
  let asked: Promise<unknown> | undefined
  const followGoods = (_: unknown, line: Row) =>
    void finder.follow((lot) => void Object.assign(line, placeIn(line, lot)))
  const follow = direction < 0 ? followGoods : undefined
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
      follow,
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
        return place && inPlace(place)
      },
    },
    batch: {
      label: '批号',
      fieldName: 'StockBillEntry_BatchNo',
      placeholder: '请输入批号',
      isLabel,
      follow,
    },
    remark: { label: '备注', fieldName: 'Remark', placeholder: '请输入备注', isLabel },
  } satisfies Record<string, FieldItem>
  const choose = (option?: SelectItem) => chosen(option)
  /** A batch of the stock was chosen for the open copy. */
  const found = () => finder.chosen()
  return Object.assign(state, { fields, choose, found, edit, confirm, relocate })

  function isLabel(text: string) {
    const answer = isGoods(text)
    asked = Promise.all([asked, answer])
    return answer
  }

  /** Some labels say nothing but a batch. */
  async function isGoods(text: string) {
    const goods = await goodsOf(text, labels).catch(() => undefined)
    if (!goods || labelBatch(goods) === text) return false
    scanned(text)
    return true
  }

  function edit(at: number) {
    const before = { ...lines()[at] }
    state.edited = { at, line: { ...before }, before }
    const { line } = state.edited
    finder = batchFinder(line, 'StockBillEntry', () => !!line.StockBillEntryPlaceDetail_PlaceId)
    state.isEditing = true
  }

  /** What was edited alone: the line may have grown meanwhile. */
  async function confirm() {
    await whileCovered('加载中', () => asked)
    if (!(await finder.settled())) return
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
