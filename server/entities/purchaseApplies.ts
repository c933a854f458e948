/*
 * Seeds purchase applications, keeps them as documents with an approval flow, and lists, closes
 * and reopens their lines. How much of a line was bought is worked out from the 'bought' links on
 * reading, both in `view` and in `appliedLines`. That a line is closed is stored on the line
 * itself by `setClosed`. `isWaiting` brings the two together for the tab of lines still to be
 * bought.
 */
import { books } from '../accounts'
import { day, find, id, listed, page, plainNames, refuse, rows, textIn } from '../engine'
import type { Ask, Entity, Functions, Row } from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { allBut } from '../logic/columns'
import { materialLine, materialNames, nickOf, quantityWorth } from '../logic/lines'
import { isApproved, progress, refuseFollowed, taken } from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { staff } from './staff'

/**
 * Eight statuses run against five reasons and five amounts, so the combinations shift: application
 * 9 has the second status and the fifth reason.
 */
const statuses = '11500 10000 11500 11100 11500 11500 11400 11500'.split(' ')
const reasons = ['生产备料', '安全库存不足', '东海泵业急单', '样品试制 & 打样', '季度常备料（100% 补足）']
/**
 * Sums of money, which `quantityWorth` turns into quantities by the price of the material.
 */
const amounts = [9500, 1200, 30_000, 480, 4200]

/** What a company buys. */
export const boughtMaterials = (book: string) =>
  rows(book, 'Material').filter((row) => row.Material_PurchasePrice && row.IsEnabled)

/**
 * Needs the users, suppliers, materials and sales orders of the book. Where fewer sales orders are
 * approved than `i * 2` asks for, `sale` is undefined and the application simply has no link to
 * one.
 */
function application(book: string, i: number): Row {
  const applicant = staff(['何志强', '董建军', '陈雨'][i % 3]!)
  // Applications lie four days apart, so each can be number 0001 of its day: 2024-05-06 gives
  // SQ2405060001. The deadline is ten days later, since 7 − (−3) = 10.
  const date = day(-3 - i * 4)
  // every other one is made for a sales order
  const sale =
    i % 2 ? undefined : rows(book, 'SalesOrder').filter((row) => isApproved(row, 'SalesOrder'))[i * 2]
  return {
    F_Id: id('PurchaseApply', book, i),
    PurchaseApply_Name: `SQ${date.slice(2, 10).replaceAll('-', '')}0001`,
    PurchaseApply_DateTime: date,
    PurchaseApply_Deadline: day(7 - i * 4),
    PurchaseApply_Employee: applicant,
    PurchaseApply_Biller: staff('陈雨'),
    PurchaseApply_Department: find(book, 'User', applicant)?.User_Department ?? '',
    PurchaseApply_Reason: reasons[i % reasons.length],
    PurchaseApply_Status: statuses[i % statuses.length],
    IsClosed: false,
    Create_Time: date.replace('00:00:00', '08:40:00'),
    Remark: i % 4 ? '' : '请随货附材质单',
    Details: Array.from({ length: 1 + (i % 3) }, (_, k) => {
      // Steps of three keep the lines of one application on different materials as long as the
      // list is long enough: for i = 2 they are 2, 5 and 8. An empty list would fail here.
      const material = boughtMaterials(book)[(i + k * 3) % boughtMaterials(book).length]!
      const amount = amounts[(i + k) % amounts.length]!
      const quantity = quantityWorth(amount, material, material.Material_PurchasePrice, 'Unit_Purchase')
      // Only first lines name a supplier. Those of i = 7, 15 and 23 are closed, and these have the
      // status '11500', which `setClosed` demands too. Spreading an undefined `sale` adds nothing.
      return {
        ...materialLine('PurchaseApplyEntry', material, quantity, 'Unit_Purchase'),
        PurchaseApplyEntry_Deadline: day(7 - i * 4),
        PurchaseApplyEntry_Employee: applicant,
        PurchaseApplyEntry_Supplier: k ? '' : rows(book, 'Supplier')[i % 2]!.F_Id,
        PurchaseApplyEntry_IsClosed: i % 8 === 7 && !k,
        ...(sale && {
          PurchaseApplyEntry_SalesOrderId: sale.F_Id,
          PurchaseApplyEntry_SalesOrderName: sale.SalesOrder_Name,
          PurchaseApplyEntry_SalesOrderEntryId: sale.Details[0].F_Id,
        }),
        Remark: '',
        Sort: k,
      }
    }),
  }
}

