/*
 * Defines the production order as a document: its nested lines, its seed, the names added for
 * reading and the checks made before saving. On reading, named goes down through products, steps
 * and materials, looking up names and adding what has been issued or returned. On writing, before
 * passes the products to complete, which sets the task numbers, run states and planned step
 * quantities. The seed goes through complete as well, so stored orders have the same shape
 * whichever way they came.
 */
import { books } from '../accounts'
import { find, refuse, rows, type Entity, type Functions, type Row } from '../engine'
import { dictionary } from '../engine/dictionary'
import { asDocument, formWithFlow } from '../logic/approval'
import { onHand } from '../logic/lots'
import { materialNames, nickOf, rounded } from '../logic/lines'
import { progress, refuseFollowed, taken } from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { assignOrders } from './assignSeeds'
import { materialOption } from './materials'

// Production orders: products, each with the steps of its route and the materials that it needs.

const title = (material?: Row) =>
  [material?.Material_Name, material?.Material_Nick, material?.Material_Specifications]
    .filter(Boolean)
    .join(' ')

export const typeNick = (type: unknown): string =>
  dictionary('PSIAssign_Type').find((entry) => entry.F_Id === type)?.Dictionary_Nick ?? ''

/** The sales order's line that a product is made for, and its order. */
export function saleFor(book: string, product: Row): { sale?: Row; line?: Row } {
  // A product without a sales line gives an empty object, and an id that no sales order holds
  // gives undefined for both, so callers must allow for either being absent.
  const wanted = product.AssignProduct_SalesOrderEntry
  if (!wanted) return {}
  const sale = rows(book, 'SalesOrder').find((row) => row.Details.some((line: Row) => line.F_Id === wanted))
  return { sale, line: sale?.Details.find((line: Row) => line.F_Id === wanted) }
}

/** An order as its page reads it. */
const named = (row: Row, book: string): Row => ({
  AssignTypeNick: typeNick(row.Assign_Type),
  AssignDepartmentNick: nickOf(book, 'Department', row.Assign_Department),
  BillerUserNick: nickOf(book, 'User', row.Assign_Biller),
  Children: row.Children.map((product: Row) => namedProduct(product, book)),
})

function namedProduct(product: Row, book: string): Row {
  const own = find(book, 'Material', product.AssignProduct_Material)
  const names = materialNames(book, 'AssignProduct', product)
  const customer = find(book, 'Customer', product.AssignProduct_Customer)
  const craft = find(book, 'Craft', product.AssignProduct_Craft)
  const { sale, line } = saleFor(book, product)
  // One list of units, shared by all steps of the product below. It is empty when the material
  // can't be found.
  const units = own ? materialOption(own, book).MaterialUnitList : []
  return {
    ...product,
    MaterialDataStr: title(own),
    Material_Icon: own?.Material_Icon ?? '',
    AssignProductUnitNick: names.AssignProduct_UnitNick,
    AssignProductMUnitNick: names.AssignProduct_MUnitNick,
    // a route that came with the product is known by its name alone
    CraftNick: craft?.Craft_Nick ?? product.CraftNick ?? '',
    AssignProduct_StockNick: nickOf(book, 'Stock', product.AssignProduct_Stock),
    AssignProductCustomerName: customer?.Customer_Name ?? '',
    AssignProductCustomerNick: customer?.Customer_Nick ?? '',
    AssignProductCustomerShort: customer?.Customer_Short ?? '',
    AssignProductDepartmentNick: nickOf(book, 'Department', product.AssignProduct_Department),
    SalesOrder: sale?.SalesOrder_Name ?? '',
    SalesOrderEntryMQuantity: line?.SalesOrderEntry_MQuantity,
    Crafts: product.Crafts.map((step: Row) => {
      // The current name of the process comes first; the name stored with the step serves when the
      // process is not found. Capacity is the inverse of the step's time as text, so a time of 40
      // gives 0.025000, while no time gives the number 0.
      const process = find(book, 'Process', step.AssignCraft_Process)?.Process_Nick ?? step.AssignCraft_Nick
      return {
        ...step,
        units,
        Capacity: step.AssignCraft_Stime ? (1 / step.AssignCraft_Stime).toFixed(6) : 0,
        ProcessNick: process,
        label: process,
      }
    }),
    Children: product.Children.map((line: Row) => namedMaterial(line, book)),
  }
}

function namedMaterial(line: Row, book: string): Row {
  const { AssignEntry_UnitNick, AssignEntry_MUnitNick } = materialNames(book, 'AssignEntry', line)
  // Both figures already allow for extra material granted beyond the plan.
  const { done, waiting } = issuing(book, line)
  // Returns and stock on hand are counted in main units, so both pass through inUnit before they
  // are shown next to the line's own quantities. With totals of 2 and 20, a stock of 35 shows as
  // 3.5.
  const back = taken(book, 'takenBack').get(line.F_Id) ?? 0
  return {
    ...line,
    MaterialDataStr: title(find(book, 'Material', line.AssignEntry_Material)),
    MaterialUnit: AssignEntry_UnitNick,
    AssignEntryMUnitNick: AssignEntry_MUnitNick,
    AssignEntry_InventoryQuantity: inUnit(line, onHand(book).get(line.AssignEntry_Material) ?? 0),
    AssignEntryStockOutQuantity: done,
    AssignEntryStockOutReturnStatistic: inUnit(line, back),
    UnclaimedQuantity: waiting,
  }
}

