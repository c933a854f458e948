/*
 * Stores documents of daily income and expenses and shows them in one journal together with
 * settled receipts and payments. A document has lines for its items and a line for the account
 * that the money went through. The two sorts are told apart by direction: the account line has the
 * direction of the document, the items have the opposite one. The list filters and sums the items
 * alone and brings the account lines back afterwards for display, so that no amount counts twice.
 */
import { act, cut, day, derived, find, id, listed, query, refuse, rows, textIn } from '../engine'
import type { Ask, Entity, Functions, Row } from '../engine'
import { asDocument } from '../logic/approval'
import { settled } from '../logic/balances'
import { nickOf, partnerNick, rounded } from '../logic/lines'
import { currencies } from './finance'
import { staff } from './staff'

// Daily income and expenses, and the journal of all money that came in or went out.

type Item = [code: string, amount: number, remark: string]

/** Direction, account and items; those whose items a company doesn't have are left out. */
const usual: [direction: 1 | -1, account: string, ...Item[]][] = [
  [-1, 'A01', ['F01', 186.5, '高铁 宁波—苏州'], ['F01', 420, '住宿 2 晚'], ['F05', 268, '客户工作餐']],
  [1, 'A01', ['F08', 3420, '铁屑 1.2 吨'], ['F08', 860, '铝屑 80 公斤']],
  [-1, 'A03', ['F02', 96, '顺丰 & 德邦'], ['F03', 135.8, '打印纸、硒鼓']],
  [-1, 'A02', ['F04', 12_860.4, '车间电费，按 95% 计价']],
  [1, 'A02', ['F01', 312.5, '退票款']],
  [-1, 'A02', ['F06', 25, '']],
  [-1, 'A01', ['F03', 58.9, '']],
  [-1, 'A02', ['F07', 1650, '上门服务']],
]

/**
 * By the index of the seeded document; those not named here get 11500.
 */
const statuses: Partial<Record<number, string>> = { 1: '10000', 4: '11400', 9: '10000' }

function document(book: string, i: number): Row {
  // One unknown fee type drops the whole entry, so the total always fits the lines. At least one
  // entry must remain, as the next line takes one by remainder.
  const known = usual.filter(([, , ...items]) => items.every(([code]) => itemOf(book, code)))
  const [direction, account, ...items] = known[i % known.length]!
  // ever further apart: from today until more than a year ago
  const date = day(-Math.floor((i * i) / 3))
  // Index 6 has to be tested first, since it is a multiple of 3 as well.
  const maker = staff(i === 6 ? '张离职' : i % 3 ? '林海燕' : '陈雨')
  // The fields get the prefix of an entry. Both amounts are the same because these lines are in
  // the base currency.
  const line = (fields: Row, amount: number, Sort: number): Row => ({
    ...Object.fromEntries(Object.entries(fields).map(([name, value]) => [`CashEntry_${name}`, value])),
    CashEntry_Name: fields.Nick,
    CashEntry_Currency: currencies.cny,
    CashEntry_Amount: amount,
    CashEntry_OriAmount: amount,
    Remark: '',
    Sort,
  })
  // For the first entry 186.5 + 420 + 268 gives 874.5, which is the amount of its account line.
  const total = rounded(items.reduce((sum, [, amount]) => sum + amount, 0))
  const PayType = { Direction: direction, PayType: account, Type: account, Nick: payNick(book, account) }
  const lines = items.map(([code, amount, Remark], k) => ({
    ...line({ Direction: -direction, FeeType: code, Type: code, Nick: itemOf(book, code) }, amount, k),
    Remark,
  }))
  // On 2024-05-09 the document with index 3 would be named SZ2405099003. The minute of creation
  // falls as the index rises, so of two documents on one day the lower index is the newer; this
  // holds for indexes up to 59.
  return {
    F_Id: id('Cash', book, i),
    Cash_Name: `SZ${date.slice(2, 10).replaceAll('-', '')}9${String(i).padStart(3, '0')}`,
    Cash_Direction: direction,
    Cash_Status: statuses[i] ?? '11500',
    Cash_DateTime: date,
    Cash_Biller: maker,
    Modify_User: maker,
    Cash_Department: i % 4 ? find(book, 'User', staff('林海燕'))?.User_Department : '',
    Cash_Invoice: i % 2 === 0,
    CashEntry_ExRate: 1,
    IsClosed: false,
    Create_Time: date.replace('00:00:00', `15:${String(59 - i).padStart(2, '0')}:00`),
    Attachment: [],
    // of some the account comes first
    Details: i % 5 === 3 ? [line(PayType, total, 0), ...lines] : [...lines, line(PayType, total, 9)],
  }
}

/**
 * Finds a nick by the code in the name field, not by F_Id, and gives undefined if the book doesn't
 * have the code. The seeds rely on that to leave entries out.
 */
const nickBy = (entity: string) => (book: string, code: unknown) =>
  rows(book, entity).find((row) => row[`${entity}_Name`] === code)?.[`${entity}_Nick`] as string | undefined
