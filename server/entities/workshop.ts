/*
 * Process routes are built from a compact table by looking up each step among the book's
 * processes, so processes, materials and suppliers must be available when the seed runs. Only the
 * parts book gets routes and machine groups. The exported helpers answer which route makes a
 * product and which faults belong to a process, and the functions at the end pass both on to the
 * pages.
 */
import { books } from '../accounts'
import { find, id, rows, table, type Entity, type Functions, type Row } from '../engine'
import { rounded } from '../logic/lines'
import { material } from './materials'

// Process routes, machine groups, and what can go wrong at a process.

const process = (book: string, nick: string) =>
  rows(book, 'Process').find((row) => row.Process_Nick.startsWith(nick))

/**
 * Steps are parted by spaces and matched against the start of a process's nick, so a step can't
 * contain a space itself. The position of a row matters too: its id, its number and whether it is
 * in use follow from it.
 */
const routes: [nick: string, material: string, steps: string, remark?: string][] = [
  ['叶轮加工', 'CP-1001', '下料 数控车 铣削 去毛刺 100% 包装', '动平衡在精车之后做'],
  ['叶轮（双吸）加工', 'CP-1002', '下料 清洗 数控车 CNC 清洗 100% 包装', '精车前后各清洗一次'],
  ['铸铁叶轮', 'CP-1003', '数控车 铣削 去毛刺 包装'],
  ['法兰 DN50', 'CP-1010', '下料 数控车 钻孔 去毛刺 包装'],
  ['法兰 DN80', 'CP-1011', '下料 数控车 钻孔 去毛刺 包装'],
  ['法兰 DN100（高压）', 'CP-1012', '下料 热处理 数控车 钻孔 磨削 100% 包装', '热处理委外，工期 3 天'],
  ['泵轴', 'CP-1020', '下料 热处理 数控车 磨削 100% 包装'],
  ['密封压盖', 'CP-1021', '下料 数控车 去毛刺'],
  ['导靴支架 & 喷塑', 'CP-2001', '激光 焊接 喷塑 装配'],
  ['刹车片背板 #2', 'CP-2002', '冲压 去毛刺 清洗 100% 包装'],
  ['教具小车底盘', 'CP-2003', '激光 折弯 阳极 装配 包装'],
  ['座椅滑轨（左）', 'CP-2004', '冲压 折弯 焊接 喷塑 装配'],
  ['座椅滑轨（右）', 'CP-2005', '冲压 折弯 焊接 喷塑 装配'],
  ['导轨压板', 'CP-2006', '冲压 去毛刺 包装'],
  ['叶轮毛坯粗车', 'BC-0101', '下料 数控车'],
  ['法兰毛坯粗车', 'BC-0102', '下料 数控车'],
  ['泵轴调质', 'BC-0103', '下料 热处理 数控车'],
  ['样品试制 100%', '', '下料 CNC 去毛刺'],
]

/** Who does that kind of work for others. */
function outside(book: string, nick: string): string {
  const workers = rows(book, 'Supplier').filter((row) => row.Remark?.startsWith('委外'))
  // The last two characters of the process are looked for in the remarks, so 热处理 is sought as 处理.
  // Failing that the first such supplier is taken, and without any the field stays empty.
  return (workers.find((row) => row.Remark.includes(nick.slice(-2))) ?? workers[0])?.F_Id ?? ''
}

