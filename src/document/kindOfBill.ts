import { kinds, type DocumentKind } from './kinds'

/**
 * The kind behind the name by which lists and reports of money call a document, such as "采购对账单". With the id alone,
 * `openDocument(kind, { F_Id: id })` opens it.
 */
export const kindOfBill = (type: unknown): DocumentKind | undefined =>
  type === '销售对账单' ? kinds.salesInvoice : Object.values(kinds).find(({ title }) => title === type)
