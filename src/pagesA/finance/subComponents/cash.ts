import { readList } from '@/api/askErp'
import { baseCurrency } from '@/config/currencies'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { currentUser } from '@/session/currentUser'
import { today } from '@/utils/dates'
import { floatAdd, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

// Daily income and expenses: the items of a document, and the account that their total goes through. The account's line
// has the direction of the document, and all items have the opposite one. Chosen directions are texts.

/** A line as it begins. */
const line = (direction: unknown): Row => ({
  CashEntry_Amount: null,
  CashEntry_Currency: baseCurrency,
  CashEntry_Direction: direction,
  CashEntry_FeeType: '',
  CashEntry_Name: 0,
  CashEntry_Nick: '',
  CashEntry_OriAmount: null,
  CashEntry_PayType: null,
  CashEntry_Type: null,
  Remark: '',
  Row_Version: null,
  Sort: 0,
})

/** The lines with which a direction begins. */
export const newLines = (direction: unknown): Row[] => [line(-Number(direction)), line(direction)]

/** A row of the journal names its document's direction, too. */
export const isAccount = ({ Cash_Direction }: Row, { CashEntry_Direction }: Row) =>
  Number(CashEntry_Direction) === Number(Cash_Direction)

export const isIncome = ({ Cash_Direction }: Row) => Number(Cash_Direction) !== -1
export const directionWord = (record: Row) => (isIncome(record) ? '收入' : '支出')

/** Whether anything was typed or chosen on its lines. */
export const isFilled = ({ Details }: DocumentRecord) =>
  !!Details?.some((line) => line.CashEntry_Nick || line.Remark || readNumber(line.CashEntry_Amount))

/** The total of all items. */
export const totalOf = (record: DocumentRecord): number =>
  (record.Details ?? [])
    .filter((line) => !isAccount(record, line))
    .reduce((sum, { CashEntry_Amount }) => floatAdd(sum, readNumber(CashEntry_Amount)), 0)

/** One more item, in front of the account. */
export function withItem(record: DocumentRecord): Row[] {
  const lines = record.Details ?? []
  const account = lines.findIndex((line) => isAccount(record, line))
  return lines.toSpliced(Math.max(account, 0), 0, line(-Number(record.Cash_Direction)))
}

/** What the last faulty line lacks. */
export function faultIn(record: DocumentRecord): string | undefined {
  const faults = (record.Details ?? []).flatMap((line) => {
    const amount = isAccount(record, line) ? totalOf(record) : line.CashEntry_Amount
    if (!amount) return '请输入金额'
    return line.CashEntry_Nick ? [] : '请选择项目和账户'
  })
  return faults.at(-1)
}

/** The document as the server takes it. */
export function cashBody(record: DocumentRecord): DocumentRecord {
  const total = totalOf(record)
  return {
    ...record,
    Details: record.Details?.map((line) => {
      const amount = isAccount(record, line) ? total : readNumber(line.CashEntry_Amount)
      return {
        ...line,
        CashEntry_Amount: amount,
        CashEntry_OriAmount: amount,
        CashEntry_Type: line.CashEntry_PayType || line.CashEntry_FeeType,
        CashEntry_Name: line.CashEntry_Nick,
      }
    }),
  }
}

/** The document with that number among the rows of the journal; nothing where it could be another one. */
export function documentIn(rows: readonly Row[], number: unknown): string | undefined {
  const own = rows.filter(
    ({ BillType, Cash_Name }) =>
      (BillType ?? kinds.cash.title) === kinds.cash.title && (Cash_Name ?? number) === number,
  )
  const ids = new Set(own.map(({ Cash_Id }) => Cash_Id as string))
  return ids.size === 1 ? [...ids][0] : undefined
}

/** What a document says to `useDocumentPage`. */
export const cash: DocumentOptions = {
  kind: kinds.cash,
  lists: ['departmentList', 'userListToSelectList'],
  messageTime: 2000,
  waiting: { load: '加载中' },
  create() {
    const { UserId = '' } = currentUser()
    return {
      Attachment: [],
      CashEntry_ExRate: 1,
      Cash_Biller: UserId,
      Modify_User: UserId,
      Cash_DateTime: today(),
      Cash_Department: '',
      Cash_Name: '',
      Cash_Nick: null,
      Cash_Direction: 1,
      Cash_Invoice: false,
      Cash_Status: '',
      Details: newLines(1),
    }
  },
  check: faultIn,
  body: (record) => cashBody(record as DocumentRecord),
  reversal: (record) => record,
  async findAdded({ Cash_Name: number }) {
    if (!number) return undefined
    const query = { keyword: { Cash_Name: number }, 'pagi.pageSize': 10, 'pagi.pageIndex': 1 }
    return documentIn(await readList('api/PSIFinance/Cash/GetList', query).catch(() => []), number)
  },
}
