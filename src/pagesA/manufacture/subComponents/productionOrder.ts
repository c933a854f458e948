/*
 * Supplies the document page with what is particular to a production order: how one begins, is
 * loaded, checked and sent, and which buttons move its products from one run to another. The order
 * holds products in `Children`, and a product holds its materials in `Children` again, so most
 * steps here work on two levels. Buttons pick products by their run and pass them to `move`, which
 * posts them and reads the order again. `newProduct` is the way in for a material that the user
 * adds.
 */
import { askErp } from '@/api/askErp'
import { baseList } from '@/api/lists'
import type { Part } from '@/api/part'
import { failureText } from '@/api/send'
import type { ActionTools } from '@/document/documentActions'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { attachUnits } from '@/lines/attachUnits'
import { linesFault } from '@/lines/lineFault'
import { inStock } from '@/lines/stockOnHand'
import { unitsPerMain } from '@/record/storeFields'
import type { ChoiceOf } from '@/selection/pickers'
import { currentUser } from '@/session/currentUser'
import { today } from '@/utils/dates'
import { floatMul, formatNum } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { findMainUnit } from '@/utils/units'
import { materialNumbers, productNumbers, productOf, type Bill } from './productLine'
import { mayRun, movedTo, productsOf, rowsBeyond, rowsIn, type RunRow } from './runSteps'

/** What a production order says to `useDocumentPage`. `askTarget` lets the user choose how far products go back. */
export const productionOrder = (
  askTarget: (products: RunRow[]) => Promise<string | undefined>,
): DocumentOptions => ({
  kind: kinds.productionOrder,
  lists: ['processList', 'projectList'],
  waiting: { save: '请稍后' },
  create,
  // Products and materials get their units on every load, because `body` takes `units` off the
  // materials before they are sent.
  loaded: async (order, _before, part) => ({
    ...order,
    Children: await nameProducts(order.Children ?? [], part),
  }),
  line: productNumbers,
  check: ({ Children: products }) =>
    linesFault(
      (products ?? []).flatMap(({ Children }) => (Children ?? []) as Row[]),
      materialNumbers,
    ),
  body,
  more: {
    release: forward('下达', '10000', '11200'),
    start: forward('开工', '11200', '11300'),
    withdrawLines: {
      // Something must have gone beyond 10000, the lowest target there is, or there would be
      // nothing to take back.
      shown: (order) => isRunning(order) && mayRun('撤回') && !!rowsBeyond(productsOf(order), '10000').length,
      async run(order, tools) {
        const products = productsOf(order)
        const target = await askTarget(products)
        // Without a target the user has backed out and nothing is sent. Otherwise only products
        // beyond the target move; those at or before it stay as they are.
        if (target) await move(target, rowsBeyond(products, target), tools)
      },
    },
  },
})

/**
 * A failed request for the types gives an empty list, so that `type` is undefined and the order
 * begins with empty type fields.
 */
async function create(): Promise<DocumentRecord> {
  // a new order can do without a type
  const [type] = await baseList('assignTypeList').then(undefined, () => [])
  return {
    Assign_DateTime: today(),
    Assign_Type: type?.value ?? '',
    AssignTypeNick: type?.label ?? '',
    BillerUserNick: currentUser().UserNick ?? '',
    Children: [],
  }
}

/** The units of materials are choices of their form, not data. Those of steps are. */
const body = ({ Children, ...order }: DocumentRecord) => ({
  ...order,
  Children: Children?.map((product) => ({
    ...product,
    Children: (product.Children as Row[] | undefined)?.map((line) => ({ ...line, units: undefined })),
  })),
})

/**
 * The status may come as a number or as text, so it is compared as text.
 */
const isRunning = ({ Assign_Status, IsClosed }: DocumentRecord) =>
  String(Assign_Status) === '11500' && !IsClosed

/** A step that all products in a state take together. */
const forward = (step: '下达' | '开工', from: string, to: string) => ({
  // One filter decides both whether the button shows and what it sends: of three products with two
  // in `from`, those two move and the third is left alone.
  shown: (order: DocumentRecord) =>
    isRunning(order) && mayRun(step) && !!rowsIn(productsOf(order), from).length,
  run: (order: DocumentRecord, tools: ActionTools) => move(to, rowsIn(productsOf(order), from), tools),
})

