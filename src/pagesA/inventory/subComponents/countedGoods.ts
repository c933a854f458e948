/*
 * Turns the lines of a count bill into records that can be edited, and edited records back into
 * what is sent. `loaded` passes what was read through `storedLines`, which joins each line with
 * its material and warehouse. `check` and `body` both use `sentLine`, so the search for duplicates
 * compares the same warehouses and batches that are sent. What the card shows as surplus or
 * shortage comes from `differenceOf`, as do the quantities and amounts of `sentLine`.
 */
import { baseList } from '@/api/lists'
import { $api } from '@/api/modules'
import type { Part } from '@/api/part'
import {
  batchesOf,
  differenceOf,
  unitOf,
  warehouseId,
  type CountLine,
} from '@/component/select-specifications/countLine'
import type { Card } from '@/component/info-card/card'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { belowZero } from '@/lines/lineFault'
import { currentUser } from '@/session/currentUser'
import { getShijian } from '@/utils/dates'
import { floatSub, valueText } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { overlays } from './bill'
import { countedLine, countedTwice, differing } from './countBill'

/** A count bill whose lines are materials by warehouse and batch, each with what was counted of it. */
export const countedGoods: DocumentOptions = {
  kind: kinds.count,
  waiting: overlays,
  // A function, so that the time and the user are read for each new bill and not once when the
  // module loads.
  create: () => ({
    StockBill_DateTime: getShijian(),
    StockBill_Direction: 1,
    StockBill_Department: '',
    StockBill_Biller: currentUser().UserId ?? null,
    StockBill_Receiver: currentUser().UserId ?? null,
    StockBill_Type: kinds.count.type,
    Details: [],
  }),
  loaded: async (bill, _before, part) => ({ ...bill, Details: await storedLines(bill.Details ?? [], part) }),
  line: countedLine,
  // The first fault found is returned. A bill with an `F_Id` may have no lines, a new one may not.
  // Duplicates are looked for only on submitting, so a draft can be saved with them.
  check({ F_Id, Details }: DocumentRecord, submit) {
    const lines = (Details ?? []) as CountLine[]
    if (!F_Id && !lines.length) return '请选择物料'
    const fault = lines.map(({ num }) => belowZero(num, '实盘数量')).find(Boolean)
    // The lines are compared as they would be sent: one without a batch and one with '无' in the
    // same warehouse count as the same goods.
    return fault ?? (submit ? countedTwice(lines.map(sentLine)) : undefined)
  },
  body: (bill) => ({ ...bill, Details: bill.Details?.map((line) => sentLine(line as CountLine)) }),
}

/** The line of a material that was chosen and counted. */
export const newLine = (row: CountLine): CountLine => ({
  ...row,
  F_Id: '',
  StockBillEntry_Material: row.value,
  StockBillEntry_Specifications: row.MaterialSpecifications,
  StockBillEntry_Unit: row.MaterialMeasure,
  StockBillEntry_TaxRate: row.StockBillEntry_TaxRate ?? 0,
  StockBillEntry_Tax: 0,
  Sort: 0,
})

