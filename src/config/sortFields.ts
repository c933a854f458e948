/** A field by which a list can be sorted, as the sort popup shows it. */
export interface SortField {
  /** The server's name for it. */
  fieldValue: string
  fieldLabel: string
  sortMode: SortMode
  /** The mode while no query scheme says otherwise. */
  defaultSortMode: SortMode
}
export type SortMode = 'ASC' | 'DESC' | ''

type Row = [fieldValue: string, fieldLabel: string, defaultSortMode?: SortMode]

const table: Record<string, Row[]> = {
  'QueryScheme-WaitOutPut': [
    ['SalesOrderName', '销售订单号'],
    ['MaterialName', '物料代码'],
    ['SalesOrderDateTime', '订单日期'],
    ['SalesOrderEntryExceedDays', '交期预警'],
  ],
  'QueryScheme-SaleUnInvoiced': [
    ['StockBillName', '出库单号'],
    ['StockBillDateTime', '出库时间'],
  ],
  'QueryScheme-SaleReceivableVouchers': [
    ['OrderDate', '单据日期', 'DESC'],
    ['OrderDeadline', '账期天数'],
    ['OrderName', '单据编号'],
  ],
  'QueryScheme-AllManufactureOrders': [
    ['Assign_DateTime', '工单日期'],
    ['Assign_Name', '工单编号'],
    ['AssignProduct_Deadline', '计划完工日期'],
    ['AssignProductSalseOrder_Deadline', '销售交货日期'],
  ],
  'QueryScheme-InventoryMaterialRequisitionWaitStoreIssue': [
    ['AssignName', '生产订单号'],
    ['MaterialName', '材料代码'],
    ['AssignDateTime', '生产订单日期'],
    ['AssignProductName', '生产任务号'],
  ],
}

/** The sort fields of a list, by "QueryScheme-" and its page name; made anew for the caller, none for other keys. */
export const getSortConfig = (key: string): SortField[] =>
  (Object.hasOwn(table, key) ? table[key]! : []).map(([fieldValue, fieldLabel, defaultSortMode = '']) => ({
    fieldValue,
    fieldLabel,
    sortMode: '',
    defaultSortMode,
  }))
