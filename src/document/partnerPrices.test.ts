// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { baseList } from '@/api/lists'
import { $api } from '@/api/modules'
import { editLine } from '@/lines/editLine'
import { purchaseOrder } from '@/lines/kinds/purchaseOrder'
import { salesOrder } from '@/lines/kinds/salesOrder'
import { rowsOf, type TradeKind } from '@/lines/lineKind'
import { newLine, type MaterialStockRow } from '@/lines/newLine'
import { repriceLines } from '@/lines/repriceLines'
import { storage, type HttpRequest } from '@/platform'
import { resetState } from '@/store'
import type { Row } from '@/utils/records'
import { ask, beginAfresh, list, token } from '../../server/testing'
import { applyCustomer } from './applyCustomer'
import { applySupplier } from './applySupplier'
import { currencyTerms, ownCurrencyTerms } from './currencyTerms'

// Hoisted above the imports, as modules may reach for `window.platform` while they load. The
// server is therefore imported only when a request comes.
vi.hoisted(() => {
  const request = async (question: HttpRequest) => (await import('../../server/testing')).answerApp(question)
  window.platform = { http: { request } }
})

beginAfresh()
// The token is set after clearing, which would otherwise take it away again.
beforeEach(() => {
  storage.clear()
  storage.set('uToken', token)
  resetState()
})

interface Side {
  kind: TradeKind
  /** Who pays in yuan and has agreed on some prices, and who pays in dollars and has, too. */
  partners: { yuan: string; dollars: string; nothing: string }
  /**
   * The order counts: tests reach the lines by index, and the second one gets the typed price.
   */
  materials: string[]
}
const sale: Side = {
  kind: salesOrder,
  partners: { yuan: '上海宏力', dollars: '德国KUHLMANN', nothing: '七一五' },
  materials: ['CP-1010', 'CP-1001', 'CP-1011'],
}
const purchase: Side = {
  kind: purchaseOrder,
  partners: { yuan: '甬港', dollars: 'KORVEK', nothing: '王记' },
  materials: ['YL-0005', 'YL-0002', 'FL-0006'],
}

/** An order on which things are done in any order. */
async function open({ kind, partners, materials }: Side) {
  const order: Row & { Details: Row[] } = { ...(await ownCurrencyTerms(kind.header)), Details: [] }
  const field = (ending: string) => `${kind.prefix}_${ending}`

  async function add(code: string) {
    // `order.Details` is read before `newLine` is awaited, so two calls at once would lose a line;
    // `addAll` awaits each in turn. The line is made from the order as it stands now, with its
    // partner and currency.
    const found = await $api.material.getMaterialByKeyword({ Material: code })
    order.Details = [...order.Details, await newLine(kind, found.list[0] as MaterialStockRow, order)]
  }
  async function partner(who: keyof Side['partners']) {
    const nick = partners[who]
    const path = kind.trade === 'Sales' ? 'Customer/GetList' : 'Supplier/GetPopupDataList'
    const name = kind.trade === 'Sales' ? 'Customer_Nick' : 'Nick'
    // Part of the name is enough to find the partner.
    const found = (await list(`PSIBase/${path}`)).find((row) => String(row[name]).includes(nick))!
    if (kind.trade === 'Sales') await applyCustomer(order, found, kind.header, kind)
    else await applySupplier(order, found as never, kind.header, kind)
  }
  // Edits as the page does: the line's own row for the field takes the value, and `finished()` is
  // read only once the work that follows from the edit has settled.
  async function edit(i: number, ending: string, value: unknown) {
    const edited = editLine(order.Details[i]!, { kind, rate: order[`${kind.header}_ExRate`] })
    const row = rowsOf(kind, edited.line, 'page', true).find(({ fieldName }) => fieldName === field(ending))!
    edited.edit({ [field(ending)]: value }, row)
    await edited.settled()
    order.Details = order.Details.with(i, edited.finished())
  }
  return {
    order,
    field,
    add,
    partner,
    edit,
    addAll: async () => {
      for (const code of materials) await add(code)
    },
    mainUnit: (i: number) => edit(i, 'Unit', order.Details[i]![field('MUnit')]),
    async currency(id: string) {
      const terms = currencyTerms(
        kind.header,
        (await baseList('currencyList')).find(({ label }) => label === id),
      )
      // `repriceLines` runs before anything is assigned, so it sees the order with its old terms
      // beside the new ones.
      Object.assign(order, terms, { Details: repriceLines(kind, order, terms) })
    },
    /** What the lines cost, to the last digit that counts. */
    prices: () =>
      order.Details.map((line) =>
        Object.fromEntries(
          ['Currency', 'ExRate', 'TaxRate', 'DctRate', 'DctTaxPrice', 'Price', 'TaxPrice', 'OriTaxPrice'].map(
            (ending) => {
              const value = line[field(ending)]
              // Ten digits hide the noise of floating point, which differs with the order of the
              // steps: 0.30000000000000004 becomes 0.3. Texts such as the currency stay as they
              // are.
              return [ending, typeof value === 'number' ? Number(value.toPrecision(10)) : value]
            },
          ),
        ),
      ),
  }
}
type Order = Awaited<ReturnType<typeof open>>

