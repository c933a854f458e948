import { formatNum, readNumber } from '@/utils/numbers'
import { spread } from '@/utils/places'
import type { Row } from '@/utils/records'
import type { MaterialUnit } from '@/utils/units'
import { agreedUnit, followUnits } from './agreedUnits'
import { attributeValues } from './attributes'
import { otherBill } from './kinds/otherBill'
import { unitFields } from './lineKind'
import { materialId, type MaterialStockRow } from './newLine'
import { hasTyped, keepsAmount, pricedFor, pricedWorth, withAmount } from './pricing'
import { lineOfMaterial, placedQuantities, stockValues, storedIn, takenFrom, unitOf } from './stockLine'
import { countedIn, unitCaptions, unitValues } from './unitValues'

const names = unitFields(otherBill)
const values = stockValues('MPrice', 6)

/**
 * All that an edit of a line's quantity, unit, price or amount changes, where the price is typed without the tax:
 * the price with tax follows from it, and the rest as on every stock bill. A typed amount stays, and gives the price:
 * where there is no quantity yet, once that comes, unless a price is typed before.
 * The quantity in main units is 0 where the unit's formula can't tell it. In another unit the goods of a new line stay
 * the same until somebody types how many they are: the quantity follows, or is emptied where that unit can't tell it. So
 * it is where the old one couldn't: then the amount stays, and gives the price.
 */
export async function stockEdit(given: Row, edits: Row): Promise<Row> {
  const attributes = attributeValues(given, otherBill.prefix)
  const line: Row = { ...given, units: await unitCaptions(given, names, attributes) }
  const isEdited = (ending: string) => `StockBillEntry_${ending}` in edits
  const isProposed = !given.F_Id && !hasTyped(given, 'Quantity') && !!readNumber(given[names.mQuantity])
  const follows = isProposed && isEdited('Unit') && !isEdited('Quantity')
  const agreed = await agreedUnit(line, names, attributes)
  const quantity = follows ? await ofUnit(edits[names.unit]) : undefined
  if (quantity === '')
    return { ...edits, ...pricedFor(line, agreed, pricedWorth(line)), [names.quantity]: '' }
  const isUnknown = isEdited('Unit') && !agreed && edits[names.unit] !== line[names.unit]
  if (isUnknown && readNumber(line[names.quantity]) && readNumber(line.StockBillEntry_Amount))
    return { ...edits, ...withAmount(line, true), [names.quantity]: '' }

  const changes: Row = follows ? { ...edits, [names.quantity]: quantity } : edits
  const edited: Row = { ...line, ...changes }
  const read = (ending: string) => readNumber(edited[`StockBillEntry_${ending}`])
  const counted =
    isEdited('Quantity') || isEdited('Unit')
      ? {
          ...(await unitValues(edited, names, attributes)),
          ...(quantity && { [names.mQuantity]: given[names.mQuantity] }),
        }
      : {}

  // a price that was emptied alone stays out
  const isEmptied = given.StockBillEntry_Price === 0 && read('TaxPrice') > 0
  const isKept = keepsAmount(given) && !isEdited('Unit') && !isEdited('Price') && !isEdited('Amount')
  const isWaiting =
    (isKept || (hasTyped(given, 'Amount') && !readNumber(given[names.quantity]))) &&
    !!readNumber(given.StockBillEntry_Amount)
  const hasAmount = isEdited('Amount') || (isWaiting && !(isEdited('Price') && read('Price')))
  const isDivided = hasAmount && !!read('Quantity')
  const isPriced = isEdited('Price') || isDivided || isEmptied
  const price = isDivided ? read('Amount') / read('Quantity') : read('Price')
  const whole: Row = {
    ...edited,
    ...counted,
    ...(isPriced && {
      StockBillEntry_Price: price,
      StockBillEntry_TaxPrice: price * (1 + read('TaxRate') / 100),
      StockBillEntry_CostPrice: price * (read('ExRate') || 1),
    }),
  }
  const { worth, ...remembered } = isPriced
    ? // what was typed is for the unit that the line has now
      { worth: 1, ...pricedFor(line, agreed?.unit === whole[names.unit] ? agreed : undefined) }
    : await followUnits(line, whole, agreed, names, attributes)
  whole.PlaceDetails = spread((whole.PlaceDetails ?? []) as Row[], read('Quantity'))
  return {
    ...changes,
    ...withAmount(remembered, isKept),
    ...counted,
    ...values(whole, worth),
    ...(hasAmount && { StockBillEntry_Amount: read('Amount') }),
    // where it moves to another warehouse
    ...(Array.isArray(whole.TransferInPlaceDetails) && {
      TransferInPlaceDetails: placedQuantities(
        spread(whole.TransferInPlaceDetails, read('Quantity'), 'TransferInPlaceDetail'),
        read('Quantity'),
        read('Quantity') / readNumber(whole[names.mQuantity]) || 1,
        'TransferInPlaceDetail',
      ),
    }),
  }

  /** How many of a unit the goods are; also of the agreed one, though it can't be converted. */
  async function ofUnit(unit: unknown) {
    const counted = await countedIn(unit, line, names, attributes)
    const isAgreed = unit === agreed?.unit
    return counted || (isAgreed ? formatNum(readNumber(line[names.mQuantity]) / agreed!.main, 4) : '')
  }
}

