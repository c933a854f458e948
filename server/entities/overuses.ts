/*
 * Seeds and serves requests for extra material on lines of Assign documents. Seeding flattens
 * those documents to their innermost lines, picks some by position and copies their ids into the
 * request, which is how a request line stays tied to the planned line it enlarges. The same id
 * lets the hook weigh what has been claimed against what is granted before an approval is rolled
 * back. For reading, requests are flattened again, one row a line, with names looked up at that
 * moment.
 */
import { books } from '../accounts'
import { day, id, listed, page, refuse, rows, type Entity, type Functions, type Row } from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { materialNames, nickOf } from '../logic/lines'
import { grantedBy, isSubmitted, lineOf, rounding, taken } from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { staff } from './staff'

// Requests of workshops for more of a material than an order has planned.

/** Status, place of the first material among those that orders need, and how many follow. */
const seeds: [status: string, first: number, lines: number][] = [
  ['10000', 3, 1],
  ['11100', 5, 1],
  ['11500', 0, 3],
  ['11400', 6, 1],
  ['11500', 9, 1],
]
/**
 * Picked by request plus line position, modulo three: the request at position 2 has three lines
 * and gets reasons 2, 0 and 1.
 */
const reasons = ['首件报废 & 重做', '来料夹渣，切除后不够长', '试切参数']

/**
 * Builds one request from a seed. Quantities are five percent of the planned total, rounded up, so
 * 130 gives 7. The largest start is 9, so at least ten lines must qualify: with fewer, reading the
 * department of a missing line throws.
 */
function request(book: string, [status, first, lines]: (typeof seeds)[number], i: number): Row {
  const needed = rows(book, 'Assign')
    .filter((assign) => assign.Assign_Status === '11500')
    .flatMap((assign) =>
      assign.Children.flatMap((product: Row) =>
        product.Children.map((line: Row) => ({ assign, product, line })),
      ),
    )
  // Requests lie three days apart, at -1, -4, -7 and so on. That keeps their numbers distinct,
  // although each ends in 0001.
  const date = day(-1 - i * 3, '09:30:00')
  const applicant = staff(['孙大勇', '刘春花'][i % 2]!)
  return {
    F_Id: id('Overuse', i),
    Overuse_Name: `CL${date.slice(2, 10).replaceAll('-', '')}0001`,
    Overuse_DateTime: date,
    Overuse_Department: needed[first]!.product.AssignProduct_Department,
    Overuse_Employee: applicant,
    Overuse_Biller: staff('陈雨'),
    Overuse_Status: status,
    Overuse_Reason: i % 2 ? '' : '急单，请当天批',
    IsClosed: false,
    Create_Time: date,
    Details: needed.slice(first, first + lines).map(({ assign, product, line }, k) => ({
      OveruseEntry_Assign: assign.F_Id,
      OveruseEntry_AssignName: assign.Assign_Name,
      OveruseEntry_AssignProduct: product.F_Id,
      OveruseEntry_AssignEntry: line.F_Id,
      OveruseEntry_Material: line.AssignEntry_Material,
      OveruseEntry_Unit: line.AssignEntry_Unit,
      OveruseEntry_Quantity: Math.ceil(line.AssignEntry_Total * 0.05),
      OveruseEntry_Reason: reasons[(i + k) % reasons.length],
    })),
  }
}

/** Refuses to take a request back of which requisitions have taken something, also in approval. */
function refuseUsed(book: string, request: Row) {
  // Summed by planned line first, because two lines of one request may enlarge the same one and
  // must be judged together.
  const own = new Map<string, number>()
  for (const line of request.Details as Row[]) {
    const key = line.OveruseEntry_AssignEntry
    own.set(key, (own.get(key) ?? 0) + grantedBy(line, book))
  }
  for (const [key, quantity] of own) {
    const needed = lineOf(book, 'Assign', key)?.[1]
    if (!needed) continue
    // Leaves what other requests grant. With 100 planned, 8 granted in all, 5 of them here, and no
    // rounding, the limit becomes 103: 103 claimed passes, 104 is refused.
    const others = (taken(book, 'granted').get(key) ?? 0) - quantity
    const whole = needed.AssignEntry_MTotal + others + rounding(needed, 'AssignEntry')
    if ((taken(book, 'claimed').get(key) ?? 0) <= whole) continue
    // Looked up just for the message: the first submitted bill that isn't a return and draws on
    // this line.
    const bill = rows(book, 'StockBill').find(
      (row) =>
        !row.StockBill_Returns &&
        isSubmitted(row, 'StockBill') &&
        row.Details.some((line: Row) => line.StockBillEntry_TrackAssignEntry === key),
    )
    refuse(`已被单据 ${bill?.StockBill_Name} 引用，不能反审核`)
  }
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Overuse',
      modules: ['Manufacture'],
      seed: (book) => (book === books.parts ? seeds.map((own, i) => request(book, own, i)) : []),
      before(action, _row, stored, { book }) {
        if (action === 'RollbackAudit') refuseUsed(book, stored!)
      },
    },
    {
      title: '超领申请单',
      letters: 'CL',
      form: formWithFlow('9c698f9e-c522-4a73-9c46-91989eb0eac4', '超领申请单', ['生产经理审批', '周伟']),
      removable: true,
    },
  ),
]

/** One row for each line; all lines of a request have its id. */
const requestedMaterials = (book: string): Row[] =>
  listed(book, 'Overuse', { lines: true }).map((row) => {
    // The plain names set below are the ones GetList searches, so renaming one here means changing
    // the search list too.
    const names = materialNames(book, 'OveruseEntry', row)
    return {
      ...row,
      F_Id: row.Overuse_Id,
      Material_Name: names.OveruseEntry_MaterialName,
      Material_Nick: names.OveruseEntry_MaterialNick,
      Material_Specifications: names.OveruseEntry_MaterialSpecifications,
      User_Nick: nickOf(book, 'User', row.Overuse_Biller),
      Department_Nick: nickOf(book, 'Department', row.Overuse_Department),
      Assign_Name: row.OveruseEntry_AssignName,
    }
  })

export const functions: Functions = {
  'api/Manufacture/Overuse/GetOveruseName': (ask) => ({ OveruseName: nextNumber(ask.book, 'CL') }),
  'api/Manufacture/Overuse/GetList': (ask) =>
    page(ask, requestedMaterials(ask.book), {
      search: [
        'Overuse_Name',
        'Assign_Name',
        'Material_Name',
        'Material_Nick',
        'Material_Specifications',
        'OveruseEntry_Reason',
      ],
    }),
}
