/** The actions that give what is printed of a document, by the bill type of its templates. */
const getters: Record<string, string> = {
  OfficeWorker: 'OfficeWorker',
  RadioStation: 'RadioStation',
  SalesOrder: 'GetSalesOrder',
  QuoteOrder: 'GetQuoteOrder',
  PurchaseOrder: 'GetPurchaseOrder',
  OutsourceOrder: 'GetPurchaseRaw',
  ProductOrder: 'GetAssignReport',
  // the server answers these two without an action
  ProcessPlan: '',
  Receipt: '',
  PurchaseApply: 'GetPurchaseApply',
  PurchaseIn: 'GetStockBill',
  OutsourceIn: 'GetStockBill',
  MaterialRequisition: 'GetStockBill',
  OutsourcingSupplies: 'GetStockBill',
  ProductIn: 'GetStockBill',
  SalesOut: 'GetStockBill',
  OtherIn: 'GetStockBill',
  OtherOut: 'GetStockBill',
  StockTaking: 'GetStockBill',
  TransFer: 'GetStockBill',
  Expenses: 'GetInout',
  Payment: 'GetPayment',
  SalesInvoice: 'GetSalesInvoice',
  PurchaseInvoice: 'GetPurchaseInvoice',
  Closure: 'GetAssignClosure',
  ReceiptNotice: 'GetStockNotice',
  SalesNotice: 'GetStockNotice',
  CurrentInventory: 'GetInventory',
  AssignCraftReport: 'GetAssignCraftReport',
  OverpaymentApplicationForm: 'GetOveruse',
  AccountingVoucher: 'GetVoucher',
}

/** One record with these fields, all without a value. */
const blank = (names: string) => [Object.fromEntries(names.split(' ').map((name) => [name, null]))]
const company = blank('传真 名称 地址 开户行 电话 税号 账号 邮编')

/** Labels are printed without a document: their templates get the names of the fields alone. */
const labels: Record<string, object> = {
  Material: { 公司: company, 明细: blank('物料代码 物料名称 物料规格 物料单位 物料条码') },
  Position: { company, 明细: blank('仓位代码 仓位名称') },
  Warehouse: { company, 明细: blank('仓库代码 出库名称') },
  AssignCraft: {
    明细: blank(
      '工单编号 工单日期 交货日期 产品名称 产品代码 规格型号 计量单位 产品数量 工序编号 工序名称 计划操作员 计划数量 ' +
        '计划开工时间 计划完工时间 打印次数 是否委外 委外供应商 未税总额 未税单价 税额 含税单价 含税总额 本币未税总额 ' +
        '本币未税单价 本币税额 本币税后单价 本币含税总额 备注 制单人',
    ),
  },
}

/** Where the data of a bill type come from; nothing for a type that can't be printed here. */
export function printSource(billType: string): { path: string } | { data: object } | undefined {
  if (Object.hasOwn(labels, billType)) return { data: labels[billType]! }
  if (Object.hasOwn(getters, billType)) return { path: `api/SystemManager/Print/${getters[billType]}` }
}
