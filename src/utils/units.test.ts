/*
 * Checks how units are chosen and how quantities are converted to the main unit, by factor or by
 * formula. The fixtures below are shared by the tests: one material's units, and a line builder
 * that gives each case a fresh entry, since the calculation may settle the entry's unit. Failing
 * formulas also write to the shared toast state, which is cleared before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { toastState } from '@/host/messages'
import {
  addUnitDropdownList,
  calcMainUnitQuantity,
  findMainUnit,
  updatePlaceDetailsMQuantity,
  updateUnitDropdownList,
} from './units'

const names = {
  unit: 'Entry_Unit',
  mUnit: 'Entry_MUnit',
  quantity: 'Entry_Quantity',
  mQuantity: 'Entry_MQuantity',
}
const piece = { Id: '11111111-aaaa-bbbb-cccc-000000000001', Nick: '个', IsMain: true, Conversion: 1 }
const box = { Id: '11111111-aaaa-bbbb-cccc-000000000002', Nick: 'Box', Conversion: 12, SalesDefault: true }
/**
 * The formula takes its length from the line's own field `length`: 3 with a length of 2.5 makes
 * 7.5.
 */
const metre = {
  Id: '11111111-aaaa-bbbb-cccc-000000000003',
  Nick: '米',
  Formula: '{{COMMON_MQuantity}} = {{COMMON_Quantity}} * {{长度★length}}',
  InventoryDefault: true,
}
/**
 * `Quantity` stands here without braces, so evaluating it fails as an undefined name.
 */
const broken = { Id: '11111111-aaaa-bbbb-cccc-000000000004', Nick: '坏', Formula: 'Quantity * 2' }
const loose = { Id: '11111111-aaaa-bbbb-cccc-000000000005', Nick: '散' }
const MaterialUnitList = [piece, box, metre, broken, loose]
const units = MaterialUnitList.map((unit) => ({ ...unit, value: unit.Id, label: unit.Nick }))
/**
 * The main quantity starts at 7, which no conversion here yields, so a result of 7 shows that the
 * old value was kept.
 */
const line = (unit: string, quantity: unknown) => ({
  Entry_Unit: unit,
  Entry_MUnit: piece.Id,
  Entry_Quantity: quantity,
  Entry_MQuantity: 7,
  length: '2.5',
  units,
})

beforeEach(() => void (toastState.text = ''))

// Metre is the stock default and wins over the box, the default for sales; with neither, the main
// unit serves. A list without a main unit gives its first one.
test('the stock default comes before that of the kind', () => {
  const nicks = (list: typeof MaterialUnitList, kind?: string) => {
    const { mainUnit, defaultUnit } = findMainUnit({ MaterialUnitList: list }, kind)
    return [mainUnit.Nick, defaultUnit.Nick]
  }
  expect(nicks([box, piece, metre], 'Sales')).toEqual(['个', '米'])
  expect(nicks([piece, box], 'Sales')).toEqual(['个', 'Box'])
  expect(nicks([piece, box], 'Purchase')).toEqual(['个', '个'])
  expect(nicks([box])).toEqual(['Box', 'Box'])
  expect(nicks([])).toEqual([undefined, undefined])
})

// 2.4167 boxes make 29.0004 pieces, near enough to be 29, whereas 2.4166 make 28.9992 and stay so.
// The last column is the unit left on the entry: a known name becomes its id and an unknown name
// the main unit, but an unknown id stays.
test.each([
  ['main unit', piece.Id, '3', 3, piece.Id],
  ['factor', box.Id, 0.1, 1.2, box.Id],
  ['formula', metre.Id, 3, 7.5, metre.Id],
  ['formula that leaves digits of its own', metre.Id, 0.07, 0.175, metre.Id],
  ['whole pieces', box.Id, 2.4167, 29, box.Id],
  ['not quite whole ones', box.Id, 2.4166, 28.9992, box.Id],
  ['a third of three decimals', box.Id, 0.333, 3.996, box.Id],
  ['neither factor nor formula', loose.Id, 3, 7, loose.Id],
  ['no quantity', metre.Id, '', 0, metre.Id],
  ['no unit', '', 3, 3, piece.Id],
  ['a name in other letters', 'BOX', 3, 36, box.Id],
  ['an unknown name', '吨', 3, 3, piece.Id],
  ['an unknown id', '11111111-aaaa-bbbb-cccc-999999999999', 3, 3, '11111111-aaaa-bbbb-cccc-999999999999'],
])('main quantity: %s', async (_, unit, quantity, result, settled) => {
  const entry = line(unit, quantity)
  expect(await calcMainUnitQuantity(entry, names)).toBe(result)
  expect(entry.Entry_Unit).toBe(settled)
})

test('a broken formula says what is wrong, and spoils its own unit alone', async () => {
  await expect(calcMainUnitQuantity(line(broken.Id, 3), names)).rejects.toThrow('引用错误: Quantity 未定义')
  expect(toastState.text).toBe('公式计算出错! 引用错误: Quantity 未定义')

  // The line is recalculated for every unit to label the list, yet the broken one merely lacks a
  // suffix. The last assertion compares with a fresh line, as the one passed in must not change.
  const before = line(box.Id, 3)
  const after = await updateUnitDropdownList(before, { ...names }, true)
  expect(after.units.map((unit) => unit.suffix)).toEqual(['', '(=36 个)', '(=7.5 个)', undefined, '(=0 个)'])
  expect(after.Entry_MQuantity).toBe(36)
  expect(before).toEqual(line(box.Id, 3))
})

// The two decimals apply to the label alone: 1.23456 * 12 is 14.81472, shown as 14.81, while the
// main quantity keeps all its digits.
test('a new line gets the units of its material, with the decimals of the line', async () => {
  const entry = { ...line('', 1.23456), units: [], Entry_QuantityDigits: 2 }
  const result = await addUnitDropdownList({ MaterialUnitList: [piece, box] }, entry, names, true)
  expect(result).toMatchObject({ Entry_Unit: piece.Id, Entry_MQuantity: 1.23456 })
  expect(result.units[1]).toMatchObject({ value: box.Id, label: 'Box', suffix: '(=14.81 个)' })
})

// The bill has no field `length`; the 4 comes from its attribute of that id, so 2 becomes 8. A
// place without a quantity gets 0.
test('storage places follow the unit and the attributes of their line', async () => {
  const details = [{ Place: 'A', StockBillEntryPlaceDetail_Quantity: 2 }, { Place: 'B' }]
  const bill = {
    StockBillEntry_Unit: metre.Id,
    StockBillEntry_MUnit: piece.Id,
    PlaceDetails: details,
    ExtendAttr: [{ OrderExtendAttr_PId: 'length', OrderExtendAttr_Value: '4' }],
    units,
  }
  expect(await updatePlaceDetailsMQuantity(bill)).toEqual([
    { ...details[0], StockBillEntryPlaceDetail_MQuantity: 8 },
    { ...details[1], StockBillEntryPlaceDetail_MQuantity: 0 },
  ])
})
