import type { FieldItem } from '@/component/field-row/fieldItem'
import { taken } from '@/record/fields'
import { pick } from '@/selection/pick'

const kinds = {
  Department: ['部门', 'department'],
  Supplier: ['供应商', 'supplier'],
  Customer: ['客户', 'customer'],
  User: ['用户', 'employee'],
} as const
type PartyKind = keyof typeof kinds

/**
 * From whom the goods of a bill come, or to whom they go: of which kind he is, which `label` asks, and who. Where he can
 * be of one kind alone, that isn't asked.
 */
export function partyFields(
  side: 'Sender' | 'Receiver',
  offered: readonly [PartyKind, ...PartyKind[]],
  label = '',
): FieldItem[] {
  const [type, id, nick] = [`${side}Type`, `StockBill_${side}`, `${side}Nick`]
  const kind: FieldItem = {
    label,
    fieldName: type,
    type: 'select',
    options: offered.map((value) => ({ value, label: kinds[value][0] })),
    follow: () => ({ [id]: '', [nick]: '' }),
  }
  const parties = offered.map((party): FieldItem => {
    const [label, picker] = kinds[party]
    return {
      label,
      fieldName: nick,
      type: 'choose',
      placeholder: '请选择',
      shown: (bill) => offered.length < 2 || (bill[type] || offered[0]) === party,
      choose: async () => taken(id, await pick(picker), nick),
    }
  })
  return offered.length > 1 ? [kind, ...parties] : parties
}
