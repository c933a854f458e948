/*
 * Seeds inspection plans for the parts book and serves them as an entity, with a function that
 * proposes the name for the next plan. `plan` turns each `Seed` into a stored row, replacing the
 * words for step, tool and type by dictionary ids. The product is stored by its code alone, so
 * `view` looks up the material's names on reading, and the first filter relies on the names that
 * `view` adds.
 */
import { books } from '../accounts'
import { day, id, rows, type Entity, type Functions, type Row } from '../engine'
import { entryId } from '../engine/dictionary'
import { seededFiles } from '../logic/files'
import { staff } from './staff'

// Plans for inspections: what is measured of a product, by which tool and within which limits.

/** The item, what it must be, its tool, and the nominal value with its limits; null doesn't bound. */
type Item = [
  step: string,
  standard: string,
  tool: string,
  values?: [nominal: number, lower: number | null, upper: number | null],
  type?: string,
]
/**
 * An omitted status becomes '11500', and an omitted product leaves the plan without one. The
 * version must be given, but may be an empty string.
 */
interface Seed {
  nick: string
  version: string
  status?: string
  product?: string
  /** the inspections that it is offered for, unless an item names another */
  type: string
  remark?: string
  files?: string[]
  items: Item[]
}

/**
 * Has three of the five places of an `Item`. To name a type after it, `[...look, undefined, '自检']`
 * fills the place of the values, or else the type would land there.
 */
const look: [string, string, string] = ['外观', '无毛刺、划伤 & 磕碰', '目视']

const seeds: Seed[] = [
  {
    nick: '叶轮尺寸检验',
    version: 'A/1',
    product: 'CP-1001',
    type: '成品检验',
    files: ['叶轮检验指导书', '叶轮测量点'],
    items: [
      // both ends, by the same words
      ['外径', 'Φ180 ±0.05', '千分尺 (0–25 mm)', [180, 179.95, 180.05], '完工入库'],
      ['外径', 'Φ180 ±0.05', '千分尺 (0–25 mm)', [180, 179.95, 180.05], '工序汇报检验'],
      ['表面粗糙度', 'Ra ≤ 1.6', '粗糙度仪', [1.6, null, 1.6], '末检'],
      [...look, undefined, '成品检验'],
    ],
  },
  {
    nick: '法兰端面 & 同轴度',
    version: 'A/0',
    product: 'CP-1010',
    type: '成品检验',
    items: [['平面度 & 同轴度', '≤ 0.03', '百分表 & 平板', [0, 0, 0.03]], look],
  },
  { nick: '阳极氧化外观', version: 'B/2', type: '委外检验', remark: '100% 目视', items: [look] },
  {
    nick: '包装跌落测试',
    version: 'A/0',
    status: '10000',
    product: 'FL-0001',
    type: '来料检验',
    items: [['跌落试验', '80 cm，六面各一次，不破裂', '目视']],
  },
  {
    nick: '圆钢材质 & 硬度',
    version: 'A/0',
    product: 'YL-0005',
    type: '来料检验',
    items: [
      ['材质', '45#，附材质单', '光谱仪'],
      ['硬度', 'HRC 20–28', '洛氏硬度计', [24, 20, 28]],
      ['外径', 'Φ40 ±0.3', '游标卡尺', [40, 39.7, 40.3]],
    ],
  },
  {
    nick: '刹车片背板平面度',
    version: '',
    product: 'CP-2002',
    type: '过程检验',
    items: [['平面度 & 同轴度', '≤ 0.1', '百分表 & 平板', [0, 0, 0.1]]],
  },
  {
    nick: '客供件抽检（旧编码）',
    version: 'A/0',
    product: 'KH-OLD-88',
    type: '来料检验',
    items: [look],
  },
  {
    nick: '机加工首件、巡检 & 自检',
    version: 'A/0',
    type: '自检',
    items: [
      ['外径', '按图纸', '游标卡尺', [40, 39.9, 40.1], '首检'],
      ['长度', '按图纸', '游标卡尺', [120, 119.8, 120.2], '巡检'],
      [...look, undefined, '自检'],
    ],
  },
]

/**
 * The position in `seeds` makes both the id and the name: the first becomes SIP-001. Putting a
 * seed anywhere but at the end renames those behind it.
 */
function plan(book: string, seed: Seed, i: number): Row {
  const F_Id = id('Plan', book, i)
  // In the details a missing value and an explicit null both end as null, while a limit of 0 stays
  // 0: `[1.6, null, 1.6]` gives no lower limit and an upper one of 1.6. `k` is 0 for the first
  // item only, which is thus the one checked in full.
  return {
    F_Id,
    Plan_Name: `SIP-${String(i + 1).padStart(3, '0')}`,
    Plan_Nick: seed.nick,
    Plan_Version: seed.version,
    Plan_Status: seed.status ?? '11500',
    Plan_Product: seed.product,
    Remark: seed.remark,
    Attachment: seededFiles(book, F_Id, seed.files ?? []),
    Create_User: staff(i % 3 ? '方敏' : '周伟'),
    Create_Time: day(-20 - i * 9, '09:10:00'),
    Details: seed.items.map(([step, standard, tool, values, type], k) => ({
      PlanEntry_Step: entryId('Inspection_Item', step),
      PlanEntry_Item: standard,
      PlanEntry_Standard: values?.[0] ?? null,
      PlanEntry_Lower: values?.[1] ?? null,
      PlanEntry_Upper: values?.[2] ?? null,
      PlanEntry_Tool: entryId('Inspection_Tool', tool),
      PlanEntry_Times: k ? '每批 5 件' : '全检',
      PlanEntry_Process: rows(book, 'Process').find((row) => /检/.test(row.Process_Nick))?.F_Id,
      PlanEntry_Sort: k + 1,
      PlanEntry_Remark: String(k + 1),
      PlanEntry_Type: entryId('InspectionApply_Type', type ?? seed.type),
      Remark: '',
    })),
  }
}

export const entities: Entity[] = [
  {
    name: 'Plan',
    modules: ['PSIInventory'],
    seed: (book) => (book === books.parts ? seeds.map((own, i) => plan(book, own, i)) : []),
    // The code is compared with `Material_Name`, not with an id. Where no material has it, the
    // three names stay undefined and the plan is still shown.
    view: ({ Plan_Product }, book) => {
      const product = rows(book, 'Material').find((row) => row.Material_Name === Plan_Product)
      const { Material_Name, Material_Nick, Material_Specifications } = product ?? {}
      return { Material_Name, Material_Nick, Material_Specifications }
    },
    filters: {
      PurchaseOrderEntryMaterial: (row, text) =>
        `${row.Plan_Product} ${row.Material_Nick} ${row.Material_Specifications}`.includes(String(text)),
      Fault_Nick: (row, text) => `${row.Plan_Name} ${row.Plan_Nick}`.includes(String(text)),
    },
  },
]

export const functions: Functions = {
  // the one after the highest
  'api/PSIInventory/Plan/GetPlanName': ({ book }) => {
    // Names of another form count as 0. The eight seeds lead to SIP-009, and without plans the 0
    // in `Math.max` leads to SIP-001. Padding doesn't cut, so 1000 gives SIP-1000.
    const numbers = rows(book, 'Plan').map((row) => Number(/^SIP-(\d+)$/.exec(row.Plan_Name)?.[1] ?? 0))
    return `SIP-${String(Math.max(0, ...numbers) + 1).padStart(3, '0')}`
  },
}
