/*
 * Turns a compact table of tuples into the seed rows of production orders, with days given as
 * offsets instead of dates. assignOrders walks the table from top to bottom, made works out each
 * product line, and stepOf and needed fill in that line's route steps and materials. One set of
 * claimed sales lines is carried through the whole walk, so the order of the table decides which
 * product gets a sales line first. Planned quantities of steps are not set here; the seed hook of
 * the Assign entity adds them afterwards.
 */
import { day, find, id, rows, type Row } from '../engine'
import { seededFiles } from '../logic/files'
import { rounded } from '../logic/lines'
import { isApproved } from '../logic/links'
import { billName, partsOf } from './boms'
import { lineAttributes, material } from './materials'
import { department, staff } from './staff'
import { defaultCraft } from './workshop'

/**
 * What departs from the plain case for one product. Whatever is left out falls back in made: the
 * main unit, an empty batch number, no drawings, a search for a sales line, and a start on the day
 * after the order.
 */
interface Own {
  /** the unit that it is planned in, where this isn't the main one */
  unit?: string
  batch?: string
  drawings?: string[]
  /** nobody has ordered it yet */
  forStock?: true
  /** nobody has said when it begins */
  unplanned?: true
}

/**
 * The quantity counts in own.unit where that is given and in the main unit otherwise, so 30 with
 * the unit 箱 means 30 of those, not 30 pieces.
 */
type Product = [code: string, workshop: string, quantity: number, run: string, own?: Own]

/**
 * The day is an offset handed to day(), zero or negative in this table. Products follow as rest
 * elements, so an order with several of them simply has a longer tuple.
 */
type Order = [name: string, status: string, day: number, ...products: Product[]]

/**
 * All of these are for stock, so the repeated orders built from them never claim a sales line.
 */
const routine: Product[] = [
  ['CP-1001', '机加工车间', 60, '11300', { forStock: true }],
  ['CP-1012', '机加工车间', 30, '11300', { forStock: true }],
  ['CP-2002', '冲压车间', 3000, '11300', { forStock: true }],
  ['CP-1010', '机加工车间', 240, '11300', { forStock: true }],
  ['CP-2001', '冲压车间', 80, '11300', { forStock: true }],
]

/** Production orders with their products, newest first. */
const orders: Order[] = [
  ['SC-011', '10000', 0, ['CP-1003', '机加工车间', 500, '10000'], ['CP-2004', '冲压车间', 120, '10000']],
  ['SC-010', '11100', -1, ['CP-1011', '机加工车间', 30, '10000', { unit: '箱' }]],
  [
    'SC-001',
    '11500',
    -2,
    ['CP-1001', '机加工车间', 120, '11300', { batch: 'P240501', drawings: ['叶轮 A3 版', '动平衡记录表'] }],
    ['CP-1012', '机加工车间', 40, '11200', { drawings: ['法兰 DN100'] }],
    ['CP-1021', '机加工车间', 200, '10000', { forStock: true }],
  ],
  ['SC-009', '11400', -2, ['CP-1012', '机加工车间', 60, '10000', { forStock: true }]],
  ['SC-002', '11500', -3, ['CP-1002', '机加工车间', 18, '11300']],
  ['SC-003', '11500', -5, ['CP-2001', '冲压车间', 1200, '11300', { unit: '套', batch: 'P2405-A+B 100%' }]],
  ['SC-008', '11300', -6, ['CP-2006', '冲压车间', 2000, '10000']],
  ['SC-007', '11500', -6, ['CP-2005', '冲压车间', 60, '10000']],
  ['SC-004', '11500', -8, ['CP-1010', '机加工车间', 120, '11300', { unit: '箱', batch: 'P240504' }]],
  [
    'SC-005',
    '11500',
    -9,
    ['CP-2003', '装配车间', 60, '11300', { unplanned: true, drawings: ['教具小车底盘'] }],
  ],
  [
    'SC-006',
    '11500',
    -15,
    ['CP-2002', '表面处理与包装车间（三号楼一层）', 52_000, '11300', { batch: 'P240404' }],
  ],
  // what is always made again; some of it hasn't begun
  ...Array.from({ length: 18 }, (_, i): Order => {
    // The five routine products take turns: i = 7 gives index 2, CP-2002, in order SC-043 on day
    // -23. An odd i replaces the run state with 11200, so that one gets 11200 instead of 11300.
    // With 18 entries the names run from SC-050 down to SC-033, clear of the SC-031 that follows.
    const [code, workshop, quantity, run, own] = routine[i % routine.length]!
    return [`SC-0${50 - i}`, '11500', -16 - i, [code, workshop, quantity, i % 2 ? '11200' : run, own]]
  }),
  ['SC-031', '11500', -34, ['CP-1020', '机加工车间', 96, '11500', { forStock: true, batch: 'P240331' }]],
]

