/*
 * Builds plain objects for posting and sends nothing itself. Both paths take the material, unit,
 * batch and attributes of a row from `stockFields` and the common part of a bill from `head`. A
 * count yields one line per row, holding the signed difference; a move yields two, which are made
 * only when `transferBill` runs. Spread order matters throughout, because later fields replace
 * those of the row and the defaults.
 */
import { baseCurrency } from '@/config/currencies'
import type { currentUser } from '@/session/currentUser'
import type { SelectItem, Warehouse } from '@/store'
import { addDays } from '@/utils/dates'
import type { FamilyEntry } from '@/utils/attributes'
import { floatMul, floatSub, valueText } from '@/utils/numbers'
import type { Row } from '@/utils/records'

// What is posted when stock is counted or moved: a row becomes a `countLine` or a `moveEntry`, and those become a
// `countBill` or a `transferBill`, both of which are booked as approved.

/** What lies in one place of one batch, and of whatever else sets a material's stock apart. */
export interface StockRow extends Row {
  /**
   * Identifies the row in its list; `bothLines` replaces it with a random one on each line.
   */
  rowId: string
  MaterialId: string
  MaterialFamily?: string | null
  /**
   * Days that are added to the date of production to get the expiry.
   */
  MaterialExpiration?: number | null
  InventoryStockId: string
  /**
   * Null, undefined and an empty string alike mean that the goods lie in no place.
   */
  InventoryPlaceId?: string | null
  InventoryQuantity?: number | null
  /**
   * Without a price the amount of a count is null, not 0.
   */
  InventoryPrice?: number | null
}

export interface CountLine extends StockRow {
  StockBillEntry_NowQuantity: number
  /** What was found more than the books have. */
  StockBillEntry_Quantity: number
}

/** How much goes where. A warehouse without places has no list of them. */
export interface Move {
  /**
   * Given as a positive number; `bothLines` makes it negative for the arriving line.
   */
  quantity: number
  warehouse: Warehouse
  place?: SelectItem
}

export interface MoveEntry extends StockRow {
  TransferInQuantity: number
  /** The warehouse to which it goes, and the place there. */
  StockBillEntry_StockIn: string
  StockBillEntry_StockNick: string
  /**
   * Empty if the target has no place, which leaves the arriving line without place details.
   */
  StockBillEntryPlaceDetail_PlaceId: string
  StockBillEntryPlaceDetail_Name: string
}

/**
 * With 12 counted, 10 in the books and a price of 2.5, the difference is 2 and the amount 5; with
 * 8 counted they are -2 and -5. `stockFields` must be spread before these, as it brings an amount
 * of 0 and an empty PlaceDetails.
 */
export function countLine(row: StockRow, attributes: readonly FamilyEntry[], counted: number): CountLine {
  const difference = floatSub(counted, row.InventoryQuantity)
  const { InventoryPrice: price } = row
  return {
    ...row,
    ...stockFields(row, attributes),
    StockBillEntry_NowQuantity: counted,
    StockBillEntry_Quantity: difference,
    StockBillEntry_MQuantity: difference,
    StockBillEntry_Amount: price == null ? null : floatMul(difference, price),
    PlaceDetails: placed(row.InventoryPlaceId, difference),
  }
}

/**
 * An entry is still one record holding both ends: the source in the Inventory fields, the target
 * in StockBillEntry_StockIn and the place detail fields. The mode 'IN' and the empty PlaceDetails
 * are provisional, since `bothLines` sets them for each line. `transferred` is declared below,
 * which works because it is read only when this is called.
 */
