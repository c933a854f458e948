/*
 * Seeds purchase and outsourcing orders, keeps them as documents, and serves their lines with what
 * has come in. For the seeds, `order` picks supplier, date and terms, while `goods` decides on the
 * lines, some of which follow from a purchase application. Those links are what `refuseBought`
 * later checks when an order is added or edited. `purchaseLines` is the common source of the two
 * lists of lines, which differ in their field names and filters.
 */
import dayjs from 'dayjs'
import { books } from '../accounts'
import { day, derived, find, id, listed, page, plainNames, readFilter, refuse, rows, textIn } from '../engine'
import type { Entity, Functions, Row, Search } from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { materialNames, namedLine, nickOf, quantityWorth, tradeLine } from '../logic/lines'
import {
  isApproved,
  isSubmitted,
  lineOf,
  mainQuantity,
  progress,
  refuseFollowed,
  taken,
} from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { refusePaid } from '../logic/settlement'
import { currencies } from './finance'
import { material } from './materials'
import { openNotices } from './notices'
import { refuseSent } from './outsourcingIssues'
import { boughtMaterials } from './purchaseApplies'
import { staff } from './staff'
import { openPurchaseOrders } from './vouchers'

/** Purchase and outsourcing orders are one record; its type tells them apart. */
export const ordinary = '586B22C1-24DF-4557-BD4E-31AC6A7C0C44'
export const outsourcing = '08186ED5-95A1-4F69-991D-6CAF82E63D86'
/**
 * Also fits the rows of `purchaseLines`, which keep the fields of the order's head; 'QryOutSource'
 * filters them with it.
 */
const isOutside = (order: Row) => order.PurchaseOrder_Type === outsourcing

/** What is worked on outside, and what a piece costs there. */
const processed: [code: string, price: number][] = [
  ['BC-0101', 6.5],
  ['CP-1010', 3.2],
  ['BC-0103', 12],
  ['CP-2001', 8.8],
  ['CP-2002', 0.42],
]
/**
 * The worth of a line in money, from which `quantityWorth` derives its quantity.
 */
const amounts = [2400, 18_000, 650, 52_000, 7800]
const statuses = '11500 11500 11500 10000 11500 11100 11500 11500 11400 11500 11300'.split(' ')

/**
 * Everything follows from `i`, so the same book gets the same orders. Suppliers, users, materials
 * and applications must be there first.
 */
