/*
 * Seeds materials with their units, attributes and formulas, guards later changes to them and
 * shapes them for pages that pick a material. The short tuples in materials go through
 * materialRow, which has unitRows expand the text of units and fills in defaults, accounts and
 * stock limits. Ids are derived from codes and names, so these rows refer to each other without a
 * lookup. Before a write, the Material entity checks stock and references, then settles the id
 * that the unit rows carry. materialOption and proposedPrice turn a stored row into what a line of
 * a document starts with.
 */
import { books } from '../accounts'
import {
  cut,
  find,
  id,
  listed,
  newId,
  query,
  readFilter,
  refuse,
  refuseNamed,
  rows,
  table,
  type Entity,
  type Functions,
  type Row,
} from '../engine'
import { entryId } from '../engine/dictionary'
import { seededFiles } from '../logic/files'
import { onHand } from '../logic/lots'
import { account } from './finance'
import { category, namesIn, pathOf } from './materialTypes'
import { stock } from './production'

/** Id of a material by its code. */
export const material = (code: string) => id('Material', code)

const family = (nick: string) => id('Family', nick)
/**
 * The family's name is part of the id, so attributes of two families may share a name without
 * sharing an id.
 */
const attribute = (familyNick: string, nick: string) => id('FamilyEntry', familyNick, nick)
/**
 * materialTypes derives the id of 千克 in the same way; the two must stay alike for a category's
 * default unit to match a material's.
 */
const unit = (nick: string) => id('PSIMaterial_Unit', nick)

/**
 * The filter is JSON inside a query string, so its braces and quotes have to be encoded.
 */
const optionsOf = (dictionary: string) =>
  `api/SystemManager/Dictionary/GetDictionaryToSelectList?keyword=${encodeURIComponent(`{"DictionaryName":"${dictionary}"}`)}`

// property type 1: fixed for each material, 2: entered on each line; the last column: counts in the stock
const attributes = table(
  'FamilyEntry',
  'family _Nick _DataType _DataSourceUrlPath _PropertyType _PropertyIsInventory',
  [
    ['型材', '牌号', 'DropDown', optionsOf('Material_Grade'), 1, false],
    ['型材', '米重(kg/m)', 'Decimal', '', 1, false],
    ['型材', '长度(mm)', 'Decimal', '', 2, true],
    ['型材', '备注', 'NVarChar', '', 2, false],
    ['颜色件', '颜色', 'DropDown', optionsOf('Material_Color'), 2, true],
    ['颜色件', '表面处理', 'NVarChar', '', 1, false],
    ['颜色件', '是否刻字', 'Bit', '', 2, false],
  ],
).map(({ family: own, ...row }, i): Row => ({
  ...row,
  F_Id: attribute(own, row.FamilyEntry_Nick),
  FamilyId: family(own),
  FamilyEntry_Sort: i,
}))

/**
 * A value picked from a dictionary is kept as JSON text with id and label, like 牌号 on the
 * aluminium profile below.
 */
const black = JSON.stringify({ value: id('Material_Color', '黑色'), label: '黑色' })
/**
 * Keyed by the attribute's name. lineAttributes turns to it when the material has no fixed value
 * of its own, and to an empty string when the name isn't here either.
 */
const entered: Row = { 颜色: black, '长度(mm)': '6000' }

/** The attributes of a material as the lines of documents keep them, with what was entered there. */
export const lineAttributes = (of: Row) =>
  JSON.stringify(
    attributes
      .filter((entry) => entry.FamilyId === of.Material_Family)
      .map((entry) => ({
        OrderExtendAttr_PId: entry.F_Id,
        OrderExtendAttr_Name: entry.FamilyEntry_Nick,
        OrderExtendAttr_Format: entry.FamilyEntry_DataType,
        OrderExtendAttr_Type: entry.FamilyEntry_PropertyType,
        OrderExtendAttr_CalcInventory: entry.FamilyEntry_PropertyIsInventory,
        OrderExtendAttr_Value:
          of.MaterialPropertys.find((own: Row) => own.Property_Id === entry.F_Id)?.Property_Value ??
          entered[entry.FamilyEntry_Nick] ??
          '',
        source: entry.FamilyEntry_DataSourceUrlPath,
      })),
  )