export const moveEntry = (
  row: StockRow,
  attributes: readonly FamilyEntry[],
  { quantity, warehouse, place }: Move,
): MoveEntry => ({
  ...row,
  ...stockFields(row, attributes, transferred),
  TransferInQuantity: quantity,
  StockBillEntry_StockIn: warehouse.value,
  StockBillEntry_StockNick: warehouse.label,
  TransferInQuantityDisabled: warehouse.EnablePlace ?? false,
  PlaceList: warehouse.PlaceList ?? [],
  StockBillEntryPlaceDetail_PlaceId: place?.value ?? '',
  StockBillEntryPlaceDetail_Name: place?.label ?? '',
  StockBillEntry_InDate: addDays(row.Inventory_MFG || row.MFG, 0),
  StockBillEntry_TransferMode: 'IN',
  value: row.MaterialId,
})

/** The category that the attributes of a transfer have, whatever their family. */
const transferred = '1e6bd006-031c-4336-b12d-ffe43ee6fcd5'

/**
 * The value of an attribute is the column of the row whose name is the attribute's `rowId`.
 * Without `category` each attribute has its family as its category.
 */
function stockFields(row: StockRow, attributes: readonly FamilyEntry[], category?: string) {
  const ExtendAttr = attributes.map((entry) => ({
    OrderExtendAttr_CalcInventory: entry.FamilyEntryPropertyIsInventory,
    OrderExtendAttr_Category: category ?? entry.FamilyId,
    OrderExtendAttr_Format: entry.FamilyEntryDataType,
    OrderExtendAttr_Material: row.MaterialId,
    OrderExtendAttr_Name: entry.FamilyEntryNick,
    OrderExtendAttr_Order: '',
    OrderExtendAttr_Organization: null,
    OrderExtendAttr_PId: entry.rowId,
    OrderExtendAttr_RealValue: row[entry.rowId],
    OrderExtendAttr_Value: row[entry.rowId],
    OrderExtendAttr_SKU: null,
    OrderExtendAttr_Type: entry.FamilyEntryPropertyType,
    OrderExtendAttr_Width: 100,
  }))
  // Both units are that of the stock, which is why callers may set the same number as Quantity and
  // MQuantity. The attributes are given twice, as a list and as JSON text, and both come from the
  // same array.
  return {
    StockBillEntry_Material: row.MaterialId,
    StockBillEntry_MaterialName: row.MaterialName,
    StockBillEntry_Specifications: row.MaterialSpecifications,
    StockBillEntry_Unit: row.InventoryUnit,
    StockBillEntry_MUnit: row.InventoryUnit,
    StockBillEntry_Stock: row.InventoryStockId,
    StockBillEntry_Inventory: row.InventoryQuantity,
    StockBillEntry_BatchNo: row.InventoryBatchNo,
    StockBillEntry_Price: row.InventoryPrice ?? '',
    StockBillEntry_Amount: 0,
    PlaceDetails: [],
    ExtendAttr,
    StockBillEntry_AllExtendAttr: JSON.stringify(ExtendAttr),
  }
}

/**
 * The quantity keeps its sign, so a shortage or an arrival shows a negative one here too.
 */
const placed = (place: string | null | undefined, quantity: number) =>
  place
    ? [
        {
          StockBillEntryPlaceDetail_PlaceId: place,
          StockBillEntryPlaceDetail_Quantity: quantity,
          StockBillEntryPlaceDetail_MQuantity: quantity,
        },
      ]
    : []

/** A difference as people read it: more than the books has a plus. */
export const signed = (difference: number) => `${difference > 0 ? '+' : ''}${valueText(difference)}`

/** Who makes a bill, and when. */
export interface BillHead {
  number: string
  time: string
  user: ReturnType<typeof currentUser>
}

const head = ({ number, time, user }: BillHead) => ({
  StockBill_Name: number,
  StockBill_DateTime: time,
  StockBill_Currency: baseCurrency,
  StockBill_Status: '11500',
  StockBill_Biller: user.UserId,
  StockBill_Receiver: user.UserId,
  StockBill_Department: user.UserDepartmentId ?? null,
})

/**
 * The direction stays 1 even for a shortage: the sign is in the quantity of each line. Here the
 * sender is the department, while `head` names the user as receiver.
 */