function order(book: string, i: number): Row {
  // These are i = 3, 7, 11 and so on, in the parts book alone.
  const isProcessed = book === books.parts && i % 4 === 3
  // one of those who work on goods sells some, too
  const isBoth = i === 22
  // Comparing the test with a boolean works both ways: orders for outside work get suppliers whose
  // remark has 委外, the others those without it. Order 22 is an ordinary one from the first group.
  const suppliers = rows(book, 'Supplier').filter(
    (row) => row.IsEnabled && /委外/.test(row.Remark ?? '') === (isProcessed || isBoth),
  )
  // Has to be a whole number to serve as an index. For outside work 3, 7, 11 become 0, 1, 2, so
  // the suppliers take turns; of the others, an even `i` is halved and an odd one used as it is.
  const turn = isBoth ? 3 : isProcessed ? (i - 3) / 4 : i % 2 ? i : i / 2
  const supplier = suppliers[turn % suppliers.length]!
  // A supplier whose currency isn't found is dealt with in the default currency at a rate of 1.
  const currency = find(book, 'Currency', supplier.Supplier_Currency)
  // every fifth one follows from an application
  const application =
    i % 5 === 1 && !isProcessed
      ? rows(book, 'PurchaseApply').filter((row) => isApproved(row, 'PurchaseApply'))[(i - 1) / 5]
      : undefined
  // An order can't be older than its application, so it is dated one day after it. Here i = 6
  // takes the second approved application; if there is none, it becomes an order like the others.
  // Those go back in time: i = 4 is 1 + 7 = 8 days old.
  const date = application
    ? dayjs(application.PurchaseApply_DateTime).add(1, 'day').format('YYYY-MM-DD 00:00:00')
    : day(-1 - Math.floor(i * 1.8))
  // The first 22 orders run twice through the eleven statuses; the later ones are all approved.
  const status = i < 22 ? statuses[i % statuses.length]! : '11500'
  // Shared by the head and the lines, so that both are reckoned with the same tax rate and
  // currency.
  const terms = {
    taxRate: supplier.Supplier_TaxRate,
    currency: currency?.F_Id ?? currencies.cny,
    exRate: currency?.Currency_ExRate ?? 1,
  }
  // Numbers end in 1 to 3, or in 4 to 6 if made from an application, which keeps the two apart
  // should they fall on one day: i = 6 gives 0004. `supplier.Remark` can be read unchecked for
  // outside work, because those suppliers were chosen by it. In the details `link` is spread last,
  // so its fields win over those of the line.
  return {
    F_Id: id('PurchaseOrder', book, i),
    PurchaseOrder_Name: `${isProcessed ? 'WW' : 'CG'}${date.slice(2, 10).replaceAll('-', '')}${String((i % 3) + (application ? 4 : 1)).padStart(4, '0')}`,
    PurchaseOrder_DateTime: date,
    PurchaseOrder_Type: isProcessed ? outsourcing : ordinary,
    PurchaseOrder_Supplier: supplier.F_Id,
    PurchaseOrder_Currency: terms.currency,
    PurchaseOrder_ExRate: terms.exRate,
    PurchaseOrder_DecimalDigits: 2,
    PurchaseOrder_TaxRate: terms.taxRate,
    PurchaseOrder_Department: find(book, 'User', staff('何志强'))?.User_Department ?? '',
    PurchaseOrder_Employee: staff(i % 3 ? '何志强' : '陈雨'),
    PurchaseOrder_Biller: staff('陈雨'),
    PurchaseOrder_OtsType: isProcessed ? supplier.Remark.replace('委外', '') : '',
    PurchaseOrder_Status: status,
    IsClosed: status === '11500' && i % 13 === 12,
    Create_Time: date.replace('00:00:00', `14:1${i % 10}:00`),
    Remark: i % 7 ? '' : '月底前到货',
    Details: goods(book, i, isProcessed, application).map(({ own, quantity, price, link }, k) => ({
      ...tradeLine('PurchaseOrderEntry', own, quantity, {
        ...terms,
        use: isProcessed ? 'Unit_Sales' : 'Unit_Purchase',
        price,
      }),
      PurchaseOrderEntry_Deadline: dayjs(date)
        .add(7 + (i % 3) * 5, 'day')
        .format('YYYY-MM-DD 00:00:00'),
      PurchaseOrderEntry_BatchNo: (i + k) % 4 ? '' : `R24${400 + i}`,
      PurchaseOrderEntry_AsignName: isProcessed ? `SC-00${1 + (i % 5)}` : '',
      Remark: (i + k) % 6 ? '' : '按图纸 B/1 版，附材质单 & 检验报告',
      Sort: k,
      ...link,
    })),
  }
}

/**
 * `quantity` and `price` are both in the unit that the order uses, for purchases or for sales.
 * Without a `link` the line isn't tied to any application, and spreading it adds nothing.
 */
interface Goods {
  own: Row
  quantity: number
  price: number
  /** the application that they follow from */
  link?: Row
}

