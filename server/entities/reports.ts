/*
 * Checks work reports when they are saved and serves their lines with everything a list shows.
 * reportEntries is the centre: it joins lines with product, process, shares and what is left for
 * the next step, and both list functions and the view of a single report read from it. The before
 * hook works on the raw document, fills in main quantities, and refuses reports that don't fit the
 * state of production before it ends the work.
 */
import { books } from '../accounts'
import { derived, find, listed, now, page, refuse } from '../engine'
import type { Entity, Functions, Row } from '../engine'
import { asDocument } from '../logic/approval'
import { materialNames, nickOf, rounded } from '../logic/lines'
import { piecesOf, refuseExcess, refuseFollowed, taken } from '../logic/links'
import { endWork } from './assignHours'
import { products } from './assignLines'
import { crafts } from './crafts'
import { workReports } from './reportSeeds'
import { faultsOf } from './workshop'

// Work reports: what was made at the steps of production orders, sent out to suppliers and taken back.

/** The good pieces of a line that the next step can still take, in main units. */
const heldOf = (book: string, line: Row, lineId: string) =>
  rounded(
    Math.max(
      piecesOf(line, line.ReportEntry_Qualified, book) - (taken(book, 'passedOn').get(lineId) ?? 0),
      0,
    ),
    4,
  )

/** A share without quantities stands for its percentage of the line. */
const sharesOf = (line: Row): Row[] =>
  (line.Users ?? []).map((share: Row) => {
    // The quantity alone decides: if it is 0, empty or missing, all three figures are computed
    // anew. For a line of 50, shares of 60 and 40 percent become 30 and 20. The result is a new
    // object, so the stored share stays unchanged.
    if (Number(share.ReportEntryUser_Quantity)) return share
    const part = (field: string) =>
      rounded(
        ((Number(line[`ReportEntry_${field}`]) || 0) * Number(share.ReportEntryUser_Proportion)) / 100,
        4,
      )
    return {
      ...share,
      ReportEntryUser_Quantity: part('Quantity'),
      ReportEntryUser_Qualified: part('Qualified'),
      ReportEntryUser_Scrap: part('Scrap'),
    }
  })

/** A stored report as its page reads it. */
const named = (row: Row, book: string): Row => ({
  IsDelete: !!row.IsClosed,
  Details: row.Details.map((line: Row) => {
    // The step may no longer be found; then the order name stored on the line is used and the
    // other texts are empty.
    const step = crafts(book).find((one) => one.rowId === line.ReportEntry_AssignCraft)
    // The amount left of the previous step is taken as it stands now, and the stored one serves
    // just when that line isn't found.
    const parent = reportEntries(book).find((one) => one.rowId === line.ReportEntry_ParentId)
    return {
      ...line,
      ReportEntry_PlanQuantity: step?.AssignCraft_PlanQuantity ?? 0,
      ReportEntry_AssignName: step?.AssignName ?? line.ReportEntry_AssignName,
      ReportEntry_AssignProductMaterialName: step?.AssignProductMaterialName ?? '',
      ReportEntry_AssignProductMaterialNick: step?.AssignProductMaterialNick ?? '',
      ReportEntry_AssignProductMaterialSpecifications: step?.AssignProductMaterialSpecifications ?? '',
      ReportEntry_ParenHold: parent?.ReportEntry_Hold ?? line.ReportEntry_ParenHold,
    }
  }),
})

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Report',
      modules: ['Manufacture'],
      lines: {
        Details: {
          prefix: 'ReportEntry',
          lines: { Users: { prefix: 'ReportEntryUser' }, Faults: { prefix: 'InspectionDetail' } },
        },
      },
      seed: (book) => (book === books.parts ? workReports(book) : []),
      // A row without Details gets an empty object, since named would fail on mapping them.
      view: (row, book) => (row.Details ? named(row, book) : {}),
      before(action, row, stored, ask) {
        // Approval can't be taken back once later documents build on these lines. This needs the
        // stored report, so it comes before the exit for actions other than Add and Edit.
        if (action === 'RollbackAudit') refuseFollowed(ask.book, stored!, 'inspected', 'passedOn')
        if (action !== 'Add' && action !== 'Edit') return
        // An edit may bring just some fields, so the stored ones fill the gaps. The copy is
        // shallow: the lines are the same objects as in the incoming row, and that is how the main
        // quantity set below reaches it.
        const report: Row = { ...stored, ...row }
        // a refusal names the rest in the line's own unit
        for (const line of report.Details ?? [])
          line.ReportEntry_MQuantity = piecesOf(line, line.ReportEntry_Quantity, ask.book)
        // The status may come as a number or as text, hence the conversion. Reports in other
        // statuses skip these checks.
        if (String(report.Report_Status) === '11500') {
          const made = new Map(products(ask.book).map((one) => [one.rowId, one]))
          for (const line of report.Details ?? []) {
            // A product that isn't found counts as not in production, and the message then uses a
            // general word for it.
            const product = made.get(line.ReportEntry_AssignProduct)
            if (String(product?.AssignProductRun) !== '11300')
              refuse(`${product?.AssignProductName ?? '工单'} 不在生产中，不能汇报`)
          }
          // Needs the main quantities set above. Work is ended after the checks, not before them.
          refuseExcess(ask.book, 'passedOn', report)
          endWork(ask, report)
        }
        // Written to the incoming row because report is a separate object, whose new fields
        // wouldn't reach it. An empty date is replaced as well as a missing one.
        if (!stored) row.Report_DateTime ||= now()
      },
    },
    { title: '工序汇报单', letters: 'HB' },
  ),
]

