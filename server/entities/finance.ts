import { books } from '../accounts'
import { id, table, type Entity, type Row } from '../engine'

/** Ids by which pages know the currencies before their list has arrived. */
export const currencies = {
  cny: '55C21484-9E61-4EB8-8496-3137C249130B',
  usd: '5A23BD7F-B8DB-427C-B3B4-0CC7FC78137E',
  eur: 'A4990FAF-5A5B-4692-BAB5-09A356FCA875',
}

/** Id of an accounting subject by its code. */
export const account = (code: string) => id('InoutType', code)

const accounts = table('InoutType', '_Name _Nick', [
  ['1001', '库存现金'],
  ['1002', '银行存款'],
  ['1122', '应收账款'],
  ['1221', '其他应收款'],
  ['1403', '原材料'],
  ['1405', '库存商品'],
  ['2202', '应付账款'],
  ['2241', '其他应付款'],
  ['5001', '生产成本'],
  ['6001', '主营业务收入'],
  ['6051', '其他业务收入'],
  ['6401', '主营业务成本'],
  ['6601', '销售费用'],
  ['6602', '管理费用 & 办公'],
  ['6603', '财务费用'],
]).map((row): Row => ({ F_Id: account(row.InoutType_Name), ...row }))

const withAccount = (own: string) => (row: Row) => {
  const found = accounts.find((one) => one.F_Id === row[own])
  return { AccountName: found?.InoutType_Name ?? '', AccountNick: found?.InoutType_Nick ?? '' }
}

export const entities: Entity[] = [
  {
    name: 'Currency',
    modules: ['PSIBase'],
    seed: table('Currency', 'F_Id _Name _Nick _ExRate _DecimalDigits _Symbol _StandardCoin IsEnabled', [
      [currencies.cny, 'CNY', '人民币', 1, 2, '￥', true, true],
      [currencies.usd, 'USD', '美元', 7.1385, 2, '$', false, true],
      [currencies.eur, 'EUR', '欧元', 7.7462, 2, '€', false, true],
    ]),
    option: (row) => ({
      ExRate: row.Currency_ExRate,
      StandardCoin: row.Currency_StandardCoin,
      Symbol: row.Currency_Symbol,
    }),
  },
  {
    name: 'InoutType',
    modules: ['PSIBase'],
    seed: accounts,
    view: (row) => ({ value: row.F_Id, label: `${row.InoutType_Name} ${row.InoutType_Nick}` }),
    actions: { GetList: { as: 'all', plain: true } },
  },
  {
    name: 'FeeType',
    modules: ['PSIBase'],
    seed: (book) =>
      table('FeeType', '_Name _Nick _Account Remark IsEnabled', [
        ['F01', '差旅费', account('6601'), '含高铁、住宿', true],
        ['F02', '快递 & 运输费', account('6601'), '', true],
        ['F03', '办公用品', account('6602'), undefined, true],
        ['F04', '水电费', account('6602'), '每月 10 日前', true],
        ['F05', '业务招待费', account('6601'), '', true],
        ['F06', '银行手续费', account('6603'), '', true],
        ...(book === books.parts
          ? [
              ['F07', '设备维修费', account('5001'), '', true],
              ['F08', '废料销售收入', account('6051'), '铁屑、铝屑按 95% 计价', true],
              ['F09', '模具摊销', account('5001'), '', false],
            ]
          : [['F07', '报关费', account('6601'), '', true]]),
      ]),
    view: withAccount('FeeType_Account'),
  },
]
