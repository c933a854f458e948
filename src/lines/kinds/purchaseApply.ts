import { floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { unrounded } from '@/utils/units'
import type { TradeKind } from '../lineKind'
import { deadline, mainQuantity, number, positive, remark, unit } from '../rows'

/** A request shows no prices. Its document has no terms either, so a line takes those of its material. */
export const purchaseApply: TradeKind = {
  comp: 'purchaseApply',
  prefix: 'PurchaseApplyEntry',
  header: 'PurchaseOrder',
  trade: 'Purchase',
  hasUnits: true,
  title: (line) =>
    ['_MaterialName', '_MaterialNick', '_Specifications']
      .map((field) => line[`PurchaseApplyEntry${field}`] ?? '')
      .join(''),
  rows: [
    number('数量', '_Quantity', { required: 'picker', rules: positive('请填写有效的数量') }),
    { ...unit, answer: { MaterialUnit: 'Nick', _UnitNick: 'Nick' } },
    mainQuantity,
    deadline,
    remark,
    { label: '申请人', fieldName: '_EmployeeNick', type: 'employee', answer: { _Employee: 'value' } },
    {
      label: '部门',
      fieldName: '_Department',
      type: 'department',
      answer: { _DepartmentNick: 'DepartmentNick' },
    },
  ],
  made: names,
  confirmed(line) {
    const units = (line.units ?? []) as { Id: string; Nick: string }[]
    const nick = (id: unknown) => units.find((unit) => unit.Id === id)?.Nick ?? id
    return {
      ...names(line),
      PurchaseApplyEntry_UnitNick: nick(line.PurchaseApplyEntry_Unit),
      PurchaseApplyEntry_MUnitNick: nick(line.PurchaseApplyEntry_MUnit),
    }
  },
}

/** How much of a line nobody has ordered yet. */
export const leftToBuy = (line: Row, prefix = 'PurchaseApplyEntry') =>
  Math.max(floatSub(line[`${prefix}_Quantity`], line[`${prefix}_Purchase`]), 0)

/** The same in its main unit. */
export function leftInMainUnit(line: Row, prefix = 'PurchaseApplyEntry') {
  const left = leftToBuy(line, prefix)
  const all = readNumber(line[`${prefix}_MQuantity`])
  return formatNum(unrounded((all * left) / readNumber(line[`${prefix}_Quantity`]), left))
}

/** The names of a line's material, in the fields that its card shows. Those of one that is gone stay. */
function names({ MaterialName, MaterialNick, ...line }: Row): Row {
  return {
    PurchaseApplyEntry_MaterialName: MaterialName || line.PurchaseApplyEntry_MaterialName,
    PurchaseApplyEntry_MaterialNick: MaterialNick || line.PurchaseApplyEntry_MaterialNick,
  }
}
