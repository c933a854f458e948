import { derived, rows, type Row } from '../engine'
import { partsOf } from '../entities/boms'
import { rounded } from './lines'
import { perUnit } from './links'

/** What a main unit of each material costs without tax: what is paid for it, or what goes into it and the work. */
const costs = derived((book) => {
  const known = new Map<string, number>()
  const costOf = (material: Row): number => {
    const { F_Id, Material_PurchasePrice: bought, Material_SalesPrice: sold = 0 } = material
    const found = known.get(F_Id)
    if (found !== undefined) return found
    const parts = partsOf(book, material)
    const cost = bought
      ? bought / 1.13
      : parts.length
        ? parts.reduce((sum, { own, dosage }) => sum + costOf(own) * dosage, 0) * 1.15
        : (sold / 1.13) * 0.6
    known.set(F_Id, cost)
    return cost
  }
  for (const material of rows(book, 'Material')) costOf(material)
  return known
})

/** What the goods of a bill's line cost, for its unit: what a receipt says, else what such goods cost. */
export function costPrice(book: string, line: Row): number {
  const isPriced = ['200200', '300200', '400200', '500200', '500300'].includes(String(line.StockBill_Type))
  if (isPriced && line.StockBillEntry_OriPrice) return line.StockBillEntry_OriPrice
  return rounded((costs(book).get(line.StockBillEntry_Material) ?? 0) * perUnit(line, 'StockBillEntry'), 4)
}
