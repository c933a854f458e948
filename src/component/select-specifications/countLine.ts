import { readList } from '@/api/askErp'
import { tellFailure } from '@/api/tellFailure'
import { usePage } from '@/host'
import { batchOf } from '@/lines/stockOnHand'
import type { FamilyEntry } from '@/utils/attributes'
import { floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { usePick } from '../pick'

export interface Attribute extends FamilyEntry {
  /** The options of a "DropDown", and which one is chosen. */
  zhiList: { label: string; value: unknown }[]
  zhiListIndex: number
  /** The value of any other attribute, as typed. */
  zhi?: string
}

/** A warehouse as its list or a search has it, or as one option among others. */
export interface CountedWarehouse extends Row {
  StockId?: string
  StockName?: string
  StockNick?: string
  value?: string
  label?: string
}

/** A material with what was counted of it in one warehouse and batch. */
export interface CountLine extends Row {
  /** The material's id. */
  value: string
  MaterialFamily?: string | null
  MaterialMeasure?: string
  MaterialUnitList?: { Id: string; Nick: string }[]
  /** The material's stock by warehouse and batch; "无" is the batch of all that has no number. */
  StockArr?: { value: string; Propertys?: { BatchNo: string; Quantity: number }[] | null }[] | null
  yewulist?: Attribute[]
  cangkuObj?: CountedWarehouse | null
  cangkuName?: string
  /** The warehouse's place in `StockArr`, and the batch's place there; -1 where it holds none. */
  cangIndex?: number
  pinhaoIndex?: number
  StockBillEntry_BatchNo?: string
  /** What the books have of it. */
  MaterialQuantity1?: number
  /** What was counted, as typed. */
  num?: string | number
  Remark?: string
  StockBillEntry_OriPrice?: number
  StockBillEntry_OriAmount?: number
  /** The line as the server has it. */
  stored?: Row
}

export const unitOf = ({ MaterialMeasure: measure = '', MaterialUnitList: units }: CountLine) =>
  units?.find(({ Id }) => Id === measure)?.Nick ?? measure

export const warehouseId = (warehouse?: CountedWarehouse | null) =>
  warehouse?.StockId ?? warehouse?.value ?? ''

export const batchesOf = ({ StockArr, cangIndex = -1 }: CountLine) => StockArr?.[cangIndex]?.Propertys ?? []

/** What was counted more than the books have; nothing while nothing was counted. */
export const differenceOf = ({ num, MaterialQuantity1 }: CountLine) =>
  num === undefined || num === '' ? 0 : floatSub(num, MaterialQuantity1)

/** The line is about this batch of its warehouse now. What was stored of it stays compared with the books of that time. */
export function takeBatch(line: CountLine, batchNo = '') {
  const place = batchesOf(line).findLastIndex(({ BatchNo }) => BatchNo === batchNo)
  line.StockBillEntry_BatchNo = batchNo
  line.pinhaoIndex = place
  const { stored } = line
  const isStored =
    stored?.StockBillEntry_Stock === warehouseId(line.cangkuObj) &&
    batchOf(stored.StockBillEntry_BatchNo) === batchOf(batchNo)
  line.MaterialQuantity1 = isStored
    ? readNumber(stored.StockBillEntry_Inventory)
    : (batchesOf(line)[place]?.Quantity ?? 0)
  // another batch may lie in another place
  line.PlaceDetails = isStored ? stored.PlaceDetails : []
}

/** The line is about this warehouse now, and there about what has no batch number. */
export function takeWarehouse(line: CountLine, warehouse?: CountedWarehouse, name = '') {
  const id = warehouseId(warehouse)
  line.cangkuObj = warehouse ?? null
  line.cangkuName = name
  line.cangIndex = id ? (line.StockArr ?? []).findIndex(({ value }) => value === id) : -1
  takeBatch(line, !warehouse ? line.StockBillEntry_BatchNo : line.cangIndex < 0 ? '' : '无')
}

/**
 * For the page that shows `selectSpecifications`: what it does on its `events`, with the line that is open there. Before
 * that is confirmed the page waits for `isLookedUp`: false where nobody can tell yet which warehouse was typed.
 */
export function useCountLine(line: () => CountLine | undefined) {
  const page = usePage()
  const pick = usePick()
  let question = 0
  let lookedUp: Promise<boolean> | undefined

  const takeFound = (line: CountLine, found?: CountedWarehouse) =>
    takeWarehouse(line, found, found && [found.StockName, found.StockNick].join(' | '))

  const events = {
    cangkuEnter: (code: string) => void (lookedUp = lookUp(code)),
    async toCangku() {
      const open = line()!
      const picked = await pick('warehouse')
      question++
      if (picked.outcome === 'chosen') takeFound(open, picked.choice)
    },
    pinhaoEnter: (batchNo: string) => takeBatch(line()!, batchNo),
    pihaobian: (place: number) => takeBatch(line()!, batchesOf(line()!)[place]?.BatchNo),
  }
  return { events, isLookedUp }

  async function lookUp(StockName: string) {
    const own = ++question
    const open = line()!
    const query = { keyword: { StockName } }
    try {
      const found = StockName
        ? (await readList<CountedWarehouse>('api/PSIBase/Stock/GetList', query))[0]
        : undefined
      if (own === question) takeFound(open, found)
      return true
    } catch (error) {
      tellFailure(page)(error)
      return false
    }
  }

  async function isLookedUp() {
    const isKnown = await lookedUp
    lookedUp = undefined
    return isKnown !== false
  }
}
