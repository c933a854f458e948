/*
 * Builds list cards from a handful of small cell makers, so that a card is mostly a table of
 * captions and row fields. The makers and shared cells are constants that the cards use while the
 * module loads, so they have to stand above them. Rows come in only later, through the `shown`
 * conditions that some cells carry. Two product cards share title and cells and differ in their
 * heads alone.
 */
import { pickingTag } from '@/document/requisitionTabs'
import { materialNames, statusTag, type Card, type Cell, type Line } from '@/list'
import type { Row } from '@/utils/records'
import { runState } from '@/utils/status'

// What production orders look like on lists: their products, the materials that these need, and what became of both.

const thing = (prefix: string, attributes: string): Line => [
  { field: materialNames(prefix) },
  { field: attributes, chips: true },
]
/**
 * `own` is spread last, so it can add to a cell or override what stands before it; most calls that
 * use it pass `blue`. Without `unit` the cell names none, as with the stock on `planCard`.
 */
const quantity = (caption: string, field: string, unit?: Cell['unit'], own?: Cell): Cell => ({
  caption,
  field,
  unit,
  empty: '0',
  ...own,
})
const text = (caption: string, field: string | string[], or?: string): Cell => ({ caption, field, or })
const ifAny = (caption: string, field: string): Cell => ({ caption, field, ifFilled: true })
const day = (caption: string, field: string): Cell => ({ caption, field, day: true })
const blue = { color: '#1890ff' }

/**
 * `shown` comes after the spread, so the condition given here wins over one that the tag might
 * bring along.
 */
const status = (field: string, shown: (row: Row) => boolean): Cell => ({
  ...statusTag(field, { 10000: '#89c389' }),
  shown,
})
/** Goods of a bill that nobody has approved haven't moved; the others say nothing. */
const openTag = (field: string) => status(field, (row) => !!row[field] && String(row[field]) !== '11500')
/**
 * Has no condition of its own: a card that wants the tag only at times adds `shown` to a copy, as
 * `productCard` does.
 */
const runTag: Cell = { field: 'AssignProductRun', tag: runState, ...blue }

/**
 * Compared as text, so 10000 and '10000' count alike. A row without a run state gives 'undefined'
 * and therefore counts as released.
 */
const isUnreleased = ({ AssignProductRun }: Row) => String(AssignProductRun) === '10000'

/**
 * Taken apart so that both product cards can pick from the same cells. The draft tag and the run
 * tag exclude each other on `productCard`: with 10000 in AssignProductRun the order's status
 * shows, with anything else the run state.
 */
const [number, draft, kind]: Cell[] = [
  { field: 'AssignProductName', copy: 'whole' },
  status('AssignStatus', isUnreleased),
  { field: 'AssignType', tag: true, ...blue },
]

/** A product with its batch; the strip of its processes is the page's own. */
export const productCard: Card = {
  head: [number!, draft!, { ...runTag, shown: (row) => !isUnreleased(row) }, kind!],
  title: [
    { field: ['Name', 'Specifications', 'Nick'].map((ending) => `AssignProductMaterial${ending}`) },
    { field: 'AssignProductBatchNo', shown: ({ AssignProductBatchNo }) => AssignProductBatchNo !== '无' },
  ],
  cells: [
    quantity('计划数', 'AssignProductMQuantity', 'AssignProductMaterialMUnitNick'),
    day('计划开工', 'AssignProductStartTime'),
    day('计划完工', 'AssignProductDeadline'),
    text('生产车间', 'AssignProductDepartmentNick'),
  ],
}

/** The card of a product on pages where all are in production. */
export const workCard: Card = { ...productCard, head: [number!, draft!, kind!] }

/**
 * The run tag stands here without the condition it has on `productCard`, so an unreleased order
 * bears it, too. Only the planned quantity names its unit.
 */
export const planCard: Card = {
  head: ['AssignName', pickingTag, runTag],
  title: thing('AssignEntryMaterial', 'AssignEntryAllExtendAttr'),
  lines: [day('单据日期：', 'AssignDateTime')],
  cells: [
    quantity('计划数', 'AssignEntryQuantity', 'AssignEntryMaterialUnitNick'),
    quantity('库存数', 'AssignEntryMaterialInventoryQuantity'),
    quantity('已领数', 'AssignEntryPickingQuantity'),
    quantity('已采购数', 'PurchaseOrderQuantity'),
    quantity('已委外量', 'OutsourceOrderQuantity'),
    quantity('已采购申请数', 'PurchaseApplyQuantity'),
    text('客户', 'AssignProductCustomerShort', 'AssignProductCustomerNick'),
  ],
}

