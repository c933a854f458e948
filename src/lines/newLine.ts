import { baseList } from '@/api/lists'
import { getAttrsAndBasicAttrs } from '@/api/materialAttr'
import { $api } from '@/api/modules'
import { sysParam } from '@/session/cache'
import { genExtendAttrs } from '@/utils/attributes'
import { today } from '@/utils/dates'
import { readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'
import { addUnitDropdownList, findMainUnit, type MaterialUnit } from '@/utils/units'
import { isTraded, unitFields, type LineKind, type TradeKind } from './lineKind'

/** A material as the picker lists it, with the stock of one warehouse, place and batch where it has several. */
export interface MaterialStockRow extends Row {
  /** The ids of material, warehouse, place and the batch number, joined by "_"; all but the first may be missing. */
  value: string
  MaterialName?: string
  MaterialNick?: string
  MaterialSpecifications?: string
  MaterialIcon?: string
  MaterialQuantity?: number
  MaterialOccupy?: number
  MaterialFamily?: string | null
  MaterialUnitList?: MaterialUnit[] | null
}

/** The bare id of the material that a row of the stock stands for. */
export const materialId = (row: { value?: string }) => row.value?.split('_')[0] ?? ''

/** Where the goods lie that a row of the stock stands for; empty where it stands for its material alone. */
export function lotOf({ value = '' }: { value?: string }) {
  const [, warehouse = '', place = '', ...others] = value.split('_')
  // a batch number may have the sign in it, too; another part follows it
  const batch = others.slice(0, Math.max(1, others.length - 1)).join('_')
  return { warehouse, place, batch }
}

const trades = {
  Sales: { partner: 'Customer', prices: $api.material.getSalesPrice, firstQuantity: '' },
  Purchase: { partner: 'Supplier', prices: $api.material.getPurchasePrice, firstQuantity: 0 },
}

/**
 * The line that a material becomes in a document: with the partner's price and discount, or else the material's own
 * price, its tax rate, units and attributes. Rejects when the server fails to tell any of them.
 */
export async function newLine(kind: TradeKind, material: MaterialStockRow, header: Row): Promise<Row> {
  const { prefix, trade } = kind
  const names = unitFields(kind)
  const id = materialId(material)
  const { warehouse, place, batch } = lotOf(material)
  const [terms, [entries, properties], warehouses] = await Promise.all([
    partnerTerms(kind, id, header),
    getAttrsAndBasicAttrs([{ value: id, MaterialFamily: material.MaterialFamily }]),
    // for a name alone
    trade === 'Sales' ? baseList('stockList').then(undefined, () => []) : [],
  ])

  const rate = readNumber(header[`${kind.header}_ExRate`]) || 1
  // what was agreed with a partner is in his currency, a material's own price in the base currency
  const quote = terms.price || readNumber(material[`MaterialDefault${trade}Price`]) / rate
  const taxRate = partnerTaxRate(kind, header) ?? readNumber(material.MaterialTaxRate)
  const first = 0.01 * terms.discount * quote
  const includesTax = !!material[`Material${trade}PriceHasTax`]
  const price = includesTax ? (first / (100 + taxRate)) * 100 : first
  const taxPrice = includesTax ? first : (price * (100 + taxRate)) / 100

  const { mainUnit, defaultUnit } = findMainUnit(material, trade)
  const stock = warehouse || material.MaterialDefaultStock || undefined
  const attributes = genExtendAttrs(
    { value: id, MaterialFamily: material.MaterialFamily },
    entries,
    properties,
  )
  const { MaterialName = '', MaterialNick = '', MaterialSpecifications = '' } = material
  const own = {
    Material: id,
    Specifications: MaterialSpecifications,
    Unit: defaultUnit.Id,
    Quantity: trades[trade].firstQuantity,
    MUnit: mainUnit.Id,
    MQuantity: 0,
    QuantityDigits: material.MaterialQuantityScale,
    PriceDigits: material.MaterialPriceScale,
    TaxRate: taxRate,
    DctTaxPrice: quote,
    DctRate: terms.discount,
    Price: price,
    TaxPrice: taxPrice,
    Amount: 0,
    Total: 0,
    Tax: 0,
    OriPrice: price * rate,
    OriTaxPrice: taxPrice * rate,
    OriAmount: 0,
    OriTotal: 0,
    OriTax: 0,
    Deadline: today(),
    Currency: header[`${kind.header}_Currency`] || '',
    ExRate: rate,
    Stock: stock,
    BatchNo: batch || undefined,
    AllExtendAttr: JSON.stringify(attributes),
  }
  const line = {
    F_Id: '',
    MaterialDataStr: [MaterialName, MaterialNick, MaterialSpecifications].join('  '),
    MaterialName,
    MaterialNick,
    MaterialSpecifications,
    ...prefixed(prefix, own),
    Remark: material[`Material${trade}Remark`],
    MaterialQuantity: material.MaterialQuantity,
    MaterialUnit: defaultUnit.Nick,
    ...(trade === 'Sales' && { Stock_Nick: warehouses.find(({ value }) => value === stock)?.label ?? '' }),
    ...(place && {
      PlaceDetails: [
        {
          StockBillEntryPlaceDetail_StockBillEntry: '',
          StockBillEntryPlaceDetail_PlaceId: place,
          StockBillEntryPlaceDetail_Quantity: material.MaterialQuantity ?? 0,
        },
      ],
    }),
    // purchases keep the others in the text alone until the line is done
    ExtendAttr:
      trade === 'Sales' ? attributes : attributes.filter((row) => row.OrderExtendAttr_CalcInventory),
    attrs: entries,
    basicAttrs: properties,
    ...kind.made?.(material),
  }
  return addUnitDropdownList(material, line, names, true)
}

/** The tax rate of a document's partner, where the account book takes that for all its lines. */
export const partnerTaxRate = (kind: LineKind, header: Row) =>
  isTraded(kind) && sysParam(`${kind.trade}TaxRate`) === trades[kind.trade].partner
    ? readNumber(header[`${kind.header}_TaxRate`])
    : undefined

/** What a document's partner pays for a material, where that is settled, and the discount in percent of the price. */
async function partnerTerms({ header: prefix, trade }: TradeKind, id: string, header: Row) {
  const { partner, prices } = trades[trade]
  const partnerId = header[`${prefix}_${partner}`]
  if (!partnerId) return { price: 0, discount: 100 }
  const level = trade === 'Sales' && header.CustomerLevel
  const [found, terms] = await Promise.all([
    prices([id], String(partnerId)),
    level ? $api.level.getEntity(String(level)) : undefined,
  ])
  return { price: readNumber(found?.[id]), discount: readNumber(terms?.Level_Discount) || 100 }
}