/** The latest sold line of a product that no other order is for. */
function saleOf(book: string, productId: string, until: string, taken: Set<string>) {
  // Sales that aren't approved, or are dated after the production order, contribute an empty list
  // and so are passed over. The first match in the order of rows wins; if there is none, the
  // result is undefined and the caller leaves its sales fields empty.
  for (const sale of rows(book, 'SalesOrder'))
    for (const line of isApproved(sale, 'SalesOrder') && sale.SalesOrder_DateTime <= until
      ? sale.Details
      : [])
      if (line.SalesOrderEntry_Material === productId && !taken.has(line.F_Id)) {
        // Claimed in the caller's set before returning, so that no later product can be tied to
        // the same sales line.
        taken.add(line.F_Id)
        return { sale, line: line as Row }
      }
}

export function assignOrders(book: string): Row[] {
  // Made anew for each call and shared by all orders in it. A set for each order would let two
  // orders claim one sales line.
  const taken = new Set<string>()
  return orders.map(([name, status, offset, ...products], i) => {
    const date = day(offset)
    // The type and the remark go by position in the table: index 4 (SC-002) gets the trial type,
    // and index 2 (SC-001) the urgent remark. Inserting an order shifts both for those after it.
    return {
      F_Id: id('Assign', name),
      Assign_Name: name,
      Assign_Type: id('PSIAssign_Type', i % 6 === 4 ? '试制 & 打样' : '普通生产'),
      Assign_DateTime: date,
      Assign_Department: department('生产中心'),
      Assign_Biller: staff('陈雨'),
      Assign_Status: status,
      IsClosed: false,
      Create_Time: date.replace('00:00:00', '08:20:00'),
      Remark: i % 5 === 2 ? '急单，先做首件 & 送检' : '',
      Children: products.map((product, k) => {
        // The id is asked for by order name and position, and the same id is the key under which
        // the drawings are filed. Moving a product within its order therefore changes what both
        // are built from.
        const F_Id = id('AssignProduct', name, k)
        return { F_Id, AssignProduct_Name: `${name}-${k + 1}`, ...made(book, F_Id, product, offset, taken) }
      }),
    }
  })
}

function made(
  book: string,
  key: string,
  [code, workshop, quantity, run, own = {}]: Product,
  offset: number,
  taken: Set<string>,
) {
  // The code must exist among the materials of the book, as the next lines read its units without
  // a check.
  const product = find(book, 'Material', material(code))!
  // The first unit is taken as the main one. A unit name that matches none of the others falls
  // back to it silently, so a misspelt name changes the quantity instead of failing.
  const [main, ...others] = product.MaterialUnits
  const unit = others.find((one: Row) => one.Unit_Nick === own.unit) ?? main
  // In main units, which is what the materials below are reckoned from. With a conversion of 10, a
  // quantity of 30 becomes 300.
  const pieces = quantity * unit.Unit_Conversion
  // Goods for stock skip the search altogether, so they neither show a customer nor use up a sales
  // line that another product could take.
  const sold = own.forStock ? undefined : saleOf(book, product.F_Id, day(offset), taken)
  const craft = defaultCraft(book, product.F_Id)
  return {
    AssignProduct_Material: product.F_Id,
    AssignProduct_Specifications: product.Material_Specifications,
    AssignProduct_Unit: unit.Unit_Id,
    AssignProduct_MUnit: main.Unit_Id,
    AssignProduct_Quantity: quantity,
    AssignProduct_MQuantity: pieces,
    AssignProduct_StartTime: own.unplanned ? '' : day(offset + 1),
    AssignProduct_Deadline: day(offset + 12),
    AssignProduct_DeliveryDate: sold?.line.SalesOrderEntry_Deadline ?? '',
    AssignProduct_Run: run,
    AssignProduct_Craft: craft?.F_Id ?? '',
    AssignProduct_Customer: sold?.sale.SalesOrder_Customer ?? '',
    AssignProduct_Department: department(workshop),
    AssignProduct_Project: code === 'CP-1001' ? rows(book, 'Project')[0]?.F_Id : '',
    AssignProduct_AssignSourceName: sold?.sale.SalesOrder_Name ?? '',
    AssignProduct_SalesOrderEntry: sold?.line.F_Id ?? '',
    AssignProduct_BatchNo: own.batch ?? '',
    AssignProduct_Stock: product.Material_Stock,
    AssignProduct_AllExtendAttr: lineAttributes(product),
    BomNick: partsOf(book, product).length ? billName(product) : '',
    Attachment: seededFiles(book, key, own.drawings ?? []),
    Remark: '',
    Crafts: (craft?.Details ?? []).map((step: Row) => stepOf(step, craft!, product)),
    Children: partsOf(book, product).map((part, k) => needed(part, pieces, k, offset)),
  }
}