/** One row for each line, with what was bought of it. */
function appliedLines(book: string): Row[] {
  // Fetched once for the whole list and then looked up by line id. `plainNames` takes the
  // underscores out of the field names, hence the spelling in `isWaiting` and in the search of
  // 'GetList'.
  const bought = taken(book, 'bought')
  return listed(book, 'PurchaseApply', { lines: true }).map((row) =>
    plainNames({
      ...row,
      ...materialNames(book, 'PurchaseApplyEntry', row),
      PurchaseApply_DepartmentNick: nickOf(book, 'Department', row.PurchaseApply_Department),
      PurchaseApply_SalesOrderName: row.PurchaseApplyEntry_SalesOrderName ?? '',
      PurchaseApply_EmployeeNick: nickOf(book, 'User', row.PurchaseApply_Employee),
      PurchaseApplyEntry_EmployeeNick: nickOf(book, 'User', row.PurchaseApplyEntry_Employee),
      PurchaseApplyEntry_SupplierNick: nickOf(book, 'Supplier', row.PurchaseApplyEntry_Supplier),
      PurchaseApplyEntry_Purchase: progress(row, 'PurchaseApplyEntry', bought.get(row.PurchaseApplyEntry_Id))
        .done,
    }),
  )
}

/**
 * With 100 applied for, a line waits at 40 bought, but no longer at 100 or 120. Closing either the
 * application or the line ends the wait early.
 */
const isWaiting = (row: Row) =>
  String(row.PurchaseApplyStatus) === '11500' &&
  !row.IsClosed &&
  !row.PurchaseApplyEntryIsClosed &&
  row.PurchaseApplyEntryPurchase < row.PurchaseApplyEntryQuantity

/** Closes or reopens single lines. */
function setClosed(ask: Ask, isClosed: boolean) {
  // The set drops repeated ids, without which the comparison of counts below would refuse a
  // request that names a line twice.
  const wanted = new Set(ask.body.EntryIds as unknown[])
  const lines = rows(ask.book, 'PurchaseApply')
    .filter((row) => String(row.PurchaseApply_Status) === '11500')
    .flatMap((row) => row.Details as Row[])
    .filter((line) => wanted.has(line.F_Id))
  // All or nothing: one id that is unknown, or whose application isn't approved, stops the request
  // before a line is changed. An empty selection is refused as well.
  if (!wanted.size || lines.length < wanted.size) refuse('只能操作已审核的申请单明细')
  // Reopening writes the remark too, so the old one is emptied unless a new one comes along.
  for (const line of lines)
    Object.assign(line, {
      PurchaseApplyEntry_IsClosed: isClosed,
      PurchaseApplyEntry_CloseRemark: ask.body.CloseRemark ?? '',
    })
  return true
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'PurchaseApply',
      modules: ['PSIPurchase'],
      seed: (book) => Array.from({ length: book === books.parts ? 26 : 3 }, (_, i) => application(book, i)),
      view(row, book) {
        // Rows that carry `PurchaseApply_Id` get nothing added, and their `Details` aren't
        // touched.
        if (row.PurchaseApply_Id) return {}
        const bought = taken(book, 'bought')
        return {
          PurchaseApply_DepartmentNick: nickOf(book, 'Department', row.PurchaseApply_Department),
          Details: row.Details.map((line: Row) => ({
            ...line,
            PurchaseApplyEntry_Purchase: progress(line, 'PurchaseApplyEntry', bought.get(line.F_Id)).done,
          })),
        }
      },
      before(action, row, stored, ask) {
        // Checked against the stored row rather than the sent one, so the request can't leave out
        // what was already bought.
        if (action === 'RollbackAudit') refuseFollowed(ask.book, stored!, 'bought')
        // lines keep their department by its name alone
        for (const line of row.Details ?? []) delete line.PurchaseApplyEntry_Department
      },
    },
    {
      title: '采购申请单',
      letters: 'SQ',
      form: formWithFlow('aaa86a1d-e85a-4c52-9ca4-6bba80be9923', '采购申请单', ['部门审批', '周伟']),
      madeByClient: () => true,
    },
  ),
]

export const functions: Functions = {
  'api/PSIPurchase/PurchaseApply/GetPurchaseApplyName': (ask) => ({
    PurchaseApply_Name: nextNumber(ask.book, 'SQ'),
  }),
  'api/PSIPurchase/PurchaseApply/GetList': (ask) =>
    page(ask, appliedLines(ask.book), {
      search: [
        'PurchaseApplyName',
        'PurchaseApplyEntryMaterialName',
        'PurchaseApplyEntryMaterialNick',
        'PurchaseApplyEntryMaterialSpecifications',
        'PurchaseApplyEntrySupplierNick',
      ],
      filters: {
        // Only 'UnPurchase' narrows the list; any other tab lets each row through.
        CurrentTab: (row, tab) => tab !== 'UnPurchase' || isWaiting(row),
        OrderExtendAttr: textIn('PurchaseApplyEntryAllExtendAttr'),
      },
      omits: allBut(
        'PurchaseApplyEntry',
        'Id Material MaterialName MaterialNick Specifications Quantity UnitNick Purchase SupplierNick Deadline IsClosed',
      ),
    }),
  'api/PSIPurchase/PurchaseApply/CloseEntry': (ask) => setClosed(ask, true),
  'api/PSIPurchase/PurchaseApply/RollbackCloseEntry': (ask) => setClosed(ask, false),
}
