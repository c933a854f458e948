/*
 * Describes, as plain data, which fields of a row appear on the cards of each list page, keyed by
 * page path. An entry is a tuple of type, caption, field or fields, and optional extras;
 * `getListConfig` in cards.ts hands the table to `lookup` together with `entry`, which turns such
 * a tuple into a `ListCardField`. A page holds either one flat list of entries or a list per tab,
 * and some tabs of `sales/manage/list` nest one level deeper for their sub-tabs. The imports must
 * stay type-only: cards.ts imports `table` at run time, so a value import from here would close a
 * cycle between the two modules.
 */
import type { CardRow } from './cards'
import type { PerTab } from './lookup'

/**
 * Both tabs of `purchase/apply/list` point to this one array, so an edit here changes both cards,
 * and a tab that needs its own entries needs its own list. The `CardRow[]` annotation is required
 * because the constant stands outside the `satisfies` check: without it the tuples would widen to
 * ordinary arrays and no longer fit. Captions and fields of an `inputarr` pair up by index, so in
 * the quantity entry positions 0 and 2 are amounts and 1 and 3 repeat the unit field; add or
 * remove in both arrays together. The status entry's place counts, since this page's look sets
 * `status: 'place'`.
 */
const purchaseApplies: CardRow[] = [
  ['title', '申请单号', 'PurchaseApplyName', { btn: '复制' }],
  ['date', '单据日期', 'PurchaseApplyDateTime'],
  ['input', '推荐供应商', 'PurchaseApplyEntrySupplierNick'],
  ['icon', '物料属性', 'PurchaseApplyEntryAllExtendAttr'],
  [
    'inputarr',
    ['物料名称', '', ''],
    ['PurchaseApplyEntryMaterialName', 'PurchaseApplyEntryMaterialNick', 'PurchaseApplyEntrySpecifications'],
  ],
  [
    'inputarr',
    ['申请数量', '', '已采购数量', ''],
    [
      'PurchaseApplyEntryQuantity',
      'PurchaseApplyEntryUnitNick',
      'PurchaseApplyEntryPurchase',
      'PurchaseApplyEntryUnitNick',
    ],
    { digitsFromField: 'PurchaseApplyEntryMaterialQuantityDigits' },
  ],
  ['date', '交货日期', 'PurchaseApplyEntryDeadline'],
  ['status', '单据状态', 'PurchaseApplyStatus'],
]

