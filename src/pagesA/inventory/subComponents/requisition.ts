/*
 * Turns rows of workshop orders into the lines of a bill that takes materials out, and rows of
 * such bills into the lines of a return. The object is declarative: `from` maps an order row to
 * the head and lines of a new bill, and `returns` does the same for a bill that was booked before.
 * The quantities that `from.adds` leaves on a line, its totals and what its order waits for, are
 * what `counts` later converts into the unit of the stock.
 */
import { kinds } from '@/document/kinds'
import type { StockBillKind } from '@/document/stockBill'
import { unpriced } from '@/document/stockFields'
import { requisition as line } from '@/lines/kinds/otherBill'
import { unitFields } from '@/lines/lineKind'
import { stockEdit } from '@/lines/stockEdit'
import { unitWorth } from '@/lines/unitValues'
import { choose } from '@/selection/pick'
import { getShijian } from '@/utils/dates'
import { formatNum, readNumber } from '@/utils/numbers'
import { placeNames } from '@/utils/places'
import type { Row } from '@/utils/records'
import { unrounded, type MaterialUnit } from '@/utils/units'

const names = unitFields(line)

/** A line may be counted in the unit of the stock: what its order waits for is told in that, too. */
async function counts(line: Row): Promise<Row> {
  // Uses the total, unit and waiting quantity that `from.adds` put on the line, so those fields
  // have to be there before this runs. The line itself stays as it was: the changes are returned.
  const { StockBillEntry_Quantity, AssignProductEntryWaitStockOut: waiting } = line
  const quantity = readNumber(StockBillEntry_Quantity)
  const edited = await stockEdit(line, { StockBillEntry_Quantity })
  // Without a known unit the ratio of the order converts: with 120 as AssignProductEntryMTotal and
  // 10 as AssignProductEntryTotal it is 12, so a quantity of 3 becomes 36. A ratio of 0 or NaN, as
  // from two zero totals, counts as 1.
  const isKnown = (line.units as MaterialUnit[]).some(({ Id }) => Id === line.StockBillEntry_Unit)
  // else as the order has it
  const ratio = readNumber(line.AssignProductEntryMTotal) / readNumber(line.AssignProductEntryTotal) || 1
  // The spread has to come first, as the two fields below replace what `stockEdit` gave. An edited
  // quantity that is empty or 0 falls through to the ratio even if the unit is known.
  return {
    ...edited,
    StockBillEntry_MQuantity:
      (isKnown && edited.StockBillEntry_MQuantity) || formatNum(unrounded(quantity * ratio, quantity)),
    AssignProductEntryWaitStockOut: formatNum(
      readNumber(waiting) * (await unitWorth(line, line.AssignProductEntryUnit, names, {})),
      4,
    ),
  }
}

/** What a bill for materials that a workshop gets for its orders, or gives back, says to `stockBill`. */
export const requisition: StockBillKind = {
  kind: kinds.materialRequisition,
  direction: -1,
  line,
  keeps: ['isPick'],
  // `||` lets an empty name fall through to the next one, so a line shows the name of its order
  // when it has no sales order.
  shows: (line) => ({
    StockBillEntry_SalesOrderName:
      line.StockBillEntry_SalesOrderName || line.SourceOrderName || line.AssignName,
    StockBillEntry_PlaceNick: placeNames(line.PlaceDetails as Row[]),
  }),
  create: ({ UserId }) => ({
    StockBill_DateTime: getShijian(),
    StockBill_Sender: UserId,
    StockBill_Receiver: '',
    StockBill_TrackAssign: '',
  }),
  from: {
    handOff: 'reqData',
    prefix: 'AssignEntry',
    link: 'StockBillEntry_TrackAssignEntry',
    leads: ['StockBill_Department', 'StockBillDepartmentNick'],
    // These two are the fields that `leads` lists, so both places have to change together.
    head: (row) => ({
      StockBill_Department: row.AssignProductDepartmentId,
      StockBillDepartmentNick: row.AssignProductDepartmentNick,
    }),
    // `??` keeps a found quantity of 0: such a line starts with 0, and only a row without
    // AssignEntryInventoryQuantity takes the residue. The waiting quantity is the residue in both
    // cases.
    adds: (row) => ({
      ...unpriced,
      // of a row that was matched with the stock, what was found
      StockBillEntry_Quantity: readNumber(row.AssignEntryInventoryQuantity ?? row.AssignEntryResidueQuantity),
      // the row names that of its order
      StockBillEntry_UnitNick: '',
      StockBillEntry_Process: '',
      StockBillEntry_Project: row.AssignProductProject,
      StockBillEntry_TrackAssign: row.AssignId,
      StockBillEntry_TrackAssignEntry: row.AssignEntryId,
      StockBillEntry_SalesOrderName: row.AssignName,
      SourceOrderName: row.AssignName,
      OrderExtendAttr: row.ExtendAttrStr,
      Remark: row.AssignProductRemark,
      AssignProductEntryMTotal: row.AssignEntryMQuantity,
      AssignProductEntryTotal: row.AssignEntryQuantity,
      AssignProductEntryUnit: row.AssignProductEntryUnit ?? row.AssignEntryMaterialUnit,
      AssignProductEntryWaitStockOut: row.AssignEntryResidueQuantity,
    }),
    counts,
    // An order without Details opens the choice with an empty list.
    choose: ({ Details }) => choose('productionMaterials', { lines: Details ?? [] }),
  },
  returns: {
    title: '退料单',
    line,
    cards: 'inventory/materialOut/materialrequisition',
    sends: { StockBill_Deficit: 1 },
    handOff: 'outData',
    prefix: 'StockBillEntry',
    link: 'StockBillEntry_SourceStockBillEntry',
    // Unlike the head of a new requisition, this one also names the order, which is read from the
    // row of the earlier bill.
    head: (row) => ({
      StockBill_Department: row.StockBillDepartment,
      StockBillDepartmentNick: row.StockBillDepartmentNick,
      StockBill_TrackAssign: row.StockBillEntryOrder,
    }),
    // Each returned line points both to the order entry and to the bill entry it came from; the
    // latter is the field that `link` names.
    adds: (row) => ({
      StockBillEntry_Process: '',
      StockBillEntry_TrackAssign: row.StockBillEntryOrder,
      StockBillEntry_TrackAssignEntry: row.StockBillEntryOrderEntry,
      StockBillEntry_SourceStockBill: row.StockBillId,
      StockBillEntry_SourceStockBillEntry: row.StockBillEntryId,
      StockBillOrderName: row.StockBillName,
      SourceOrderName: row.StockBillEntrySalesOrderName || row.StockBillEntryTrackName,
      Remark: row.StockBillRemark,
      AssignProductEntryUnit: row.StockBillEntryMaterialUnit,
    }),
  },
}