/** One row for each line of a report, with its order, product and process. */
export const reportEntries = derived((book): Row[] => {
  // Indexed once by id, which saves a search through all products for each line.
  const made = new Map(products(book).map((row) => [row.rowId, row]))
  return listed(book, 'Report', { lines: true }).map((row) => {
    const product = made.get(row.ReportEntry_AssignProduct)
    const process = find(book, 'Process', row.ReportEntry_Process)
    const names = materialNames(book, 'ReportEntry', row)
    const shares = sharesOf(row)
    // Reports stored without a type are given as '1'. Worker names come from the shares if there
    // are any, otherwise from the line's own employee. FaultStr joins the recorded faults with the
    // single one in ReportEntry_Fault, which is looked up among the faults of the process and adds
    // nothing if it isn't there.
    return {
      ...row,
      F_Id: row.ReportEntry_Id,
      ReportEntry_Report: row.Report_Id,
      Report_Type: String(row.Report_Type ?? 1),
      Assign_Name: product?.AssignName ?? '',
      Assign_DateTime: product?.AssignDateTime ?? '',
      AssignProduct_Name: product?.AssignProductName ?? '',
      AssignProductCustomerShort: product?.AssignProductCustomerShort ?? '',
      Customer_Short: product?.AssignProductCustomerShort ?? '',
      AssignProductCraftId: row.ReportEntry_AssignCraft,
      AssignCraft_PushName: '',
      Process_Name: process?.Process_Name ?? '',
      Process_Nick: process?.Process_Nick ?? '',
      Material_Name: names.ReportEntry_MaterialName,
      Material_Nick: names.ReportEntry_MaterialNick,
      ReportEntry_Hold: heldOf(book, row, row.ReportEntry_Id),
      ReportEntry_Hours: Number(row.ReportEntry_Stime) || 0,
      ReportEntry_StationNick: nickOf(book, 'Station', row.ReportEntry_Station),
      Report_Origin: '手机',
      Supplier_Nick: nickOf(book, 'Supplier', row.ReportEntry_Supplier),
      Employee_Nick: shares.length
        ? shares
            .map(
              (share) => share.ReportEntryUser_Nick ?? nickOf(book, 'User', share.ReportEntryUser_Employee),
            )
            .join(',')
        : nickOf(book, 'User', row.ReportEntry_Employee),
      FaultStr: [
        ...(row.Faults ?? []).map((fault: Row) => fault.InspectionDetail_FaultNick),
        // a tablet names a single one
        ...faultsOf(process).flatMap(({ value, label }) => (value === row.ReportEntry_Fault ? label : [])),
      ].join('、'),
      ParentReportEntry_BatchNo: row.ReportEntry_ParentBatchNo ?? '',
      Users: shares,
    }
  })
})

export const functions: Functions = {
  'api/Manufacture/ReportEntry/GetList': (ask) =>
    page(ask, reportEntries(ask.book), {
      search: [
        'Assign_Name',
        'AssignProduct_Name',
        'Material_Name',
        'Material_Nick',
        'Report_Name',
        'ReportEntry_BatchNo',
      ],
      filters: {
        // Without the flag all lines pass. With it, a line needs something left and a report in
        // status 11500.
        HasHold: (row, only) => !only || (row.ReportEntry_Hold > 0 && String(row.Report_Status) === '11500'),
      },
    }),
  'api/Manufacture/ReportEntry/GetListByAssignId'(ask) {
    // Missing search data is read as an empty object, so no ids are given and the answer is an
    // empty list rather than all lines.
    const { AssignIds = [] } = JSON.parse(ask.param('SearchData') || '{}')
    return reportEntries(ask.book).filter((row) => AssignIds.includes(row.ReportEntry_Assign))
  },
}
