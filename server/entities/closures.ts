/*
 * Handles completion reports from their entry to the lists that tell what became of the pieces. A
 * report belongs to one product of a production order, and its good pieces are used up by storing
 * and by rejection at inspection. These quantities aren't kept in the report but are read from the
 * links that other documents have to it. Both the warehouse's list and the list of reports get the
 * remainder from waitingOf, so they agree.
 */
import { books } from '../accounts'
import { act, day, derived, find, id, now, page, refuse, rows, textIn } from '../engine'
import type { Ask, Entity, Functions, Row } from '../engine'
import { asDocument } from '../logic/approval'
import { nickOf, rounded } from '../logic/lines'
import { goodPieces, isApproved, refuseFollowed, taken } from '../logic/links'
import { products } from './assignLines'
import { staff } from './staff'

// Completion reports: what workshops have made of a product, and what of it still waits for the warehouse.

/** The product's task number, pieces made, scrap among them, the day, and what is special. */
type Report = [task: string, made: number, scrap: number, day: number, own?: Row]
/**
 * The pieces made include the scrap: 30 with 2 scrap leaves 28 good ones. Two of the twelve
 * reports in the first series fall on each day.
 */
const seeds: Report[] = [
  ['SC-001-1', 12, 0, -1, { Closure_Status: '10000' }],
  ['SC-001-1', 30, 2, -1],
  ['SC-001-1', 50, 0, -1],
  ['SC-002-1', 6, 0, -1, { Closure_Stock: '', Closure_StockFullName: '成品仓' }],
  ['SC-005-1', 20, 0, -2, { Remark: '其余等轮子到货 & 装配' }],
  // nine boxes a shift
  ...Array.from({ length: 12 }, (_, i): Report => ['SC-004-1', 108, i % 4 ? 0 : 12, -2 - Math.floor(i / 2)]),
  ...Array.from({ length: 8 }, (_, i): Report => ['SC-006-1', 6000, i % 3 ? 0 : 40, -5 - i]),
  ['SC-031-1', 96, 0, -32],
]

function report(book: string, [task, made, scrap, offset, own]: Report, i: number): Row {
  // A product is a child of its order, so both are searched as a pair. Each seeded task number
  // must exist among the orders, or taking the pair apart fails.
  const [assign, product] = rows(book, 'Assign')
    .flatMap((row) => row.Children.map((one: Row) => [row, one] as const))
    .find(([, one]) => one.AssignProduct_Name === task)!
  const material = find(book, 'Material', product.AssignProduct_Material)
  const worker = ['孙大勇', '刘春花', '罗秀英'][i % 3]!
  // Numbers count down from WG-090, since the seeds begin with the newest. The special fields come
  // last so that they can replace any of the others, even with an empty warehouse.
  return {
    F_Id: id('Closure', i),
    Closure_Name: `WG-${String(90 - i).padStart(3, '0')}`,
    Closure_Status: '11500',
    Closure_Type: 1,
    Closure_Assign: assign.F_Id,
    Closure_AssignProduct: product.F_Id,
    Closure_AssignProductId: product.F_Id,
    Closure_AssignTitle: [
      assign.Assign_Name,
      material?.Material_Name,
      material?.Material_Nick,
      material?.Material_Specifications,
    ].join(' '),
    Closure_AssignProductQuantity: product.AssignProduct_Quantity,
    Closure_MQuantity: made,
    Closure_MQualified: made - scrap,
    Closure_MScrap: scrap,
    Closure_BatchNo: product.AssignProduct_BatchNo,
    Closure_Stock: product.AssignProduct_Stock,
    Closure_Operator: worker,
    Closure_Biller: staff(worker),
    Closure_StartDateTime: day(offset, '08:00:00'),
    Closure_CompleteDateTime: day(offset, '16:30:00'),
    Closure_DateTime: day(offset, '16:35:00'),
    Closure_WorkHours: 8.5,
    Create_Time: day(offset, '16:35:00'),
    Remark: '',
    ...own,
  }
}