/**
 * The formula below names the length by this id, which has to be the one that the attribute's row
 * got.
 */
const bars = attribute('型材', '长度(mm)')
/**
 * For 2 bars of 6000 mm the first formula gives 2 * 6000 / 1000 * 1.35 = 16.2 kg; for 10 boxes the
 * second gives 10 * 12 * 0.98 = 117.6. Units refer to a formula by its place, ~0 or ~1, so new
 * ones belong at the end.
 */
const formulas = [
  ['型材按根折算千克', `{{COMMON_MQuantity}} = {{COMMON_Quantity}} * {{长度★${bars}}} / 1000 * 1.35`],
  ['箱（每箱 12，损耗 2%）', '{{COMMON_MQuantity}} = {{COMMON_Quantity}} * 12 * 0.98'],
].map(([nick, text]) => ({ F_Id: id('Formula', nick!), Formula_Nick: nick, Formula_Text: text }))

/**
 * The named keys steer materialRow; other keys, such as Material_TaxRate, are fields of the
 * finished row and replace its defaults.
 */
type Own = {
  family?: string
  properties?: Row
  sale?: number
  buy?: number
  quantity?: number
  /** The beginning of its supplier's name. */
  from?: string
  /** What its pictures show beside the first one. */
  views?: string[]
} & Row

/**
 * Code, name, specification, category, units. The main unit comes first; the others say how many main units they
 * make, or "~" and the place of a formula; S, P and I propose a unit for sales, purchases and stock bills.
 */
