/*
 * Gives the quotation page its defaults, loading, check and body, and turns quoted lines into rows
 * for a sales order. Loading joins the stored quotation with the names of its customer and its
 * creator; saving passes the record through `orderInCents`. `quotedLines` stands apart from that
 * page: it renames the fields of each row from the quotation's prefix to the order's and then sets
 * those that mean something else in an order.
 */
import { baseList, findListed } from '@/api/lists'
import { findName } from '@/api/names'
import { ifPermitted } from '@/api/part'
import { gapIn } from '@/document/gaps'
import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { attributesOf } from '@/lines/attributes'
import { quotation as line } from '@/lines/kinds/quotation'
import { salesOrder } from '@/lines/kinds/salesOrder'
import { renameRow } from '@/lines/renameRow'
import { orderInCents } from '@/lines/wholeCents'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { salesHeader, storedSales } from './salesHeader'

/** What a quotation says to `useDocumentPage`. */
export const quotation: DocumentOptions = {
  kind: kinds.quotation,
  lists: ['userListToSelectList', 'departmentList', 'currencyList'],
  create: () => ({
    ...salesHeader(line.header),
    QuoteOrder_Start: getShijian(),
    QuoteOrder_End: getShijian(),
  }),
  async loaded(record, _before, part) {
    // The three requests run side by side. A failed staff list counts as an empty one, so the
    // quotation still opens, with the `BillderUserNick` that it already has.
    const [stored, CustomerNick, people] = await Promise.all([
      storedSales(record, line, part),
      // for names alone
      part('客户资料', customerNick(record.QuoteOrder_Customer), undefined),
      baseList('userListToSelectList').then(undefined, () => []),
    ])
    // `CustomerNick` is only spread when one was found; otherwise the one from `stored` would be
    // overwritten with nothing.
    return {
      ...stored,
      ...(CustomerNick && { CustomerNick }),
      BillderUserNick:
        people.find(({ value }) => value === record.Create_User)?.label ?? record.BillderUserNick,
    }
  },
  line,
  check: (record) => gapIn(record, {}),
  body: (record) => orderInCents(line, record),
}

/** Who may not see the customers themselves has a list of their names. */
async function customerNick(id: unknown) {
  const customer = await ifPermitted(
    findListed('customerList', ({ F_Id }) => F_Id === id),
    undefined,
  )
  // Falls back to the list of names both when no customer came back and when the one found has no
  // `Customer_Nick`.
  return customer?.Customer_Nick ?? ifPermitted(findName('customerNames', id), undefined)
}

/** Rows of the list of quoted lines as the page of a sales order takes them. */
export const quotedLines = (rows: readonly Row[]): Row[] =>
  rows.map((row) => {
    const { prefix } = salesOrder
    // After this the quotation's own values sit under the order's names, so some are replaced
    // below. With 14 quoted and 4 planned, `SalesOrderEntry_Quantity` turns from 14 into 4, and
    // the quoted line's id is kept as `SalesOrderEntry_QuoteOrderEntry`.
    const quoted = renameRow(row, line.prefix, prefix)
    // A missing or null field becomes an empty string, so the joined description never reads
    // "null"; with only the name CP-1 it is trimmed to "CP-1".
    const text = (ending: string) => String(quoted[`${prefix}_${ending}`] ?? '')
    return {
      ...quoted,
      SalesOrderEntry_Quantity: quoted.SalesOrderEntry_PlanQuantity,
      SalesOrderEntry_MQuantity: quoted.SalesOrderEntry_PlanMQuantity,
      MaterialDataStr: ['MaterialName', 'MaterialNick', 'MaterialSpecifications'].map(text).join(' ').trim(),
      MaterialUnit: text('UnitNick'),
      MaterialMUnit: text('MUnitNick'),
      SalesOrderEntry_QuoteOrderEntry: text('Id'),
      SalesOrderEntry_Material: text('MaterialId'),
      ExtendAttr: attributesOf(quoted, prefix),
    }
  })