/** The good pieces of a report that aren't in stock yet, but for those that an inspection rejected. */
export function waitingOf(book: string, report: Row | undefined): number {
  // Sums are kept by the id of the report; one that nothing refers to has no entry and counts as
  // 0.
  const gone = (name: 'storedReport' | 'rejected') => taken(book, name).get(report?.F_Id) ?? 0
  // With 28 good pieces, 10 stored and 3 rejected, 15 wait. It never goes below 0, even if more
  // was stored than reported. The status isn't looked at here, so callers check the approval
  // themselves.
  return Math.max(rounded(goodPieces(report ?? {}) - gone('storedReport') - gone('rejected'), 4), 0)
}

/** One row for each approved report of which pieces wait for the warehouse. */
export const waitingProducts = derived((book): Row[] => {
  const stored = taken(book, 'storedReport')
  const made = new Map(products(book).map((row) => [row.rowId, row]))
  return rows(book, 'Closure').flatMap((row) => {
    const product = made.get(row.Closure_AssignProduct)
    const waiting = waitingOf(book, row)
    // Reports without a known product, not approved or with nothing left give no row.
    if (!product || !isApproved(row, 'Closure') || waiting <= 0) return []
    // A warehouse given by its full name wins and leaves the id empty. Otherwise the report's own
    // warehouse counts, and then that of the product.
    const stock = row.Closure_StockFullName ? '' : row.Closure_Stock || product.AssignProductStock
    const nick = row.Closure_StockFullName ?? nickOf(book, 'Stock', stock)
    // The report's id must come after the spread, because the product brings a rowId of its own
    // and may have several reports. The first quantity is turned from main units into units of the
    // order: if 10 boxes are 120 pieces, 24 waiting pieces are 2 boxes. Two zero quantities would
    // give NaN, which becomes 0.
    return {
      ...product,
      rowId: row.F_Id,
      F_Id: row.F_Id,
      AssignMaterialWaitInPutQuantity: rounded(
        (waiting * product.AssignProductQuantity) / product.AssignProductMQuantity || 0,
        4,
      ),
      AssignMaterialWaitInPutMQuantity: waiting,
      AssignMaterialInPutMQuantity: stored.get(row.F_Id) ?? 0,
      AssignProductClosureName: row.Closure_Name,
      AssignProductInspectionName: '',
      InspectionEntry_Id: '',
      Closure_Id: row.F_Id,
      Closure_Quantity: goodPieces(row),
      Closure_BatchNo: row.Closure_BatchNo ?? '',
      Closure_Stock: stock,
      Closure_StockNick: nick,
      Closure_StockFullName: nick,
    }
  })
})

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Closure',
      modules: ['Manufacture', 'PSIBase'],
      seed: (book) => (book === books.parts ? seeds.map((own, i) => report(book, own, i)) : []),
      view(row, book) {
        const product = products(book).find((one) => one.rowId === row.Closure_AssignProduct)
        return {
          Closure_AssignProductMaterialUnit: product?.AssignProductMaterialUnitNick ?? '',
          Closure_AssignProductMaterialMUnit: product?.AssignProductMaterialMUnitNick ?? '',
        }
      },
      before(action, row, stored, ask) {
        // Approval can't be taken back while stored goods or inspections build on the report.
        if (action === 'RollbackAudit') refuseFollowed(ask.book, stored!, 'storedReport', 'inspected')
        if (action !== 'Add' && action !== 'Edit') return
        // An edit may send only some of the fields, so the check needs the stored ones beneath
        // them.
        const whole = { ...stored, ...row }
        const product = products(ask.book).find((one) => one.rowId === whole.Closure_AssignProduct)
        // Reports that aren't approved yet pass in any state of the product. An unknown product is
        // refused like one that isn't running, under the general word 工单.
        if (isApproved(whole, 'Closure') && String(product?.AssignProductRun) !== '11300')
          refuse(`${product?.AssignProductName ?? '工单'} 不在生产中，不能完工汇报`)
        // The number is tested and the date filled in for new reports only.
        if (stored) return
        if (rows(ask.book, 'Closure').some((one) => one.Closure_Name === row.Closure_Name))
          refuse(`汇报单号 ${row.Closure_Name} 已存在`)
        // An empty text is replaced too, not just a missing value.
        row.Closure_DateTime ||= now()
      },
    },
    { title: '完工汇报', letters: 'WG' },
  ),
]

