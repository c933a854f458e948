import { find, type Row } from '../engine'
import { lineAttributes } from '../entities/materials'
import { onHand } from './lots'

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

/** For what a unit is proposed. */
type Use = 'Unit_Sales' | 'Unit_Purchase' | 'Unit_StockBill'

/** The unit that is proposed for a material. */
export const unitFor = (material: Row, use: Use): Row =>
  material.MaterialUnits.find((unit: Row) => unit[use] && unit.Unit_Conversion) ?? material.MaterialUnits[0]

/** A round quantity that costs about so much. */
export function quantityWorth(amount: number, material: Row, price: number, use: Use): number {
  const exact = amount / (price * unitFor(material, use).Unit_Conversion)
  const step = 10 ** Math.max(0, Math.floor(Math.log10(exact)))
  return Math.max(1, Math.round(exact / step)) * step
}

/** So much of a material as a line of a seeded document, in the unit proposed for that use. */
export function materialLine(prefix: string, material: Row, quantity: number, use: Use): Row {
  const unit = unitFor(material, use)
  return {
    [`${prefix}_Material`]: material.F_Id,
    [`${prefix}_Specifications`]: material.Material_Specifications,
    [`${prefix}_Unit`]: unit.Unit_Id,
    [`${prefix}_Quantity`]: quantity,
    [`${prefix}_MUnit`]: unit.Unit_ToUnit,
    [`${prefix}_MQuantity`]: quantity * unit.Unit_Conversion,
    [`${prefix}_Stock`]: material.Material_Stock,
    [`${prefix}_PriceDigits`]: material.Material_PriceScale,
    [`${prefix}_QuantityDigits`]: material.Material_QuantityScale,
    [`${prefix}_AllExtendAttr`]: lineAttributes(material),
  }
}

interface Terms {
  use: Use
  /** with tax, for a main unit, in the base currency */
  price: number
  taxRate: number
  currency: string
  exRate: number
}

/** The same with its prices. */
export function tradeLine(prefix: string, material: Row, quantity: number, terms: Terms): Row {
  const basePrice = rounded(
    terms.price * unitFor(material, terms.use).Unit_Conversion,
    material.Material_PriceScale,
  )
  const taxPrice = rounded(basePrice / terms.exRate, 4)
  return {
    ...materialLine(prefix, material, quantity, terms.use),
    ...priced(prefix, taxPrice, quantity, terms.taxRate, terms.exRate),
    [`${prefix}_TaxRate`]: terms.taxRate,
    [`${prefix}_DctTaxPrice`]: taxPrice,
    [`${prefix}_DctRate`]: 100,
    [`${prefix}_Currency`]: terms.currency,
    [`${prefix}_ExRate`]: terms.exRate,
  }
}

/** How many main units a unit of a material makes; 1 where a formula says it. */
export const conversionOf = (book: string, material: unknown, unit: unknown): number =>
  find(book, 'Material', material)?.MaterialUnits.find((one: Row) => one.Unit_Id === unit)?.Unit_Conversion ||
  1

/** The names of a document line's material and units, under the line's prefix; some go by two names. */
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
    [`${prefix}_UnitNick`]: unitNick(row[`${prefix}_Unit`]),
    [`${prefix}_MaterialMUnit`]: row[`${prefix}_MUnit`],
    [`${prefix}_MaterialMUnitNick`]: unitNick(row[`${prefix}_MUnit`]),
    [`${prefix}_MUnitNick`]: unitNick(row[`${prefix}_MUnit`]),
    [`${prefix}_MaterialInventoryQuantity`]: onHand(book).get(row[`${prefix}_Material`]) ?? 0,
  }
}

/** A stored line as a document's page reads it: with the names that it shows. */
export function namedLine(book: string, prefix: string, line: Row): Row {
  const material = find(book, 'Material', line[`${prefix}_Material`])
  const { Material_Name, Material_Nick, Material_Specifications, Material_Icon } = material ?? {}
  const names = materialNames(book, prefix, line)
  const stock = nickOf(book, 'Stock', line[`${prefix}_Stock`])
  return {
    ...line,
    [`${prefix}_UnitNick`]: names[`${prefix}_UnitNick`],
    [`${prefix}_MUnitNick`]: names[`${prefix}_MUnitNick`],
    [`${prefix}_StockNick`]: stock,
    MaterialName: Material_Name,
    MaterialNick: Material_Nick,
    MaterialSpecifications: Material_Specifications,
    MaterialDataStr: [Material_Name, Material_Nick, Material_Specifications].filter(Boolean).join(' '),
    MaterialUnit: names[`${prefix}_UnitNick`],
    MaterialQuantity: onHand(book).get(line[`${prefix}_Material`]) ?? 0,
    Material_Icon,
    Stock_Nick: stock,
  }
}

/** The name of a customer or supplier: some documents take both. */
export const partnerNick = (book: string, key: unknown): string =>
  nickOf(book, 'Customer', key) || nickOf(book, 'Supplier', key)

/** The name that belongs to an id. */
export const nickOf = (book: string, entity: string, key: unknown): string =>
  find(book, entity, key)?.[`${entity}_Nick`] ?? ''