/** What a line says of its material alone: where it gets another one, this goes. */
const ofMaterial = (line: Row) => ({
  ...pricedFor(line),
  StockBillEntry_MQuantity: 0,
  StockBillEntry_BatchNo: '',
  StockBillEntry_Place: '',
  StockBillEntry_PlaceNick: '',
  StockBillEntry_Price: 0,
  StockBillEntry_TaxPrice: 0,
  StockBillEntry_CostPrice: 0,
  StockBillEntry_Amount: 0,
})

/** What a receipt's line says of the order, the notice and the inspection by which its material came. */
const ofOrder = Object.fromEntries(
  [
    ...'TrackPurchaseOrder TrackPurchaseOrderEntry StockNotice StockNoticeEntry StockNoticeName'.split(' '),
    ...'InspectionEntry SalesOrderId SalesOrderEntryId SalesOrderName Order OrderEntry'.split(' '),
  ].map((ending) => [`StockBillEntry_${ending}`, '']),
)

/**
 * What changes where a row of the stock is chosen as the material of a line. Goods that leave are taken from where the
 * row says; others go where their material usually lies. What was typed before there was a material stays.
 */
export async function chosenMaterial(line: Row, row: MaterialStockRow, leave: boolean): Promise<Row> {
  const {
    StockBillEntry_Material: old,
    StockBillEntry_Quantity: quantity,
    StockBillEntry_BatchNo: typed,
  } = line
  const place = leave ? takenFrom(row, line) : {}
  if (old === materialId(row)) return place
  if (!old && typed && !place.StockBillEntry_BatchNo)
    Object.assign(place, { StockBillEntry_BatchNo: typed, PlaceDetails: [] })
  const changes = {
    ...lineOfMaterial(row),
    ...(!old && line.StockBillEntry_Stock ? storedIn(line.StockBillEntry_Stock) : {}),
    ...(old ? ofMaterial(line) : {}),
    ...(line.StockBillEntry_TrackPurchaseOrderEntry ? { ...ofOrder, SourceOrderName: '' } : {}),
    ...place,
  }
  // in the new unit it is as many
  const counted =
    quantity || old ? await stockEdit({ ...line, ...changes }, { [names.quantity]: quantity }) : {}
  return { ...changes, ...counted }
}

/**
 * What changes where a line gets a substitute: it is as much, from the same warehouse, and in the same unit where the
 * other one has it, else in its main unit.
 */
export async function substituted(line: Row, material: Partial<MaterialStockRow>): Promise<Row> {
  const { units, ...own } = lineOfMaterial({
    ...material,
    MaterialDefaultStock: line.StockBillEntry_Stock,
  })
  const unit = (units as MaterialUnit[]).find(({ Id }) => Id === line[names.unit])
  const changes = { ...own, ...(unit && unitOf(unit)), ...ofMaterial(line), StockBillEntry_BatchNo: '无' }
  // 3 boxes of 12 are 36 pieces of a material without boxes
  const isMain = !unit && own[names.mUnit] === line[names.mUnit]
  const quantity = (isMain && line[names.mQuantity]) || line[names.quantity]
  return { ...changes, ...(await stockEdit({ ...line, ...changes, units }, { [names.quantity]: quantity })) }
}