function route(book: string, [nick, code, steps, Remark = '']: (typeof routes)[number], i: number): Row {
  // The first route is numbered GY001. Those at i = 2 and i = 10 are seeded as not in use, so
  // `defaultCraft` finds no route for CP-1003 and CP-2003.
  return {
    F_Id: id('Craft', book, i),
    Craft_Name: `GY${String(i + 1).padStart(3, '0')} ${nick}`,
    Craft_Nick: nick,
    Craft_Material: code && material(code),
    IsEnabled: i % 8 !== 2,
    Remark,
    Details: steps.split(' ').map((name, Sort, all) => {
      const own = process(book, name)
      const isOutside = own?.Remark === '委外'
      // `Sort` counts from 0 here but is stored from 1: the third step, if done in-house, takes
      // 0.05 + 2 × 0.02 = 0.09. Steps done outside have a supplier instead of a time.
      return {
        CraftEntry_Process: own?.F_Id,
        CraftEntry_Name: own?.Process_Name,
        CraftEntry_Nick: own?.Process_Nick,
        CraftEntry_StationPCSPrice: own?.Process_Bypcs,
        CraftEntry_StationTimePrice: own?.Process_Bytime,
        CraftEntry_Bypcs: own?.Process_Bypcs,
        CraftEntry_Bytime: own?.Process_Bytime,
        CraftEntry_Stime: isOutside ? undefined : rounded(0.05 + Sort * 0.02),
        CraftEntry_IsLast: Sort === all.length - 1,
        CraftEntry_Ots: isOutside,
        CraftEntry_Supplier: isOutside ? outside(book, own!.Process_Nick) : '',
        Remark: own?.Remark ?? '',
        Sort: Sort + 1,
      }
    }),
  }
}

/**
 * A key needs only to occur within the process's nick, and the first that does wins; other
 * processes have no faults.
 */
const faults: Record<string, string[]> = {
  数控车: ['尺寸超差', '表面粗糙度不合格', '撞刀', '装夹变形 & 压痕'],
  冲压: ['毛刺超过 0.1 mm', '开裂', '漏冲孔'],
  喷塑: ['流挂', '色差', '附着力不足（百格 < 4B）'],
}

export const entities: Entity[] = [
  {
    name: 'Craft',
    modules: ['PSIBase'],
    seed: (book) => (book === books.parts ? routes.map((own, i) => route(book, own, i)) : []),
    idParam: 'CraftId',
    actions: { QryList: { as: 'page' } },
    filters: { Craft: (row, text) => `${row.Craft_Name}`.includes(String(text)) },
    // The product's names are read from the material at each view, not copied into the route.
    view: (row, book) => {
      const own = find(book, 'Material', row.Craft_Material)
      return {
        Craft_Id: row.F_Id,
        MaterialName: own?.Material_Name ?? '',
        MaterialNick: own?.Material_Nick ?? '',
        MaterialSpecifications: own?.Material_Specifications ?? '',
      }
    },
  },
  {
    name: 'StationType',
    modules: ['PSIBase'],
    seed: (book) =>
      table(
        'StationType',
        '_Name _Nick',
        book === books.parts
          ? [
              ['CNC', '数控车床'],
              ['MC', '加工中心（三轴 & 五轴）'],
              ['PR', '冲床'],
              ['LC', '激光切割'],
              ['AS', '装配线'],
            ]
          : [],
      ),
  },
]

/** The faults that can be found at a process. */
export const faultsOf = (process?: Row) =>
  (Object.entries(faults).find(([nick]) => process?.Process_Nick.includes(nick))?.[1] ?? []).map((label) => ({
    value: id('config', process?.F_Id, label),
    label,
    type: 'fault',
  }))

/** The route by which a product is made, if there is one in use. */
export const defaultCraft = (book: string, product: unknown) =>
  rows(book, 'Craft').find((row) => row.Craft_Material === product && row.IsEnabled)

export const functions: Functions = {
  'api/PSIBase/Craft/GetDefaultCraftList': (ask) =>
    [ask.param('MaterialIds')].flat().flatMap((product) => defaultCraft(ask.book, product) ?? []),
  'api/PSIBase/Process/GetConfigs': (ask) => {
    const own = find(ask.book, 'Process', ask.param('processId'))
    // Scrap comes first even for an unknown process. The ids include the process, so the same
    // label differs between processes.
    return [{ value: id('config', own?.F_Id, 'scrap'), label: '料废', type: 'scrap' }, ...faultsOf(own)]
  },
}