/**
 * Copies a step of the route into the order. A missing time becomes 0, which the order's page
 * shows as no capacity instead of dividing by it. No dosage is set, so complete counts it as 1
 * when it plans the step.
 */
const stepOf = (step: Row, craft: Row, product: Row): Row => ({
  AssignCraft_Name: step.CraftEntry_Name,
  AssignCraft_Nick: step.CraftEntry_Nick,
  AssignCraft_Process: step.CraftEntry_Process,
  AssignCraft_IsOts: step.CraftEntry_Ots,
  AssignCraft_IsLast: step.CraftEntry_IsLast,
  AssignCraft_Supplier: step.CraftEntry_Supplier,
  AssignCraft_SourceEntry: step.F_Id,
  AssignCraft_CraftEntry: step.F_Id,
  AssignCraft_Craft: craft.F_Id,
  AssignCraft_Unit: product.MaterialUnits[0].Unit_Id,
  AssignCraft_Stime: step.CraftEntry_Stime ?? 0,
  AssignCraft_Bypcs: step.CraftEntry_Bypcs,
  AssignCraft_Bytime: step.CraftEntry_Bytime,
  AssignCraft_AssignProduct: product.F_Id,
  // brake plates are inspected by two people alone
  AssignCraft_Employees:
    product.Material_Name === 'CP-2002' && /检/.test(step.CraftEntry_Nick)
      ? ['罗秀英', '方敏'].map(staff)
      : [],
  Remark: step.Remark,
  Sort: step.Sort,
})

function needed(
  { own, dosage, unit, scrap }: ReturnType<typeof partsOf>[number],
  pieces: number,
  k: number,
  offset: number,
) {
  // For 18 pieces at a dosage of 12.4 this is 223.2, and 2 percent of scrap makes it 227.664. The
  // scrap is added to the rounded amount, so the two stored figures agree with each other.
  const main = rounded(pieces * dosage, 3)
  const withScrap = rounded(main * (1 + scrap / 100), 3)
  // Amounts are worked out in main units first and converted last. The stored pair of totals
  // thereby also holds the ratio that inUnit in assigns.ts later uses to convert stock and issues.
  const inUnit = (quantity: number) => rounded(quantity / unit.Unit_Conversion, 3)
  return {
    AssignEntry_Material: own.F_Id,
    AssignEntry_Unit: unit.Unit_Id,
    AssignEntry_MUnit: unit.Unit_ToUnit,
    AssignEntry_Dosage: rounded(dosage / unit.Unit_Conversion, 6),
    AssignEntry_Quantity: inUnit(main),
    AssignEntry_MQuantity: main,
    AssignEntry_ScrapRate: scrap,
    AssignEntry_Total: inUnit(withScrap),
    AssignEntry_MTotal: withScrap,
    AssignEntry_QuantityDigits: own.Material_QuantityScale,
    AssignEntry_IsMain: !k,
    // of some nobody has said when they are needed
    AssignEntry_PlanDate: k % 2 ? '' : day(offset + 2),
    AssignEntry_Process: '',
    AssignEntry_BatchNo: '',
    AssignEntry_AllExtendAttr: lineAttributes(own),
    Remark: '',
  }
}
