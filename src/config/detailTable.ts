import type { DetailRow } from './details'

/** The entries of the cards of document lines. */
export const table = {
  // sales order lines
  'sales/manage/detail': [
    ['title', [''], ['MaterialDataStr'], { icon: 'SalesOrderEntry_AllExtendAttr' }],
    ['date', ['交货日期'], 'SalesOrderEntry_Deadline'],
    [
      'inputarr',
      '数量',
      ['SalesOrderEntry_Quantity'],
      { digits: 'SalesOrderEntry_QuantityDigits', unit: 'MaterialUnit' },
    ],
    ['inputarr', '税率', ['SalesOrderEntry_TaxRate'], { rateIcon: '%' }],
    ['inputarr', '含税单价', ['SalesOrderEntry_TaxPrice'], { digits: 'SalesOrderEntry_PriceDigits' }],
    ['inputarr', '税价合计', ['SalesOrderEntry_Total'], { digits: 'SalesOrderEntry_PriceDigits' }],
  ],
  // quotation lines
  'sales/quotation/detail': [
    ['title', [''], ['MaterialDataStr'], { icon: 'QuoteOrderEntry_AllExtendAttr' }],
    ['date', ['交货日期'], 'QuoteOrderEntry_Deadline'],
    [
      'inputarr',
      '数量',
      ['QuoteOrderEntry_Quantity'],
      { digits: 'QuoteOrderEntry_QuantityDigits', unit: 'MaterialUnit' },
    ],
    ['inputarr', '单价', ['QuoteOrderEntry_Price'], { digits: 'QuoteOrderEntry_PriceDigits' }],
    ['inputarr', '税率', ['QuoteOrderEntry_TaxRate'], { rateIcon: '%' }],
    ['inputarr', '含税单价', ['QuoteOrderEntry_TaxPrice'], { digits: 'QuoteOrderEntry_PriceDigits' }],
    ['inputarr', '金额', ['QuoteOrderEntry_Amount'], { digits: 2 }],
    ['inputarr', '价税合计', ['QuoteOrderEntry_Total'], { digits: 2 }],
    ['inputarr', '税额', ['QuoteOrderEntry_Tax'], { digits: 2 }],
    ['inputarr', '折扣额', ['QuoteOrderEntry_DctTotal'], { digits: 2 }],
    ['inputarr', '折扣率', ['QuoteOrderEntry_DctRate'], { rateIcon: '%' }],
    ['inputarr', '数量段', ['QuoteOrderEntry_QtyMin', 'QuoteOrderEntry_QtyMax'], { separator: '-' }],
  ],
  // issue notice lines
  'sales/issuePlan/detail': [
    ['orderNumber', '源单号', 'StockNoticeEntry_SalesOrderName'],
    ['title', [''], ['Material_FullName'], { icon: 'OrderExtendAttr' }],
    ['date', ['交货日期'], 'StockNoticeEntry_PlanIn'],
    [
      'inputarr',
      '数量',
      ['StockNoticeEntry_Quantity'],
      { digits: 'StockNoticeEntry_QuantityDigits', unit: 'StockNoticeEntry_UnitNick' },
    ],
    ['input', '仓库', ['Stock_FullName']],
    ['input', '批号', ['StockNoticeEntry_BatchNo']],
    ['input', '备注', ['Remark']],
  ],
  // receive notice lines
  'purchase/receivePlan/detail': [
    ['orderNumber', '源单号', 'StockNoticeEntry_PurchaseOrderName'],
    ['title', [''], ['Material_FullName'], { icon: 'OrderExtendAttr' }],
    ['date', ['计划入库'], 'StockNoticeEntry_PlanIn'],
    [
      'inputarr',
      '数量',
      ['StockNoticeEntry_Quantity'],
      { digits: 'StockNoticeEntry_QuantityDigits', unit: 'StockNoticeEntry_UnitNick' },
    ],
    ['input', '仓库', ['Stock_FullName']],
    ['input', '批号', ['StockNoticeEntry_BatchNo']],
    ['input', '备注', ['Remark']],
  ],
  // lines of a saved sales outstore bill
  'sales/manage/outstore': [
    ['orderNumber', '销售订单号', 'SalesOrderName'],
    ['title', [''], ['MaterialDataStr'], { icon: 'StockBillEntry_AllExtendAttr' }],
    [
      'inputarr',
      '实发数量',
      ['StockBillEntry_Quantity'],
      { digits: 'StockBillEntry_QuantityDigits', unit: 'StockBillEntry_UnitNick' },
    ],
    ['inputarr', '税率', ['StockBillEntry_TaxRate'], { rateIcon: '%' }],
    [
      'inputarr',
      '源单剩余数',
      ['SalesOrderEntryWaitStockOut'],
      { unit: 'SalesOrderEntryUnitNick', ifKnown: 'SalesOrderEntryWaitStockOut' },
    ],
    ['input', '仓库', ['Stock_Nick']],
    ['input', '仓位', ['StockPlaceCategoryNick']],
    [
      'inputarr',
      '含税单价',
      ['StockBillEntry_TaxPrice'],
      { digits: 'StockBillEntry_PriceDigits', moneyIcon: 'StockBillEntry_Currency' },
    ],
    [
      'inputarr',
      '税价合计',
      ['StockBillEntry_Total'],
      { digits: 'StockBillEntry_PriceDigits', moneyIcon: 'StockBillEntry_Currency' },
    ],
    ['input', '批号', ['StockBillEntry_BatchNo']],
    ['input', '备注', ['Remark']],
    ['boolean', ['检验'], ['StockBillEntry_IsChecked']],
  ],
  // sales return lines
  'sales/manage/outstore/back': [
    ['orderNumber', '源单号', 'StockBillName'],
    ['title', [''], ['MaterialDataStr'], { icon: 'StockBillEntry_AllExtendAttr' }],
    [
      'inputarr',
      '实退数量',
      ['StockBillEntry_Quantity'],
      { digits: 'StockBillEntry_QuantityDigits', unit: 'StockBillEntry_UnitNick' },
    ],
    ['inputarr', '税率', ['StockBillEntry_TaxRate'], { rateIcon: '%' }],
    [
      'inputarr',
      '源单剩余数',
      ['SalesOrderEntryWaitStockOut'],
      { unit: 'SalesOrderEntryUnitNick', ifKnown: 'SalesOrderEntryWaitStockOut' },
    ],
    ['input', '仓库', ['Stock_Nick']],
    ['input', '仓位', ['StockPlaceCategoryNick']],
    ['input', '批号', ['StockBillEntry_BatchNo']],
    ['input', '备注', ['Remark']],
  ],
  // lines of a new sales outstore bill
  'sales/manage/outstore/creat': [
    ['orderNumber', '销售订单号', 'SalesOrderName'],
    ['title', [''], ['MaterialDataStr'], { icon: 'StockBillEntry_AllExtendAttr' }],
    ['inputarr', '实发数量', ['StockBillEntry_Quantity', 'StockBillEntry_MaterialUnitNick']],
    // a line may be shipped in another unit than it was ordered in
    [
      'inputarr',
      '源单剩余数',
      ['SalesOrderEntryWaitStockOut'],
      { unit: 'SalesOrderEntryUnitNick', ifKnown: 'SalesOrderEntryWaitStockOut' },
    ],
    ['input', '批号', ['StockBillEntry_BatchNo']],
    ['input', '仓库', ['Stock_Nick']],
    ['input', '仓位', ['StockPlaceCategoryNick']],
    ['input', '备注', ['Remark']],
    ['boolean', ['拣货'], ['isPick']],
  ],
  // sales reconciliation lines
  'sales/orderreport/detail': [
    ['orderNumber', '销售订单号', 'SalesOrderName'],
    ['title', [''], ['MaterialDataStr'], { icon: 'SalesInvoiceEntry_AllExtendAttr' }],
    ['input', '出库单号', ['StockBillName'], { btn: '复制' }],
    ['inputarr', '源单数量', ['StockBillEntryQuantity']],
    ['inputarr', '本次对账数量', ['SalesInvoiceEntry_Quantity']],
    ['inputarr', '未税单价', ['SalesInvoiceEntry_Price'], { digits: 'SalesInvoiceEntry_DecimalDigits' }],
    ['inputarr', '含税单价', ['SalesInvoiceEntry_TaxPrice'], { digits: 'SalesInvoiceEntry_DecimalDigits' }],
    ['inputarr', '价税合计', ['SalesInvoiceEntry_Total'], { digits: 'SalesInvoiceEntry_DecimalDigits' }],
  ],
  // purchase reconciliation lines
  'purchase/orderreport/detail': [
    ['orderNumber', [''], ['PurchaseOrderName']],
    ['title', [''], ['MaterialDataStr'], { icon: 'PurchaseInvoiceEntry_AllExtendAttr' }],
    ['input', ['出库单号'], ['StockBillName'], { btn: '复制' }],
    ['inputarr', ['本次对账数量'], ['PurchaseInvoiceEntry_Quantity'], { color: '#1fa4fa' }],
    ['inputarr', ['源单数量'], ['StockBillEntryQuantity']],
    [
      'inputarr',
      ['未税单价'],
      ['PurchaseInvoiceEntry_Price'],
      { digits: 'PurchaseInvoiceEntry_DecimalDigits' },
    ],
    [
      'inputarr',
      ['含税单价'],
      ['PurchaseInvoiceEntry_TaxPrice'],
      { digits: 'PurchaseInvoiceEntry_DecimalDigits' },
    ],
    [
      'inputarr',
      ['价税合计'],
      ['PurchaseInvoiceEntry_Total'],
      { digits: 'PurchaseInvoiceEntry_DecimalDigits' },
    ],
  ],
  // purchase order and outsourcing order lines
  'purchase/manage/detail': [
    ['title', [''], ['MaterialDataStr'], { icon: 'PurchaseOrderEntry_AllExtendAttr' }],
    [
      'input',
      ['数量', '', '单价', '税率'],
      [
        'PurchaseOrderEntry_Quantity',
        'MaterialUnit',
        'PurchaseOrderEntry_Price',
        'PurchaseOrderEntry_TaxRate',
      ],
      { rateIcon: '%' },
    ],
    [
      'input',
      ['含税单价', '税价合计'],
      ['PurchaseOrderEntry_TaxPrice', 'PurchaseOrderEntry_Total'],
      { digits: 'PurchaseOrderEntry_PriceDigits' },
    ],
    ['date', ['交货日期'], 'PurchaseOrderEntry_Deadline'],
  ],
  // purchase application lines
  'purchase/apply/detail': [
    [
      'title',
      ['', '', ''],
      [
        'PurchaseApplyEntry_MaterialName',
        'PurchaseApplyEntry_MaterialNick',
        'PurchaseApplyEntry_Specifications',
      ],
      { icon: 'PurchaseApplyEntry_AllExtendAttr' },
    ],
    [
      'inputarray',
      ['数量', '', '主单位数量', ''],
      [
        'PurchaseApplyEntry_Quantity',
        'PurchaseApplyEntry_UnitNick',
        'PurchaseApplyEntry_MQuantity',
        'PurchaseApplyEntry_MUnitNick',
      ],
    ],
    ['', ['已采购数量'], ['PurchaseApplyEntry_Purchase']],
    ['date', ['交货日期'], 'PurchaseApplyEntry_Deadline'],
    ['inputarray', ['备注'], ['Remark'], { empty: '无' }],
  ],
  // lines of a new purchase in-store bill
  'purchase/manage/instore/creat': [
    ['title', [''], ['MaterialDataStr'], { icon: 'StockBillEntry_AllExtendAttr' }],
    [
      'input',
      ['实入数量', '', '待入库数'],
      ['StockBillEntry_Quantity', 'MaterialUnit', 'StockBillEntry_WaitInPutQuantity'],
      { digits: 'StockBillEntry_QuantityDigits', unit: 'PurchaseOrderEntryUnitNick' },
    ],
    ['date', ['交货日期'], 'StockBillEntry_Deadline'],
    ['inputarray', ['仓库', '批号'], ['StockBillEntry_StockNick', 'StockBillEntry_BatchNo']],
  ],
  // lines of a saved purchase in-store bill
  'purchase/manage/instore': [
    ['title', [''], ['MaterialDataStr'], { icon: 'StockBillEntry_AllExtendAttr' }],
    [
      'input',
      ['实入数量', ''],
      ['StockBillEntry_Quantity', 'MaterialUnit'],
      { digits: 'StockBillEntry_QuantityDigits' },
    ],
    [
      'input',
      ['原单剩余数量', '', '单价', '税率'],
      [
        'PurchaseOrderEntryWaitStockIn',
        'PurchaseOrderEntryUnitNick',
        'StockBillEntry_Price',
        'StockBillEntry_TaxRate',
      ],
      { digits: 'StockBillEntry_PriceDigits', rateIcon: '%', ifKnown: 'PurchaseOrderEntryWaitStockIn' },
    ],
    [
      'input',
      ['含税单价', '税价合计'],
      ['StockBillEntry_TaxPrice', 'StockBillEntry_Total'],
      { digits: 'StockBillEntry_PriceDigits', moneyIcon: 'StockBillEntry_Currency' },
    ],
    ['inputarray', ['仓库'], ['StockBillEntry_StockNick']],
  ],
  // product lines of a production order, read by the product-line list of the production order page
  'manufacture/manage/detail': [
    [
      'title',
      [''],
      ['MaterialDataStr'],
      { icon: 'AssignProduct_AllExtendAttr', status: 'AssignProduct_Run' },
    ],
    ['input', ['生产任务号'], ['AssignProduct_Name'], { btn: '复制' }],
    ['input', ['源单号'], ['AssignProduct_AssignSourceName']],
    ['input', ['客户简称', ''], ['AssignProductCustomerShort']],
    ['input', ['计划数量'], ['AssignProduct_MQuantity']],
    ['dateArr', ['计划日期'], ['AssignProduct_StartTime', 'AssignProduct_Deadline']],
  ],
  // product warehousing lines
  'manufacture/manage/productIn/detail': [
    ['title', [''], ['MaterialDataStr'], { icon: 'StockBillEntry_AllExtendAttr' }],
    ['input', ['源单号'], ['AssignName'], { btn: '复制' }],
    [
      'digits',
      ['实入数量', '', '主单位数量', ''],
      [
        'StockBillEntry_Quantity',
        'StockBillEntry_UnitNick',
        'StockBillEntry_MQuantity',
        'StockBillEntry_MUnitNick',
      ],
    ],
    ['digits', ['源单剩余数'], ['AssignWaitStockIn'], { unit: 'StockBillEntry_UnitNick' }],
    ['store', ['批号'], ['StockBillEntry_BatchNo']],
    ['store', ['仓库'], ['Stock_Nick']],
    ['store', ['仓位'], ['StockBillEntry_PlaceNick']],
    ['boolean', ['拣货'], ['isPick']],
  ],
  // material requisition lines
  'inventory/materialOut/materialrequisition': [
    ['title', [''], ['MaterialDataStr'], { icon: 'StockBillEntry_AllExtendAttr' }],
    ['input', ['源单号'], ['StockBillEntry_SalesOrderName'], { btn: '复制' }],
    ['digits', ['实发数量', ''], ['StockBillEntry_Quantity', 'StockBillEntry_UnitNick'], { light: true }],
    [
      'digits',
      ['源单剩余数', ''],
      ['AssignProductEntryWaitStockOut', 'StockBillEntry_UnitNick'],
      { ifKnown: 'AssignProductEntryWaitStockOut' },
    ],
    ['digits', ['主单位数量', ''], ['StockBillEntry_MQuantity', 'StockBillEntry_MUnitNick']],
    ['store', ['批号'], ['StockBillEntry_BatchNo']],
    ['store', ['仓库'], ['StockBillEntry_StockNick']],
    ['store', ['仓位'], ['StockBillEntry_PlaceNick']],
    ['boolean', ['拣货'], ['isPick']],
  ],
  // the flow summary of the new-work page `pagesA/flowcenter/newwork/list`
  'flowcenter/newwork/list': [
    ['input', '流程名称', 'DesignFlow_Nick'],
    ['input', '流程编号', 'DesignFlow_Name'],
    ['input', '流程类型', 'DesignFlow_Type'],
    ['input', '流程类别', 'DesignFlow_Category'],
    ['input', '表单类型', 'DesignFlow_FormMode'],
    ['input', '表单选择', 'DesignFlow_FormId'],
  ],
  // payment lines
  'finance/expenses/detail': [
    ['inputarray', ['源单编号'], ['PaymentEntry_OrderName'], { btn: '复制' }],
    [
      'inputarray',
      ['结算实付金额'],
      ['PaymentEntry_ReceiveAmount'],
      { digits: 'PaymentEntry_DecimalDigits', moneyIcon: 'PaymentEntry_OriCurrency', light: true },
    ],
    [
      'inputarray',
      ['本次核销金额', '实付金额'],
      ['PaymentEntry_VerifyAmount', 'PaymentEntry_ReceiveAmount'],
      { digits: 'PaymentEntry_DecimalDigits', moneyIcon: 'PaymentEntry_OriCurrency' },
    ],
    ['input', ['源单类型'], ['PaymentEntry_OrderType']],
    [
      'inputarray',
      ['源单金额', '应付余额'],
      ['PaymentEntry_OrderTotal', 'PaymentEntry_OrderWaitPaymentAmount'],
      { digits: 'PaymentEntry_DecimalDigits', moneyIcon: 'PaymentEntry_OriCurrency' },
    ],
    [
      'inputarray',
      ['折让金额'],
      ['PaymentEntry_DctAmount'],
      { digits: 'PaymentEntry_DecimalDigits', moneyIcon: 'PaymentEntry_OriCurrency' },
    ],
    ['input', ['备注'], ['Remark']],
  ],
  // receipt lines
  'finance/receipt/detail': [
    [
      'inputarray',
      ['结算实收金额', '折让金额'],
      ['ReceiptEntry_ReceiveAmount', 'ReceiptEntry_DctAmount'],
      { digits: 'ReceiptEntry_DecimalDigits', moneyIcon: 'ReceiptEntry_OriCurrency', light: true },
    ],
    ['input', ['源单编号'], ['ReceiptEntry_OrderName'], { btn: '复制' }],
    ['input', ['源单类型'], ['ReceiptEntry_OrderType']],
    [
      'inputarray',
      ['源单金额', '应收余额'],
      ['ReceiptEntry_OrderTotal', 'ReceiptEntry_OrderWaitReceiptAmount'],
      { digits: 'ReceiptEntry_DecimalDigits', moneyIcon: 'ReceiptEntry_OriCurrency' },
    ],
    ['input', ['备注'], ['Remark']],
  ],
} satisfies Record<string, DetailRow[]>