// prettier-ignore
const materials: Record<string, [string, string, string, string, string, Own][]> = {
  [books.parts]: [
    ['CP-1001', '叶轮', 'Φ180 × 42 304', '成品/泵阀零件/叶轮', '个', { sale: 86.5, quantity: 320, views: ['侧面', '装箱'], Material_Barcode: '6921168509256' }],
    ['CP-1002', '叶轮（双吸）', 'Φ260 × 75 316L & 动平衡 G2.5', '成品/泵阀零件/叶轮', '个', { sale: 265, quantity: 18, Material_SalesRemark: '出厂附动平衡报告', views: ['动平衡', '侧面', '铭牌', '装箱'] }],
    ['CP-1003', '叶轮', 'Φ120 × 30 HT200', '成品/泵阀零件/叶轮', '个', { sale: 31.2, quantity: 1250 }],
    ['CP-1010', '法兰', 'DN50 PN16', '成品/泵阀零件', '件, 箱 12 S', { sale: 23.8, quantity: 1460 }],
    ['CP-1011', '法兰', 'DN80 PN16', '成品/泵阀零件', '件, 箱 8 I', { sale: 35.2, Material_SalesPriceHasTax: false, quantity: 640 }],
    ['CP-1012', '法兰', 'DN100 PN25', '成品/泵阀零件', '件', { sale: 58, quantity: 212 }],
    ['CP-1020', '泵轴', 'Φ32 × 460 2Cr13', '成品/泵阀零件', '根', { sale: 72, quantity: 96 }],
    ['CP-1021', '密封压盖', 'DN50', '成品/泵阀零件', '件', { sale: 12.4 }],
    ['CP-2001', '电梯导靴支架', 'T89/B 左右对称件（含橡胶衬垫、M12 螺栓 4 套、说明书中英文各一份）', '成品/汽车 & 电梯配件', '件, 套 2 S', { family: '颜色件', properties: { 表面处理: '喷塑 60~80μm' }, sale: 48, quantity: 75, views: ['左件', '右件'], Material_Barcode: 'T89/B-LR' }],
    ['CP-2002', '刹车片背板 #2', '5.0mm 100%激光切割', '成品/汽车 & 电梯配件', 'PCS', { family: '颜色件', sale: 3.275, Material_PriceScale: 4, quantity: 52000 }],
    ['CP-2003', 'C++ 教具小车底盘', '', '成品/汽车 & 电梯配件', '套', { sale: 158 }],
    ['CP-2004', '座椅滑轨', 'L=420 左', '成品/汽车 & 电梯配件', '件', { sale: 66, quantity: 340 }],
    ['CP-2005', '座椅滑轨', 'L=420 右', '成品/汽车 & 电梯配件', '件', { sale: 66, quantity: 338 }],
    ['CP-2006', '导轨压板', 'T5', '成品/汽车 & 电梯配件', '件, 箱 100', { sale: 2.6, quantity: 8800 }],
    ['BC-0101', '叶轮毛坯', 'Φ190 × 50 304', '半成品', '个', { quantity: 210 }],
    ['BC-0102', '法兰毛坯', 'DN50', '半成品', '件', { quantity: 880 }],
    ['BC-0103', '泵轴半成品（已调质）', 'Φ34 × 465', '半成品', '根', { quantity: 60 }],
    ['YL-0001', '铝型材', '40 × 40 工业铝型材 6061', '原材料/有色金属/铝型材', '千克, 根 ~0 P, 吨 1000', { family: '型材', properties: { 牌号: JSON.stringify({ value: id('Material_Grade', '6061-T6'), label: '6061-T6' }), '米重(kg/m)': '1.35' }, buy: 24.6, quantity: 1835.75, Material_QuantityScale: 3, from: '宁波田丰铝业' }],
    ['YL-0002', '不锈钢棒', '304 Φ60', '原材料/黑色金属', '千克, 吨 1000 P', { buy: 17.2, quantity: 4200.5, from: '无锡不锈钢', Material_PurchaseRemark: '随货附材质证明 & 炉号' }],
    ['YL-0003', '冷轧板', 'SPCC 2.0 × 1250 × 2500', '原材料/黑色金属', '千克, 张 49.06', { buy: 5.35, quantity: 9812, from: '甬港' }],
    ['YL-0004', '黄铜棒', 'H59 Φ25', '原材料/有色金属/铜材', '千克', { buy: 52.8, quantity: 386.4, from: '宁波江北铜材', Material_TaxRate: 3 }],
    ['YL-0005', '圆钢', '45# Φ40', '原材料/黑色金属', '千克, 吨 1000 P', { buy: 4.85, quantity: 12650, from: '甬港' }],
    ['YL-0006', '球墨铸铁件', 'QT450-10', '原材料/黑色金属', '千克', { buy: 9.2, quantity: 730 }],
    ['FL-0001', '纸箱', '五层瓦楞 400×300×250', '辅料 / 包装', '个, 箱 ~1', { buy: 2.85, quantity: 3600, from: '慈溪宏业', Material_ManufactureRemark: '先用旧批次' }],
    ['FL-0002', '防锈油', '20L/桶 "长城" 牌', '辅料 / 包装', '卷', { buy: 310, quantity: 6, IsEnabled: false }],
    ['FL-0003', '内六角螺栓', 'M12×35 12.9级', '辅料 / 包装', '个, 千克 22', { buy: 0.62, Material_PriceScale: 3, quantity: 18400, from: '上海固安', Material_Manufactor: '固安' }],
    ['FL-0004', '平垫圈', 'Φ12', '辅料 / 包装', '个', { buy: 0.06, Material_PriceScale: 3, quantity: 40200 }],
    ['FL-0006', 'O 型密封圈', 'Φ50 × 3.5 丁腈', '辅料 / 包装', '个, 箱 12 P', { buy: 3.4, quantity: 960, Material_Expiration: 1095 }],
    ['FL-0005', '木托盘', '1200 × 1000（熏蒸）', '辅料 / 包装', '个', { buy: 85, quantity: 44 }],
  ],
  [books.trade]: [
    ['R0603-10K', '贴片电阻', '0603 10KΩ ±1%', '电子元器件/被动元件', 'PCS, 卷 5000', { sale: 0.0065, buy: 0.0042, Material_PriceScale: 6, quantity: 2500000 }],
    ['C0805-104', '贴片电容', '0805 100nF 50V X7R', '电子元器件/被动元件', 'PCS, 卷 4000', { sale: 0.018, buy: 0.011, Material_PriceScale: 6, quantity: 1280000 }],
    ['STM32F103', '单片机', 'STM32F103C8T6 LQFP-48', '电子元器件/芯片 IC', 'PCS', { sale: 8.9, buy: 6.75, quantity: 12600, Material_Expiration: 730 }],
    ['USB-C-16P', 'USB Type-C 母座', '16P 卧贴 & 耐高温', '线材 & 连接器', '个', { sale: 0.72, buy: 0.45, quantity: 86000 }],
    ['HDMI-2M', 'HDMI 线', '2.1 版 8K 2 米', '线材 & 连接器', '根, 箱 50', { sale: 21.5, buy: 14.2 }],
  ],
}

