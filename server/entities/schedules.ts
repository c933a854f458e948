/*
 * Plans quantities of running production steps on stations and serves them in two directions. The
 * seed walks from the production orders down to the steps and writes plan rows, which point to a
 * step and a station by id. bySteps gathers these rows by step, and scheduled adds them to the
 * steps that can be worked on, with sums, stations and people. plans goes the other way and gives
 * each planned quantity a row with the data of its step.
 */
import { books } from '../accounts'
import { day, derived, find, id, page, rows, textIn } from '../engine'
import type { Ask, Entity, Functions, Row, Search } from '../engine'
import { nickOf, rounded } from '../logic/lines'
import { crafts, operable } from './crafts'
import { staff } from './staff'

// Which quantity of a step is planned on which station, and the lists of running steps.

const machines: [process: string, station: string][] = [
  ['下料', '光纤激光切割机 3015'],
  ['激光', '光纤激光切割机 3015'],
  ['数控车', '数控车床 1#'],
  ['铣削', '加工中心 VMC850'],
  ['CNC', '五轴加工中心 FX 50'],
  ['冲压', '冲床 110T'],
  ['折弯', '数控折弯机'],
  ['装配', '装配线 A'],
  ['包装', '自动打包机'],
]

/** Every other step in production is planned, some in two halves. */
function seed(book: string): Row[] {
  // Flattens two levels, orders into products and products into steps, and keeps the products
  // whose run is 11300. The index used below counts through this one list.
  const steps = rows(book, 'Assign').flatMap((assign) =>
    (assign.Children as Row[]).flatMap((product) =>
      product.AssignProduct_Run === '11300' ? (product.Crafts as Row[]) : [],
    ),
  )
  // The index also counts steps that get no plan, so a step without a matching machine doesn't
  // shift the choice for those after it.
  return steps.flatMap((step, i) => {
    // The first entry whose process begins the step's nick decides, so a step may have a longer
    // name than the process. If none fits, nick stays undefined.
    const nick = machines.find(([process]) => step.AssignCraft_Nick.startsWith(process))?.[1]
    // The nick has to agree exactly with the one in the Station rows, or the step stays without a
    // plan.
    const station = rows(book, 'Station').find((row) => row.Station_Nick === nick)
    if (!station || i % 2) return []
    // The index is even here, so 0, 8 and 16 get two parts and 2, 4 and 6 get one. A part is half
    // of the planned quantity: of 100 pieces, step 8 has 50 and 50 planned, while step 2 has 50
    // planned and 50 still open.
    const parts = i % 8 ? 1 : 2
    // The second part starts one day after the first and is due one day later. The id is made of
    // the step and the part, so the two halves of a step don't collide.
    return Array.from({ length: parts }, (_, k) => ({
      F_Id: id('AssignCraftStation', step.F_Id, k),
      AssignCraftStation_AssignCraft: step.F_Id,
      AssignCraftStation_Station: station.F_Id,
      AssignCraftStation_Quantity: rounded(step.AssignCraft_PlanQuantity / 2, 2),
      AssignCraftStation_Employees: [staff(k ? '刘春花' : '孙大勇')],
      AssignCraftStation_StartTime: day(k, '08:00:00'),
      AssignCraftStation_Deadline: day(k + 1, '17:00:00'),
      AssignCraftStation_CreateUser: staff('陈雨'),
    }))
  })
}

/**
 * The call inside the arrow reaches the function above, not this property. Books other than the
 * parts book start without plans.
 */
export const entities: Entity[] = [
  { name: 'AssignCraftStation', modules: [], seed: (book) => (book === books.parts ? seed(book) : []) },
]

/**
 * Turns user ids into one text of nicks. No users give an empty text.
 */
const people = (book: string, users: string[]) => users.map((user) => nickOf(book, 'User', user)).join(',')

/**
 * Maps a step's id to its plans in the order of the stored rows. scheduled relies on that order,
 * as it takes the start from the first plan and the end from the last.
 */
const bySteps = derived((book) => {
  const planned = new Map<string, Row[]>()
  for (const row of rows(book, 'AssignCraftStation')) {
    const key = row.AssignCraftStation_AssignCraft
    planned.set(key, [...(planned.get(key) ?? []), row])
  }
  return planned
})