/** What an order is over: goods that somebody applied for, that are worked on outside, or others. */
function goods(book: string, i: number, isProcessed: boolean, application?: Row): Goods[] {
  if (application)
    return application.Details.map((line: Row, k: number) => {
      // An application may only name materials that exist, as the price is read from this row.
      const own = find(book, 'Material', line.PurchaseApplyEntry_Material)!
      // With 9 applied for, the first line buys 9 and a later one 5, so that applications with
      // several lines stay partly open.
      const applied = line.PurchaseApplyEntry_Quantity
      return {
        own,
        // of the first line all is bought, of the others a part
        quantity: k ? Math.ceil(applied / 2) : applied,
        price: own.Material_PurchasePrice,
        link: {
          PurchaseOrderEntry_PurchaseApply: application.F_Id,
          PurchaseOrderEntry_PurchaseApplyEntry: line.F_Id,
          PurchaseOrderEntry_PurchaseApplyName: application.PurchaseApply_Name,
          PurchaseOrderEntry_SalesOrderId: line.PurchaseApplyEntry_SalesOrderId,
          PurchaseOrderEntry_SalesOrderName: line.PurchaseApplyEntry_SalesOrderName,
          PurchaseOrderEntry_SalesOrderEntryId: line.PurchaseApplyEntry_SalesOrderEntryId,
        },
      }
    })
  const bought = boughtMaterials(book)
  const boxed = bought.find((row) => row.MaterialUnits.some((unit: Row) => unit.Unit_Conversion === 12))
  // The very first order is over a material with a unit of twelve, so that conversion between
  // units occurs in the data. Where no such material is bought, it falls through to the general
  // case.
  if (!i && boxed) return [{ own: boxed, quantity: 10, price: boxed.Material_PurchasePrice }]
  return Array.from({ length: 1 + (i % 3) }, (_, k) => {
    // The fee belongs to the code beside it and is used for outside work only; for i = 7 the two
    // lines are over BC-0103 at 12 and CP-2001 at 8.8.
    const [code, fee] = processed[(i + k) % processed.length]!
    // For i = 5 the three lines take the materials 5, 9 and 13, starting over at the end of the
    // list.
    const own = isProcessed ? find(book, 'Material', material(code))! : bought[(i + k * 4) % bought.length]!
    const price = isProcessed ? fee : own.Material_PurchasePrice
    // The amount is fixed and the quantity follows, so cheap goods come in large numbers and dear
    // ones in small.
    const amount = amounts[(i + k) % amounts.length]!
    return {
      own,
      quantity: quantityWorth(amount, own, price, isProcessed ? 'Unit_Sales' : 'Unit_Purchase'),
      price,
    }
  })
}

/**
 * For the head of a single order. The rows of `purchaseLines` carry the same names under other
 * fields.
 */
const headNames = (row: Row, book: string): Row => ({
  SupplierNick: nickOf(book, 'Supplier', row.PurchaseOrder_Supplier),
  Employee_Nick: nickOf(book, 'User', row.PurchaseOrder_Employee),
  BillderUserNick: nickOf(book, 'User', row.PurchaseOrder_Biller),
})

/** One row for each order line, with what has come in and what is still to come. */
export const purchaseLines = derived((book): Row[] => {
  // Gathered once, then looked up by line id. A line that nothing has come in for passes undefined
  // to `progress`.
  const received = taken(book, 'received')
  return listed(book, 'PurchaseOrder', { lines: true }).map((row) => {
    const supplier = find(book, 'Supplier', row.PurchaseOrder_Supplier)
    const { done, doneMain, waiting, waitingMain } = progress(
      row,
      'PurchaseOrderEntry',
      received.get(row.PurchaseOrderEntry_Id),
    )
    const department = nickOf(book, 'Department', row.PurchaseOrder_Department)
    // The field names keep their underscores here. 'GetListContainsMaterial' takes them out
    // through `plainNames`, whereas 'QryOutSource' searches them as they are, so a renamed field
    // has to be followed up in both. Several values appear under more than one name for the
    // different lists.
    return {
      ...row,
      ...materialNames(book, 'PurchaseOrderEntry', row),
      Supplier_Nick: supplier?.Supplier_Nick ?? '',
      PurchaseOrder_SupplierName: supplier?.Supplier_Name ?? '',
      PurchaseOrder_SupplierNick: supplier?.Supplier_Nick ?? '',
      PurchaseOrder_EmployeeNick: nickOf(book, 'User', row.PurchaseOrder_Employee),
      PurchaseOrder_BillerNick: nickOf(book, 'User', row.PurchaseOrder_Biller),
      PurchaseOrder_DepartmentId: row.PurchaseOrder_Department,
      PurchaseOrder_DepartmentNick: department,
      PurchaseOrder_OrganizationNick: department,
      PurchaseOrderEntry_AlreadyInPutQuantity: done,
      PurchaseOrderEntry_AlreadyInPutMQuantity: doneMain,
      PurchaseOrderEntry_WaitInPutQuantity: waiting,
      PurchaseOrderEntry_WaitInPutMQuantity: waitingMain,
      StockInQuantity: done,
      PurchaseApplyName: row.PurchaseOrderEntry_PurchaseApplyName ?? '',
      SalesOrderName: row.PurchaseOrderEntry_SalesOrderName ?? '',
      AssignName: row.PurchaseOrderEntry_AsignName ?? '',
      AssignProductName: row.PurchaseOrderEntry_AsignName ?? '',
      MaterialBatchNo: row.PurchaseOrderEntry_BatchNo ?? '',
    }
  })
})

