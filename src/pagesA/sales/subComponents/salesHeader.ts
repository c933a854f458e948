/*
 * Makes the record that a new sales document starts with, and readies a stored one for its page. A
 * new one has no id and no lines, and stands in the base currency at a rate of 1. A stored one
 * keeps its fields, but gets a date where it lacks one, and lines with their units attached.
 */
import type { Part } from '@/api/part'
import { baseCurrency } from '@/config/currencies'
import type { DocumentRecord } from '@/document/useDocumentPage'
import { attachUnits } from '@/lines/attachUnits'
import type { LineKind } from '@/lines/lineKind'
import { currentUser } from '@/session/currentUser'
import { today } from '@/utils/dates'
import { prefixed } from '@/utils/records'

/** A new document of sales. Its fields begin with `prefix`. */
export function salesHeader(prefix: string): DocumentRecord {
  // Without a user in the session these become empty strings, so the fields below are never
  // undefined.
  const { UserId = '', UserNick = '' } = currentUser()
  // Names stand here without the prefix, so one set of defaults serves each kind of document that
  // passes its own.
  const own = {
    Name: '',
    DateTime: today(),
    Customer: '',
    Employee: UserId,
    Biller: UserId,
    Department: '',
    Currency: baseCurrency,
    ExRate: 1,
    DecimalDigits: 2,
    TaxRate: 0,
    Type: '3B8D6654-1475-4A4B-B6FE-DE5B25E73AE3',
    Payment: '',
    SettlementPeriod: '',
    Delivery: '',
    Cycle: '',
    TotalAmount: 0,
    OriTotalAmount: 0,
    Receipt: 0,
    Ext1: '',
    Ext2: '',
    Ext3: '',
    Ext4: '',
    Ext5: '',
  }
  return {
    F_Id: '',
    ...prefixed(prefix, own),
    CustomerNick: '',
    BillderUserNick: UserNick,
    Remark: '',
    Attachment: [],
    Details: [],
  }
}

/** A stored document as its page needs it. */
export const storedSales = async (
  record: DocumentRecord,
  line: LineKind,
  part?: Part,
): Promise<DocumentRecord> => ({
  ...record,
  [`${line.header}_DateTime`]:
    record[`${line.header}_DateTime`] || String(record.Create_Time ?? '').slice(0, 10),
  Details: await attachUnits(line, record.Details ?? [], { part }),
})
