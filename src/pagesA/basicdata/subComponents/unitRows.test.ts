/*
 * Checks how `withUnit` merges a unit into the rows and what `faultOfUnit` says of an incomplete
 * one. The helper `told` shortens each row to its place, unit, rate and uses, so that a case can
 * be read at a glance.
 */
import { expect, test } from 'vitest'
import { faultOfUnit, mainRow, withUnit, type MaterialUnit } from './unitRows'

/**
 * The second row has `Sort` 4 on purpose: the results must be numbered anew, without a gap.
 */
const rows: MaterialUnit[] = [
  { ...mainRow({ F_Id: 'm' }, { value: 'pc', label: '个' }), Unit_Sales: true, Unit_StockBill: true },
  { F_Id: 'r', Unit_Id: 'box', Unit_ToUnit: 'pc', Unit_Conversion: 12, Unit_Purchase: true, Sort: 4 },
]
const told = (units: MaterialUnit[]) =>
  units.map((unit) => {
    const used = Object.keys(unit).filter((name) => name !== 'Unit_IsDefault' && unit[name] === true)
    return `${unit.Sort} ${unit.Unit_Id} ${unit.Unit_Conversion} ${used.join()}`.trim()
  })

// The cases share `rows`, so `withUnit` must not change its input: the second case still finds
// `Unit_Sales` at the pieces, though the first one took it away.
test.each<[string, MaterialUnit[], string[]]>([
  [
    'a new one takes a use from another',
    withUnit(rows, { Unit_Id: 't', Unit_Conversion: 1000, Unit_Sales: true }),
    ['0 pc 1 Unit_StockBill', '1 box 12 Unit_Purchase', '2 t 1000 Unit_Sales'],
  ],
  [
    'an edited one keeps its place and its id',
    withUnit(rows, { Unit_Conversion: 10, Unit_Purchase: false, Unit_StockBill: true }, 1),
    ['0 pc 1 Unit_Sales', '1 box 10 Unit_StockBill'],
  ],
  [
    'the main one',
    withUnit(rows, { ...rows[0], Unit_Sales: false }, 0),
    ['0 pc 1 Unit_StockBill', '1 box 12 Unit_Purchase'],
  ],
])('%s', (_name, units, expected) => expect(told(units)).toEqual(expected))

// A formula makes up for the rate 0 only with type 2; one left over from before doesn't help type
// 1.
test.each<[string | undefined, MaterialUnit]>([
  ['请选择单位', { Unit_ConvertType: 1, Unit_Conversion: 1 }],
  ['请选择换算类型', { Unit_Id: 'box', Unit_Conversion: 1 }],
  ['请输入换算率', { Unit_Id: 'box', Unit_ConvertType: 1, Unit_Conversion: '', Unit_Formula: 'old' }],
  ['请输入换算率', { Unit_Id: 'box', Unit_ConvertType: 2, Unit_Conversion: 0 }],
  [undefined, { Unit_Id: 'box', Unit_ConvertType: 2, Unit_Conversion: 0, Unit_Formula: 'f' }],
  [undefined, { Unit_Id: 'box', Unit_ConvertType: 1, Unit_Conversion: 0.5 }],
])('%s: %o', (fault, unit) => expect(faultOfUnit(unit)).toBe(fault))