/**
 * Built once because the general search and the material filter must look at the same three
 * fields.
 */
const materialFields = ['Name', 'Nick', 'Specifications'].map((part) => `PurchaseOrderEntryMaterial${part}`)

const lineSearch: Search = {
  search: [
    'PurchaseOrderName',
    'PurchaseOrderSupplierNick',
    'PurchaseOrderEmployeeNick',
    'Remark',
    ...materialFields,
  ],
  filters: {
    // Any other tab passes all rows. A closed order is left out even if goods are still missing,
    // because nothing more is expected of it.
    CurrentTab: (row, tab) =>
      tab !== 'UnReceived' ||
      (String(row.PurchaseOrderStatus) === '11500' &&
        !row.IsClosed &&
        row.PurchaseOrderEntryWaitInPutQuantity > 0),
    PurchaseOrderEntryMaterial: textIn(...materialFields),
    Material_Name: textIn('PurchaseOrderEntryMaterialName'),
    Material_Nick: textIn('PurchaseOrderEntryMaterialNick'),
    Material_Specifications: textIn('PurchaseOrderEntryMaterialSpecifications'),
    PurchaseOrderAttr: textIn('PurchaseOrderEntryAllExtendAttr'),
    PurchaseOrderEntryDepartment: textIn('PurchaseOrderDepartment'),
  },
}

/**
 * Refuses to order what was applied for a second time, or isn't wanted any more. More than that may be bought at once,
 * as in full boxes.
 */
function refuseBought(book: string, order: Row) {
  // A draft claims nothing yet, so it may be saved with any lines; the check comes once it is
  // submitted.
  if (!isSubmitted(order, 'PurchaseOrder')) return
  // Without leaving out the order itself, editing it would count its own lines as a rival. A new
  // order without an id excludes nothing.
  const others = rows(book, 'PurchaseOrder').filter(
    (row) => row.F_Id !== order.F_Id && isSubmitted(row, 'PurchaseOrder'),
  )
  for (const { PurchaseOrderEntry_PurchaseApplyEntry: key } of order.Details ?? []) {
    // For a line without an application both stay undefined, and none of the refusals below
    // applies.
    const [application, applied] = lineOf(book, 'PurchaseApply', key) ?? []
    if (application && !isApproved(application, 'PurchaseApply'))
      refuse(`${application.PurchaseApply_Name} 未审核，不能采购`)
    if (application?.IsClosed || applied?.PurchaseApplyEntry_IsClosed)
      refuse(`${application!.PurchaseApply_Name} 的申请行已关闭，不能采购`)
    // Quantities are taken in the main unit, since the orders and the application may each use
    // another one.
    const rivals = others.flatMap((row) =>
      (row.Details as Row[])
        .filter((line) => line.PurchaseOrderEntry_PurchaseApplyEntry === key)
        .map((line) => ({
          name: row.PurchaseOrder_Name,
          quantity: mainQuantity(line, 'PurchaseOrderEntry'),
        })),
    )
    const bought = rivals.reduce((sum, { quantity }) => sum + quantity, 0)
    // Only what others have ordered counts: of 100 applied for, 60 ordered elsewhere still allow
    // this order any quantity, while 100 refuse it. Asking for `rivals.length` matters for a line
    // of 0, where 0 >= 0 would refuse the first order and leave no rival to name.
    if (applied && rivals.length && bought >= mainQuantity(applied, 'PurchaseApplyEntry'))
      refuse(`${application!.PurchaseApply_Name} 的物料已由 ${rivals.at(-1)!.name} 采购`)
  }
}

const purchaseForm = formWithFlow('930436aa-7eed-4905-bba4-e8b34589fff5', '采购订单', [
  '采购经理审批',
  '周伟',
])