export const countBill = (made: BillHead, lines: readonly CountLine[]) => ({
  ...head(made),
  StockBill_Type: '600200',
  StockBill_Direction: 1,
  StockBill_Employee: made.user.UserId,
  StockBill_Sender: made.user.UserDepartmentId ?? null,
  StockBill_SenderNick: made.user.UserDepartment ?? null,
  StockBill_DepartmentNick: made.user.UserDepartment ?? null,
  Details: lines,
})

/**
 * `flatMap` passes the position of an entry as `i`, and the two lines of an entry stay next to
 * each other: two entries give out, in, out, in.
 */
export const transferBill = (made: BillHead, entries: readonly MoveEntry[]) => ({
  ...head(made),
  StockBill_Type: '700100',
  StockBill_Direction: -1,
  StockBill_TransferMode: '同价调拨',
  StockBill_ExRate: 1,
  Details: entries.flatMap(bothLines),
})

/** The line by which goods leave, and the one by which they arrive: its quantity is negative. */
function bothLines(entry: MoveEntry, i: number): Row[] {
  const {
    TransferInQuantity: quantity,
    StockBillEntry_StockIn: target,
    StockBillEntryPlaceDetail_PlaceId: place,
  } = entry
  // Produced on 2024-01-10 and keeping 30 days gives 2024-02-09. A material without such a period
  // adds 0 days.
  const Expiration = addDays(entry.StockBillEntry_InDate, entry.MaterialExpiration ?? 0)
  // The zeros have to follow the entry, as they wipe the price that `stockFields` copied.
  // StockBillEntry_TransferRowId is drawn once here, so both lines share it and can be matched;
  // drawn inside `line`, it would differ.
  const shared = {
    ...entry,
    ...Object.fromEntries(withoutPrice.map((field) => [field, 0])),
    Sort: i,
    index: i + 1,
    StockBillEntry_TransferRowId: Math.random(),
    StockBillEntry_Inventory: entry.InventoryQuantity ?? 0,
    StockBillEntry_ExRate: 1,
    TransferInStock: target,
    TransferInPlaceDetails: place
      ? [
          {
            TransferInPlaceDetail_PlaceId: place,
            TransferInPlaceDetail_Quantity: quantity,
            TransferInPlaceDetail_MQuantity: quantity,
          },
        ]
      : [],
    Expiration,
    StockBillEntry_Expiration: entry.Exp || Expiration,
  }
  // F_Id and rowId are drawn per line, so the two lines stay distinct. Stock, quantity and places
  // come after `shared` to replace those of the entry.
  const line = (mode: 'OUT' | 'IN', stock: unknown, from: string | null | undefined, moved: number) =>
    withoutNulls({
      ...shared,
      F_Id: Math.random(),
      rowId: Math.random(),
      StockBillEntry_TransferMode: mode,
      StockBillEntry_Stock: stock,
      StockBillEntry_Quantity: moved,
      StockBillEntry_MQuantity: moved,
      PlaceDetails: placed(from, moved),
    })
  // Moving 5 gives 5 at the source and -5 at the target, in a bill whose direction is -1.
  return [
    line('OUT', entry.InventoryStockId, entry.InventoryPlaceId, quantity),
    line('IN', target, place, -quantity),
  ]
}

/**
 * The first names get the prefix, as in StockBillEntry_TaxRate; the last two are whole names
 * without it.
 */
const withoutPrice = [
  ...'Price TaxRate TaxPrice Total Amount OriAmount OriPrice OriTax OriTaxPrice OriTotal'
    .split(' ')
    .map((name) => `StockBillEntry_${name}`),
  'TransferInOriPrice',
  'TransferInOriAmount',
]

/**
 * Only the fields of the line itself are changed: undefined stays, and so does a null inside a
 * list such as ExtendAttr.
 */
const withoutNulls = (line: Row): Row =>
  Object.fromEntries(Object.entries(line).map(([name, value]) => [name, value === null ? '' : value]))