/** Lines as they are stored say nothing of the stock from which another warehouse or batch can be chosen. */
async function storedLines(lines: Row[], part: Part): Promise<CountLine[]> {
  // A material that stands on several lines is asked for once.
  const Materials = [...new Set(lines.map((line) => line.StockBillEntry_Material))]
  if (!Materials.length) return []
  const expanded = { ExpandBatchNo: true, ExpandStock: true, ExpandSKU: true }
  const [{ list }, warehouses] = await Promise.all([
    part('物料资料', $api.material.getMaterialByKeyword({ Materials }, expanded), { list: [] }),
    part('仓库', baseList('stockList'), []),
  ])
  return lines.map((line) => {
    // Undefined if the server didn't return the material. Spreading it then adds nothing, and
    // `cangIndex` below becomes -1.
    const material = list.find(({ value }) => value === line.StockBillEntry_Material) as CountLine
    const warehouse = warehouses.find(({ value }) => value === line.StockBillEntry_Stock)
    // The counted number isn't taken from the stored line but worked out again: books of 10 and a
    // difference of -2 give 8. Subtracting the negated difference adds the two with `floatSub`.
    const counted = {
      // what both have, such as a remark, is the line's own
      ...material,
      ...line,
      stored: line,
      yewulist: [],
      num: floatSub(line.StockBillEntry_Inventory, -Number(line.StockBillEntry_Quantity ?? 0)),
      MaterialQuantity1: Number(line.StockBillEntry_Inventory ?? 0),
      cangkuObj: warehouse,
      cangkuName: warehouse?.label ?? '',
      cangIndex: material?.StockArr?.findIndex(({ value }) => value === warehouse?.value) ?? -1,
    }
    // Needs `counted` to be complete, since the batches are looked up from the joined record. The
    // last one with the line's number is taken, and -1 means that none has it.
    const batch = batchesOf(counted).findLastIndex(({ BatchNo }) => BatchNo === line.StockBillEntry_BatchNo)
    return { ...counted, pinhaoIndex: batch }
  })
}

/**
 * The order of the spreads matters: the line comes first, then the figures that follow from its
 * difference, then the fields set here, each replacing what the line had. The warehouse is read
 * from `cangkuObj`, so one that was chosen after loading replaces the stored one.
 */
function sentLine(line: CountLine): Row {
  // Passed on as a number even where the line has none, because `differing` would otherwise fall
  // back to the line's own `StockBillEntry_Price`. A difference of -2 at a price of 5 makes all
  // four amounts -10.
  const price = line.StockBillEntry_OriPrice ?? 0
  return {
    ...line,
    stored: undefined,
    ...differing(line, differenceOf(line), price),
    StockBillEntry_Inventory: line.MaterialQuantity1,
    StockBillEntry_NowQuantity: Number(line.num),
    StockBillEntry_Stock: warehouseId(line.cangkuObj),
    StockBillEntry_BatchNo: line.StockBillEntry_BatchNo || '无',
    StockBillEntry_AllExtendAttr: line.StockBillEntry_AllExtendAttr || JSON.stringify(line.ExtendAttr ?? []),
    StockBillEntry_ExRate: 1,
    StockBillEntry_Price: price,
    StockBillEntry_TaxPrice: price,
    StockBillEntry_OriTax: 0,
    StockBillEntry_OriTaxPrice: 0,
  }
}

/**
 * An available quantity of 0 is kept. Only where it is null or undefined is it worked out, such as
 * 10 in stock less 3 occupied, which is 7.
 */
const available = ({ MaterialAvailable, MaterialQuantity, MaterialOccupy }: Row) =>
  MaterialAvailable ?? floatSub(MaterialQuantity, MaterialOccupy)

/** How a line looks. */
export const materialItem: Card = {
  title: [
    { field: ['MaterialName', 'label', 'MaterialSpecifications'] },
    { text: ({ ExtendAttr }) => JSON.stringify(ExtendAttr ?? []), chips: true },
  ],
  cells: [
    { caption: '批号', field: 'StockBillEntry_BatchNo' },
    { caption: '当前库存', text: (line) => `${valueText(available(line))} ${unitOf(line as CountLine)}` },
    { caption: '盘点数量', field: 'num', empty: '0' },
    result('盘盈', (difference) => difference > 0),
    result('盘亏', (difference) => difference <= 0),
  ],
}

/**
 * Makes a cell that appears only while its condition holds. The two conditions above exclude each
 * other: 3 appears under 盘盈, while -2 and also 0 appear under 盘亏.
 */
function result(caption: string, holds: (difference: number) => boolean) {
  const difference = (line: Row) => differenceOf(line as CountLine)
  return {
    caption,
    text: (line: Row) => valueText(difference(line)),
    shown: (line: Row) => holds(difference(line)),
  }
}
