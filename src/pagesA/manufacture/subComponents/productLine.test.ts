// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { ChoiceOf } from '@/selection/pickers'
import type { Row } from '@/utils/records'
import { editMaterial, planProduct, productOf } from './productLine'

/**
 * One sheet is 50 kg, so the 5 sheets below are 250 kg, and 5.2 with scrap are 260.
 */
const sheet = { Id: 'sheet', Nick: '张', Conversion: 50 }
const kilo = { Id: 'kg', Nick: '千克', IsMain: true }
/** Sheets of steel, bought by weight: half a sheet for a piece, and 4 % of scrap. */
const steel: Row = {
  AssignEntry_Unit: 'sheet',
  AssignEntry_MUnit: 'kg',
  AssignEntry_Dosage: 0.5,
  AssignEntry_ScrapRate: 4,
  AssignEntry_Quantity: 5,
  AssignEntry_MQuantity: 250,
  AssignEntry_Total: 5.2,
  AssignEntry_MTotal: 260,
  units: [kilo, sheet],
}
/**
 * The order of the columns in the expected results; the second and fourth are in the line's unit,
 * the third and last in the main one.
 */
const numbers = (line: Row) =>
  ['Dosage', 'Quantity', 'MQuantity', 'Total', 'MTotal'].map((ending) => line[`AssignEntry_${ending}`])

test.each<[string, Row, number, number[]]>([
  ['dosage', { AssignEntry_Dosage: 0.1 }, 3, [0.1, 0.3, 15, 0.312, 15.6]],
  ['dosage, nothing planned', { AssignEntry_Dosage: 2 }, 0, [2, 0, 0, 0, 0]],
  ['quantity', { AssignEntry_Quantity: 30 }, 10, [3, 30, 1500, 31.2, 1560]],
  ['quantity, nothing planned', { AssignEntry_Quantity: 30 }, 0, [0.5, 30, 1500, 31.2, 1560]],
  ['scrap rate', { AssignEntry_ScrapRate: 7 }, 10, [0.5, 5, 250, 5.35, 267.5]],
  ['another unit, of which there are as many', { AssignEntry_Unit: 'kg' }, 10, [0.5, 5, 5, 5.2, 5.2]],
])('%s of a material', async (_, changes, planned, result) => {
  // `editMaterial` gives only what changes, so it is laid over the line.
  expect(numbers({ ...steel, ...(await editMaterial(steel, changes, planned)) })).toEqual(result)
})

const boxes = [
  { Id: 'piece', Nick: '件', IsMain: true },
  { Id: 'box', Nick: '箱', Conversion: 12 },
]
// 120 pieces at 12 to a box are 10 boxes. After 0 was saved the old quantities have no ratio, so
// the boxes must come from the unit.
test.each<[string, Row, number, unknown]>([
  ['a product counted in boxes', { AssignProduct_Quantity: 5, AssignProduct_MQuantity: 60 }, 120, 10],
  ['its boxes after 0 was saved', { AssignProduct_Quantity: 0, AssignProduct_MQuantity: 0 }, 120, 10],
])('%s', async (_, counted, quantity, result) => {
  const product = { ...counted, AssignProduct_Unit: 'box', units: boxes }
  expect(await planProduct(product, quantity)).toMatchObject({ AssignProduct_Quantity: result })
})

test('a bill for 12 pieces: what so many of them need, however little it is for one', async () => {
  const material = { MaterialId: 'm', MaterialUnitList: boxes }
  const Details = [
    { BillOfMaterialEntry_Dosage: 30, BillOfMaterialEntry_ScrapRate: 4 },
    { BillOfMaterialEntry_Dosage: 1 },
    { BillOfMaterialEntry_Dosage: 0.0000048 },
    { BillOfMaterialEntry_Dosage: 0 },
  ].map((row) => ({ ...row, BillOfMaterialEntry_Unit: 'kg' }))
  // A time of 2 gives a capacity of 1 / 2, as text with six digits. The route has no `Craft_Nick`,
  // so its name stands in.
  const route = { Craft_Name: 'GY1', Details: [{ F_Id: 's', CraftEntry_Process: 'p', CraftEntry_Stime: 2 }] }
  const bill = { BillOfMaterial_Dosage: 12, Details }
  const processes = [{ value: 'p', label: '数控车' }]
  const product = productOf(material as unknown as ChoiceOf<'material'>, route, bill, processes)
  expect(product).toMatchObject({
    CraftNick: 'GY1',
    AssignProduct_Unit: 'piece',
    Crafts: [{ ProcessNick: '数控车', AssignCraft_SourceEntry: 's', Capacity: '0.500000' }],
  })

  const plan = async (from: Row, quantity: number) => ({ ...from, ...(await planProduct(from, quantity)) })
  const needed = ({ Children }: Row) => (Children as Row[]).map((line) => numbers(line).slice(1))
  expect(needed(product)).toEqual(Array(4).fill([0, 0, 0, 0]))
  // 30 for 12 pieces is 2.5 for one: 3000 for 1200, and 3120 with scrap. The third is 0.0000004
  // for one, which would be lost if the dosage were rounded to six digits.
  const planned = await plan(product, 1200)
  expect(needed(planned)).toEqual([
    [3000, 3000, 3120, 3120],
    [100, 100, 100, 100],
    [0.00048, 0.00048, 0.00048, 0.00048],
    // of what the bill names without a number, one for each
    [1200, 1200, 1200, 1200],
  ])

  // A dosage of 0 typed after planning means none: 0 needed / 1200 planned stays 0. The last
  // material has dosage 0, too, but 1200 / 1200 makes it one for each, so 600.
  const [first, ...others] = planned.Children as Row[]
  const none = { ...first, ...(await editMaterial(first!, { AssignEntry_Dosage: 0 }, 1200)) }
  expect(needed(await plan({ ...planned, Children: [none, ...others] }, 600))).toEqual([
    [0, 0, 0, 0],
    [50, 50, 50, 50],
    [0.00024, 0.00024, 0.00024, 0.00024],
    [600, 600, 600, 600],
  ])
})
