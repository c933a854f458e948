import { baseCurrency } from '@/config/currencies'
import { applyCustomer } from '@/document/applyCustomer'
import { ownCurrencyTerms } from '@/document/currencyTerms'
import { gapIn } from '@/document/gaps'
import type { DocumentKind } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import type { PickedOf } from '@/selection'
import { currentUser } from '@/session/currentUser'
import { getShijian, today } from '@/utils/dates'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

// What is owed outside of sales and purchases: receivables and payables are one record.

/** What a new document has in the fields that its partner fills. */
const noPartner = {
  Expense_Partner: '',
  Expense_PartnerNature: '',
  ExpensePartnerStr: '',
  PartnerTaxRate: 0,
  Expense_Customer: '',
  CustomerNick: '',
  CustomerLevel: '',
  Expense_Currency: baseCurrency,
  CurrencyNick: '',
  Expense_ExRate: 1,
  Expense_DecimalDigits: 2,
  Expense_TaxRate: 0,
  Expense_SettlementPeriod: '',
  Expense_Payment: '',
  Expense_Delivery: '',
  Expense_Phone: '',
  Expense_Contact: '',
}

/** What a document says to `useDocumentPage`; `type` is 0 for a receivable and 1 for a payable. */
export const expense = (kind: DocumentKind, type: 0 | 1): DocumentOptions => ({
  kind,
  lists: ['departmentList', 'feeTypeList', 'userListToSelectList', 'currencyList'],
  create() {
    const { UserId = '' } = currentUser()
    const now = getShijian()
    return {
      F_Id: '',
      Expense_Id: '',
      Expense_Name: '',
      Expense_Type: type,
      Expense_Status: '',
      Expense_Date: today(),
      Expense_ArrivalDate: today(),
      ...noPartner,
      Expense_Employee: UserId,
      Expense_Biller: UserId,
      Expense_Department: '',
      Expense_Start: now,
      Expense_End: now,
      Expense_OriTotalAmount: 0,
      Expense_TotalAmount: 0,
      Expense_Receipt: 0,
      Expense_Cycle: '',
      ...Object.fromEntries([1, 2, 3, 4, 5].map((place) => [`Expense_Ext${place}`, ''])),
      Remark: '',
      Attachment: [],
      Details: [],
    }
  },
  check: (record) => gapIn(record, { Expense_Partner: '请选择往来单位' }),
})

/**
 * All that a customer or a supplier says about a document, in place of what the one before has said; but the salesman
 * stays where the new one has none. Rejects when his currency can't be read.
 */
export async function partnerTerms(
  picked: Extract<PickedOf<'customer' | 'supplier'>, { outcome: 'chosen' }>,
): Promise<Row> {
  if (picked.kind === 'supplier') {
    const { rowId, Name, Nick, Currency } = picked.choice
    return {
      ...noPartner,
      ...(await ownCurrencyTerms('Expense', Currency)),
      Expense_Partner: rowId,
      Expense_PartnerNature: '供应商',
      ExpensePartnerStr: [Name, Nick].join(' '),
    }
  }
  const customer: Row = picked.choice
  const terms: Row = { ...noPartner }
  await applyCustomer(terms, customer, 'Expense')
  return {
    ...terms,
    Expense_Partner: customer.F_Id,
    Expense_PartnerNature: '客户',
    ExpensePartnerStr: [customer.Customer_Name, customer.Customer_Nick].join(' '),
    PartnerTaxRate: readNumber(customer.Customer_TaxRate),
  }
}