export const entities: Entity[] = [
  asDocument(
    {
      name: 'PurchaseOrder',
      modules: ['PSIBase', 'PSIPurchase'],
      // Ids and numbers are set before the sorting, so they still follow `i`. Dates written year
      // first sort correctly as text, and swapping `a` and `b` puts the newest on top.
      seed: (book) =>
        Array.from({ length: book === books.parts ? 48 : 9 }, (_, i) => order(book, i)).sort((a, b) =>
          b.PurchaseOrder_DateTime.localeCompare(a.PurchaseOrder_DateTime),
        ),
      actions: { GetPurchaseOrderData: { as: 'one' } },
      idParam: 'PurchaseOrderId',
      // A row without `Details` must not gain the field, so the lines are named only where there
      // are some.
      view: (row, book) => ({
        ...headNames(row, book),
        ...(row.Details && {
          Details: row.Details.map((line: Row) => namedLine(book, 'PurchaseOrderEntry', line)),
        }),
      }),
      before(action, row, stored, ask) {
        // An approval can be taken back only while nothing builds on it: no notices or receipts,
        // no materials sent out, no payment. All three look at the stored order.
        if (action === 'RollbackAudit') {
          refuseFollowed(ask.book, stored!, 'toReceive', 'received')
          refuseSent(ask.book, stored!)
          refusePaid(ask.book, 'Payment', stored!)
        }
        // An edit may send only some of the fields. Laying them over the stored ones lets the
        // check see the status, id and lines as they will be; for a new order `stored` adds
        // nothing.
        if (action === 'Add' || action === 'Edit') refuseBought(ask.book, { ...stored, ...row })
      },
    },
    {
      // Title and form are chosen for each row by its type, as both kinds share this entity.
      title: (row) => (isOutside(row) ? '委外订单' : '采购订单'),
      letters: 'CG',
      form: (row) => (isOutside(row) ? '663c8ec6-6f07-46e8-81cf-a77fc8eb3a31' : purchaseForm),
      madeByClient: () => true,
    },
  ),
]

/**
 * In 'GetListContainsMaterial' the tab decides what a row is: a whole order for
 * 'UnPaymentForOrder', otherwise a line. A line without an open notice gets nothing from that
 * spread. The notice fields follow the plain names and replace any that are called the same.
 */
export const functions: Functions = {
  'api/PSIPurchase/PurchaseOrder/GetOrderName': (ask) => ({ PurchaseOrder_Name: nextNumber(ask.book, 'CG') }),
  // to be paid in advance are whole orders
  'api/PSIPurchase/PurchaseOrder/GetListContainsMaterial': (ask) =>
    page(
      ask,
      readFilter(ask.param('keyword')).CurrentTab === 'UnPaymentForOrder'
        ? openPurchaseOrders(ask.book)
        : purchaseLines(ask.book).map((row) => ({
            ...plainNames(row),
            ...openNotices(ask.book).get(row.PurchaseOrderEntry_Id),
            // some lists call them so
            StockBillBillerNick: row.PurchaseOrder_BillerNick,
            StockBillRemark: row.PurchaseOrder_Remark,
          })),
      { ...lineSearch, omits: ['PurchaseOrderType'] },
    ),
  'api/PSIPurchase/PurchaseOrder/QryOutSource': (ask) =>
    page(
      ask,
      purchaseLines(ask.book)
        .filter(isOutside)
        .map((row) => ({
          ...row,
          Material_Name: row.PurchaseOrderEntry_MaterialName,
          Material_Nick: row.PurchaseOrderEntry_MaterialNick,
          Material_Specifications: row.PurchaseOrderEntry_MaterialSpecifications,
          PurchaseOrderEntry_AlradyQuantity: row.PurchaseOrderEntry_AlreadyInPutQuantity,
          PurchaseOrderEntry_WaitQuantity: row.PurchaseOrderEntry_WaitInPutQuantity,
          PurchaseOrderEntry_AssignNameProductName: row.AssignName,
        })),
      {
        search: [
          'PurchaseOrder_Name',
          'Supplier_Nick',
          'Material_Name',
          'Material_Nick',
          'Material_Specifications',
          'PurchaseOrderEntry_BatchNo',
          'Remark',
        ],
      },
    ),
}
