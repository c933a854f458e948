import { isBlank } from '@/component/data-select/choice'
import { store } from '@/store'
import type { ExtendAttr } from '@/utils/attributes'
import { floatSub, formatNum, readNumber } from '@/utils/numbers'
import { addsUp, partOf, placedSum, placeNames, placePrefix } from '@/utils/places'
import type { Row } from '@/utils/records'
import { findMainUnit, unrounded, type MaterialUnit } from '@/utils/units'
import { attributesOf } from './attributes'
import { lotOf, materialId, type MaterialStockRow } from './newLine'
import { orderedAs } from './pricing'
import { ownFields, renameRow } from './renameRow'

// Lines of stock bills: made of rows of other documents, of materials and of labels, priced, turned into returns. No
// page is needed for it.

const prefix = 'StockBillEntry'
const field = (ending: string) => `${prefix}_${ending}`

/** The rows of a list from which lines are made. */
export interface LineSource {
  /** Fields of the rows begin with this word. */
  prefix: string
  /**
   * Ends of the fields that say how much of a row is still to come, in its unit and in main units. Where a row lacks the
   * latter it is in proportion, without both the whole row is taken.
   */
  open?: [quantity: string, mainQuantity?: string]
  /** What a line has besides, as the links to the document that it comes from. */
  adds(row: Row): Row
}

/** Lists call some fields of a line otherwise than the record does. Their names come first: the others may hold a text. */
const aliases = {
  Material: 'MaterialId',
  Unit: 'MaterialUnit',
  MUnit: 'MaterialMUnit',
  UnitNick: 'MaterialUnitNick',
  MUnitNick: 'MaterialMUnitNick',
  BatchNo: 'MaterialBatchNo',
  Specifications: 'MaterialSpecifications',
  Total: 'TotalAmount',
  OriTotal: 'OriTotalAmount',
}
/** What has become of the row itself is nothing of the new line, nor is what the line has under another name. */
const staysBehind =
  /_(Un)?Invoice|_Already|_Dct|_(Wait)?Picking|_Residue|_(InQuantity|PlanDate|StockStatus|ExceedDays|(Material)?InventoryQuantity|Remark|Sort)$/

/** The new line that a row becomes. All its numbers are positive; its amounts follow by `stockValues`. */
export function stockLine(row: Row, source: LineSource): Row {
  const line = renameRow(row, source.prefix, prefix)
  for (const [name, alias] of Object.entries(aliases)) {
    if (!isBlank(line[field(alias)])) line[field(name)] = line[field(alias)]
    delete line[field(alias)]
  }
  const read = (ending: string) => Math.abs(readNumber(line[field(ending)]))
  const [whole, wholeMain] = [read('Quantity'), read('MQuantity')]
  const [open, openMain] = source.open ?? []
  const quantity = open ? read(open) : whole
  const price = read('Price')
  const own = ownFields(line, prefix)
  const names = ['MaterialName', 'MaterialNick', 'Specifications'].map((ending) => line[field(ending)])

  return {
    ...Object.fromEntries(Object.entries(own).filter(([name]) => !staysBehind.test(name))),
    F_Id: '',
    MaterialDataStr: names.filter(Boolean).join(' '),
    // without a prefix a row may name what is made of it
    ...(names[0] ? { MaterialName: names[0], MaterialNick: names[1], MaterialSpecifications: names[2] } : {}),
    [field('Quantity')]: quantity,
    // what is open in another unit is rounded
    [field('MQuantity')]:
      openMain && !isBlank(line[field(openMain)])
        ? read(openMain)
        : formatNum(whole && unrounded((quantity * wholeMain) / whole, quantity)),
    [field('TaxPrice')]:
      read('TaxPrice') || price * (1 + read('TaxRate') / 100) || (whole && read('Total') / whole),
    // goods that come back cost what they did; others what was agreed
    [field('CostPrice')]: (!open && read('CostPrice')) || read('OriPrice') || price * (read('ExRate') || 1),
    [field('BatchNo')]: line[field('BatchNo')] || '无',
    [field('Deadline')]: line[field('Deadline')] || row.StockBillDateTime,
    [field('Stock')]: line[field('Stock')] || row.Stock_Id,
    [field('DecimalDigits')]: 2,
    [field('DifferAmount')]: 0,
    [field('ActualWarehousCostAmount')]: 0,
    [field('ActualWarehousCostPrice')]: 0,
    ExtendAttr: attributesOf(line, prefix),
    Remark: line[field('Remark')] ?? row.Remark,
    PlaceDetails: partOf(placesOf(own), quantity, (quantity * wholeMain) / whole),
    ...(open && ordered(row)),
    ...(open && whole && orderedAs(wholeMain / whole)),
    ...source.adds(row),
  }
}