/** A quantity of a material in main units, in the unit of its line. */
export const inUnit = (line: Row, main: number) =>
  rounded((main * line.AssignEntry_Total) / line.AssignEntry_MTotal || 0, 3)

/** What was issued of a material that an order needs, and what still waits; more may have been granted than planned. */
export function issuing(book: string, line: Row) {
  const granted = taken(book, 'granted').get(line.F_Id) ?? 0
  // The grant is in main units and is added to both sides of the plan. With totals of 10 and 100,
  // a grant of 20 makes the plan 12 and 120; issuing 130 in main units then counts as exceeded,
  // issuing 120 does not.
  const whole = {
    Plan_Quantity: line.AssignEntry_Total + inUnit(line, granted),
    Plan_MQuantity: line.AssignEntry_MTotal + granted,
  }
  const issued = taken(book, 'issued').get(line.F_Id) ?? 0
  return { ...progress(whole, 'Plan', issued), granted, isExceeded: issued > whole.Plan_MQuantity }
}

/** What the server knows better than the page: task numbers, run states, and how much of each step is planned. */
function complete(products: Row[], order: Row, stored: Row | undefined) {
  // Stored products by id, so that an incoming line can be told from a new one. Without a stored
  // order the map is empty and every line counts as new.
  const known = new Map<string, Row>((stored?.Children ?? []).map((product: Row) => [product.F_Id, product]))
  // Reads the number at the end of each stored name, so those names must end in digits.
  const numbers = [...known.values()].map((product) => Number(/\d+$/.exec(product.AssignProduct_Name)?.[0]))
  // Counting goes on from the highest stored number, not from how many there are: after -1 and -3
  // the next is -4. The 0 lets an order without products begin at -1.
  let last = Math.max(0, ...numbers)
  for (const product of products) {
    const own = known.get(product.F_Id)
    // The stored name and run state win over whatever was sent, so a save can't renumber a task or
    // move it to another state. A new line starts at 10000, the one state that lets an approval be
    // rolled back.
    product.AssignProduct_Name = own?.AssignProduct_Name ?? `${order.Assign_Name}-${++last}`
    product.AssignProduct_Run = own?.AssignProduct_Run ?? '10000'
    product.Children ??= []
    // A missing list is created on the product itself, since reading the order maps over the steps
    // and materials unchecked. A dosage that is blank or 0 counts as 1, so 60 pieces plan 60 for
    // that step.
    for (const step of (product.Crafts ??= []))
      step.AssignCraft_PlanQuantity = rounded(
        Number(product.AssignProduct_MQuantity || 0) * (Number(step.AssignCraft_Dosage) || 1),
        4,
      )
  }
}

export const functions: Functions = {
  'api/Manufacture/Assign/GetAssignOrderNumber': (ask) => ({ AssignOrderName: nextNumber(ask.book, 'SC') }),
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Assign',
      modules: ['Manufacture'],
      lines: {
        Children: {
          prefix: 'AssignProduct',
          keeps: ['CraftNick', 'BomNick'],
          lines: { Crafts: { prefix: 'AssignCraft' }, Children: { prefix: 'AssignEntry' } },
        },
      },
      seed(book) {
        // Only this one book starts with production orders; others begin empty.
        const orders = book === books.parts ? assignOrders(book) : []
        // The order is passed as its own stored version, so its seeded names and run states are
        // kept and just the planned quantities of the steps are added.
        for (const order of orders) complete(order.Children, order, order)
        return orders
      },
      actions: { GetAssignData: { as: 'one' } },
      idParam: 'AssignId',
      view: (row, book) => (row.Assign_Id ? {} : named(row, book)),
      before(action, row, stored, ask) {
        if (action === 'RollbackAudit') {
          // One product in any state but 10000 is enough to refuse. The state is compared as text,
          // so a number passes the same test.
          if (stored!.Children.some((product: Row) => String(product.AssignProduct_Run) !== '10000'))
            refuse('工单已下达生产，不能反审核')
          // Asks in the same way about goods issued, made or stored and steps received or done,
          // all of which build on the approved order.
          refuseFollowed(ask.book, stored!, 'issued', 'made', 'stored', 'stepReceived', 'stepDone')
        }
        // A new order gets an empty list, while an update that sends no products leaves the stored
        // ones untouched. Merging the stored order under the sent row keeps Assign_Name at hand
        // for numbering when an update leaves it out.
        if (!stored) row.Children ??= []
        if (row.Children) complete(row.Children, { ...stored, ...row }, stored)
      },
    },
    {
      title: '生产工单',
      letters: 'SC',
      form: formWithFlow('f3bd678b-f569-4923-ac8e-0be291660602', '生产工单', ['生产经理审批', '周伟']),
      madeByClient: () => true,
    },
  ),
]
