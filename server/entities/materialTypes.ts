import { books } from '../accounts'
import { id, listed, refuse, rows, table, type Entity, type Functions, type Row } from '../engine'
import { account } from './finance'
import { stock } from './production'

/** Id of a category of materials by its name. */
export const category = (nick: string) => id('MaterialType', nick)

// children stand before their parents, as the servers answer them
const categories: Record<string, [code: string, nick: string, path: string][]> = {
  [books.parts]: [
    ['010201', '铝型材', '原材料/有色金属'],
    ['0102', '有色金属', '原材料'],
    ['03', '成品', ''],
    ['0301', '泵阀零件', '成品'],
    ['030101', '叶轮', '成品/泵阀零件'],
    ['01', '原材料', ''],
    ['0101', '黑色金属', '原材料'],
    ['0302', '汽车 & 电梯配件', '成品'],
    ['02', '半成品', ''],
    ['04', '辅料 / 包装', ''],
    ['010202', '铜材', '原材料/有色金属'],
  ],
  [books.trade]: [
    ['01', '电子元器件', ''],
    ['0101', '被动元件', '电子元器件'],
    ['0102', '芯片 IC', '电子元器件'],
    ['02', '线材 & 连接器', ''],
  ],
}

/** The names in a path such as "成品/泵阀零件"; one may have a slash between blanks itself. */
export const namesIn = (path: string) => path.split(/(?<! )\//).filter(Boolean)

export const pathOf = (path: string) => namesIn(path).map(category).join(',')

/** What new materials of these categories begin with. */
const defaults: Record<string, Row> = {
  铝型材: {
    Family: id('Family', '型材'),
    EncodePrefix: '0102',
    SerialLength: 4,
    SerialNumber: '0018',
    Unit: id('PSIMaterial_Unit', '千克'),
    Stock: stock('原材料仓'),
    Diff: 'B2F0A6C1-0B52-4C5E-9E0F-2D3B6A7C8101',
    TaxRate: 13,
    PriceScale: 2,
    QuantityScale: 3,
    InventoryAccount: account('1403'),
    IncomeAccount: account('6051'),
    CostAccount: account('6401'),
    PurchasePriceHasTax: true,
  },
}

const named = (row: Row, from: string, to: string): Row =>
  Object.fromEntries(Object.entries(row).map(([name, value]) => [name.replace(from, to), value]))

export const entities: Entity[] = [
  {
    name: 'MaterialType',
    modules: ['PSIBase'],
    unique: { MaterialType_Name: '分类代码' },
    seed: (book) =>
      table('MaterialType', '_Name _Nick _Parent', categories[book] ?? []).map((row) => ({
        ...row,
        F_Id: category(row.MaterialType_Nick),
        MaterialType_Parent: pathOf(row.MaterialType_Parent),
        MaterialType_Root: pathOf(row.MaterialType_Parent).split(',')[0],
        MaterialType_Family: '',
        ...named(defaults[row.MaterialType_Nick] ?? {}, '', 'MaterialType_'),
      })),
    before: (_action, row) => row.MaterialType_Nick === '' && refuse('请填写分类名称'),
  },
]

export const functions: Functions = {
  // pages know them by other names than those by which they change them
  'api/PSIBase/MaterialType/GetAll': ({ book }) =>
    listed(book, 'MaterialType', { plain: true }).map((row) => named(row, 'MaterialType', 'Category')),
  'api/PSIBase/MaterialType/GetMaterialCategoryNumber'({ book }) {
    const codes = rows(book, 'MaterialType').map((row) => Number(String(row.MaterialType_Name).slice(0, 2)))
    return { MaterialCategoryNumber: String(Math.max(0, ...codes) + 1).padStart(2, '0') }
  },
}