/** The inspection and the notice through which ordered goods have gone, and what goes along with them. */
const ordered = (row: Row): Row => ({
  [field('InspectionEntry')]: row.InspectionEntry_Id ?? '',
  [field('StockNoticeEntry')]: row.StockNoticeEntry_Id,
  [field('StockNotice')]: row.StockNotice_Id,
  [field('StockNoticeName')]: row.StockNotice_Name,
  StockBillEntryPlaceDetail_PlaceId: '',
  InventoryPlaceId: '',
  InventoryQuantity: row.InventoryQuantity ?? 0,
  firstSelectStock: true,
})

/** A warehouse in the fields of a line. Storage places belong to the one that they are in. */
export const storedIn = (id: unknown): Row => {
  const nick = store.stockList.find(({ value }) => value === id)?.label ?? ''
  return { [field('Stock')]: id ?? '', [field('StockNick')]: nick, Stock_Nick: nick, PlaceDetails: [] }
}

const countedIn = (name: 'Unit' | 'MUnit', { Id = '', Nick = '' }: Partial<MaterialUnit>): Row => ({
  [field(name)]: Id,
  [field(`${name}Name`)]: Nick,
  [field(`${name}Nick`)]: Nick,
})
export const unitOf = (unit: Partial<MaterialUnit>) => countedIn('Unit', unit)

/** What a material says of its line: names, units, where it usually lies. It is counted in main units at first. */
export function lineOfMaterial(material: Partial<MaterialStockRow>): Row {
  const { MaterialName = '', MaterialNick = '', MaterialSpecifications = '' } = material
  const { mainUnit } = findMainUnit(material)
  return {
    MaterialDataStr: [MaterialName, MaterialNick, MaterialSpecifications].filter(Boolean).join(' '),
    MaterialName,
    MaterialNick,
    MaterialSpecifications,
    [field('Material')]: materialId(material),
    [field('MaterialName')]: MaterialName,
    [field('MaterialNick')]: MaterialNick,
    [field('Specifications')]: MaterialSpecifications,
    [field('SKU')]: '',
    [field('AllExtendAttr')]: '[]',
    ExtendAttr: [],
    units: material.MaterialUnitList ?? [],
    ...unitOf(mainUnit),
    ...countedIn('MUnit', mainUnit),
    ...storedIn(material.MaterialDefaultStock),
  }
}

/** Where the goods of a line lie, as the tapped row of the stock has it: their warehouse, place and batch. */
export function takenFrom(row: Partial<MaterialStockRow>, line: Row): Row {
  const { warehouse, place, batch } = lotOf(row)
  return warehouse
    ? { ...storedIn(warehouse), [field('BatchNo')]: batch, PlaceDetails: allIn(place, line) }
    : {}
}

/** The storage places of a line all of which lies in one, or in none. */
export const allIn = (place: unknown, line: Row): Row[] =>
  place
    ? [
        {
          F_Id: '',
          StockBillEntryPlaceDetail_StockBillEntry: '',
          StockBillEntryPlaceDetail_PlaceId: place,
          StockBillEntryPlaceDetail_Quantity: line[field('Quantity')],
          StockBillEntryPlaceDetail_MQuantity: line[field('MQuantity')],
          Sort: 0,
        },
      ]
    : []

/** The line that a scanned label becomes: `label` is what the server reads out of it, `material` its row in the list. */
export function labelLine(label: Row, material: Row = {}): Row {
  const line = lineOfMaterial({
    value: String(label.Material_Id),
    MaterialName: String(label.Material || label.Material_Name || ''),
    MaterialNick: String(label.Material_Nick || ''),
    MaterialSpecifications: String(label.Material_Specifications || ''),
    MaterialUnitList: (label.MaterialUnit ?? []) as MaterialUnit[],
    MaterialDefaultStock: label.MaterialDefaultStock,
    ...material,
  })
  const units = line.units as MaterialUnit[]
  const unit = units.find(({ Id }) => Id === (label.Unit_Id || label.PurchaseOrderEntry_Unit))
  const attributes = label.ExtendAttr ?? []
  return {
    ...line,
    F_Id: '',
    ...(unit && unitOf(unit)),
    ...(label.Stock ? storedIn(label.Stock) : {}),
    [field('SKU')]: label.SKU || '',
    [field('BatchNo')]: label.BatchNo || '',
    [field('Quantity')]: readNumber(label.Quantity),
    [field('Amount')]: 0,
    [field('AllExtendAttr')]: JSON.stringify(attributes),
    ExtendAttr: attributes,
  }
}

/** Whether its goods come back: they are those that were booked, and no others. */
export const isReturned = (line: Row) => !!line[field('SourceStockBillEntry')]

const placesOf = (line: Row) => (line.PlaceDetails ?? []) as Row[]

/** Storage places with their names, which stored lines don't have. */
export const namedPlaces = <Place extends Row>(places: readonly Place[], warehouse?: Row) =>
  places.map((place) => ({
    ...place,
    label: (warehouse?.PlaceList as Row[] | undefined)?.find(
      ({ value }) => value === place.StockBillEntryPlaceDetail_PlaceId,
    )?.label as string | undefined,
  }))