/**
 * The words for the message in `move`, by the run that was reached; 11200 reads 工单已处于下达状态. A new
 * target needs an entry here.
 */
const reached: Record<string, string> = { 10000: '未下达', 11200: '下达', 11300: '开工' }

/**
 * Sends products to another run in one request. The order is read again only after success, since
 * the runs on the page are outdated then; after a failure they still hold.
 */
async function move(run: string, products: RunRow[], { cover, post, isDone, readAgain }: ActionTools) {
  if (!products.length) return
  cover('加载中')
  const outcome = await post('EditProductRunBatch', movedTo(run, products))
  if (isDone(outcome, `操作成功! 工单已处于${reached[run]}状态`, '操作失败!')) await readAgain()
}

/** The product that a chosen material becomes, with its default route and bill. */
export async function newProduct(material: ChoiceOf<'material'>): Promise<Row> {
  // The three requests run side by side. A missing list of processes is tolerated as an empty one,
  // whereas a default that `defaultOf` couldn't ask for rejects the whole call, and no product is
  // made.
  const [route, bill, processes] = await Promise.all([
    defaultOf<ChoiceOf<'craft'>>('Craft/GetDefaultCraftList', material),
    defaultOf<Bill>('BillOfMaterial/GetDefaultBomList', material),
    baseList('processList').then(undefined, () => []),
  ])
  const [product] = await nameProducts([productOf(material, route, bill, processes)])
  const lines = (product!.Children ?? []) as Row[]
  const stock = await inStock(lines.map((line) => line.AssignEntry_Material))
  // Stock is counted in the main unit and shown in that of the line: 5 in stock at 12 units per
  // main unit give 60. A material that `stock` doesn't know counts as 0. The units must be
  // attached before this.
  return { ...product, Children: lines.map((line) => ({ ...line, ...inLineUnit(line, stock) })) }
}

/** What lies in stock of a material, as the server tells it of stored lines. */
const inLineUnit = (line: Row, stock: Map<unknown, number>) => ({
  AssignEntry_InventoryQuantity: formatNum(
    floatMul(stock.get(line.AssignEntry_Material) ?? 0, unitsPerMain(line, 'AssignEntry')),
    3,
  ),
})

/** A server that refuses has none for this material; without an answer nobody knows. */
async function defaultOf<T>(action: string, { MaterialId }: ChoiceOf<'material'>) {
  const data = { MaterialIds: [MaterialId] }
  const outcome = await askErp<T[] | null>({ path: `api/PSIBase/${action}`, method: 'POST', data })
  if (outcome.end === 'answered') return outcome.data?.[0]
  // A refusal that came with an envelope falls through and returns undefined, which means no
  // default. The rest is thrown, so that a lost connection isn't mistaken for a material without a
  // route or bill.
  if (outcome.end === 'unreachable' || !outcome.envelope) throw failureText(outcome)
}

const mainUnitOf = (material: Row) => {
  const { mainUnit } = findMainUnit(material)
  return { AssignEntry_MUnit: mainUnit.Id, AssignEntry_MUnitNick: mainUnit.Nick }
}

/** Gives products and their materials the units by which they are counted. */
async function nameProducts(products: readonly Row[], part?: Part): Promise<Row[]> {
  // Materials of all products are joined into one list, so that their units take one call instead
  // of one per product.
  const materials = products.map(({ Children }) => (Children ?? []) as Row[])
  const [own, named] = await Promise.all([
    attachUnits({ prefix: 'AssignProduct' }, products, { part }),
    attachUnits({ prefix: 'AssignEntry' }, materials.flat(), { made: mainUnitOf, part }),
  ])
  // `splice` takes the front off `named` at each turn: with 2 and 3 materials, the first product
  // gets the first two and the second the three that remain. This relies on `attachUnits` keeping
  // order and number.
  return own.map((product, i) => ({ ...product, Children: named.splice(0, materials[i]!.length) }))
}
