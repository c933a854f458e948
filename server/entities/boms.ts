import { find, type Row } from '../engine'
import { material } from './materials'

/** What a piece of a product is made of: material, how much of it in main units, and another unit to plan it in. */
const parts: Record<string, [code: string, quantity: number, unit?: string][]> = {
  'CP-1001': [
    ['BC-0101', 1],
    ['FL-0001', 0.1],
  ],
  'CP-1002': [
    ['YL-0002', 12.4],
    ['FL-0001', 0.25],
  ],
  'CP-1010': [['BC-0102', 1]],
  'CP-1020': [
    ['BC-0103', 1],
    // made in the house, and there is none
    ['CP-1021', 1],
  ],
  'CP-2001': [
    ['YL-0003', 2.6, '张'],
    ['FL-0003', 4],
    ['FL-0001', 0.05],
  ],
  'CP-2002': [['YL-0003', 0.35]],
  'CP-2003': [
    ['YL-0001', 1.8],
    ['FL-0003', 12],
    ['FL-0004', 12],
  ],
  'BC-0101': [['YL-0002', 7.9]],
  'BC-0102': [['YL-0005', 2.4]],
  'BC-0103': [['YL-0005', 4.1]],
}

export interface Part {
  own: Row
  /** in main units, for a piece of the product */
  dosage: number
  unit: Row
}

export const partsOf = (book: string, product: Row | undefined): Part[] =>
  (parts[product?.Material_Name] ?? []).flatMap(([code, dosage, nick]) => {
    const own = find(book, 'Material', material(code))
    const [main, ...others] = own?.MaterialUnits ?? []
    return own ? { own, dosage, unit: others.find((one: Row) => one.Unit_Nick === nick) ?? main } : []
  })