/** The entries of the list pages' cards; pages read some of them by position, so they keep their order. */
export const table = {
  'sales/quotation/list': [
    ['title', '单据编号', 'QuoteOrderName', { btn: '复制' }],
    [
      'inputarr',
      ['物料', ''],
      ['QuoteOrderEntryMaterialName', 'QuoteOrderEntryMaterialNick', 'QuoteOrderEntryMaterialSpecifications'],
      { icon: 'QuoteOrderEntry_AllExtendAttr' },
    ],
    [
      'inputarr',
      ['数量', ''],
      ['QuoteOrderEntryPlanQuantity', 'QuoteOrderEntryUnitNick'],
      { digitsFromField: 'QuoteOrderEntryQuantityDigits' },
    ],
    [
      'inputarr',
      ['数量段(从)', '', '数量段(到)', ''],
      [
        'QuoteOrderEntryQtyMin',
        'QuoteOrderEntryUnitNick',
        'QuoteOrderEntryQtyMax',
        'QuoteOrderEntryUnitNick',
      ],
      { digitsFromField: 'QuoteOrderEntryQuantityDigits' },
    ],
    [
      'inputarr',
      ['单价', '含税单价', '税率'],
      ['QuoteOrderEntryPrice', 'QuoteOrderEntryTaxPrice', 'QuoteOrderEntryTaxRate'],
      { rateIcon: '%' },
    ],
    [
      '',
      ['价税合计', '未税金额', '税额'],
      ['QuoteOrderEntryTotal', 'QuoteOrderEntryAmount', 'QuoteOrderEntryTax'],
    ],
    ['date', '单据日期', 'QuoteOrderDateTime'],
    ['status', '单据状态', 'QuoteOrderStatus'],
  ],
  'sales/manage/list': [
    // 全部订单
    [
      // 订单
      [
        ['title', '', 'Customer_Nick'],
        ['orderNumber', '订单编号', 'SalesOrder_Name', { btn: '复制' }],
        ['date', '订单日期', 'SalesOrder_DateTime'],
        [
          'inputarr',
          ['订单金额', '已收款金额', '业务员', '制单人', '摘要', '客户订单号', '送货地址'],
          [
            'SalesOrder_SumTotal',
            'ReceiveAmount',
            'SalesOrder_EmployeeNick',
            'SalesOrder_BillerNick',
            'Remark',
            'SalesOrder_CustomerOrder',
            'SalesOrder_Delivery',
          ],
          { default: [0, 0, '', '', '', '', ''] },
        ],
        ['status', '订单状态', 'SalesOrder_Status'],
      ],
      // 产品
      [
        ['attr', '', 'SalesOrderEntry_AllExtendAttr'],
        [
          'title',
          '',
          [
            'SalesOrderEntryMaterialName',
            'SalesOrderEntryMaterialNick',
            'SalesOrderEntryMaterialSpecifications',
          ],
        ],
        ['orderNumber', '订单编号', 'SalesOrderName', { btn: '复制' }],
        ['date', '订单日期', 'SalesOrderDateTime'],
        [
          'inputarr',
          ['客户名称', '订单数量', '已出库数量', '未出库数量', '当前库存', '交货日期'],
          [
            'SalesOrderCustomerNick',
            ['SalesOrderEntryMQuantity', 'SalesOrderEntryMaterialUnitNick'],
            ['SalesOrderEntryAlreadyOutPutMQuantity', 'SalesOrderEntryMaterialUnitNick'],
            ['SalesOrderEntryWaitOutPutMQuantity', 'SalesOrderEntryMaterialUnitNick'],
            'SalesOrderEntryMaterialInventoryQuantity',
            'SalesOrderEntryDeadline',
          ],
          { default: ['', '0', '0 ', '0', '0', ''] },
        ],
        ['status', '订单状态', 'SalesOrderStatus'],
      ],
    ],
    // 待出库
    [
      ['attr', '', 'SalesOrderEntry_AllExtendAttr'],
      [
        'title',
        '',
        [
          'SalesOrderEntryMaterialName',
          'SalesOrderEntryMaterialNick',
          'SalesOrderEntryMaterialSpecifications',
        ],
      ],
      ['orderNumber', '订单编号', 'SalesOrderName', { btn: '复制' }],
      ['date', '订单日期', 'SalesOrderDateTime'],
      [
        'inputarr',
        ['客户', '待出库数量', '库存数量', '已出库数量', '客户订单号', '交货日期'],
        [
          'SalesOrderCustomerNick',
          ['SalesOrderEntryWaitOutPutMQuantity', 'SalesOrderEntryMaterialUnitNick'],
          ['SalesOrderEntryMaterialInventoryQuantity', 'SalesOrderEntryMaterialUnitNick'],
          ['SalesOrderEntryAlreadyOutPutMQuantity', 'SalesOrderEntryMaterialUnitNick'],
          'SalesOrderCustomerOrder',
          'SalesOrderEntryDeadline',
        ],
        { default: ['', '0 ', '0 ', '0 ', '', ''] },
      ],
      ['status', '出库单状态', 'SalesOrderStatus'],
    ],
    // 已出库
    [
      ['attr', '', 'StockBillEntryAllExtendAttr'],
      [
        'title',
        '',
        ['StockBillEntryMaterialName', 'StockBillEntryMaterialNick', 'StockBillEntryMaterialSpecifications'],
      ],
      ['orderNumber', '出库单号', 'StockBillName', { btn: '复制' }],
      ['date', '订单日期', 'StockBillDateTime'],
      [
        'inputarr',
        ['客户名称', '出库数量', '交货日期'],
        [
          'StockBill_ReceiverNick',
          ['StockBillEntryQuantity', 'StockBillEntryUnitNick'],
          'SalesOrderEntry_Deadline',
        ],
        { default: ['', '0 ', ''] },
      ],
      ['status', '出库单状态', 'StockBillStatus'],
    ],
    // 未对账
    [
      ['attr', '', 'StockBillEntry_AllExtendAttr'],
      ['title', '', 'StockBillReceiverNick'],
      ['orderNumber', '出库单号', 'StockBillName', { btn: '复制' }],
      ['date', '订单日期', 'StockBillDateTime'],
      [
        'inputarr',
        ['已对账数量', '未对账数量', '未对账金额', '销售单号'],
        [
          ['StockBillEntryInvoiceQuantity', 'StockBillEntryMaterialUnitNick'],
          ['StockBillEntryUnInvoiceQuantity', 'StockBillEntryMaterialUnitNick'],
          ['StockBillEntryUnInvoiceAmount'],
          'StockBillEntryTrackName',
        ],
        { default: ['0 ', '0 ', '0 ', ''], moneyIcon: ['', '', 'StockBillEntryCurrency', ''] },
      ],
      ['status', '对账单状态', 'StockBillStatus'],
    ],
    // 已对账
    [
      ['title', '', 'InvoiceCustomerNick'],
      ['orderNumber', '对账单号', 'InvoiceName', { btn: '复制' }],
      ['date', '应收日期', 'InvoiceDeadline'],
      [
        'inputarr',
        ['部门', '对账金额(含税)', '实际已开票', '已收款', '未收款', '未对账金额', '未对账税额'],
        [
          'InvoiceDepartmentNick',
          'InvoiceTotalAmount',
          'InvoiceActAmount',
          'ReceiptTotalAmount',
          { from: 'InvoiceTotalAmount', minus: 'ReceiptTotalAmount' },
          'InvoiceSumAmount',
          'InvoiceSumTax',
        ],
        { default: ['', '0 ', '0 ', '0 ', '0 ', '0', '0'] },
      ],
      ['status', '单据状态', 'InvoiceStatus'],
    ],
    // 待收款
    [
      // 按对账
      [
        ['title', '', 'OrderPartnerNick'],
        ['orderNumber', '单据编号', 'OrderName', { btn: '复制' }],
        ['date', '应收日期', 'OrderDeadline'],
        [
          'inputarr',
          ['单据类型', '实际已开票', '单位性质', '单据金额', '已收金额', '备注'],
          [
            'OrderType',
            'InvoiceActAmount',
            ['OrderPartnerName', 'OrderPartnerNature'],
            'OrderTotal',
            'OrderReceiptTotal',
            'OrderRemark',
          ],
          {
            default: ['', '0 ', ' ', '0 ', '0 ', ''],
            moneyIcon: ['', '', '', 'OrderCurrency', 'OrderCurrency', ''],
          },
        ],
        ['status', '单据状态', 'OrderStatus'],
      ],
      // 按订单
      [
        ['title', '', 'Customer_Nick'],
        ['orderNumber', '销售订单号', 'SalesOrder_Name', { btn: '复制' }],
        ['date', '销售订单日期', 'Create_Time'],
        [
          'inputarr',
          ['订单金额', '待收款金额', '已出库金额', '已对账金额', '订单已收款金额'],
          [
            'SalesOrder_TotalAmount',
            'SalesOrderReceiptDemand',
            'SalesOrderStockBillTotal',
            'SalesOrderInvoiceTotal',
            'SalesOrderReceiptAmount',
          ],
          { default: ['0 ', '0 ', '0 ', '0 ', '0 '] },
        ],
        ['status', '单据状态', 'StockBillStatus'],
      ],
    ],
    // 已收款
    [
      ['title', '', 'ReceiptCustomer'],
      ['orderNumber', '源单号', 'ReceiptEntryOrderName', { btn: '复制' }],
      [
        'inputarr',
        [
          '收款金额',
          '收款汇率',
          '源单实收金额',
          '收款账户',
          '关联会计科目',
          '单据编号',
          '收款币别',
          '折让金额',
          '源单核销金额',
        ],
        [
          'ReceiptEntryAmount',
          'ReceiptEntryExRate',
          'ReceiptEntryReceiveAmount',
          'ReceiptPayTypeNick',
          'ReceiptAccount',
          'ReceiptName',
          'ReceiptEntryCurrency',
          'ReceiptEntryDctAmount',
          'ReceiptEntryVerifyAmount',
        ],
        { default: ['', '', '', '', '', '', '', '0', '0'] },
      ],
      ['date', '单据日期', 'ReceiptEntryOrderDate'],
      ['status', '单据状态', 'ReceiptStatus'],
    ],
  ],
  'finance/receipt/salelist': [
    ['title', '', 'Customer_Nick'],
    ['inputarr', ['销售订单号'], ['SalesOrder_Name'], { btn: '复制' }],
    [
      'inputarr',
      ['订单金额', '待收款金额', '已出库金额', '已对账金额', '订单已收款金额'],
      [
        'SalesOrder_TotalAmount',
        'SalesOrderReceiptDemand',
        'SalesOrderStockBillTotal',
        'SalesOrderInvoiceTotal',
        'SalesOrderReceiptAmount',
      ],
      { digitsFromField: 'SalesOrder_DecimalDigits' },
    ],
    ['date', '销售订单日期', 'Create_Time'],
  ],
  'purchase/manage/list': [
    // 全部订单
    [
      ['title', '', 'PurchaseOrderSupplierNick'],
      ['inputarr', ['单据编号'], ['PurchaseOrderName'], { btn: '复制' }],
      ['date', '订单日期', 'PurchaseOrderDateTime'],
      [
        'inputarr',
        ['物料名称', '', ''],
        [
          'PurchaseOrderEntryMaterialName',
          'PurchaseOrderEntryMaterialNick',
          'PurchaseOrderEntryMaterialSpecifications',
        ],
      ],
      ['input', '预入批号', 'PurchaseOrderEntryBatchNo'],
      [
        'inputarr',
        ['订单数量', '', '已入库数量', ''],
        [
          'PurchaseOrderEntryQuantity',
          'PurchaseOrderEntryMaterialUnitNick',
          'PurchaseOrderEntryAlreadyInPutQuantity',
          'PurchaseOrderEntryMaterialUnitNick',
        ],
      ],
      [
        'inputarr',
        ['含税单价', '价税合计'],
        ['PurchaseOrderEntryTaxPrice', 'PurchaseOrderEntryTotal'],
        { digitsFromField: 'PurchaseOrderEntryPriceDigits' },
      ],
      ['inputarr', ['税率'], ['PurchaseOrderEntryTaxRate'], { rateIcon: '%' }],
      ['input', '生产工单号', 'PurchaseOrderEntryAsignName'],
      ['status', '订单状态', 'PurchaseOrderStatus'],
    ],
    // 待入库
    [
      ['title', '', 'PurchaseOrderSupplierNick'],
      ['inputarr', ['单据编号'], ['PurchaseOrderName'], { btn: '复制' }],
      ['date', '单据日期', 'PurchaseOrderDateTime'],
      [
        'inputarr',
        ['物料名称', '', ''],
        [
          'PurchaseOrderEntryMaterialName',
          'PurchaseOrderEntryMaterialNick',
          'PurchaseOrderEntryMaterialSpecifications',
        ],
      ],
      ['input', '预入批号', 'PurchaseOrderEntryBatchNo'],
      [
        'inputarr',
        ['待入数量', '', '已入数量', ''],
        [
          'PurchaseOrderEntryWaitInPutQuantity',
          'PurchaseOrderEntryMaterialUnitNick',
          'PurchaseOrderEntryAlreadyInPutQuantity',
          'PurchaseOrderEntryMaterialUnitNick',
        ],
        { digitsFromField: 'PurchaseOrderEntryQuantityDigits' },
      ],
      [
        'inputarr',
        ['订单数量', '', '收料数量', ''],
        [
          'PurchaseOrderEntryQuantity',
          'PurchaseOrderEntryMaterialUnitNick',
          'StockNoticeEntry_Quantity',
          'PurchaseOrderEntryMaterialUnitNick',
        ],
        { digitsFromField: 'PurchaseOrderEntryQuantityDigits' },
      ],
      ['date', '交货日期', 'PurchaseOrderEntryDeadline'],
    ],
    // 已入库
    [
      ['title', '', 'Supplier_Nick'],
      ['inputarr', ['入库单号'], ['StockBillName'], { btn: '复制' }],
      ['date', '单据日期', 'StockBillDateTime'],
      ['input', '采购订单号', 'StockBillEntryTrackName'],
      ['input', '批号', 'PurchaseOrderStockBillEntryBatchNo'],
      [
        'inputarr',
        ['物料名称', '', ''],
        ['StockBillEntryMaterialName', 'StockBillEntryMaterialNick', 'StockBillEntryMaterialSpecifications'],
      ],
      ['arr', '收货仓库', ['Stock_Name', 'Stock_Nick']],
      [
        'inputarr',
        ['入库数量', ''],
        ['StockBillEntryQuantity', 'StockBillEntryUnitNick'],
        { digitsFromField: 'StockBillEntryQuantityDigits' },
      ],
      [
        'inputarr',
        ['含税单价', '价税合计'],
        ['StockBillEntryTaxPrice', 'StockBillEntryTotalAmount'],
        { digitsFromField: 'StockBillEntryPriceDigits' },
      ],
      ['status', '单据状态', 'StockBillStatus'],
    ],
  ],
  'purchase/apply/list': [purchaseApplies, purchaseApplies],
  'manufacture/manage/list': [
    // 全部订单
    [
      ['title', '', 'AssignProductName', { btn: '复制' }],
      ['input-status', '订单号', 'AssignName'],
      ['title-status', '工单类型', 'AssignType'],
      ['date', '订单日期', 'AssignDateTime'],
      ['input', '销售订单号', 'AssignProduct_AssignSourceName'],
      ['input', '客户简称', 'AssignProductCustomerShort'],
      [
        'arr',
        '产品信息',
        ['AssignProductMaterialName', 'AssignProductMaterialNick', 'AssignProductMaterialSpecifications'],
      ],
      ['arr', '计划数', ['AssignProductMQuantity', 'AssignProductMaterialMUnitNick']],
      ['date', '计划时间', 'AssignProductStartTime'],
      ['date', '', 'AssignProductDeadline'],
      ['run', '工单状态', 'AssignProductRun'],
      ['status', '单据状态', 'AssignStatus'],
    ],
    // 材料计划
    [
      ['title', '', 'AssignName', { btn: '复制' }],
      ['date', '订单日期', 'AssignDateTime'],
      ['input', '销售订单号', 'AssignProduct_AssignSourceName'],
      ['input', '工单产品行号', 'AssignProductName'],
      [
        'arr',
        '物料名称',
        ['AssignEntryMaterialName', 'AssignEntryMaterialNick', 'AssignEntryMaterialSpecifications'],
      ],
      ['arr', '计划数', ['AssignEntryQuantity', 'AssignEntryMaterialUnitNick']],
      ['input', '库存数量', 'AssignEntryMaterialInventoryQuantity'],
      ['input', '建议需求数量', 'Demand'],
      ['run', '工单状态', 'AssignProductRun'],
      ['status', '单据状态', 'AssignStatus'],
    ],
    // 待发料
    [
      ['title', '生产任务号', 'AssignProductName', { btn: '复制' }],
      [
        'arr',
        '计划产品',
        ['AssignProductMaterialName', 'AssignProductMaterialNick', 'AssignProductMaterialSpecifications'],
      ],
      ['arr', '生产订单号', ['AssignName', 'AssignProductCustomerShort']],
      ['date', '工单日期', 'AssignDateTime'],
      [
        'arr',
        '计划材料',
        ['AssignEntryMaterialName', 'AssignEntryMaterialNick', 'AssignEntryMaterialSpecifications'],
        { labelColor: '#1890ff' },
      ],
      [
        'inputarr',
        ['未领数量', '', '当前库存', ''],
        [
          'AssignEntryResidueQuantity',
          'AssignEntryMaterialUnitNick',
          'AssignEntryMaterialInventoryQuantity',
          'AssignEntryMaterialUnitNick',
        ],
        { labelColor: '#1890ff' },
      ],
      ['run', '工单状态', 'AssignProductRun'],
      ['date', '用料时间', 'AssignEntry_PlanDate'],
      ['status', '单据状态', 'AssignEntryPickingStatus'],
    ],
    // 已发料
    [
      ['date', '单据日期', 'StockBillDateTime'],
      ['title', '单据编号', 'StockBillName', { btn: '复制' }],
      ['input', '销售订单号', 'AssignProduct_AssignSourceName'],
      ['input', '源单号', 'StockBillEntryTrackName'],
      ['input', '客户简称', 'AssignProductCustomerShort'],
      [
        'arr',
        '物料名称',
        ['StockBillEntryMaterialName', 'StockBillEntryMaterialNick', 'StockBillEntryMaterialSpecifications'],
      ],
      [
        'inputarr',
        ['发货仓库', '已领数量'],
        ['Stock_Nick', 'StockBillEntryQuantity', 'StockBillEntryUnitNick'],
      ],
      [
        'inputarr',
        ['成本单价', '成本金额'],
        ['StockBillEntryActualWarehousCostPrice', 'StockBillEntryActualWarehousCostAmount'],
        { digitsFromField: 'StockBillEntryQuantityDigits' },
      ],
      ['run', '工单状态', 'AssignProductRun'],
      ['status', '单据状态', 'StockBillStatus'],
    ],
    // 待入库
    [
      ['title', '', 'AssignName', { btn: '复制' }],
      ['inputarr', ['销售订单号'], ['AssignProductSalseOrderName'], { btn: '复制' }],
      ['input', '客户简称', 'AssignProductCustomerShort'],
      [
        'inputarr',
        ['产品名称', '', ''],
        ['AssignProductMaterialName', 'AssignProductMaterialNick', 'AssignProductMaterialSpecifications'],
      ],
      [
        'inputarr',
        ['待入库数量', '', '计划数量', '', '已入库数量', '', '完工汇报数量', ''],
        [
          'AssignMaterialWaitInPutMQuantity',
          'AssignProductMaterialUnitNick',
          'AssignProductMQuantity',
          'AssignProductMaterialUnitNick',
          'AssignMaterialInPutMQuantity',
          'AssignProductMaterialUnitNick',
          'Closure_Quantity',
          'AssignProductMaterialUnitNick',
        ],
        { labelColor: '#1890ff' },
      ],
      ['input', '预入仓库', 'Closure_StockNick'],
      ['date', '订单日期', 'AssignDateTime'],
      ['run', '工单状态', 'AssignProductRun'],
      ['status', '单据状态', 'AssignStatus'],
    ],
    // 已入库
    [
      ['title', '', 'StockBillName', { btn: '复制' }],
      ['inputarr', ['源单号'], ['Assign_Name'], { btn: '复制' }],
      ['input', '客户名称', 'AssignProductCustomerNick'],
      [
        'arr',
        '物料名称',
        ['StockBillEntryMaterialName', 'StockBillEntryMaterialNick', 'StockBillEntryMaterialSpecifications'],
      ],
      ['inputarr', ['交货单位', '发货仓库'], ['StockBill_SenderNick', 'Stock_Nick']],
      ['inputarr', ['入库数量', ''], ['StockBillEntryQuantity', 'StockBillEntryUnitNick']],
      ['date', '单据日期', 'StockBillDateTime'],
      ['run', '工单状态', 'AssignProductRun'],
      ['status', '单据状态', 'StockBillStatus'],
    ],
    [
      ['title', '订单号', 'AssignName', { btn: '复制' }],
      ['input', '生产任务号', 'AssignProductName'],
      ['date', '订单日期', 'AssignDateTime'],
      ['input', '销售订单号', 'AssignProduct_AssignSourceName'],
      ['input', '客户简称', 'AssignProductCustomerShort'],
      ['input', '工单类型', 'AssignType'],
      [
        'arr',
        '产品名称',
        ['AssignProductMaterialName', 'AssignProductMaterialSpecifications', 'AssignProductMaterialNick'],
      ],
      ['arr', '计划数', ['AssignProductMQuantity', 'AssignProductMaterialUnitNick']],
      ['date', '计划开工时间', 'AssignProductStartTime'],
      ['date', '计划完工时间', 'AssignProductDeadline'],
      ['run', '工单状态', 'AssignProductRun'],
      ['status', '单据状态', 'AssignStatus'],
    ],
  ],
  'inventory/materialOut/list': [
    // 待发料
    [
      ['title', '', 'AssignName'],
      [
        'inputarr',
        ['物料'],
        ['AssignEntryMaterialNick', 'AssignEntryMaterialName', 'AssignEntryMaterialSpecifications'],
        { icon: 'AssignEntry_AllExtendAttr' },
      ],
      [
        'inputarr',
        ['未领量', '', '计划用量', ''],
        [
          'AssignEntryWaitPickingQuantity',
          'AssignEntryMaterialUnitNick',
          'AssignEntryQuantity',
          'AssignEntryMaterialUnitNick',
        ],
        { labelColor: '#1890ff' },
      ],
      [
        'inputarr',
        ['库存量', '', '已领量', ''],
        [
          'AssignEntryMaterialInventoryQuantity',
          'AssignEntryMaterialUnitNick',
          'AssignEntryPickingQuantity',
          'AssignEntryMaterialUnitNick',
        ],
      ],
      ['date', '订单日期', 'AssignDateTime'],
      ['status', '领料状态', 'AssignEntryPickingStatus'],
    ],
    // 已发料
    [
      ['title', '', 'StockBillName'],
      ['inputarr', ['单据编号'], ['StockBillName'], { btn: '复制' }],
      ['inputarr', ['源单号'], ['StockBillEntryTrackName']],
      [
        'inputarr',
        ['物料名称'],
        ['StockBillEntryMaterialName', 'StockBillEntryMaterialNick', 'StockBillEntryMaterialSpecifications'],
        { icon: 'StockBillEntryAllExtendAttr' },
      ],
      ['inputarr', ['发货仓库', '领料部门'], ['Stock_Nick', 'StockBillDepartmentNick']],
      ['inputarr', ['已领数量'], ['StockBillEntryQuantity']],
      ['date', '单据日期', 'StockBillDateTime'],
      ['status', '单据状态', 'StockBillStatus'],
    ],
  ],
  'inventory/outsourcingIn/list': [
    // 待入库
    [
      ['title', '单据编号', 'PurchaseOrderName', { btn: '复制' }],
      ['date', '单据日期', 'PurchaseOrderDateTime'],
      ['input', '供应商', 'PurchaseOrderSupplierNick'],
      [
        'arr',
        '物料名称',
        [
          'PurchaseOrderEntryMaterialName',
          'PurchaseOrderEntryMaterialNick',
          'PurchaseOrderEntryMaterialSpecifications',
        ],
      ],
      ['input', '单位', 'PurchaseOrderEntryMaterialUnitNick'],
      ['input', '订单数量', 'PurchaseOrderEntryMQuantity'],
      ['digits', '含税单价', 'PurchaseOrderEntryTaxPrice', { digitsFromField: 'PurchaseOrderDecimalDigits' }],
      ['digits', '税率', 'PurchaseOrderEntryTaxRate', { digitsFromField: 'PurchaseOrderDecimalDigits' }],
      ['digits', '价税合计', 'PurchaseOrderEntryTotal', { digitsFromField: 'PurchaseOrderDecimalDigits' }],
      ['date', '交货日期', 'PurchaseOrderEntryDeadline'],
      ['status', '单据状态', 'PurchaseOrderStatus'],
    ],
    // 已入库
    [
      ['title', '单据编号', 'StockBillName', { btn: '复制' }],
      ['date', '单据日期', 'StockBillDateTime'],
      ['input', '销售订单编号', 'AssignProduct_AssignSourceName'],
      ['input', '源单号', 'StockBillEntryTrackName'],
      ['input', '客户名称', 'AssignProductCustomerNick'],
      [
        'arr',
        '物料名称',
        ['StockBillEntryMaterialName', 'StockBillEntryMaterialNick', 'StockBillEntryMaterialSpecifications'],
      ],
      ['input', '发货仓库', 'Stock_Nick'],
      ['input', '已领数量', 'StockBillEntryQuantity'],
      [
        'digits',
        '成本单价',
        'StockBillEntryActualWarehousCostPrice',
        { digitsFromField: 'StockBillEntryQuantityDigits' },
      ],
      [
        'digits',
        '成本金额',
        'StockBillEntryActualWarehousCostAmount',
        { digitsFromField: 'StockBillEntryQuantityDigits' },
      ],
      ['status', '单据状态', 'StockBillStatus'],
    ],
  ],
  'flowcenter/mywork': [
    // 待办工作", "办结工作" and "全部工作
    [
      ['title', '单据编号', 'OrderAuditOrderName', { btn: '复制' }],
      ['input', '单据类型', 'OrderAuditOrderType'],
      ['date', '到达时间', 'OrderAuditApprovalStartTime'],
      ['input', '发起人', 'OrderAuditOrderBillerNick'],
      ['input', '经办步骤', 'OrderAuditFlowStepNick'],
      ['status', '单据状态', 'OrderAuditOrderStatus'],
    ],
  ],
  'cloud/warehouse/list': [
    ['title', '货主', 'enterprise', { btn: '复制' }],
    ['inputarr', ['物料', ''], ['materialName', 'materialNick', 'Material_Specifications']],
    ['input', '物料属性', 'materialExtendStr'],
    ['input', '批号', 'batchNo'],
    ['inputarr', ['当前库存', ''], ['Qty', 'materialUnit']],
    ['input', '仓库名称', 'stockNick'],
  ],
  'finance/payment/list': [
    // 待付款
    [
      ['title', '', 'OrderPartnerNick', { btn: '复制' }],
      ['inputarr', ['单据编号', ''], ['OrderName'], { btn: '复制' }],
      ['inputarr', ['单据类型', ''], ['OrderType']],
      ['inputarr', ['单位性质', ''], ['OrderPartnerNature']],
      [
        'inputarr',
        ['单据金额', '已付金额', '应付余额'],
        ['OrderTotal', 'OrderPaymentTotal', 'OrderUnpayTotal'],
        { moneyIcon: 'OrderCurrency' },
      ],
      ['date', '单据日期', 'OrderDate'],
      ['input', '备注', 'OrderRemark'],
      ['status', '单据状态', 'OrderStatus'],
    ],
    // 待付款（订单）
    [
      ['title', '', 'PurchaseOrderSupplierNick', { btn: '复制' }],
      ['inputarr', ['订单号', ''], ['PurchaseOrderName'], { btn: '复制' }],
      ['inputarr', ['单据类型', ''], ['PurchaseOrderTypeNick']],
      [
        'inputarr',
        ['应付总额', '未付款金额'],
        ['PurchaseOrderTotalAmount', 'PurchaseOrderWaitPaymentTotalAmount'],
        { digitsFromField: 'PurchaseOrderDecimalDigits', moneyIcon: 'PurchaseOrderCurrency' },
      ],
      ['date', '单据日期', 'PurchaseOrderDateTime'],
      ['inputarr', ['备注', ''], ['PurchaseOrderRemark']],
      ['status', '单据状态', 'PurchaseOrderStatus'],
    ],
    // 已付款
    [
      ['title', '', 'PaymentSupplier', { btn: '复制' }],
      ['inputarr', ['源单号', ''], ['PaymentEntryOrderName'], { btn: '复制' }],
      ['inputarr', ['单据类型', ''], ['PaymentEntryOrderType']],
      ['inputarr', ['付款账户', '关联会计科目'], ['PaymentPayTypeNick', 'PaymentAccount']],
      [
        'inputarr',
        ['付款金额', '实付金额', '折让金额', '应核销源单', '剩余未核销金额'],
        [
          'PaymentEntryAmount',
          'PaymentEntryReceiveAmount',
          'PaymentEntryDctAmount',
          'PaymentEntryVerifyAmount',
          'PaymentEntrySheetWaitPaymentAmount',
        ],
        {
          digitsFromField: 'PaymentEntryDecimalDigits',
          moneyIcon: ['PaymentEntryCurrencyId', 'PaymentEntryOriCurrencyId'],
        },
      ],
      ['date', '单据日期', 'PaymentDate'],
      ['inputarr', ['备注', ''], ['PaymentRemark']],
      ['status', '单据状态', 'PaymentStatus'],
    ],
  ],
  'finance/receipt/list': [
    // 待收款
    [
      ['title', '', 'OrderPartnerNick', { btn: '复制' }],
      ['inputarr', ['单据编号', ''], ['OrderName'], { btn: '复制' }],
      ['inputarr', ['单据类型', '单位性质'], ['OrderType', 'OrderPartnerNature']],
      [
        'inputarr',
        ['单据金额', '已收金额', '应收余额'],
        ['OrderTotal', 'OrderReceiptTotal', 'ysye'],
        { digitsFromField: 'OrderDecimalDigits', moneyIcon: 'OrderCurrency' },
      ],
      ['date', '单据日期', 'OrderDate'],
      [
        'inputarr',
        ['销售单号', '出库单号'],
        ['CorrelationSalesOrderName', 'CorrelationStockBillName'],
        { btn: '复制' },
      ],
      ['inputarr', ['备注', ''], ['OrderRemark']],
      ['status', '单据状态', 'OrderStatus'],
    ],
    // 已收款
    [
      ['title', '', 'ReceiptCustomer', { btn: '复制' }],
      ['inputarr', ['源单号', ''], ['ReceiptEntryOrderName'], { btn: '复制' }],
      ['inputarr', ['源单类型'], ['ReceiptEntryOrderType']],
      ['inputarr', ['收款账户', '关联会计科目'], ['ReceiptPayTypeNick', 'ReceiptAccount']],
      [
        'inputarr',
        ['收款金额', '源单实收', '折让金额', '源单核销金额'],
        [
          'ReceiptEntryAmount',
          'ReceiptEntryReceiveAmount',
          'ReceiptEntryDctAmount',
          'ReceiptEntryVerifyAmount',
        ],
        {
          digitsFromField: 'ReceiptEntryDecimalDigits',
          moneyIcon: ['ReceiptEntryCurrencyId', 'ReceiptEntryOriCurrencyId'],
        },
      ],
      ['date', '单据日期', 'ReceiptDate'],
      ['inputarr', ['备注', ''], ['ReceiptRemark']],
      ['status', '单据状态', 'ReceiptStatus'],
    ],
  ],
  'manufacture/processreportbatch/list': [
    [
      ['orderNumber', '汇报流水号', 'Report_Name', { btn: '复制' }],
      ['title', '', ['Material_Name', 'Material_Nick', 'ReportEntry_Specifications']],
      ['date', '汇报时间', 'Report_DateTime'],
      ['status', '单据状态', 'Report_Status'],
      ['input', '生产任务号', 'AssignProduct_Name'],
      ['arr', '机台', ['ReportEntry_StationNick']],
      [
        'inputarr',
        [
          '工序',
          '接收数量',
          '实做数',
          '良品数',
          '不良品数',
          '客户',
          '报工渠道',
          '生产订单号',
          '默认供应商',
          '生产任务号',
          '操作人',
          '机台',
          '是否委外',
          '不良品原因',
          '批号',
          '开工时间',
          '完工时间',
          '备注',
        ],
        [
          'Process_Nick',
          'ReportEntry_Receive',
          'ReportEntry_Quantity',
          'ReportEntry_Qualified',
          'ReportEntry_Scrap',
          'AssignProductCustomerShort',
          'Report_Origin',
          'Assign_Name',
          'Supplier_Nick',
          'AssignProduct_Name',
          'Employee_Nick',
          'ReportEntry_StationNick',
          'ReportEntry_IsOts',
          'FaultStr',
          'ReportEntry_BatchNo',
          'ReportEntry_StartTime',
          'ReportEntry_Deadline',
          'Remark',
        ],
        { default: ['', 0] },
      ],
    ],
  ],
  'manufacture/productionorderreport/list': [
    ['title', '客户', 'AssignProductCustomerNick'],
    ['inputarr', ['销售订单'], ['AssignProductSalesOrderName'], { btn: '复制' }],
    ['inputarr', ['生产工单', '生产工单日期'], ['AssignName', 'AssignDate']],
    ['inputarr', ['生产工单日期'], ['AssignDate']],
    [
      'inputarr',
      ['产品', ''],
      ['AssignProductMaterialName', 'AssignProductMaterialNick', 'AssignProductMaterialSpecifications'],
    ],
    [
      'inputarr',
      ['销售订单数', '', '计划生产数', '', '已完工数', ''],
      [
        'AssignProductSalesOrderEntryQuantity',
        'AssignProductMaterialUnit',
        'AssignProductQuantity',
        'AssignProductMaterialUnit',
        'AssignProductFinishQuantity',
        'AssignProductMaterialUnit',
      ],
      { digitsFromField: 'StockBillEntryDecimalDigits' },
    ],
    ['inputarr', ['预入批号'], ['AssignProductBatchNo']],
  ],
  'outsourcing/manage/list': [
    // 全部订单
    [['title', '客户', 'AssignProductCustomerNick']],
  ],
} satisfies Record<string, PerTab<CardRow>>
