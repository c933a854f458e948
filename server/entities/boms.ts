import { find, type Functions, type Row } from '../engine'
import { rounded } from '../logic/lines'
import { lineAttributes, material } from './materials'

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
  'CP-1012': [
    ['YL-0005', 4.8],
    ['FL-0004', 8],
  ],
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
    ['FL-0006', 4],
    ['YL-0003', 0.6],
    ['YL-0004', 0.15],
    ['YL-0006', 0.4],
    ['CP-1021', 2],
    ['FL-0001', 0.5],
    ['FL-0005', 0.05],
  ],
  'BC-0101': [['YL-0002', 7.9]],
  'BC-0102': [['YL-0005', 2.4]],
  'BC-0103': [['YL-0005', 4.1]],
}

/** Bills are written for one piece, or for so many. */
const batches: Record<string, number> = { 'CP-1012': 10 }

export interface Part {
  own: Row
  /** in main units, for a piece of the product */
  dosage: number
  unit: Row
  /** how much more of it is needed, in percent: bars and sheets leave scrap */
  scrap: number
}

export const partsOf = (book: string, product: Row | undefined): Part[] =>
  (parts[product?.Material_Name] ?? []).flatMap(([code, dosage, nick]) => {
    const own = find(book, 'Material', material(code))
    const [main, ...others] = own?.MaterialUnits ?? []
    const unit = others.find((one: Row) => one.Unit_Nick === nick) ?? main
    return own ? { own, dosage, unit, scrap: /^YL/.test(code) ? 2 : 0 } : []
  })

export const billName = (product: Row) => `BOM-${product.Material_Name}`

export const functions: Functions = {
  'api/PSIBase/BillOfMaterial/GetDefaultBomList'(ask) {
    const [product] = [ask.param('MaterialIds')].flat().map((key) => find(ask.book, 'Material', key))
    const found = partsOf(ask.book, product)
    if (!product || !found.length) return []
    const pieces = batches[product.Material_Name] ?? 1
    return [
      {
        BillOfMaterial_Name: billName(product),
        BillOfMaterial_Material: product.F_Id,
        BillOfMaterial_Dosage: pieces,
        Details: found.map(({ own, dosage, unit, scrap }, i) => ({
          BillOfMaterialEntry_Material: own.F_Id,
          Material_FullName: [own.Material_Name, own.Material_Nick, own.Material_Specifications].join(' '),
          BillOfMaterialEntry_Unit: unit.Unit_Id,
          BillOfMaterialEntry_Dosage: rounded((dosage * pieces) / unit.Unit_Conversion, 6),
          BillOfMaterialEntry_ScrapRate: scrap,
          BillOfMaterialEntry_IsMain: !i,
          BillOfMaterialEntry_Auto: false,
          BillOfMaterialEntry_Process: '',
          BillOfMaterialEntry_AllExtendAttr: lineAttributes(own),
          Remark: '',
        })),
      },
    ]
  },
}