const itemOf = nickBy('FeeType')
const payNick = nickBy('PayType')

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Cash',
      modules: ['PSIBase', 'PSIFinance'],
      keeps: ['CashEntry_ExRate', 'Modify_User'],
      // The last index is 37, which puts that document 37 * 37 / 3, rounded down to 456, days
      // back.
      seed: (book) => Array.from({ length: 38 }, (_, i) => document(book, i)),
      // The number must be unique, but an edited document may keep its own: it is left out by
      // comparing the objects themselves. Directions must end up as numbers, because isAccount and
      // sum compare them strictly.
      before(action, row, stored, ask) {
        if (action !== 'Add' && action !== 'Edit') return
        const isTaken = (other: Row) => other !== stored && other.Cash_Name === row.Cash_Name
        if (rows(ask.book, 'Cash').some(isTaken)) refuse(`单据编号 ${row.Cash_Name} 已存在`)
        // a chosen direction comes as a text
        for (const [one, field] of [
          [row, 'Cash_Direction'],
          ...(row.Details ?? []).map((line: Row) => [line, 'CashEntry_Direction']),
        ])
          if (field in one) one[field] = Number(one[field])
      },
    },
    { title: '日常收支', letters: 'SZ' },
  ),
]

const isAccount = (row: Row) => row.BillType === '日常收支' && row.CashEntry_Direction === row.Cash_Direction

/** The lines of daily income and expenses, and of receipts and payments in the base currency. */
const journal = derived((book): Row[] => {
  const cash = listed(book, 'Cash', { lines: true }).map((row) => ({
    made: row.Create_Time,
    BillType: '日常收支',
    FeeType_Name: row.CashEntry_FeeType ?? '',
    FeeType_Nick: itemOf(book, row.CashEntry_FeeType) ?? '',
    FeePay_Nick: payNick(book, row.CashEntry_PayType) ?? '',
    ...Object.fromEntries(
      'Cash_Id Cash_Name Cash_Direction Cash_DateTime Cash_Status CashEntry_Direction CashEntry_Amount CashEntry_Remark'
        .split(' ')
        .map((name) => [name, row[name]]),
    ),
  }))
  // These have one row for each settlement and no account line of their own. Whether money came in
  // or went out is told by Cash_Direction, while CashEntry_Direction is 1 for both.
  const others = [...settled.Receipt(book), ...settled.Payment(book)].map(
    ({ document, name, kind, partner, money, line }) => ({
      made: document.Create_Time,
      BillType: kind,
      FeeType_Name: kind,
      FeeType_Nick: partnerNick(book, partner),
      FeePay_Nick: nickOf(book, 'PayType', document[`${name}_PayType`]),
      Cash_Id: document.F_Id,
      Cash_Name: document[`${name}_Name`],
      Cash_Direction: name === 'Receipt' ? 1 : -1,
      Cash_DateTime: document[`${name}_DateTime`],
      Cash_Status: document[`${name}_Status`],
      CashEntry_Direction: 1,
      // yuan that settle a debt in dollars are as many as were paid
      CashEntry_Amount:
        (line[`${name}Entry_Currency`] === currencies.cny && Number(line[`${name}Entry_Amount`])) || money[1],
      CashEntry_Remark: line.Remark || document.Remark || '',
    }),
  )
  // Sorts by the day of the document first and by creation within the day, newest first. Lines of
  // one document tie and so keep their order.
  const time = (row: Row) => `${String(row.Cash_DateTime).slice(0, 10)} ${row.made}`
  return [...cash, ...others].sort((a, b) => time(b).localeCompare(time(a)))
})

const sum = (lines: Row[], direction: number) =>
  rounded(
    lines
      .filter((row) => row.Cash_Direction === direction)
      .reduce((total, row) => total + (Number(row.CashEntry_Amount) || 0), 0),
  )

/** What the filters select, with the accounts of these documents. */
function list(ask: Ask) {
  const all = journal(ask.book)
  // Account lines are taken out before filtering, so a document is found by its items.
  const found = new Set(
    query(
      ask,
      all.filter((row) => !isAccount(row)),
      { filters: { FeePay_Nick: textIn('FeeType_Name', 'FeeType_Nick') } },
    ),
  )
  const documents = new Set([...found].map((row) => row.Cash_Id))
  // Picks from the whole journal again, which puts each account line back in its place beside the
  // items. This works by identity, so the rows that query returns must be the journal's own
  // objects.
  const chosen = all.filter((row) => found.has(row) || (isAccount(row) && documents.has(row.Cash_Id)))
  // The sums come from the rows found before cutting, thus from more than the part that is sent.
  // With account lines the first seeded expense would count as 1749 instead of 874.5.
  return {
    ...cut(ask, chosen),
    summary: { InAmount: sum([...found], 1), OutAmount: sum([...found], -1) },
  }
}

/** The answer to a new one doesn't tell what was stored. */
const add = (ask: Ask) => void act(ask, 'Cash', 'Add', ask.body)

export const functions: Functions = {
  'api/PSIFinance/Cash/GetList': list,
  'api/PSIBase/Cash/GetList': list,
  'api/PSIFinance/Cash/Add': add,
  'api/PSIBase/Cash/Add': add,
}