/** A line's storage places in words; "请选择" where its warehouse has some and none is chosen. */
export const placesText = (places: readonly Row[], warehouse: Row = {}) =>
  placeNames(places) ||
  (warehouse.StockPlaceCategoryNick || (warehouse.PlaceList as unknown[] | undefined)?.length ? '请选择' : '')

/**
 * How much of a line lies in each of its storage places: in a single one, all; of several that add up to it, apart from
 * rounding, the last has the rest. A main unit is `perMain` of its unit.
 */
export function placedQuantities(
  places: readonly Row[],
  quantity: number,
  perMain: number,
  prefix = placePrefix,
): Row[] {
  const sum = placedSum(places, prefix)
  const rest = places.length === 1 || addsUp(sum, quantity) ? floatSub(quantity, sum) : 0
  return places.map((place, i) => {
    const typed = readNumber(place[`${prefix}_Quantity`])
    const own = i === places.length - 1 ? floatSub(typed, -rest) : typed
    // the part or the whole may be rounded
    return {
      ...place,
      [`${prefix}_Quantity`]: own,
      [`${prefix}_MQuantity`]: formatNum(unrounded(unrounded(own / perMain, own), quantity)),
    }
  })
}

/**
 * What follows from a line's quantities and its price with tax, which is never rounded itself: the other prices, the
 * amounts, the split over its storage places. `worth`: a new unit holds so many of the old one. `mainPrice` is what
 * the kind of bill calls the price of a main unit; some values have no more than `digits` decimals, or those of the
 * material's prices.
 */
export const stockValues =
  (mainPrice: 'MPrice' | 'MPricel', digits = 3) =>
  (line: Row, worth = 1): Row => {
    const read = (ending: string) => readNumber(line[field(ending)])
    const [quantity, mainQuantity] = [read('Quantity'), read('MQuantity')]
    const rate = read('ExRate') || 1
    const taxed = 1 + read('TaxRate') / 100
    // what the server has priced may know its price without tax alone
    const taxPrice = (read('TaxPrice') || read('Price') * taxed) * worth
    const costPrice = read('CostPrice') * worth
    const price = taxPrice / taxed
    const [amount, total] = [price * quantity, taxPrice * quantity]
    const perMain = mainQuantity ? quantity / mainQuantity : 1

    const exact = {
      Total: total,
      [mainPrice]: price * perMain,
      MTaxPrice: taxPrice * perMain,
      OriTaxPrice: taxPrice * rate,
      OriAmount: amount * rate,
      OriTotal: total * rate,
      OriTax: (total - amount) * rate,
      CostAmount: costPrice * quantity,
    }
    const rounded = { Price: price, Amount: amount, Tax: total - amount, OriPrice: price * rate }
    const decimals = Math.max(digits, read('PriceDigits'))
    const named = (values: Record<string, number>, digits?: number) =>
      Object.entries(values).map(([ending, value]) => [field(ending), formatNum(value, digits)])

    return {
      [field('TaxPrice')]: taxPrice,
      [field('CostPrice')]: costPrice,
      ...Object.fromEntries([...named(exact), ...named(rounded, decimals)]),
      PlaceDetails: placedQuantities(placesOf(line), quantity, perMain),
    }
  }

const decisive = ['Material', 'Quantity', 'Unit', 'Price'].map(field)

/** Whether an edit changes what a line is worth. Else its amounts stay: its price is rounded, and would give others. */
export const isRevalued = (line: Row, before: Row = {}) =>
  decisive.some((name) => line[name] !== before[name])

/** A line that is done names the attributes that have a value alone. */
export const setAttributes = ({ ExtendAttr = [] }: Row): Row => ({
  OrderExtendAttr: (ExtendAttr as ExtendAttr[])
    .map((row) => row.OrderExtendAttr_Value)
    .filter(Boolean)
    .join(';'),
})

const signed = [
  ...'Quantity MQuantity Amount Tax Total OriAmount OriTax OriTotal'.split(' '),
  ...'CostAmount ActualWarehousCostAmount'.split(' '),
]

/** A line with its quantities and amounts above 0, as pages show it, or below, as returns are sent. */
export function withSign(line: Row, sign: 1 | -1): Row {
  const turned = (row: Row, prefix: string) =>
    Object.fromEntries(
      signed
        .map((ending) => `${prefix}_${ending}`)
        .filter((name) => !isBlank(row[name]))
        .map((name) => [name, sign * Math.abs(readNumber(row[name])) || 0]),
    )
  return {
    ...line,
    ...turned(line, prefix),
    PlaceDetails: placesOf(line).map((place) => ({ ...place, ...turned(place, `${prefix}PlaceDetail`) })),
  }
}
