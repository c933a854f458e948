import { books } from '../accounts'
import { day, rows, table, type Entity, type Functions } from '../engine'
import { department, staff } from './staff'

// query schemes are made on the servers' side; the app chooses among them
const orderSchemes = [
  {
    F_Id: 'scheme-3',
    viewName: '审核中',
    color: '#ff8318',
    filterFormItems: [{ fieldName: 'SalesOrder_Status', initialValue: '11100', source: null }],
  },
]
const deliverySchemes = [
  {
    F_Id: 'scheme-4',
    viewName: '最急的 A&B 订单',
    color: '#ee0a24',
    filterFormItems: [{ fieldName: 'SalesOrderCustomer', initialValue: 'A&B', type: 'input' }],
    sorterConfig: { UserView_Config: '{"SalesOrderEntryExceedDays":"DESC"}' },
  },
]
const schemes = [
  {
    F_Id: 'scheme-1',
    viewName: '机加工车间',
    color: '#f29c38',
    filterFormItems: [
      {
        fieldName: 'AssignProduct_Department',
        initialValue: department('机加工车间'),
        type: 'workshopselect',
      },
    ],
  },
  {
    F_Id: 'scheme-2',
    viewName: '最近一周入库',
    color: '#5b8ff9',
    filterFormItems: [{ fieldName: 'StockBill_DateTime', initialValue: [day(-7), day(0)], type: 'date' }],
  },
]

export const functions: Functions = {
  'api/SystemManager/Parameter/GetValue': (ask) =>
    rows(ask.book, 'Parameter').find((row) => row.Parameter_Name === ask.param('ParaName'))
      ?.Parameter_Value ?? null,
}

export const entities: Entity[] = [
  {
    name: 'Parameter',
    modules: ['SystemManager'],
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
  {
    name: 'UserView',
    modules: ['SystemManager'],
    seed: (book) =>
      table(
        'UserView',
        '_Identity _Config',
        book === books.parts
          ? [
              ['QueryScheme-ManufactureProductionOutputTable', JSON.stringify(schemes)],
              ['QuerySchemeInUse-ManufactureProductionOutputTable', JSON.stringify(schemes[0])],
              ['QueryScheme-AllSalesOrders_notDetail', JSON.stringify(orderSchemes)],
              ['QueryScheme-WaitOutPut', JSON.stringify(deliverySchemes)],
              ['QuerySchemeInUse-WaitOutPut', JSON.stringify(deliverySchemes[0])],
            ]
          : [],
      ).map((row) => ({ ...row, UserView_Type: 'search', UserView_User: staff('周伟') })),
    // GetAll asks by the user's id alone
    search: ['UserView_User'],
    actions: { GetAll: { as: 'all' } },
    before(_action, row, _stored, ask) {
      row.UserView_User ||= ask.user
    },
  },
]