function unitRows(code: string, units: string): Row[] {
  // The whole text before the first comma becomes the main unit's name, so the first unit is
  // written without a factor.
  const main = unit(units.split(', ')[0]!)
  return units.split(', ').map((text, Sort) => {
    // The parts are told by their place: '箱 12 S' is name, factor and use, while a bare '个' gets
    // the factor 1 and no use. A unit with a use therefore has to state its factor as well.
    const [nick = '', factor = '1', use = ''] = text.split(' ')
    // '~0' takes the first formula; a place beyond the list would make the seeding fail here.
    const formula = factor.startsWith('~') ? formulas[Number(factor.slice(1))]!.F_Id : null
    // The main unit's row points to itself through Unit_ToUnit, by which materialOption recognises
    // it. A unit with a formula has the conversion 0, which proposedPrice reads as unknown.
    return {
      F_Id: id('MaterialUnit', code, nick),
      Material_Id: material(code),
      Unit_Id: unit(nick),
      Unit_Nick: nick,
      Unit_ToUnit: main,
      Unit_ConvertType: formula ? 2 : 1,
      Unit_Conversion: formula ? 0 : Number(factor),
      Unit_Formula: formula,
      Unit_Sales: use === 'S',
      Unit_Purchase: use === 'P',
      Unit_StockBill: use === 'I',
      Unit_Barcode: '',
      Sort,
    }
  })
}

function materialRow(book: string, row: (typeof materials)[string][number]): Row {
  const [code, nick, specification, type, units, own] = row
  // Takes out the keys that need work, so that more holds just finished fields of the row.
  const { family: ownFamily, sale, buy, quantity, from, views = [], properties = {}, ...more } = own
  // what is sold has been photographed
  const pictures = sale ? seededFiles(book, material(code), [nick, ...views]) : []
  // Built before the row because the material's main unit is read from its first entry.
  const MaterialUnits = unitRows(code, units)
  // Having a sale price leads to account 1405 and, in the parts book, the store 成品仓; a buying
  // price makes it 采购件 and exempt from inspection. more comes after these defaults, so a
  // Material_TaxRate of 3 replaces 13, while units and attributes come last and can't be replaced.
  // Whoever gives from must give quantity too: 3600 leads to a safe stock of 900, a minimum of 450
  // and a maximum of 10800, and without it the limits would be NaN.
  return {
    F_Id: material(code),
    Material_Name: code,
    Material_Nick: nick,
    Material_Specifications: specification,
    Material_FullCategory: pathOf(type),
    Material_Category: category(namesIn(type).at(-1)!),
    Material_MeasureId: MaterialUnits[0]!.Unit_Id,
    Material_TaxRate: 13,
    Material_PriceScale: 2,
    Material_QuantityScale: 2,
    Material_Stock: stock(book === books.trade ? '福田仓' : sale ? '成品仓' : '原材料仓'),
    Material_SalesPrice: sale,
    Material_SalesPriceHasTax: true,
    Material_PurchasePrice: buy,
    Material_PurchasePriceHasTax: true,
    Material_Differ: entryId('PSIMaterial_Differ', buy ? '采购件' : '自制件'),
    Material_Inspection: entryId('Inspection_Type', buy ? '免检' : '抽检'),
    Material_InventoryAccount: account(sale ? '1405' : '1403'),
    ...(sale && { Material_IncomeAccount: account('6001'), Material_CostAccount: account('6401') }),
    ...(from && {
      Material_PurchaseSupplier: rows(book, 'Supplier').find((one) => one.Supplier_Nick.startsWith(from))
        ?.F_Id,
      Material_Safe: Math.round(quantity! / 4),
      Material_Min: Math.round(quantity! / 8),
      Material_Max: Math.round(quantity! * 3),
    }),
    Material_Icon: pictures[0]?.FileInput_Path ?? '',
    Material_Family: ownFamily ? family(ownFamily) : '',
    MaterialInventoryQuantity: quantity ?? 0,
    IsEnabled: true,
    ...more,
    MaterialUnits,
    MaterialPropertys: attributes
      .filter((entry) => entry.FamilyId === family(ownFamily ?? '') && entry.FamilyEntry_PropertyType === 1)
      .map((entry) => ({
        Property_Id: entry.F_Id,
        Property_Value: properties[entry.FamilyEntry_Nick] ?? '',
      })),
  }
}

