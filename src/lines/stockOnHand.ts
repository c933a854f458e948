import { askErp, readList } from '@/api/askErp'
import { ifPermitted } from '@/api/part'
import { failureText } from '@/api/send'
import { toast, whileCovered } from '@/host'
import { attrText } from '@/utils/attrChips'
import { floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { attributesOf } from './attributes'

/** What lies of a line's material in its warehouse, of its batch, by storage place. */
async function stockOf(line: Row, prefix = 'StockBillEntry'): Promise<Row[]> {
  const read = (ending: string) => line[`${prefix}_${ending}`] ?? ''
  const code = read('MaterialName') || line.MaterialName
  const keyword = {
    ExpandBatchNo: true,
    ExpandStock: true,
    ExpandPlace: true,
    ExpandSKU: true,
    ExpandId: true,
    Material_Name: code,
    Material_Nick: read('MaterialNick') || line.MaterialNick,
    Material_Specifications: read('MaterialSpecifications') || read('Specifications'),
    // some servers call it "", others "无", where there is none
    Inventory_BatchNo: read('BatchNo') === '无' ? '' : read('BatchNo'),
    Inventory_Stock: read('Stock'),
    Inventory_Place: '',
    OrderExtendAttr: '',
  }
  const list = await readList('api/PSIInventory/Inventory/GetSummary', {
    keyword,
    'pagi.pageSize': 1000,
    'pagi.pageIndex': 1,
  })
  // the server looks for parts of codes and batch numbers, and not every row has the id of its material
  return list.filter(
    (row) =>
      (row.MaterialId ? row.MaterialId === read('Material') : row.MaterialName === code) &&
      (!read('BatchNo') || batchOf(row.InventoryBatchNo) === batchOf(read('BatchNo'))),
  )
}
/** A batch number; '' for what has none, which the stock calls "无". */
export const batchOf = (value: unknown) => String(value ?? '').replace('无', '')

/** What sets a line's goods apart within their batch: the attributes by which stock is kept, each with its value. */
export const goodsKind = (line: Row) =>
  attributesOf(line, 'StockBillEntry')
    .filter((row) => row.OrderExtendAttr_CalcInventory)
    .map((row) => ({ id: row.OrderExtendAttr_PId, value: attrText(row.OrderExtendAttr_Value) }))

/** How much there is of a line's material, in its warehouse and of its batch. */
export const stockOnHand = async (line: Row): Promise<Row> => ({
  MaterialQuantity: sumOf(await stockOf(line)),
})
const sumOf = (lots: readonly Row[]) =>
  formatNum(lots.reduce((sum, lot) => sum + readNumber(lot.InventoryQuantity), 0))

/**
 * What the books have of a counted line: of its batch and kind, in its place. A line without one was counted in all of
 * its warehouse, unless it was goods without a place that were counted: what lies there of the line as it was `stored`
 * tells.
 */
export async function inBooks(line: Row, stored: Row): Promise<number> {
  const places = line.PlaceDetails as Row[] | null | undefined
  const place = places?.[0]?.StockBillEntryPlaceDetail_PlaceId
  const lots = await countedStock(line)
  if (place) return sumOf(lots.filter((row) => row.InventoryPlaceId === place))
  return sumOf(countsUnplaced(stored, await countedStock(stored)) ? lots.filter(isUnplaced) : lots)
}

const isUnplaced = (row: Row) => !row.InventoryPlaceId

/** Whether a line counts goods without a place alone: its books had about as many as lie there so, and not all. */
function countsUnplaced({ StockBillEntry_Inventory: books }: Row, lots: readonly Row[]) {
  const unplaced = lots.filter(isUnplaced)
  const [some, all] = [sumOf(unplaced), sumOf(lots)]
  const off = (sum: number) => Math.abs(floatSub(books, sum))
  return unplaced.length > 0 && (some === all ? some > 0 : off(some) < off(all))
}

async function countedStock(line: Row) {
  const kind = goodsKind(line)
  const stock = await stockOf({ ...line, StockBillEntry_BatchNo: line.StockBillEntry_BatchNo || '无' })
  return stock.filter((row) => kind.every(({ id, value }) => attrText(row[id]) === value))
}

/**
 * The row of the stock that says in which place a line's batch lies, where that is a single one. Who may not see the stock
 * leaves the place open.
 */
export async function lotInOnePlace(line: Row, prefix = 'StockBillEntry'): Promise<Row | undefined> {
  if (!line[`${prefix}_Stock`]) return undefined
  const batch = line[`${prefix}_BatchNo`] || '无'
  const found = await ifPermitted(stockOf({ ...line, [`${prefix}_BatchNo`]: batch }, prefix), [])
  const lots = found.filter(({ InventoryQuantity }) => readNumber(InventoryQuantity) > 0)
  const isOne = lots.every(({ InventoryPlaceId: id }) => id && id === lots[0]!.InventoryPlaceId)
  return isOne ? lots[0] : undefined
}

/**
 * For a line whose goods leave: its storage place is where its batch lies in its warehouse. Once either was changed,
 * `follow` empties the place, and finds it as soon as nothing more is typed; `place` writes both into the line. A row of
 * the stock that was `chosen` has its own place, and so has a line that `hasPlace` by the time one is found. Before the
 * line is done, `settled` waits for it, and asks once more where there was no answer. Without one the user is told why,
 * and the line can't be taken: it gives false.
 */
export function batchFinder(
  line: Row,
  prefix = 'StockBillEntry',
  hasPlace = () => !!(line.PlaceDetails as unknown[] | undefined)?.length,
) {
  let waiting: ReturnType<typeof setTimeout> | undefined
  let found: Promise<void> | undefined
  let write: (lot?: Row) => void
  let isChosen = false

  const goods = () => ['Material', 'Stock', 'BatchNo'].map((ending) => line[`${prefix}_${ending}`]).join()

  function find() {
    stop()
    found = locate()
    // who is done with the line hears of it
    found.catch(() => {})
    return found
  }

  async function locate() {
    const asked = goods()
    const lot = await lotInOnePlace(line, prefix)
    // meanwhile another one may have been typed, or the place chosen
    if (lot && asked === goods() && !hasPlace()) write(lot)
  }

  function stop() {
    clearTimeout(waiting)
    waiting = undefined
  }

  return {
    follow(place: (lot?: Row) => void) {
      stop()
      found = undefined
      if (isChosen) return void (isChosen = false)
      write = place
      write()
      waiting = setTimeout(find, 500)
    },
    chosen: () => void (isChosen = true),
    async settled() {
      if (waiting) void find()
      try {
        await whileCovered('加载中', () => found?.catch(() => (hasPlace() ? undefined : find())))
        return true
      } catch (error) {
        toast(`库存读取失败，仓位未确定：${failureText(error)}`)
        return false
      }
    },
  }
}

/** How much of a material lies in a warehouse, of any batch; nothing where that can't be had. */
export async function inWarehouse(warehouse: unknown, material: unknown) {
  const rows = await inventory([{ Inventory_Stock: warehouse, Material_Id: material }])
  return rows && formatNum(rows.reduce((sum, row) => sum + readNumber(row.Inventory_Quantity), 0))
}

/** How much there is of some materials in all warehouses, in main units; of none where that can't be had. */
export async function inStock(materials: readonly unknown[]): Promise<Map<unknown, number>> {
  const rows = materials.length && (await inventory(materials.map((id) => ({ Material_Id: id }))))
  return new Map((rows || []).map((row) => [row.Inventory_Material, readNumber(row.Inventory_Quantity)]))
}

async function inventory(data: Row[]) {
  const path = 'api/PSIInventory/Inventory/GetInventory'
  const outcome = await askErp<Row[] | null>({ path, method: 'POST', data })
  return outcome.end === 'answered' ? (outcome.data ?? []) : undefined
}
