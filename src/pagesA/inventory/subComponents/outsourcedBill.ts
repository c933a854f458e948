import { materialNames, statusTag, type Card } from '@/list'

/** A row of the bills by which materials go to outsourcing suppliers, and products come back. */
export const outsourcedBill: Card = {
  head: ['StockBillName', statusTag('StockBillStatus')],
  title: [{ field: materialNames('StockBillEntryMaterial') }],
  lines: [{ caption: '单据日期：', field: 'StockBillDateTime', day: true }],
  cells: [
    { caption: '客户名称', field: 'Supplier_Nick' },
    { caption: '发货仓库', field: 'Stock_Nick' },
    { caption: '已领数量', field: 'StockBillEntryQuantity', empty: '0', unit: 'StockBillEntryUnitNick' },
    { caption: '成本单价', field: 'StockBillEntryPrice', empty: '0' },
    { caption: '成本金额', field: 'StockBillEntryTotalAmount', empty: '0' },
    { caption: '制单人', field: 'StockBillBillerNick' },
  ],
}