const sides = [
  ['sales', sale],
  ['purchase', purchase],
] as const

test.each(
  sides.flatMap(([name, side]) =>
    (['yuan', 'dollars', 'nothing'] as const).map((who) => [name, who, side] as const),
  ),
)('a %s order costs the same in any order of taps: a partner who pays in %s', async (_, who, side) => {
  const steps: Record<string, (order: Order) => Promise<void>> = {
    lines: (order) => order.addAll(),
    partner: (order) => order.partner(who),
    currency: (order) => order.currency('欧元'),
    unit: (order) => order.mainUnit(0),
  }
  // Two orders of steps are fixed: `unit` needs a line to work on, and `partner` comes before
  // `currency`, so that each road ends with the currency chosen by hand.
  const roads = [
    'partner lines currency unit',
    'partner currency lines unit',
    'lines partner currency unit',
    'lines unit partner currency',
  ]
  const costs = []
  for (const road of roads) {
    const order = await open(side)
    for (const step of road.split(' ')) await steps[step]!(order)
    costs.push(order.prices())
  }
  for (const cost of costs) expect(cost).toEqual(costs[0])
  // Equal costs prove little if no price was found, so each line must cost something.
  expect(costs[0]!.every(({ TaxPrice }) => Number(TaxPrice) > 0)).toBe(true)
})

test.each(sides)(
  'a typed price stands on a %s order whose partner changes, others are anew',
  async (name, side) => {
    const order = await open(side)
    await order.partner('yuan')
    await order.addAll()
    const inYuan = order.prices()
    await order.edit(1, 'TaxPrice', 500)
    // Dollars come twice, with a partner without agreed prices between them, and yuan comes last,
    // so that what one partner leaves behind would show with the next.
    for (const who of ['dollars', 'nothing', 'dollars', 'yuan'] as const) {
      await order.partner(who)
      // The measure is an order that had this partner from the start. Its middle line is skipped
      // below, as no price was typed there.
      const fresh = await open(side)
      await fresh.partner(who)
      await fresh.addAll()
      const [first, typed, last] = order.prices()
      const [asNew, , alsoNew] = fresh.prices()
      expect([first, last]).toEqual([asNew, alsoNew])
      const rate = Number(order.order[`${side.kind.header}_ExRate`])
      expect(typed).toMatchObject({ ExRate: rate, Currency: first!.Currency })
      // A typed sales price keeps its worth in yuan: at a rate of 8, 500 becomes 62.5. A typed
      // purchase price keeps its number in whatever currency the order has.
      expect(typed!.TaxPrice).toBeCloseTo(name === 'sales' ? 500 / rate : 500, 6)
    }
    // Back with the first partner, the untouched line costs what it did at first.
    expect(order.prices()[0]).toEqual(inYuan[0])
  },
)

test.each(
  sides.flatMap(([name, side]) =>
    [`Get${side.kind.trade}Price`, 'Parameter/GetList'].map((path) => [name, path, side] as const),
  ),
)('a partner of a %s order is not taken without an answer to %s', async (_, path, side) => {
  const order = await open(side)
  await order.partner('yuan')
  await order.addAll()
  const before = { ...order.order }
  storage.remove('paramMap')
  // Set up only now, so that the refusal meets the change of partner and not the first choice or
  // the lines.
  await ask('/stand-in/next', { body: { path, outcome: 'refuse', message: '服务忙' } })
  await expect(order.partner('dollars')).rejects.toMatch(
    /^(价格|供应商资料)读取失败，未更换(客户|供应商)：服务忙$/,
  )
  // A partner taken by halves, say with new terms but old prices, would show here.
  expect(order.order).toEqual(before)
})
