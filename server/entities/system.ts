/*
 * Seeds each book's settings as name, label and value, and answers a lookup by exact name with the
 * value, or with null if the name is unknown.
 */
import { books } from '../accounts'
import { rows, table, type Entity, type Functions } from '../engine'

export const functions: Functions = {
  'api/SystemManager/Parameter/GetValue': (ask) =>
    rows(ask.book, 'Parameter').find((row) => row.Parameter_Name === ask.param('ParaName'))
      ?.Parameter_Value ?? null,
}

export const entities: Entity[] = [
  {
    name: 'Parameter',
    modules: ['SystemManager'],
    // Values are text throughout, rates and switches included. Only the sales tax rate differs: 13
    // in the parts book, 6 elsewhere.
    seed: (book) =>
      table('Parameter', '_Name _Nick _Value', [
        ['SalesTaxRate', '默认销售税率', book === books.parts ? '13' : '6'],
        ['PurchaseTaxRate', '默认采购税率', '13'],
        ['StockBill_HasPick_Sales', '销售出库需拣货', '1'],
        ['StockBill_HasPick_Purchase', '领料需拣货', '0'],
        ['StockBill_HasPick_OutSource', '委外发料需拣货', '1'],
        ['StockBill_HasPick_OutElse', '其他出库需拣货', '1'],
        ['CompanyCurrency', '本位币', 'CNY'],
        ['PrintFooter', '打印页脚', '本单据一式三联 & 签字有效'],
      ]),
  },
]
