// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, reactive, ref } from 'vue'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { toastState } from '@/host/messages'
import type { Row } from '@/utils/records'
import { storeFields, unitsPerMain } from './storeFields'

/**
 * Vitest lifts `vi.mock` above the imports, so what its factories use is lifted with `vi.hoisted`.
 * A test sets its values here before it calls a field.
 */
const answers = vi.hoisted(() => ({
  chosen: undefined as unknown,
  warehouses: undefined as unknown,
  stock: [] as ((rows: object[]) => void)[],
  lots: [] as object[],
  /** So many questions for the stock get no answer. */
  lost: 0,
}))
vi.mock('@/selection/pick', () => ({ choose: async () => answers.chosen }))
vi.mock('@/api/askErp', () => ({
  // The question stays open until a test calls the function pushed here, so a later question can
  // be answered first.
  askErp: () => new Promise((answer) => answers.stock.push((data) => answer({ end: 'answered', data }))),
  async readList() {
    // The count is compared before it is lowered: with 2, two reads throw and the third gives the
    // lots.
    if (answers.lost-- > 0) throw { end: 'unreachable', errMsg: 'timeout' }
    return answers.lots
  },
}))
vi.mock('@/api/lists', () => ({ baseList: () => answers.warehouses, listFetchers: {} }))

const place = (id: string, quantity: number) => ({
  StockBillEntryPlaceDetail_PlaceId: id,
  StockBillEntryPlaceDetail_Quantity: quantity,
})
const list = ['a', 'b', 'c'].map((value) => ({ value, label: value.toUpperCase() }))

/** Five boxes of two pieces, or of more, that lie in one place of a warehouse, whose name comes with the list. */
function open(leaves = false, pieces = 10) {
  const warehouses = ref<object[]>([])
  // The list has to be here before `storeFields` runs, as the mocked `baseList` gives whatever it
  // finds at that moment.
  Object.assign(answers, { warehouses, stock: [] })
  const line: Row = reactive({
    Entry_Stock: 'w1',
    Entry_Quantity: 5,
    Entry_MQuantity: pieces,
    Entry_PlaceNick: '旧名',
    PlaceDetails: [{ ...place('a', 5), StockBillEntryPlaceDetail_MQuantity: 10 }],
  })
  const { located, ...items } = effectScope().run(() => storeFields('Entry', line, leaves))!
  const fields: Record<string, FieldItem> = items
  // The effect has run already, but while no places are known it must leave the name that the line
  // came with.
  expect(line.Entry_PlaceNick).toBe('旧名')
  warehouses.value = [
    { value: 'w1', PlaceList: list },
    { value: 'w2', PlaceList: list },
  ]
  return { line, fields, located }
}

const batch = { InventoryBatchNo: 'R1', InventoryStockId: 'w2', InventoryPlaceId: 'c' }
// Five boxes for ten pieces make a piece half a box, so 3 boxes are 6 pieces. With 60 pieces a box
// has twelve: 2.4167 × 12 is 29.0004, and 29 is expected. A single place takes the whole quantity
// of the line; two keep their own, even where 2 + 4 isn't 5, but 3.004 beside 2 becomes 3.
test.each<[field: string, value: unknown, places: string, quantities: unknown[], pieces?: number]>([
  ['quantity', 3, 'A', [3, 6, [3, 6]]],
  ['quantity', 2.4167, 'A', [2.4167, 29, [2.4167, 29]], 60],
  ['mainQuantity', 4, 'A', [2, 4, [2, 4]]],
  ['quantity', '', 'A', [0, 0, [0, 0]]],
  ['places', [place('b', 2)], 'B', [5, 10, [5, 10]]],
  ['places', [place('a', 2), place('b', 3)], 'A,B', [5, 10, [2, 4], [3, 6]]],
  ['places', [place('a', 2), place('b', 3.004)], 'A,B', [5, 10, [2, 4], [3, 6]]],
  ['places', [place('a', 2), place('b', 4)], 'A,B', [5, 10, [2, 4], [4, 8]]],
  ['places', [], '', [5, 10]],
  ['warehouse', { StockId: 'w1' }, 'A', [5, 10, [5, 10]]],
  ['warehouse', { StockId: 'w2' }, '', [5, 10]],
  ['batchInStock', batch, 'C', [5, 10, [5, 10]]],
])('after a new %s the line and its places agree', async (name, value, places, quantities, pieces) => {
  const { line, fields } = open(false, pieces)
  answers.chosen = value
  const { follow, choose } = fields[name]!
  Object.assign(line, follow ? follow(value, line) : await choose!(line))
  await nextTick()
  const split = (line.PlaceDetails as Row[]).map((row) =>
    ['Quantity', 'MQuantity'].map((ending) => row[`StockBillEntryPlaceDetail_${ending}`]),
  )
  expect(line.Entry_PlaceNick).toBe(places)
  expect([line.Entry_Quantity, line.Entry_MQuantity, ...split]).toEqual(quantities)
})

