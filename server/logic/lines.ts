import { find, type Row } from '../engine'

// What lines of trade documents have in common: material, unit, quantities, prices, and the names of these.

/** So many decimals at most. */
export const rounded = (value: number, digits = 2) => Number(value.toFixed(digits))

/** The price fields of a line, from its price with tax. `Ori` values are in the base currency. */
export function priced(prefix: string, taxPrice: number, quantity: number, taxRate: number, exRate = 1): Row {
  const price = taxPrice / (1 + taxRate / 100)
  const values: Record<string, number> = {
    Price: rounded(price, 6),
    TaxPrice: taxPrice,
    Amount: rounded(price * quantity),
    Total: rounded(taxPrice * quantity),
    Tax: rounded((taxPrice - price) * quantity),
  }
  return Object.fromEntries(
    Object.entries(values).flatMap(([name, value]) => [
      [`${prefix}_${name}`, value],
      [`${prefix}_Ori${name}`, rounded(value * exRate, 6)],
    ]),
  )
}

/** In which unit a material is traded: the one proposed for that use, else its main unit. */
const unitFor = (material: Row, use: string): Row =>
  material.MaterialUnits.find((unit: Row) => unit[use] && unit.Unit_Conversion) ?? material.MaterialUnits[0]

interface Terms {
  /** the field of a unit that proposes it for this use */
  use: 'Unit_Sales' | 'Unit_Purchase' | 'Unit_StockBill'
  /** with tax, for a main unit, in the base currency */
  price: number
  taxRate: number
  currency: string
  exRate: number
}

/** A line of a seeded order or quotation. */
export function tradeLine(prefix: string, material: Row, quantity: number, terms: Terms): Row {
  const unit = unitFor(material, terms.use)
  const basePrice = rounded(terms.price * unit.Unit_Conversion, material.Material_PriceScale)
  const taxPrice = rounded(basePrice / terms.exRate, 4)
  return {
    [`${prefix}_Material`]: material.F_Id,
    [`${prefix}_Specifications`]: material.Material_Specifications,
    [`${prefix}_Unit`]: unit.Unit_Id,
    [`${prefix}_Quantity`]: quantity,
    [`${prefix}_MUnit`]: unit.Unit_ToUnit,
    [`${prefix}_MQuantity`]: quantity * unit.Unit_Conversion,
    [`${prefix}_TaxRate`]: terms.taxRate,
    ...priced(prefix, taxPrice, quantity, terms.taxRate, terms.exRate),
    [`${prefix}_DctTaxPrice`]: taxPrice,
    [`${prefix}_DctRate`]: 100,
    [`${prefix}_Currency`]: terms.currency,
    [`${prefix}_ExRate`]: terms.exRate,
    [`${prefix}_Stock`]: material.Material_Stock,
    [`${prefix}_PriceDigits`]: material.Material_PriceScale,
    [`${prefix}_QuantityDigits`]: material.Material_QuantityScale,
  }
}

/** The names of a document line's material and units, under the line's prefix. */
export function materialNames(book: string, prefix: string, row: Row): Row {
  const material = find(book, 'Material', row[`${prefix}_Material`])
  const unitNick = (unit: unknown) =>
    material?.MaterialUnits.find((one: Row) => one.Unit_Id === unit)?.Unit_Nick ?? ''
  return {
    [`${prefix}_MaterialId`]: material?.F_Id ?? '',
    [`${prefix}_MaterialName`]: material?.Material_Name ?? '',
    [`${prefix}_MaterialNick`]: material?.Material_Nick ?? '',
    [`${prefix}_MaterialSpecifications`]: material?.Material_Specifications ?? '',
    [`${prefix}_MaterialUnit`]: row[`${prefix}_Unit`],
    [`${prefix}_MaterialUnitNick`]: unitNick(row[`${prefix}_Unit`]),
    [`${prefix}_MaterialMUnitNick`]: unitNick(row[`${prefix}_MUnit`]),
    [`${prefix}_MaterialInventoryQuantity`]: material?.MaterialInventoryQuantity ?? 0,
  }
}

/** The name that belongs to an id. */
export const nickOf = (book: string, entity: string, key: unknown): string =>
  find(book, entity, key)?.[`${entity}_Nick`] ?? ''