/**
 * Shared by the entity and the material list, so that both search the same fields.
 */
const search = ['Material_Name', 'Material_Nick', 'Material_Specifications']

/** Refuses to change the main unit of a material that others name or that lies in stock, and to drop a unit in use. */
function keepUsedUnits(book: string, units: Row[], material: Row) {
  // The first stored unit counts as the main one. units are the rows about to replace these.
  const [main, ...others]: Row[] = material.MaterialUnits
  // The first unit sent is taken as the new main unit, so merely moving another one to the front
  // counts as a change, and so does an empty list. A material stored without units has nothing to
  // protect.
  if (main && units[0]?.Unit_Id !== main.Unit_Id) {
    const refusal = '不能更换计量单位'
    // Stock is checked first, so a material that is both in stock and named elsewhere is refused
    // because of its stock.
    if (onHand(book).get(material.F_Id)) refuse(`${material.Material_Name} 还有库存，${refusal}`)
    refuseNamed(book, material, refusal)
  }
  // Units are matched by Unit_Id and not by the row's own id, so a unit that was removed and added
  // again in the same edit passes.
  for (const { Unit_Id, Unit_Nick } of others)
    if (!units.some((unit) => unit.Unit_Id === Unit_Id))
      refuseNamed(book, material, `不能移除单位 ${Unit_Nick}`, Unit_Id)
}

/**
 * Family keeps its fields under another prefix than its name, which is why its rows have
 * Category_Nick.
 */
export const entities: Entity[] = [
  {
    name: 'Family',
    prefix: 'Category',
    modules: ['PSIBase'],
    seed: ['型材', '颜色件'].map((nick) => ({
      F_Id: family(nick),
      Category_Nick: nick,
      Category_Parent: '',
    })),
    actions: { GetAll: { as: 'all', plain: true } },
  },
  { name: 'FamilyEntry', modules: ['PSIBase'], seed: attributes },
  {
    name: 'Formula',
    modules: ['PSIBase'],
    seed: formulas,
    actions: { GetList: { as: 'page', plain: true } },
  },
  {
    name: 'Material',
    modules: ['PSIBase'],
    search,
    // A book that has no list in materials starts without any.
    seed: (book) => (materials[book] ?? []).map((row) => materialRow(book, row)),
    // stored is what there was at first
    view: (row, book) => ({ MaterialInventoryQuantity: onHand(book).get(row.F_Id) ?? 0 }),
    unique: { Material_Name: '物料代码' },
    lines: { MaterialUnits: { prefix: 'Unit', keeps: ['Material_Id'] } },
    before(action, row, stored, { book }) {
      // A removal is decided here and returns at once, so the steps below, which prepare a row for
      // saving, don't run for it.
      if (action === 'Remove') {
        if (onHand(book).get(stored!.F_Id)) refuse(`${stored!.Material_Name} 还有库存，不能删除`)
        return refuseNamed(book, stored!)
      }
      // An edit that doesn't send its units leaves them as they are, and there is nothing to
      // compare.
      if (stored && row.MaterialUnits) keepUsedUnits(book, row.MaterialUnits, stored)
      // The view works this figure out from the lots, so the copy that a page sends back must not
      // be saved over the seeded one.
      delete row.MaterialInventoryQuantity
      // An empty id is replaced too: by the stored one on an edit, otherwise by a new one. This
      // has to come before the loop, which writes the id into the unit rows.
      row.F_Id ||= stored?.F_Id ?? newId()
      // Overwrites whatever Material_Id the page sent, so units copied from another material end
      // up belonging to this one.
      for (const unit of row.MaterialUnits ?? []) unit.Material_Id = row.F_Id
    },
  },
]