const lot = (place: string, more = {}) => ({
  ...{ InventoryBatchNo: 'R1', InventoryPlaceId: place, InventoryQuantity: 9, ...more },
})
/**
 * Only b has the batch: its two lots are one place, c has nothing left of R1, and R12 is another
 * batch though it begins alike.
 */
const lots = [lot('b'), lot('b'), lot('c', { InventoryQuantity: 0 }), lot('c', { InventoryBatchNo: 'R12' })]
const noPlace = { ...batch, InventoryPlaceId: null, InventoryPlaceName: null, InventoryPlaceNick: null }
// Where goods leave, a place is filled in only if exactly one has the batch; with two or none it
// is emptied. The same warehouse again changes nothing, and a batch picked from stock without a
// place stays without one, though b has it.
test.each<[name: string, chosen: unknown, lots: object[], leaves: boolean, places: string[]]>([
  ['batch', undefined, lots, true, ['b']],
  ['batch', undefined, [lot('b'), lot('c')], true, []],
  ['batch', undefined, [], true, []],
  ['batch', undefined, [lot('b')], false, ['a']],
  ['warehouse', { StockId: 'w2' }, lots, true, ['b']],
  ['warehouse', { StockId: 'w1' }, [], true, ['a']],
  ['batchInStock', noPlace, [lot('b')], true, []],
])('a new %s %j: goods that lie in %j, and leave: %s', async (name, chosen, lots, leaves, places) => {
  const { line, fields, located } = open(leaves)
  line.Entry_BatchNo = 'R1'
  Object.assign(answers, { lots, chosen })
  const { fieldName, choose, follow } = fields[name]!
  const changes = chosen ? await choose!(line) : { Entry_BatchNo: 'R1' }
  // Arguments are worked out before anything is assigned, so `follow` still sees the old line. The
  // warehouse needs that: it compares the new id with the one in the line, and looks for goods
  // only if they differ.
  Object.assign(line, changes, follow?.(changes![fieldName], line))
  await located()
  expect((line.PlaceDetails as Row[]).map((row) => row.StockBillEntryPlaceDetail_PlaceId)).toEqual(places)
  await nextTick()
  expect(line.Entry_PlaceNick).toBe(places.join().toUpperCase())
})

// One failed read is made up for before `located` answers. After two it gives false, and the next
// call reads again. A place chosen by hand settles the matter, whatever failed.
test.each<[lost: number, chosen: boolean, taken: boolean[], place: string]>([
  [1, false, [true], 'b'],
  [2, false, [false, true], 'b'],
  [2, true, [true], 'c'],
])(
  'the stock can’t be read %i times, a place is chosen meanwhile: %s; is the line taken: %j',
  async (lost, isChosen, taken, place) => {
    const { line, fields, located } = open(true)
    Object.assign(answers, { lots: [lot('b')], lost })
    line.Entry_BatchNo = 'R1'
    fields.batch!.follow!('R1', line)
    if (isChosen) line.PlaceDetails = [{ StockBillEntryPlaceDetail_PlaceId: 'c' }]
    for (const isTaken of taken) {
      toastState.text = ''
      expect(await located()).toBe(isTaken)
      expect(toastState.text).toBe(isTaken ? '' : '库存读取失败，仓位未确定：网络超时')
    }
    expect(line.PlaceDetails).toMatchObject([{ StockBillEntryPlaceDetail_PlaceId: place }])
  },
)

test('a warehouse shows its own stock, whichever answer comes last', async () => {
  const { line, fields } = open()
  answers.chosen = { StockId: 'w2' }
  Object.assign(line, await fields.warehouse!.choose!(line))
  await nextTick()
  // `open` has asked for w1 at once, and the choice of w2 asked again. The answer for w1 comes
  // last and must be dropped, or 9 would replace the sum of w2.
  const [first, second] = answers.stock
  second!([{ Inventory_Quantity: 1.1 }, { Inventory_Quantity: 2.2 }])
  first!([{ Inventory_Quantity: 9 }])
  await vi.waitFor(() => expect(line.InventoryQuantity).toBe(3.3))
  await nextTick()
  expect(fields.warehouse!.note!(line)).toBe('当前库存:3.3')
})

// 98 / 12 is 8.1667, less than 0.005 from 8.17, so the unit's twelve counts. 118 / 12 is 9.83, too
// far from 10, so the line's own 11.8 counts. Without quantities only the conversion is left, and
// without a conversion only the quantities: 23.52 / 2 is 11.76.
test.each([
  ['a part of a box, which came rounded', 8.17, 98, 12, 12],
  ['pieces that weigh something else than usual', 10, 118, 12, 11.8],
  ['nothing yet', 0, 0, 12, 12],
  ['a unit with a formula', 2, 23.52, 0, 11.76],
])('one of a unit is so many main units: %s', (_, quantity, main, Conversion, one) => {
  const line = {
    Entry_Quantity: quantity,
    Entry_MQuantity: main,
    Entry_Unit: 'u',
    units: [{ Id: 'u', Conversion }],
  }
  expect(1 / unitsPerMain(line, 'Entry')).toBeCloseTo(one, 9)
})
