/*
 * Seeds the master data on money: currencies, accounting subjects, kinds of fees and payments,
 * terms of payment, and phrases for text fields. Other rows point to a subject through account,
 * which derives the id from the code, so fees, payments and materials agree with the subjects
 * without a lookup. An entity's seed is either a fixed table or a function of the book, and its
 * view or option reshapes a stored row when it is answered.
 */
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

/**
 * The id is derived from the code, so changing a code here changes the id too, and a call such as
 * account('6601') with the old code then points to no subject. F_Id stands before the spread, so
 * an id already in the row would win.
 */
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

/**
 * Makes a view from the name of the field that holds a subject's id. A fee on account('6601') gets
 * AccountName '6601' and AccountNick '销售费用'; an id that isn't among the accounts above gives two
 * empty strings.
 */
const withAccount = (own: string) => (row: Row) => {
  const found = accounts.find((one) => one.F_Id === row[own])
  return { AccountName: found?.InoutType_Name ?? '', AccountNick: found?.InoutType_Nick ?? '' }
}

/**
 * Terms in Interval count either days (T30 has 30, 0, 0) or months with a day of the month (M25
 * has 0, 1, 25).
 */
export const entities: Entity[] = [
  {
    name: 'Currency',
    modules: ['PSIBase'],
    seed: table('Currency', 'F_Id _Name _Nick _ExRate _DecimalDigits _Symbol _StandardCoin IsEnabled', [
      [currencies.cny, 'CNY', '人民币', 1, 2, '￥', true, true],
      [currencies.usd, 'USD', '美元', 7.1385, 2, '$', false, true],
      [currencies.eur, 'EUR', '欧元', 7.7462, 2, '€', false, true],
    ]),
    // Hands on the currency's fields without their prefix: a picked CNY carries ExRate 1 and
    // StandardCoin true.
    option: (row) => ({
      ExRate: row.Currency_ExRate,
      StandardCoin: row.Currency_StandardCoin,
      DecimalDigits: row.Currency_DecimalDigits,
      Symbol: row.Currency_Symbol,
    }),
  },
  {
    name: 'InoutType',
    modules: ['PSIBase'],
    seed: accounts,
    // The label joins code and name, as in '1001 库存现金'.
    view: (row) => ({ value: row.F_Id, label: `${row.InoutType_Name} ${row.InoutType_Nick}` }),
    actions: { GetList: { as: 'all', plain: true } },
  },
  {
    name: 'FeeType',
    modules: ['PSIBase'],
    // F07 is a repair fee on 5001 in the parts book but a customs fee on 6601 elsewhere, so a
    // fee's code means nothing without its book. F03 has an undefined remark where others have an
    // empty one; readers have to cope with both.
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
  {
    name: 'PayType',
    modules: ['PSIBase'],
    // Several ways of payment share the subject 1002, so a subject doesn't lead back to one way of
    // payment. A04 exists in the parts book alone; elsewhere the empty array adds nothing.
    seed: (book) =>
      table('PayType', '_Name _Nick _Account Remark IsEnabled', [
        ['A01', '现金', account('1001'), '', true],
        ['A02', '工商银行 6222 **** 8810', account('1002'), '基本户', true],
        ['A03', '微信 & 支付宝', account('1002'), '', true],
        ...(book === books.parts
          ? [['A04', '建设银行苏州工业园区支行（美元账户 #2）', account('1002'), '', true]]
          : []),
      ]),
    view: withAccount('PayType_Account'),
  },
  {
    name: 'Interval',
    modules: ['PSIBase'],
    seed: table('Interval', '_Name _Nick _Day _Month _Date IsEnabled Remark', [
      ['T00', '货到付款', 0, 0, 0, true, ''],
      ['T30', '票到 30 天', 30, 0, 0, true, ''],
      ['T60', '票到 60 天', 60, 0, 0, true, '大客户'],
      ['M25', '月结，次月 25 日', 0, 1, 25, true, ''],
      ['M90', '', 0, 3, 0, true, '月结 90 天 & 承兑'],
    ]),
  },
  {
    name: 'Phrase',
    modules: ['PSIBase'],
    seed: table('Phrase', '_Field _Content', [
      ['Truck_Plate', '苏E·8K216'],
      ['Truck_Plate', '沪D·70935'],
      ['Truck_Driver', '王师傅 138 0000 1234'],
      ['Truck_Type', '4.2 米厢式货车'],
      ['Truck_Type', '9.6 米高栏'],
      ['Truck_Source', '苏州工业园区星湖街 328 号 3 号库'],
      ['Truck_Target', '上海市嘉定区安亭镇墨玉南路 888 号（南门卸货，需提前 30 分钟电话联系仓库李工）'],
      ['Call_RepaireType', '机械故障'],
      ['Call_RepaireType', '电气 & 控制'],
      ['Call_Repaire', '更换轴承，试机正常'],
    ]),
    // a field's name may be the beginning of another one
    filters: { Phrase_Field: (row, value) => row.Phrase_Field === value },
  },
]