/** The reports as their list shows them. */
const listedReports = derived((book): Row[] => {
  const made = new Map(products(book).map((row) => [row.rowId, row]))
  // Storing and inspection are separate sums: pieces that were inspected may still wait for the
  // warehouse, and the other way round.
  const [stored, inspected] = [taken(book, 'storedReport'), taken(book, 'inspected')]
  return rows(book, 'Closure').map((row) => {
    const product = made.get(row.Closure_AssignProduct)
    // Before approval nothing waits, neither for the warehouse nor for inspection, so both
    // quantities are shown as 0.
    const isCounted = isApproved(row, 'Closure')
    const seen = inspected.get(row.F_Id) ?? 0
    return {
      F_Id: row.F_Id,
      ClosureId: row.F_Id,
      ClosureName: row.Closure_Name,
      ClosureStatus: row.Closure_Status,
      ClosureDateTime: row.Closure_DateTime,
      ClosureCustomerShort: product?.AssignProductCustomerShort ?? '',
      ClosureAssignName: product?.AssignName ?? '',
      ClosureAssignProductMaterialName: product?.AssignProductMaterialName ?? '',
      ClosureAssignProductMaterialNick: product?.AssignProductMaterialNick ?? '',
      ClosureAssignProductMaterialSpecifications: product?.AssignProductMaterialSpecifications ?? '',
      // stands beside quantities in main units
      ClosureAssignProductMaterialUnit: product?.AssignProductMaterialMUnitNick ?? '',
      ClosureAssignProductMaterialMUnit: product?.AssignProductMaterialMUnitNick ?? '',
      ClosureMQualified: goodPieces(row),
      ClosureMScrap: Number(row.Closure_MScrap) || 0,
      ClosureWorkHours: row.Closure_WorkHours,
      ClosureCompleteDateTime: row.Closure_CompleteDateTime,
      ClosureInStock: stored.get(row.F_Id) ?? 0,
      ClosureUnInStock: isCounted ? waitingOf(book, row) : 0,
      ClosureInspectionQuantity: seen,
      ClosureWaitMQuantity: isCounted ? rounded(goodPieces(row) - seen, 4) : 0,
      ClosureOperator: row.Closure_Operator ?? '',
      ClosureBiller: row.Closure_Biller,
      ClosureRemark: row.Remark ?? '',
    }
  })
})

/** The report's page sends a list of one. */
const only = (ask: Ask): Row => (Array.isArray(ask.body) ? ask.body[0] : undefined) ?? refuse('缺少汇报数据')

/**
 * Despite their names, the two Multi functions pass on just the first report of the list, and
 * refuse an empty one.
 */
export const functions: Functions = {
  'api/Manufacture/Closure/GetListBySearchKey': (ask) =>
    page(ask, listedReports(ask.book), {
      filters: {
        ClosureAssignMaterial: textIn(
          'ClosureAssignProductMaterialName',
          'ClosureAssignProductMaterialNick',
          'ClosureAssignProductMaterialSpecifications',
        ),
      },
    }),
  'api/Manufacture/Closure/MultiAdd': (ask) => act(ask, 'Closure', 'Add', only(ask)),
  'api/Manufacture/Closure/MultiEdit': (ask) => act(ask, 'Closure', 'Edit', only(ask)),
}