/** The steps with the machines and people that are planned for them. */
const scheduled = (ask: Ask): Row[] =>
  operable(ask).map((row) => {
    // A step without plans goes on with an empty list, so its quantity becomes 0, its texts empty
    // and HasStation false, with no case of its own.
    const plans = bySteps(ask.book).get(row.rowId) ?? []
    // A station that isn't found stays in the list as undefined; this is why the fields are read
    // with a question mark below.
    const stations = plans.map((plan) => find(ask.book, 'Station', plan.AssignCraftStation_Station))
    const quantity = plans.reduce((sum, plan) => sum + plan.AssignCraftStation_Quantity, 0)
    // The set names a person once even if he is planned for several parts, in the order in which
    // he first appears.
    const executers = [...new Set<string>(plans.flatMap((plan) => plan.AssignCraftStation_Employees))]
    const isRunning = row.AssignCraft_Busy === 1
    // The step's own station goes first. The first planned one is suggested only while the step
    // isn't busy; a busy step without a station keeps an empty text.
    const station = row.AssignCraft_Station || (!isRunning && stations[0]?.F_Id) || ''
    // The demand is what no plan covers yet: 100 planned for the step and 30 on stations leave 70,
    // and 120 on stations leave 0 instead of a negative number. Rounding to four places removes
    // the remainders of fractions.
    return {
      ...row,
      AssignCraft_Push: false,
      AssignCraft_Station: station,
      AssignCraft_StationType: find(ask.book, 'Station', station)?.Station_Type ?? '',
      AssignCraftStation_Quantity: quantity,
      AssignCraftStation_QuantityDemand: Math.max(rounded(row.AssignCraft_PlanQuantity - quantity, 4), 0),
      StationRange: stations.map((one) => one?.Station_Nick).join(','),
      Executers: executers,
      EmployeeRange: people(ask.book, executers),
      AssignProductCraftPlanStartTime: plans[0]?.AssignCraftStation_StartTime ?? '',
      AssignProductCraftPlanCompletionTime: plans.at(-1)?.AssignCraftStation_Deadline ?? '',
      HasStation: plans.length > 0,
      OutSourceSupplier: row.AssignCraft_Supplier || undefined,
    }
  })

/**
 * In HasHold the smaller-than is worked out before the ===. With true, a step with 40 of 100 made
 * is kept; with false, one with 100 of 100. The value has to be a boolean, or nothing matches.
 */
const search: Search = {
  search: [
    'AssignName',
    'AssignProductName',
    'AssignProductMaterialName',
    'AssignProductMaterialNick',
    'AssignProductMaterialSpecifications',
    'AssignProductCustomerNick',
  ],
  filters: {
    // what isn't finished
    HasHold: (row, isOpen) => row.AssignCraft_Quantity < row.AssignCraft_PlanQuantity === isOpen,
    AssignCraftProcess: (row, process) => row.AssignCraft_Process === process,
    // Executers is a list of ids, so a whole id must match here. Searching by a part of the name
    // goes through EmployeeRange.
    AssignCraftExecuter: (row, user) => row.Executers.includes(user),
    AssignType: (row, type) => row.AssignTypeId === type,
    ExtendAttr: textIn('AssignProduct_AllExtendAttr'),
    AssignCraft_StationRange: textIn('StationRange'),
    AssignCraft_EmployeeRange: textIn('EmployeeRange'),
    // The value is compared with the department of the step, not with a planned station.
    AssignCraft_AssignCraftStation: (row, workshop) => row.AssignCraft_Department === workshop,
  },
}

/** One row for each planned quantity. */
const plans = (book: string): Row[] => {
  // Starts from crafts, which needs just the book, whereas scheduled starts from operable, which
  // gets the whole request. The map saves searching the steps again for each plan.
  const steps = new Map(crafts(book).map((row) => [row.rowId, row]))
  return rows(book, 'AssignCraftStation').flatMap((plan) => {
    const step = steps.get(plan.AssignCraftStation_AssignCraft)
    const station = find(book, 'Station', plan.AssignCraftStation_Station)
    // A plan whose step isn't found is left out. One whose station isn't found stays, with empty
    // station fields.
    if (!step) return []
    // The row goes by the plan's own id, since a step planned in two parts appears twice.
    return {
      ...plan,
      rowId: plan.F_Id,
      Assign_Name: step.AssignName,
      Assign_DateTime: step.AssignDate,
      AssignProduct_Name: step.AssignProductName,
      AssignCraft_Name: step.AssignCraft_Name,
      AssignCraft_Process: step.AssignCraft_Process,
      AssignCraft_IsOts: !!step.AssignCraft_IsOts,
      AssignCraft_Stime: step.AssignCraft_Stime,
      Process_Nick: step.Process_Nick,
      Material_Name: step.AssignProductMaterialName,
      Material_Nick: step.AssignProductMaterialNick,
      Material_Specifications: step.AssignProductMaterialSpecifications,
      Station_Id: station?.F_Id ?? '',
      Station_Name: station?.Station_Name ?? '',
      Station_Nick: station?.Station_Nick ?? '',
      AssignCraftStation_EmployeeRange: people(book, plan.AssignCraftStation_Employees),
    }
  })
}

/**
 * The first list is narrowed to products in run 11300 before paging, the second takes the steps as
 * they come, and the third has no search of its own.
 */
export const functions: Functions = {
  'api/Manufacture/AssignCraft/GetAssignCraft11300': (ask) =>
    page(
      ask,
      scheduled(ask).filter((row) => String(row.AssignProductRun) === '11300'),
      search,
    ),
  'api/Manufacture/AssignCraft/GetAssignCraftTask': (ask) => page(ask, scheduled(ask), search),
  'api/Manufacture/AssignCraft/GetAssignCraftStationDetails': (ask) => page(ask, plans(ask.book)),
}
