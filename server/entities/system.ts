import { books } from '../accounts'
import { table, type Entity } from '../engine'

export const entities: Entity[] = [
  {
    name: 'Parameter',
    modules: ['SystemManager'],
    seed: (book) =>
      table('Parameter', '_Name _Nick _Value', [
        ['SalesTaxRate', '默认销售税率', book === books.parts ? '13' : '6'],
        ['PurchaseTaxRate', '默认采购税率', '13'],
        ['StockBill_HasPick_OutSource', '委外发料按领料', 'true'],
        ['CompanyCurrency', '本位币', 'CNY'],
        ['PrintFooter', '打印页脚', '本单据一式三联 & 签字有效'],
      ]),
  },
  {
    name: 'UserView',
    modules: ['SystemManager'],
    // GetAll asks by the user's id alone
    search: ['UserView_User'],
    actions: { GetAll: { as: 'all' } },
    before(_action, row, _stored, ask) {
      row.UserView_User ||= ask.user
    },
  },
]