export const functions: Functions = {
  'api/PSIBase/Material/GetList'(ask) {
    // Compared as text, so 1 and '1' both ask for disabled materials; without it they stay hidden.
    const withDisabled = String(readFilter(ask.param('keyword')).includeEnabled) === '1'
    const found = listed(ask.book, 'Material').filter((row) => withDisabled || row.IsEnabled)
    // includeEnabled was dealt with above and is no field of a material, so here it gets a filter
    // that lets each row pass.
    return cut(ask, query(ask, found, { search, filters: { includeEnabled: () => true } }), [
      'MaterialUnits',
      'MaterialPropertys',
    ])
  },
}

/**
 * What a material costs in the unit in which its lines begin; it is kept for its main unit. Where a formula says how
 * much that holds, nobody knows it yet.
 */
export function proposedPrice(row: Row, trade: 'Sales' | 'Purchase'): number | undefined {
  const units: Row[] = row.MaterialUnits ?? []
  // A unit proposed for stock bills goes before the one for the trade. If neither exists, the line
  // starts in the main unit and the price stays as it is.
  const unit = units.find((one) => one.Unit_StockBill) ?? units.find((one) => one[`Unit_${trade}`])
  const price = row[`Material_${trade}Price`]
  // Becomes 0 for a unit with a formula, which makes the condition below fail.
  const conversion = unit ? Number(unit.Unit_Conversion) : 1
  // The steel bar YL-0002 costs 17.2 a kilogram and is bought by the ton of 1000, so 17200 is
  // proposed. The aluminium profile is bought by a unit with a formula and gets undefined, as does
  // a material without a price. Six digits cut off the noise of the multiplication and still hold
  // prices such as 0.0042.
  return price && conversion ? Number((price * conversion).toFixed(6)) : undefined
}

/** A material as the pickers and line editors get it: with its units, digits, default prices and stock. */
export function materialOption(row: Row, book: string): Row {
  // The stock is read from the lots at each call, not from the stored row. Formulas are handed on
  // as text instead of ids, with an empty string for units that have a fixed factor, and !! turns
  // a missing default flag into false. MaterialDefaultSalesPrice and MaterialDefaultPurchasePrice
  // are for the proposed unit, which need not be the main unit in MaterialMeasure.
  return {
    value: row.F_Id,
    label: row.Material_Nick,
    MaterialId: row.F_Id,
    MaterialName: row.Material_Name,
    MaterialNick: row.Material_Nick,
    MaterialSpecifications: row.Material_Specifications,
    MaterialIcon: row.Material_Icon ?? '',
    MaterialMeasure: row.Material_MeasureId,
    MaterialFamily: row.Material_Family ?? '',
    MaterialQuantity: onHand(book).get(row.F_Id) ?? 0,
    MaterialOccupy: 0,
    MaterialDefaultStock: row.Material_Stock,
    MaterialDefaultSalesPrice: proposedPrice(row, 'Sales'),
    MaterialDefaultPurchasePrice: proposedPrice(row, 'Purchase'),
    MaterialSalesPriceHasTax: row.Material_SalesPriceHasTax,
    MaterialPurchasePriceHasTax: row.Material_PurchasePriceHasTax,
    MaterialTaxRate: row.Material_TaxRate,
    MaterialSalesRemark: row.Material_SalesRemark,
    MaterialPurchaseRemark: row.Material_PurchaseRemark,
    MaterialQuantityScale: row.Material_QuantityScale,
    MaterialPriceScale: row.Material_PriceScale,
    MaterialUnitList: (row.MaterialUnits ?? []).map((one: Row) => ({
      rowId: one.F_Id,
      Id: one.Unit_Id,
      Nick: one.Unit_Nick,
      IsMain: one.Unit_Id === one.Unit_ToUnit,
      ConvertType: one.Unit_ConvertType,
      Conversion: one.Unit_Conversion,
      Formula: find(book, 'Formula', one.Unit_Formula)?.Formula_Text ?? '',
      InventoryDefault: !!one.Unit_StockBill,
      SalesDefault: !!one.Unit_Sales,
      PurchaseDefault: !!one.Unit_Purchase,
    })),
  }
}