/**
 * The product heads the card, and the material it waits for follows in a line of its own. The
 * inner array keeps the unfetched quantity and the stock together; both name the material's unit,
 * so one can be held against the other.
 */
export const waitingCard: Card = {
  head: ['AssignProductName', pickingTag, runTag],
  title: thing('AssignProductMaterial', 'AssignEntry_AllExtendAttr'),
  lines: [
    day('工单日期：', 'AssignDateTime'),
    { caption: '材料计划：', field: materialNames('AssignEntryMaterial') },
    [
      quantity('未领数量：', 'AssignEntryResidueQuantity', 'AssignEntryMaterialUnitNick', blue),
      quantity('当前库存：', 'AssignEntryMaterialInventoryQuantity', 'AssignEntryMaterialUnitNick'),
    ],
  ],
}

/**
 * The title is the material that was issued, while the product it went into is only a line below.
 * Cells from `ifAny` are for fields that many bills may leave blank, and the two costs name no
 * unit.
 */
export const issuedCard: Card = {
  head: ['StockBillName', openTag('StockBillStatus')],
  title: thing('StockBillEntryMaterial', 'StockBillEntryAllExtendAttr'),
  lines: [
    day('工单日期：', 'StockBillDateTime'),
    { caption: '产品：', field: materialNames('ProductMaterial_') },
  ],
  cells: [
    quantity('已领数量', 'StockBillEntryQuantity', 'StockBillEntryUnitNick', blue),
    text('仓库', ['Stock_Name', 'Stock_Nick']),
    ifAny('销售订单号', 'AssignProduct_AssignSourceName'),
    ifAny('源单号', 'StockBillEntryTrackName'),
    ifAny('客户', 'Customer_Name'),
    ifAny('领料用途', 'StockBillRemark'),
    text('项目', ['StockBillEntryProjectName', 'StockBillEntryProjectNick']),
    text('制单人', 'StockBillBillerNick'),
    quantity('成本单价', 'StockBillEntryActualWarehousCostPrice'),
    quantity('成本金额', 'StockBillEntryActualWarehousCostAmount'),
  ],
}

/** A quantity in main units; a row that names one unit alone means that. */
const inMainUnit = (caption: string, field: string, own?: Cell) =>
  quantity(caption, field, ['AssignProductMaterialMUnitNick', 'AssignProductMaterialUnitNick'], own)

/**
 * The quantity that still waits to be stored comes first and in blue. All four quantities go
 * through `inMainUnit`, so on any one row they name the same unit.
 */
export const madeCard: Card = {
  head: ['AssignName', openTag('AssignStatus')],
  title: thing('AssignProductMaterial', 'AssignProduct_AllExtendAttr'),
  lines: [day('工单日期：', 'AssignDateTime')],
  cells: [
    inMainUnit('待入库数量', 'AssignMaterialWaitInPutMQuantity', blue),
    inMainUnit('计划数量', 'AssignProductMQuantity'),
    text('预入仓库', 'Closure_StockNick'),
    inMainUnit('已入库数量', 'AssignMaterialInPutMQuantity'),
    inMainUnit('完工数量', 'Closure_Quantity'),
    ifAny('销售订单号', 'AssignProductSalseOrderName'),
    ifAny('客户', 'AssignProductCustomerShort'),
  ],
}

/**
 * Two units can meet on this card: what this bill stored is in the unit of its own entry, while
 * the two totals of the order are in the product's main unit. The numbers need not be comparable,
 * so keep the unit with each.
 */
export const storedCard: Card = {
  head: ['StockBillName', openTag('StockBillStatus')],
  title: thing('StockBillEntryMaterial', 'StockBillEntryAllExtendAttr'),
  lines: [day('单据日期：', 'StockBillDateTime')],
  cells: [
    quantity('入库数量', 'StockBillEntryQuantity', 'StockBillEntryUnitNick', blue),
    text('交货单位', 'StockBill_SenderNick'),
    text('发货仓库', 'Stock_Nick'),
    inMainUnit('已入库数量', 'AssignMaterialInPutMQuantity'),
    inMainUnit('完工数量', 'Closure_Quantity'),
    ifAny('源单号', 'Assign_Name'),
    ifAny('客户', 'AssignProductCustomerNick'),
  ],
}
