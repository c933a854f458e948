/*
 * Maps list-page paths to the filter rows their drawer offers. A row gives a label, a field key,
 * the kind of control and, where needed, an object of extras such as a placeholder, radio options
 * or a preset. A page's entry is a flat list of rows or a list of lists whose position picks the
 * tab; two tabs of sales/manage/list nest one level deeper. The constants come first because the
 * table reads them while the module loads, and it shares them by reference, so editing one reaches
 * each page that uses it. The closing satisfies checks the shape yet keeps the literal page paths
 * as the table's key type.
 */
import type { ConditionRow, OptionRow } from './conditions'
import type { PerTab } from './lookup'

/**
 * Puts a 全部 row with the value null ahead of the given options, in a new array, so orAll(['是',
 * true], ['否', false]) yields three rows: null, true, false. Null has to stay distinct from false:
 * code that tests these values for truthiness would treat 否 like 全部. Called without options it
 * returns just the 全部 row. Lists that need another meaning for 全部 spell it out instead: 入库单类型 in
 * purchase/manage/list gives it an array of three type codes, and HoldForSales in
 * manufacture/manage/list has no such row at all.
 */
const orAll = (...options: OptionRow[]): OptionRow[] => [['全部', null], ...options]

/**
 * The first element of each pair is the text shown and the second the status code, held as a
 * string, so a preset or comparison must use '11500' and not the number 11500. With the row added
 * by orAll the list has seven entries. The same codes carry other labels elsewhere: '11200' is 已取消
 * here but 未开工 in runState, so the two lists can't stand in for each other. Cash_Status in
 * finance/expenses/list builds its own pair, where '10000' reads 未审核 rather than 已暂存, and
 * therefore doesn't follow changes made here.
 */
const documentStatus = orAll(
  ['已审核', '11500'],
  ['已暂存', '10000'],
  ['审核中', '11100'],
  ['已取消', '11200'],
  ['已退回', '11300'],
  ['已拒绝', '11400'],
)
/**
 * Derived from documentStatus by label, not by code: seven rows minus 已取消 and 已退回 leave five,
 * namely 全部 plus the four statuses 已审核, 已暂存, 审核中 and 已拒绝, in their original order. The 全部 row
 * passes the filter because its label matches neither name. Rewording one of the two excluded
 * labels above without changing it here too would bring that row back with no type error, and a
 * status added above also turns up here. The product list of sales/manage/list and the first list
 * of purchase/manage/list use it.
 */
const fourStatus = documentStatus.filter(([label]) => label !== '已取消' && label !== '已退回')
/**
 * The values are real booleans, so a preset has to be one as well: value: false on the Enabled row
 * of basicdata/userPermissions/list equals the value of 否, whereas leaving the preset out is a
 * different case from choosing 否. Rows whose field needs its own wording call orAll themselves,
 * and there the sense of true varies. HasHold in manufacture/productionReporting/list, for
 * example, pairs true with 未完工 and false with 已完工, so its preset of true points at unfinished
 * work. Check which label goes with true before swapping such a list for this one.
 */
const yesNo = orAll(['是', true], ['否', false])
/**
 * Has the same three values as yesNo but labels that name the machine scheduling state: true is
 * 已排机, false is 未排机 and null is 全部. The HasStation rows of manufacture/productionReporting/list
 * and of the first list in manufacture/processplan/list share it, so a new label shows up on both
 * pages.
 */
const scheduling = orAll(['已排机', true], ['未排机', false])
/**
 * There is deliberately no 全部 row to fall back on here: a choice is either 'Order' or 'Invoice',
 * and no entry stands for both. Passing these pairs through orAll would add a null choice to all
 * four arap report pages that use the list. Those rows also set tellsPreset, which no other row in
 * the table does. The same two values serve the receipt and the payment reports, although the
 * field key differs: ReceiptSource, Receivable_Nature or PaymentSource. The type annotation gives
 * the literals the row type that orAll's parameter supplies for the other lists.
 */
const source: OptionRow[] = [
  ['订单', 'Order'],
  ['对账单', 'Invoice'],
]
/**
 * Written out in full because its 全部 row carries a string, where orAll would put null; switching
 * to orAll would change the value that choice yields. The first list of
 * manufacture/processplan/list presets '11300', which matches 已开工, and marks the row hidden, so
 * changing that code here without the preset would leave the preset matching no option. The first
 * list of manufacture/manage/list hides its row too but sets no preset. The last list of
 * manufacture/manage/list has its own wording, with '11200' as 已下达 and '11300' as 生产中, and is not
 * affected by edits here.
 */
const runState: OptionRow[] = [
  ['全部', ''],
  ['未下达', '10000'],
  ['未开工', '11200'],
  ['已开工', '11300'],
  ['完工', '11500'],
]

/**
 * Serves as the third list of both sales/issuePlan/list and purchase/receivePlan/list, so a row
 * added or relabelled for one page changes the other as well; a page that needs its own wording
 * needs its own array. It has the same eight fields in the same order as the 已通知发货 list of the
 * sales page, and differs only in the label of StockNotice_Sender, which is 供应商 here and 客户 there.
 * A renamed field key therefore has to be changed in both places. The 已通知收料 list of the purchase
 * page is less close: it uses PurchaseOrderName and StockNotice_Biller instead of SalesOrderName
 * and SalesOrder_BillerNick.
 */
const noticesToInspect: ConditionRow[] = [
  ['通知单号', 'StockNotice_Name', 'input'],
  ['搜索物料', 'StockNoticeEntry_Material', 'input'],
  ['供应商', 'StockNotice_Sender', 'input'],
  ['单据日期', 'StockNotice_DateTime', 'date', { placeholder: '' }],
  ['订单状态', 'StockNotice_Status', 'radio', { array: documentStatus }],
  ['销售订单号', 'SalesOrderName', 'input'],
  ['制单员', 'SalesOrder_BillerNick', 'inputEmployee'],
  ['批号', 'MaterialBatchNo', 'input'],
]

/**
 * Appears twice in purchase/apply/list, because the position in that outer list stands for the tab
 * and both tabs offer the same filters. The second mention isn't redundant: without it the second
 * position would be empty. Both positions hold one and the same array, so giving a tab a row of
 * its own means building a separate list, for instance by spreading this one and adding to it.
 * Most keys start with PurchaseApply, but Fuzzy, OrderExtendAttr and Remark don't, so a key can't
 * be derived from a common prefix.
 */
const purchaseApplies: ConditionRow[] = [
  ['综合搜索', 'Fuzzy', 'input', { placeholder: '物料编码、名称、规格、默认供应商' }],
  ['扩展属性', 'OrderExtendAttr', 'input'],
  ['申请日期', 'PurchaseApplyDateTime', 'date'],
  ['订单状态', 'PurchaseApplyStatus', 'radio', { placeholder: '搜索申请单状态', array: documentStatus }],
  ['组织部门', 'PurchaseApplyDepartment', 'inputDepartment'],
  ['制单人', 'PurchaseApplyEmployee', 'inputEmployee'],
  ['申请单号', 'PurchaseApplyName', 'input'],
  ['销售单号', 'PurchaseApplySalesOrderName', 'input'],
  ['项目名称', 'PurchaseApplyProjectNick', 'input'],
  ['备注', 'Remark', 'input'],
]

/**
 * Used as the whole entry of arap/otherreceipt/list and arap/otherpayment/list, not as one element
 * of a list of tabs, so these two pages have the flat form. Wrapping it in another pair of
 * brackets would still be a valid entry but would mean a list for the first tab, the form
 * flowcenter/mywork uses. Both pages filter on the same Expense keys, whether the bill is a
 * receipt or a payment, and nothing in the rows tells the two apart. A row that makes sense for
 * just one of them therefore needs a separate list.
 */
const otherBills: ConditionRow[] = [
  ['综合搜索', 'Fuzzy', 'input', { placeholder: '单据编号、往来单位编号、往来单位' }],
  ['单据编号', 'ExpenseName', 'input'],
  ['单据状态', 'ExpenseStatus', 'radio', { array: documentStatus }],
  ['单据日期', 'ExpenseDate', 'date', { placeholder: '' }],
  ['往来单位', 'PartnerNick', 'input'],
  ['是否记账', 'HasVoucher', 'radio', { placeholder: '', array: yesNo }],
  ['部门', 'ExpenseDepartment', 'inputDepartment'],
  ['制单人', 'ExpenseBiller', 'inputEmployee'],
]

/**
 * Sits at different positions on its two pages: first in inventory/materialOut/list and third in
 * manufacture/manage/list, after 全部订单 and 材料计划. Inserting a list ahead of it would shift it to
 * another tab. It covers the eight fields of 材料计划 and adds three, AssignProductDepartment,
 * HasPlanDate and AssignEntry_PlanDate, making eleven rows; the shared fields are written out in
 * both lists, so a renamed key must be changed twice. The kinds matter as well: AssignDateTime
 * uses 'date' while the deadline AssignEntry_PlanDate uses 'datepicker', and
 * AssignProductDepartment is an 'inputWorkshop' here but an 'inputDepartment' in 全部订单.
 */
const waitingMaterials: ConditionRow[] = [
  ['工单信息', 'Fuzzy', 'input', { placeholder: '订单号、物料、批号、客户、备注' }],
  ['工单编号', 'AssignName', 'input'],
  ['生产车间', 'AssignProductDepartment', 'inputWorkshop', { placeholder: '搜索工单编号' }],
  ['客户名称', 'AssignCustomerNick', 'input'],
  ['单据日期', 'AssignDateTime', 'date'],
  ['制单人', 'AssignBiller', 'inputEmployee'],
  ['工序', 'AssignEntryProcess', 'inputProcess'],
  ['扩展属性', 'AssignAttr', 'input'],
  ['项目', 'AssignProductProjectName', 'input'],
  ['无发料时间不显示', 'HasPlanDate', 'checkBox'],
  ['领料截止期', 'AssignEntry_PlanDate', 'datepicker', { placeholder: '搜索领料截止日期' }],
]

/** The filters of the list pages, in the order in which the drawer shows them. */
export const table = {
  'sales/quotation/list': [
    ['综合搜索', 'Fuzzy', 'input', { placeholder: '物料编码、名称、规格、默认客户' }],
    [
      '成交状态',
      'QuoteOrderEntryIsDeal',
      'radio',
      { placeholder: '', array: orAll(['成功', true], ['失败', false]) },
    ],
    ['报价单号', 'QuoteOrderName', 'input', { placeholder: '报价单号' }],
    ['报价日期', 'QuoteOrderDateTime', 'date', { placeholder: '' }],
    ['报价状态', 'QuoteOrderStatus', 'radio', { array: documentStatus }],
    ['业务员', 'QuoteOrderEmployee', 'inputEmployee'],
    ['部门', 'QuoteOrderDepartment', 'inputDepartment'],
  ],
  'sales/issuePlan/list': [
    // 待通知发货
    [
      ['客户名称', 'Customer_Nick', 'input'],
      ['订单号', 'SalesOrder_Name', 'input'],
      ['制单员', 'SalesOrder_BillerNick', 'inputEmployee'],
      ['单据日期', 'Create_Time', 'date', { placeholder: '' }],
      ['搜索物料', 'Material_Fuzzy', 'input', { placeholder: '物料编码、名称、规格' }],
    ],
    // 已通知发货
    [
      ['通知单号', 'StockNotice_Name', 'input'],
      ['搜索物料', 'StockNoticeEntry_Material', 'input'],
      ['客户', 'StockNotice_Sender', 'input'],
      ['单据日期', 'StockNotice_DateTime', 'date', { placeholder: '' }],
      ['订单状态', 'StockNotice_Status', 'radio', { array: documentStatus }],
      ['销售订单号', 'SalesOrderName', 'input'],
      ['制单员', 'SalesOrder_BillerNick', 'inputEmployee'],
      ['批号', 'MaterialBatchNo', 'input'],
    ],
    // 待检验品质
    noticesToInspect,
  ],
  'purchase/receivePlan/list': [
    // 待通知收料
    [
      ['供应商名称', 'Supplier_Nick', 'input'],
      ['源单号', 'PurchaseOrder_Name', 'input'],
      ['制单员', 'PurchaseOrder_Biller', 'inputEmployee'],
      ['源单日期', 'PurchaseOrder_DateTime', 'date', { placeholder: '' }],
      ['搜索物料', 'Material_Fuzzy', 'input', { placeholder: '物料编码、名称、规格' }],
      ['搜索批号', 'PurchaseOrderEntry_BatchNo', 'input', { placeholder: '批号' }],
      [
        '单据类型',
        'PurchaseOrder_Type',
        'radio',
        {
          array: orAll(
            ['采购订单', '586B22C1-24DF-4557-BD4E-31AC6A7C0C44'],
            ['委外订单', '08186ED5-95A1-4F69-991D-6CAF82E63D86'],
          ),
        },
      ],
    ],
    // 已通知收料
    [
      ['通知单号', 'StockNotice_Name', 'input'],
      ['搜索物料', 'StockNoticeEntry_Material', 'input'],
      ['采购订单号', 'PurchaseOrderName', 'input'],
      ['供应商', 'StockNotice_Sender', 'input', { placeholder: '供应商' }],
      ['单据日期', 'StockNotice_DateTime', 'date', { placeholder: '' }],
      ['订单状态', 'StockNotice_Status', 'radio', { array: documentStatus }],
      ['制单员', 'StockNotice_Biller', 'inputEmployee'],
      ['批号', 'MaterialBatchNo', 'input'],
    ],
    // 待检验品质
    noticesToInspect,
  ],
  'sales/manage/list': [
    // 全部订单
    [
      // 订单
      [
        ['销售单号', 'SalesOrder_Name', 'input', { placeholder: '搜索销售订单号' }],
        ['单据日期', 'SalesOrder_DateTime', 'date', { placeholder: '单据日期' }],
        ['业务员', 'SalesOrder_Employee', 'inputEmployee'],
        ['客户', 'Customer_Fuzzy', 'input'],
        ['客户订单', 'SalesOrderCustomerOrder', 'input', { placeholder: '搜索客户订单号' }],
        ['单据状态', 'SalesOrder_Status', 'radio', { array: documentStatus }],
        ['制单人', 'SalesOrder_Biller', 'inputEmployee'],
      ],
      // 产品
      [
        ['单据日期', 'SalesOrderDateTime', 'date'],
        ['客户', 'SalesOrderCustomer', 'input'],
        ['综合搜索', 'Fuzzy', 'input', { placeholder: '订单号、物料、客户、业务员、备注' }],
        ['搜索物料', 'SalesOrderEntryMaterial', 'input', { placeholder: '搜索代码、名称、规格' }],
        ['销售订单', 'SalesOrderName', 'input', { placeholder: '搜索销售订单号' }],
        ['扩展属性', 'SalesOrderAttr', 'input'],
        ['客户等级', 'SalesOrderCustomerLabel', 'inputLevel'],
        ['制单人', 'SalesOrderBiller', 'inputEmployee'],
        ['业务员', 'SalesOrderEmployee', 'inputEmployee'],
        ['单据状态', 'SalesOrderStatus', 'radio', { array: fourStatus }],
        ['是否关闭', 'SalesOrderClosed', 'radio', { placeholder: '请选择是否关闭', array: yesNo }],
        ['安排生产', 'IsAssignProduct', 'radio', { placeholder: '请选择是否安排生产', array: yesNo }],
        [
          '出库状态',
          'SalesOrderEntryStockStatus',
          'radio',
          { placeholder: '请选择出库状态', array: orAll(['未完成', false], ['已完成', true]) },
        ],
        ['组织部门', 'SalesOrderDepartment', 'inputDepartment'],
      ],
    ],
    // 待出库
    [
      ['综合搜索', 'Fuzzy', 'input', { placeholder: '订单号、物料、客户、业务员、备注' }],
      ['单据日期', 'SalesOrderDateTime', 'date', { placeholder: '单据日期' }],
      ['发货仓库', 'StockInventory', 'inputInventory'],
      ['搜索物料', 'SalesOrderEntryMaterial', 'input'],
      ['扩展属性', 'SalesOrderAttr', 'input'],
      ['销售订单', 'SalesOrderName', 'input', { placeholder: '搜索销售订单号' }],
      ['客户名称', 'SalesOrderCustomer', 'input'],
      ['客户订单', 'SalesOrderCustomerOrder', 'input', { placeholder: '搜索客户订单号' }],
      ['制单人', 'SalesOrderBiller', 'inputEmployee'],
      ['组织部门', 'Department', 'inputDepartment'],
    ],
    // 已出库
    [
      ['单据日期', 'StockBill_DateTime', 'date', { placeholder: '单据日期' }],
      ['客户', 'StockBill_ReceiverNick', 'input'],
      ['物料类别', 'Material_Type', 'inputMaterialType'],
      ['销售订单', 'SalesOrderName', 'input', { placeholder: '搜索销售订单号' }],
      ['搜索物料', 'StockBillEntry_Material', 'input', { placeholder: '搜索物料代码、名称、规格' }],
      ['客户订单号', 'SalesOrder_CustomerOrder', 'input'],
      ['出库单号', 'StockBill_Name', 'input'],
      ['单据状态', 'StockBill_Status', 'radio', { placeholder: '', array: documentStatus }],
      ['制单人', 'StockBill_Biller', 'inputEmployee'],
      ['批号', 'MaterialBatchNo', 'input'],
      ['业务员', 'StockBill_Employee', 'inputEmployee'],
      [
        '单据类型',
        'StockBiller_Returns',
        'radio',
        { placeholder: '', array: orAll(['销售退货', true], ['销售出库', false]) },
      ],
      ['物流公司', 'StockBill_Express', 'inputExpress'],
      ['扩展属性', 'StockBillAttr', 'input'],
      [
        '运输回单',
        'StockBillHasTruck',
        'radio',
        { placeholder: '请选择是否有运输回单', array: orAll(['无', false], ['有', true]) },
      ],
      ['组织部门', 'StockBillOrganization', 'inputDepartment'],
      ['隐藏服务型物料', 'hideServiceOriented', 'checkBox'],
    ],
    // 未对账
    [
      ['销售订单号', 'SalesOrderName', 'input'],
      ['单据日期', 'StockBill_DateTime', 'date', { placeholder: '单据日期' }],
      ['客户名称', 'StockBillReceiverNick', 'input', { placeholder: '搜索客户' }],
      ['客户订单号', 'CustomerOrderName', 'input'],
      ['物料', 'StockBillEntryMaterialName', 'input'],
      ['组织部门', 'StockBill_Organization', 'inputDepartment'],
    ],
    // 已对账
    [
      ['订单号', 'Fuzzy', 'input', { placeholder: '订单号、物料、客户、业务员、备注' }],
      ['客户名称', 'InvoiceCustomer', 'input'],
      ['单据日期', 'InvoiceDate', 'date'],
      ['对账单号', 'InvoiceName', 'input'],
      ['单据状态', 'InvoiceStatus', 'radio', { placeholder: '', array: documentStatus }],
      ['截止日期', 'InvoiceDeadline', 'date', { placeholder: '搜索应收截止日期' }],
      ['部门', 'InvoiceDepartment', 'inputDepartment'],
      ['制单人', 'InvoiceBiller', 'inputEmployee'],
      ['业务员', 'InvoiceEmployee', 'inputEmployee'],
      ['是否记账', 'HasVoucher', 'radio', { placeholder: '', array: yesNo }],
      [
        '开票情况',
        'HasReceipt',
        'radio',
        { placeholder: '', array: orAll(['已开完', true], ['未开完', false]) },
      ],
    ],
    // 待收款
    [
      // 按对账
      [
        ['对账单号', 'OrderName', 'input'],
        ['开票日期', 'OrderDate', 'date', { placeholder: '开票日期' }],
        ['客户名称', 'PartnerNick', 'input'],
        ['部门', 'ExpenseDepartment', 'inputDepartment'],
      ],
      // 按订单
      [
        ['销售订单号', 'SalesOrder_Name', 'input'],
        ['单据日期', 'SalesOrder_DateTime', 'date', { placeholder: '单据日期' }],
        ['客户名称', 'Customer_Nick', 'input'],
      ],
    ],
    // 已收款
    [
      ['单据编号', 'ReceiptName', 'input', { placeholder: '搜索对账单号' }],
      ['单据日期', 'ReceiptDate', 'date', { placeholder: '单据日期' }],
      ['制单人', 'ReceiptBiller', 'inputEmployee'],
      ['业务员', 'ReceiptEmployee', 'inputEmployee'],
      ['源单号', 'ReceiptEntryOrderName', 'input'],
      ['客户名称', 'ReceiptCustomer', 'input'],
      ['客户订单号', 'SalesOrderCustomerOrder', 'input'],
      ['凭证编码', 'ReceiptInoutName', 'input'],
      ['是否记账', 'HasVoucher', 'radio', { placeholder: '', array: yesNo }],
      ['收款类型', 'ReceiptType', 'radio', { placeholder: '', array: orAll(['实收', 1], ['预收', -1]) }],
      ['发票状态', 'StockBill_Status', 'radio', { placeholder: '', array: documentStatus }],
    ],
  ],
  'finance/receipt/salelist': [
    ['销售订单号', 'SalesOrder_Name', 'input'],
    ['单据日期', 'SalesOrder_DateTime', 'date', { placeholder: '单据日期' }],
  ],
  'devicestatusacquisition/list': [['生产车间', 'Station_Department', 'inputWorkshop']],
  'finance/PieceRateWage/list': [
    ['生产车间', 'Department_Nick', 'inputWorkshop', { isNick: 'label' }],
    ['综合搜索', 'Fuzzy', 'input', { placeholder: '搜索订单号、物料、客户、业务员' }],
    ['汇报日期', 'Report_DateTime', 'date'],
    ['制单人', 'ReportBiller', 'inputEmployee'],
    ['操作工', 'Employee_Id', 'inputEmployee'],
  ],
  'purchase/manage/list': [
    // 全部订单
    [
      ['综合搜索', 'Fuzzy', 'input', { placeholder: '搜索订单号、物料、客户、业务员' }],
      ['物料编号', 'Material_Name', 'input'],
      ['物料名称', 'Material_Nick', 'input'],
      ['物料规格', 'Material_Specifications', 'input'],
      ['扩展属性', 'PurchaseOrderAttr', 'input'],
      ['申请单号', 'PurchaseApplyName', 'input'],
      ['销售单号', 'SalesOrderName', 'input', { placeholder: '搜索销售订单号' }],
      ['生产单号', 'AssignName', 'input'],
      ['采购单号', 'PurchaseOrderName', 'input'],
      ['批号', 'MaterialBatchNo', 'input'],
      ['自定义字段', 'PurchaseOrderExt', 'input'],
      ['项目名称', 'PurchaseOrderProjectNick', 'input'],
      ['组织部门', 'PurchaseOrderDepartment', 'inputDepartment'],
      ['申请部门', 'PurchaseOrderEntryDepartment', 'inputDepartment'],
      ['业务员', 'PurchaseOrderEmployee', 'inputEmployee'],
      ['单据状态', 'PurchaseOrderStatus', 'radio', { placeholder: '', array: fourStatus }],
    ],
    // 待入库
    [
      ['综合搜索', 'Fuzzy', 'input', { placeholder: '订单号、物料、供应商、备注' }],
      ['单据日期', 'PurchaseOrderDateTime', 'date', { placeholder: '单据日期' }],
      ['搜索物料', 'PurchaseOrderEntryMaterial', 'input'],
      ['采购单号', 'PurchaseOrderName', 'input'],
      ['销售单号', 'SalesOrderName', 'input', { placeholder: '搜索销售订单号' }],
      ['供应商', 'PurchaseOrderSupplierNick', 'input'],
      ['生产单号', 'AssignName', 'input'],
      ['预入批号', 'MaterialBatchNo', 'input'],
      ['扩展属性', 'PurchaseOrderEntryAllExtendAttr', 'input'],
      ['订单状态', 'PurchaseOrderStatus', 'radio', { array: documentStatus }],
      ['制单人', 'PurchaseOrderEmployee', 'inputEmployee'],
    ],
    // 已入库
    [
      ['搜索物料', 'StockBillEntry_Material', 'input', { placeholder: '代码、名称、规格' }],
      ['采购单号', 'PurchaseOrderName', 'input', { placeholder: '搜索采购订单号' }],
      ['单据日期', 'StockBill_DateTime', 'date', { placeholder: '单据日期' }],
      ['物料类别', 'Material_Type', 'inputMaterialType'],
      ['供应商', 'Supplier_Nick', 'input'],
      ['订单状态', 'StockBill_Status', 'radio', { array: documentStatus }],
      ['制单人', 'StockBill_Biller', 'inputEmployee'],
      ['批号', 'MaterialBatchNo', 'input'],
      ['扩展属性', 'StockBillAttr', 'input'],
      ['入库单号', 'StockBill_Name', 'input'],
    ],
    // 未对账
    [
      ['综合搜索', 'Fuzzy', 'input', { placeholder: '搜索入库单号、自定义字段' }],
      ['供应商名称', 'StockBill_SenderNick', 'input'],
      [
        '入库单类型',
        'StockBill_Type',
        'radio',
        {
          placeholder: '搜索订单状态',
          array: [
            ['全部', ['500200', '200200', '500300']],
            ['委外入库', ['500200']],
            ['采购入库', ['200200']],
            ['委外工序', ['500300']],
          ],
        },
      ],
      ['采购订单号', 'PurchaseOrderName', 'input'],
      ['入库日期', 'StockBill_DateTime', 'date'],
    ],
    // 已对账
    [
      ['单据编号', 'InvoiceName', 'input'],
      ['供应商名称', 'InvoiceSupplier', 'input'],
      ['开票日期', 'InvoiceDate', 'date'],
      ['应付截止期限', 'InvoiceDeadline', 'datepicker'],
      ['发票状态', 'InvoiceStatus', 'radio', { array: documentStatus }],
      ['部门', 'InvoiceDepartment', 'inputDepartment'],
      ['超期计算日期', 'calcDate', 'datepicker'],
      ['入库单号', 'StockBillName', 'input'],
      ['搜索物料', 'Material', 'input'],
      ['记账', 'HasVoucher', 'radio', { placeholder: '搜索发票状态', array: yesNo }],
      ['未付款金额为0不显示', 'hideSettledRows', 'checkBox'],
    ],
  ],
  'purchase/apply/list': [purchaseApplies, purchaseApplies],
  'inventory/materialOut/list': [
    waitingMaterials,
    // 已发料
    [
      ['生产订单号', 'AssignEntryName', 'input'],
      ['搜索产品', 'StockBillEntry_ProductMaterial', 'input', { placeholder: '搜索产品' }],
      ['工单任务号', 'StockBillEntryTrackName', 'input'],
      ['物料类别', 'Material_Type', 'inputMaterialType'],
      ['领料单编号', 'StockBill_Name', 'input'],
      ['领料部门', 'StockBill_Department', 'inputDepartment'],
      ['仓库', 'StockBill_Stock', 'inputInventory'],
      ['订单状态', 'StockBill_Status', 'radio', { array: documentStatus }],
      ['制单人', 'AssignBiller', 'inputEmployee'],
      ['批号', 'MaterialBatchNo', 'input'],
      ['扩展属性', 'StockBillAttr', 'input'],
      ['单据日期', 'StockBill_DateTime', 'date'],
      ['项目', 'StockBillEntryProjectName', 'input'],
      ['隐藏服务型物料', 'hideServiceOriented', 'checkBox'],
    ],
  ],
  'inventory/outorin/list': [
    ['搜索物料', 'Material_Id', 'input', { placeholder: '代码、名称、规格' }],
    ['批号', 'MaterialBatchNo', 'input'],
    ['单据日期', 'StockBill_DateTime', 'date'],
    ['业务属性', 'StockBillAttr', 'input'],
    ['物料类别', 'Material_Type', 'inputMaterialType'],
    ['出入单号', 'StockBill_Name', 'input'],
    ['仓库', 'StockBill_Stock', 'inputInventory'],
    [
      '单据类型',
      'StockBill_Type',
      'radio',
      {
        placeholder: '搜索订单状态',
        array: orAll(
          ['领料出库', '400100'],
          ['销售出库', '100100'],
          ['产品入库', '400200'],
          ['采购入库', '200200'],
          ['委外入库', '500200'],
          ['委外出库', '200100'],
          ['其他入库', '300200'],
          ['其它出库', '300100'],
          ['库存盘点', '600200'],
          ['调拨单', '700100'],
        ),
      },
    ],
    ['单据状态', 'StockBill_Status', 'radio', { array: documentStatus }],
    ['项目', 'StockBillEntryProjectName', 'input'],
    ['采购订单号', 'PurchaseOrderName', 'input'],
    ['仅显示单价为0的入库单', 'HasNoPrice', 'checkBox', { value: true, valueNick: '仅显示单价为0的入库单' }],
    ['隐藏服务型物料', 'hideServiceOriented', 'checkBox', { value: true, valueNick: '隐藏服务型物料' }],
  ],
  'inventory/outsourcingIn/list': [
    // 待入库
    [
      ['综合搜索', 'Fuzzy', 'input', { placeholder: '订单号、物料、批号、客户' }],
      ['单据日期', 'PurchaseOrderDateTime', 'date'],
      ['搜索物料', 'PurchaseOrderEntryMaterial', 'input', { placeholder: '代码、名称、规格' }],
      ['委外单号', 'PurchaseOrderName', 'input', { placeholder: '搜索委外订单号' }],
      ['供应商', 'PurchaseOrderSupplierNick', 'input'],
      ['订单状态', 'PurchaseOrderStatus', 'radio', { array: documentStatus }],
      ['制单人', 'PurchaseOrderEmployee', 'inputEmployee'],
      ['预入批号', 'MaterialBatchNo', 'input'],
      ['生产单号', 'AssignProductName', 'input'],
    ],
    // 已入库
    [
      ['单据日期', 'StockBill_DateTime', 'date'],
      ['搜索物料', 'StockBillEntry_Material', 'input', { placeholder: '代码、名称、规格' }],
      ['物料类别', 'Material_Type', 'inputMaterialType'],
      ['委外单号', 'PurchaseOrderName', 'input', { placeholder: '搜索委外订单号' }],
      ['入库单号', 'StockBill_Name', 'input'],
      ['供应商', 'StockBill_SenderNick', 'input'],
      ['生产单号', 'StockBillEntryAssignNameProductName', 'input'],
      ['订单状态', 'StockBill_Status', 'radio', { array: documentStatus }],
      ['制单人', 'StockBill_Biller', 'inputEmployee'],
      ['预入批号', 'MaterialBatchNo', 'input'],
      ['仓库', 'StockBillEntry_Stock', 'inputInventory'],
      ['单据类型', 'StockBill_Returns', 'radio', { array: orAll(['委外入库', false], ['委外退货', true]) }],
    ],
  ],
  'inventory/outsourcingStoreIssue/list': [
    // 待发料
    [
      ['搜索物料', 'OutSourceRawMaterialFuzzy', 'input', { placeholder: '代码、名称、规格' }],
      ['委外单号', 'OutSourceName', 'input', { placeholder: '搜索委外订单号' }],
      ['单据日期', 'OutSourceDateTime', 'date'],
      ['供应商', 'OutSourceSupplierNick', 'input'],
    ],
    // 已发料
    [
      ['单据日期', 'StockBill_DateTime', 'date'],
      ['搜索物料', 'StockBillEntry_Material', 'input', { placeholder: '代码、名称、规格' }],
      ['物料类别', 'Material_Type', 'inputMaterialType'],
      ['委外单号', 'StockBillEntryTrackName', 'input', { placeholder: '搜索委外订单号' }],
      ['领料单号', 'StockBill_Name', 'input', { placeholder: '领料单号' }],
      ['供应商', 'StockBill_ReceiverNick', 'input'],
      ['订单状态', 'StockBill_Status', 'radio', { array: documentStatus }],
      ['制单人', 'StockBill_Biller', 'inputEmployee'],
      ['预入批号', 'MaterialBatchNo', 'input'],
      ['仓库', 'StockBillEntry_Stock', 'inputInventory'],
      ['单据类型', 'StockBill_Returns', 'radio', { array: orAll(['委外领料', false], ['委外退料', true]) }],
    ],
  ],
  'inventory/otherin/list': [
    ['单据日期', 'StockBill_DateTime', 'date', { placeholder: '单据日期' }],
    ['客户', 'Customer_Nick', 'input'],
    ['供应商', 'Supplier_Nick', 'input'],
    ['搜索物料', 'StockBillEntry_Material', 'input', { placeholder: '代码、名称、规格' }],
    ['单据编号', 'StockBill_Name', 'input'],
    ['入库类型', 'StockBill_Else', 'inputInBoundType'],
    ['销售订单', 'SalesOrderName', 'input', { placeholder: '搜索销售订单号' }],
    ['部门', 'StockBill_Department', 'inputDepartment'],
    ['仓库', 'StockBillEntry_Stock', 'inputInventory'],
    ['物料类别', 'Material_Type', 'inputMaterialType'],
    ['订单状态', 'StockBill_Status', 'radio', { array: documentStatus }],
    ['制单人', 'StockBill_Biller', 'inputEmployee'],
    ['批号', 'MaterialBatchNo', 'input'],
    ['备注', 'Remark', 'input'],
  ],
  'inventory/otherout/list': [
    ['单据日期', 'StockBill_DateTime', 'date', { placeholder: '单据日期' }],
    ['客户', 'StockBill_Receiver', 'inputCustomer'],
    ['搜索物料', 'StockBillEntry_Material', 'input', { placeholder: '代码、名称、规格' }],
    ['单据编号', 'StockBill_Name', 'input'],
    ['出库类型', 'StockBill_Else', 'inputOutBoundType'],
    ['销售订单', 'SalesOrderName', 'input', { placeholder: '搜索销售订单号' }],
    ['部门', 'StockBill_Department', 'inputDepartment'],
    ['仓库', 'StockBillEntry_Stock', 'inputInventory'],
    ['物料类别', 'Material_Type', 'inputMaterialType'],
    ['订单状态', 'StockBill_Status', 'radio', { array: documentStatus }],
    ['制单人', 'StockBill_Biller', 'inputEmployee'],
    ['批号', 'MaterialBatchNo', 'input'],
    ['备注', 'Remark', 'input'],
  ],
  'flowcenter/mywork': [
    // (all three tabs)
    [
      ['单据编号', 'OrderName', 'input'],
      ['单据日期', 'CreateTime', 'date'],
      ['发起人', 'OrderBiller', 'input'],
    ],
  ],
  'finance/expenses/list': [
    // (the page's only list)
    [
      ['项目', 'FeePay_Nick', 'input', { placeholder: '搜索收支项目名称' }],
      ['摘要', 'CashEntry_Remark', 'input'],
      [
        '审核状态',
        'Cash_Status',
        'radio',
        { placeholder: '搜索摘要', array: orAll(['已审核', '11500'], ['未审核', '10000']) },
      ],
    ],
  ],
  'finance/payment/list': [
    // 待付款
    [
      ['往来单位', 'PartnerNick', 'input', { placeholder: '搜索往来单位名称' }],
      ['单据编号', 'OrderName', 'input'],
      ['单据日期', 'OrderDate', 'date', { placeholder: '单据日期' }],
      ['部门', 'ExpenseDepartment', 'inputDepartment'],
    ],
    // 待付款（订单）
    [
      ['综合搜索', 'Fuzzy', 'input', { placeholder: '搜索订单号、物料、批号、供应商、业务员' }],
      ['供应商', 'PurchaseOrderSupplierNick', 'input'],
      ['订单编号', 'PurchaseOrderName', 'input'],
      ['订单状态', 'PurchaseOrderStatus', 'radio', { array: documentStatus }],
      ['业务员', 'PurchaseOrderEmployee', 'inputEmployee'],
      ['部门', 'ExpenseDepartment', 'inputDepartment'],
    ],
    // 已付款
    [
      ['源单号', 'PaymentEntryOrderName', 'input'],
      ['单据编号', 'PaymentName', 'input'],
      ['凭证编码', 'PaymentInoutName', 'input'],
      ['供应商', 'PaymentSupplier', 'input', { placeholder: '搜索供应商名称' }],
      ['订单状态', 'PurchaseOrderStatus', 'radio', { array: documentStatus }],
      ['业务员', 'PurchaseOrderEmployee', 'inputEmployee'],
      ['部门', 'ExpenseDepartment', 'inputDepartment'],
      ['是否记账', 'HasVoucher', 'radio', { placeholder: '', array: yesNo }],
      [
        '核销状态',
        'VerificationStatus',
        'radio',
        { placeholder: '', array: orAll(['已完成', true], ['未完成', false]) },
      ],
      ['付款类型', 'PaymentType', 'radio', { placeholder: '', array: orAll(['实付', 1], ['预付', -1]) }],
    ],
  ],
  'finance/receipt/list': [
    // 待收款
    [
      ['客户名称', 'PartnerNick', 'input'],
      ['对账单号', 'OrderName', 'input', { placeholder: '搜索对账单编号' }],
      ['开票日期', 'OrderDate', 'date', { placeholder: '开票日期' }],
      ['部门', 'ExpenseDepartment', 'inputDepartment'],
    ],
    // 已收款
    [
      ['单据编号', 'ReceiptName', 'input'],
      ['源单号', 'ReceiptEntryOrderName', 'input'],
      ['客户名称', 'ReceiptCustomer', 'input'],
      ['单据日期', 'ReceiptDate', 'date', { placeholder: '单据日期' }],
    ],
  ],
  'cloud/warehouse/list': [
    ['综合搜索', 'materialKeyWord', 'input', { placeholder: '搜索货主公司名/店铺名' }],
    ['物料', 'enterpriseKeyWord', 'input', { placeholder: '搜索物料关键词' }],
  ],
  'manufacture/manage/list': [
    // 全部订单
    [
      ['工单信息', 'Fuzzy', 'input'],
      ['单据日期', 'AssignDateTime', 'date'],
      ['销售单号', 'AssignProductSalesOrder', 'input'],
      ['工单号', 'AssignName', 'input'],
      ['客户名称', 'AssignCustomerNick', 'input'],
      ['工单类型', 'AssignType', 'inputDictionary', { DictionaryText: 'PSIAssign_Type' }],
      ['业务员', 'AssignEmployee', 'inputEmployee'],
      ['生产负责人', 'AssignDuty', 'inputEmployee'],
      ['组织部门', 'AssignDepartment', 'inputDepartment'],
      ['生产车间', 'AssignProductDepartment', 'inputDepartment', { placeholder: '搜索车间部门' }],
      ['工单状态', 'AssignProductRun', 'radio', { array: runState, hidden: true }],
      ['物料编码', 'Material_Name', 'input'],
      ['物料名称', 'Material_Nick', 'input'],
      ['物料规格', 'Material_Specifications', 'input'],
      ['物料属性', 'AssignAttr', 'input'],
      ['项目', 'AssignProductProjectName', 'input'],
    ],
    // 材料计划
    [
      ['工单信息', 'Fuzzy', 'input', { placeholder: '订单号、物料、批号' }],
      ['工单编号', 'AssignName', 'input', { placeholder: '搜索销售订单号' }],
      ['客户名称', 'AssignCustomerNick', 'input', { placeholder: '搜索客户' }],
      ['单据日期', 'AssignDateTime', 'date'],
      ['制单人', 'AssignBiller', 'inputEmployee'],
      ['工序', 'AssignEntryProcess', 'inputProcess'],
      ['扩展属性', 'AssignAttr', 'input'],
      ['项目', 'AssignProductProjectName', 'input'],
    ],
    waitingMaterials,
    // 已发料
    [
      ['生产订单号', 'AssignEntryName', 'input'],
      ['材料信息', 'StockBillEntry_Material', 'input'],
      ['产品信息', 'StockBillEntry_ProductMaterial', 'input'],
      ['工单任务号', 'StockBillEntryTrackName', 'input'],
      ['材料类别', 'Material_Type', 'inputMaterialType'],
      ['领料单号', 'StockBill_Name', 'input', { placeholder: '搜索工领料单号' }],
      ['领料部门', 'StockBill_Department', 'inputDepartment', { placeholder: '领料部门' }],
      ['仓库', 'StockBill_Stock', 'inputInventory'],
      ['单据状态', 'StockBill_Status', 'radio', { array: documentStatus }],
      ['制单人', 'StockBill_Biller', 'inputEmployee'],
      ['批号', 'MaterialBatchNo', 'input'],
      ['扩展属性', 'StockBillAttr', 'input'],
      ['单据日期', 'StockBill_DateTime', 'date'],
      ['项目', 'StockBillEntryProjectName', 'input'],
      ['隐藏服务型物料', 'hideServiceOriented', 'checkBox', { value: true, valueNick: '隐藏服务型物料' }],
    ],
    // 待入库
    [
      ['生产车间', 'AssignProductDepartment', 'inputWorkshop'],
      ['生产工单号', 'AssignName', 'input'],
      ['模糊搜索', 'Fuzzy', 'input', { placeholder: '订单号/物料/批号/客户/备注' }],
      ['搜索物料', 'AssignEntryMaterial', 'input', { placeholder: '代码/名称/规格' }],
      ['工单日期', 'AssignDateTime', 'date'],
      ['销售订单号', 'SalesOrderName', 'input'],
      ['客户名称', 'AssignCustomerNick', 'input'],
      ['订单状态', 'AssignStatus', 'input'],
      ['制单人', 'AssignBiller', 'inputEmployee'],
      ['预入批号', 'AssignProductBatchNo', 'input'],
      ['完工汇报单号', 'AssignProductClosureName', 'input'],
      ['生产任务号', 'AssignProductName', 'input'],
      ['检验单号', 'AssignProductInspectionName', 'input'],
      ['备注', 'AssignRemark', 'input'],
      ['项目', 'AssignProductProjectName', 'input'],
    ],
    // 已入库
    [
      ['单据日期', 'StockBill_DateTime', 'date'],
      ['工单号', 'AssignName', 'input'],
      ['物料', 'StockBillEntry_Material', 'input'],
      ['客户名称', 'Customer_Nick', 'input', { placeholder: '搜索客户' }],
      ['物料类别', 'Material_Type', 'inputMaterialType'],
      [
        '出库状态',
        'HoldForSales',
        'radio',
        {
          placeholder: '',
          array: [
            ['未出库', false],
            ['已出完', true],
          ],
        },
      ],
      ['隐藏服务型物料', 'hideServiceOriented', 'checkBox', { value: true, valueNick: '隐藏服务型物料' }],
    ],
    // (no tab)
    [
      ['工单信息', 'Fuzzy', 'input'],
      ['工序', 'AssignCraftNick', 'input'],
      [
        '工单状态',
        'AssignProduct_Run',
        'radio',
        {
          placeholder: '',
          array: [
            ['全部', ''],
            ['未下达', '10000'],
            ['已下达', '11200'],
            ['生产中', '11300'],
          ],
        },
      ],
      [
        '派工状态',
        'HasWaitPush',
        'radio',
        {
          placeholder: '',
          array: [
            ['全部', ''],
            ['未派工', true],
          ],
        },
      ],
    ],
  ],
  'manufacture/overuse/list': [
    ['综合搜索', 'Fuzzy', 'input', { placeholder: '工单号、产品、汇报项目' }],
    ['超领单号', 'Overuse_Name', 'input', { placeholder: '搜索超领单编号' }],
    ['申请日期', 'Overuse_DateTime', 'date'],
  ],
  'manufacture/study/list': [['视频名称', 'Fuzzy', 'input']],
  'manufacture/productionoutputtable/list': [
    ['单据日期', 'StockBill_DateTime', 'date'],
    ['生产车间', 'AssignProduct_Department', 'inputWorkshop'],
  ],
  'manufacture/materialCost/list': [
    ['生产工单号', 'AssignName', 'input'],
    ['单据日期', 'StockBillDateTime', 'date'],
    ['销售订单号', 'SalesOrderName', 'input'],
    ['生产车间', 'AssignProductDepartment', 'inputWorkshop', { isNick: 'label' }],
    ['仓库', 'StockBillEntryStockNick', 'inputInventory', { isNick: 'StockNick' }],
  ],
  'manufacture/updownmachinetime/list': [
    // 上下机记录
    [
      ['设备编号', 'AssignHour_StationName', 'input'],
      ['工单号', 'AssignProduct_Name', 'input'],
      ['工序名称', 'AssignHour_ProcessNick', 'inputProcess', { isNick: 'label' }],
      ['工单日期', 'Assign_DateTime', 'date'],
    ],
    // 工时汇总
    [
      ['工单号', 'AssignProduct_Name', 'input'],
      ['工序名称', 'AssignHour_ProcessNick', 'inputProcess', { isNick: 'label' }],
      ['工单日期', 'Assign_DateTime', 'date'],
    ],
  ],
  'manufacture/productionReporting/list': [
    ['工单信息', 'Fuzzy', 'input'],
    ['销售单号', 'AssignProductSalesOrder', 'input'],
    ['工单号', 'AssignName', 'input'],
    ['客户名称', 'AssignCustomerNick', 'input'],
    ['工序', 'AssignCraftProcess', 'inputProcess'],
    ['工单日期', 'AssignDate', 'date'],
    ['计划操作人', 'AssignCraftExecuter', 'inputEmployee', { placeholder: '搜索业务员' }],
    ['工单类型', 'AssignType', 'inputDictionary', { DictionaryText: 'PSIAssign_Type' }],
    ['扩展属性', 'ExtendAttr', 'input'],
    [
      '工序状态',
      'HasHold',
      'radio',
      {
        placeholder: '选择工序状态',
        array: orAll(['未完工', true], ['已完工', false]),
        value: true,
        staysOwn: true,
      },
    ],
    ['生产设备组', 'AssignCraft_StationType', 'inputStationType'],
    ['生产车间', 'AssignProductDepartment', 'inputWorkshop'],
    ['工站', 'AssignCraft_Station', 'inputStation', { placeholder: '搜索生产设备', hidden: true }],
    ['排机机台', 'AssignCraft_AssignCraftStation', 'inputWorkshop'],
    ['是否排产', 'HasStation', 'radio', { placeholder: '是否排产', array: scheduling }],
  ],
  'manufacture/processplan/list': [
    // 全部工序
    [
      ['工单信息', 'Fuzzy', 'input'],
      ['工序', 'AssignCraftProcess', 'inputProcess'],
      ['工单状态', 'AssignProduct_Run', 'radio', { array: runState, value: '11300', hidden: true }],
      ['分配机台', 'AssignCraft_StationRange', 'input'],
      ['分配人员', 'AssignCraft_EmployeeRange', 'input', { placeholder: '分配人员' }],
      ['汇报日期', 'AssignDate', 'date', { placeholder: '搜索单据日期' }],
      ['工单类型', 'AssignType', 'inputDictionary', { DictionaryText: 'PSIAssign_Type' }],
      ['扩展属性', 'ExtendAttr', 'input'],
      ['生产车间', 'AssignProductDepartment', 'inputWorkshop'],
      ['生产设备组', 'AssignCraft_StationType', 'inputStationType'],
      ['是否排产', 'HasStation', 'radio', { placeholder: '是否排产', array: scheduling }],
    ],
    // 已排明细
    [
      ['生产工单号', 'AssignProduct_Name', 'input'],
      ['生产订单号', 'Assign_Name', 'input'],
      ['工序执行号', 'AssignCraft_Name', 'input', { placeholder: '搜索工序计划执行号' }],
      ['分配人员', 'AssignCraftStation_EmployeeRange', 'input'],
      ['工序', 'AssignCraft_Process', 'inputProcess'],
      ['工站机台', 'Station_Id', 'inputStation', { hidden: true }],
      ['汇报日期', 'Assign_DateTime', 'date', { placeholder: '搜索单据日期' }],
      ['排产人', 'AssignCraftStation_CreateUser', 'inputEmployee'],
    ],
  ],
  'manufacture/processreportbatch/list': [
    // (the page's only tab)
    [
      ['工单编号', 'Assign_Name', 'input'],
      ['派工单号', 'AssignCraft_PushName', 'input'],
      ['工序名称', 'Process_Nick', 'input'],
      ['汇报日期', 'Report_DateTime', 'date', { placeholder: '搜索单据日期' }],
      [
        '业务类型',
        'Report_Type',
        'radio',
        { placeholder: '', array: orAll(['自制加工', '1'], ['委外转出', '2'], ['委外接收', '3']) },
      ],
      ['物料', 'Material_Name', 'input'],
      ['客户', 'Customer_Short', 'input'],
    ],
  ],
  'manufacture/productionorderreport/list': [
    ['综合搜索', 'Fuzzy', 'input', { placeholder: '搜索客户、物料、销售订单号、工单号' }],
    ['工单编号', 'AssignName', 'input'],
    ['单据日期', 'AssignDateTime', 'date'],
  ],
  'basicdata/transport/list': [
    ['送货单号', 'Truck_StockBill', 'input'],
    ['物流单号', 'Truck_Number', 'input'],
    ['单据日期', 'Truck_Date', 'date'],
    ['送货单位', 'Truck_Customer', 'input'],
    ['车牌号', 'Truck_Plate', 'input'],
    ['司机', 'Truck_Driver', 'input'],
    ['车型', 'Truck_Type', 'input'],
    ['送货初始地', 'Truck_Source', 'input'],
    ['送货目的地', 'Truck_Target', 'input'],
    ['备注', 'Truck_Remark', 'input'],
    ['制单人', 'Truck_Biller', 'inputEmployee'],
    ['是否有回单', 'Truck_HasAttch', 'radio', { placeholder: '', array: yesNo }],
  ],
  'basicdata/userPermissions/list': [
    ['职员姓名', 'UserNick', 'input', { placeholder: '' }],
    ['员工编号', 'UserCode', 'input', { placeholder: '' }],
    ['手机号码', 'UserPhone', 'input', { placeholder: '' }],
    ['显示离职员工', 'Enabled', 'radio', { placeholder: '搜索处理进度', array: yesNo, value: false }],
    [
      '允许登录',
      'UserIsWebUser',
      'radio',
      {
        placeholder: '搜索处理进度',
        array: orAll(['允许登录员工', true], ['未允许登录员工', false]),
        value: false,
      },
    ],
    ['', 'UseMemory', 'radio', { placeholder: '', array: yesNo, value: false, hidden: true }],
  ],
  'manufacture/abnormalcall/list': [
    ['呼叫类型', 'Call_Nature', 'radio', { array: orAll(['缺料', '1'], ['呼检', '2'], ['异常', '3']) }],
    ['异常类型', 'Call_ExceptionType', 'inputDictionary', { DictionaryText: 'ExceptionType' }],
  ],
  'check/checklist/list': [
    // 待处理
    [
      [
        '源单类型',
        'StockNotice_Source',
        'radio',
        {
          array: orAll(
            ['入库通知单', 'StockNotice'],
            ['工序汇报单', 'Report'],
            ['完工汇报', 'Closure'],
            ['首检', 'Call_1'],
            ['巡检', 'Call_2'],
            ['末检', 'Call_3'],
          ),
        },
      ],
      ['汇报流水号', 'StockNotice_Name', 'input'],
      ['物料名称', 'Material_Nick', 'input'],
      ['物料代码', 'Material_Name', 'input'],
    ],
    // 已处理
    [
      ['源单类型', 'Inspection_ApplyType', 'inputDictionary', { DictionaryText: 'InspectionApply_Type' }],
      ['检验单号', 'Inspection_Name', 'input'],
      ['源单号', 'InspectionEntry_ApplyName', 'input'],
      ['搜索物料', 'StockBillEntry_Material', 'input'],
    ],
  ],
  'check/spotcheck/list': [
    // 点检计划
    [
      ['点检名称', 'CheckPlan_Nick', 'input'],
      ['点检类型', 'CheckPlan_Type', 'input', { placeholder: '搜索类型' }],
    ],
    // 点检单
    [
      ['点检编号', 'Check_Name', 'input'],
      ['点检类型', 'Check_Type', 'input', { placeholder: '搜索类型' }],
    ],
  ],
  'check/sipcheck/list': [
    ['方案编号', 'Plan_Name', 'input'],
    ['产品名称', 'Plan_Product', 'input'],
  ],
  'basicdata/imganddocmgt/list': [
    // 文件视图
    [['文件名称', 'FileInput_Name', 'input']],
    // 物料工艺视图
    [
      ['模糊搜索', 'Fuzzy', 'input', { placeholder: '模糊搜索' }],
      ['物料', 'Material_Fuzzy', 'input'],
      ['工序', 'Process_Fuzzy', 'input'],
    ],
  ],
  'manufacture/assignclosure/list': [
    ['搜索产品', 'ClosureAssignMaterial', 'input'],
    ['工单编号', 'ClosureAssignName', 'input'],
    ['汇报日期', 'ClosureDateTime', 'date', { placeholder: '' }],
    ['制单人', 'ClosureBiller', 'inputEmployee'],
  ],
  'manufacture/assignclosure/sourcelist': [
    ['物料', 'AssignMaterial', 'input'],
    ['生产订单号', 'AssignName', 'input'],
    ['客户名称', 'AssignCustomerNick', 'input'],
    ['汇报日期', 'AssignDateTime', 'date'],
  ],
  'arap/otherreceipt/list': otherBills,
  'arap/otherpayment/list': otherBills,
  'arap/receiptreport/summary': [
    ['客户', 'CustomerNick', 'input', { placeholder: '搜索客户名称' }],
    ['币别', 'CurrencyNick', 'input'],
    ['应收来源', 'ReceiptSource', 'radio', { array: source, tellsPreset: true }],
    ['单据日期', 'ReceiptSourceDateRange', 'date', { placeholder: '' }],
    ['显示本位币金额', 'baseCurrency', 'checkBox'],
    ['无发生额且余额为零不显示', 'BalanceZeroHide', 'checkBox'],
    ['含已出库未对账', 'ShowStockBill', 'checkBox'],
    ['含未审核单据', 'Show11500', 'checkBox'],
  ],
  'arap/receiptreport/summarydetail': [
    ['客户', 'Customer_Nick', 'input', { placeholder: '搜索客户名称' }],
    ['应收来源', 'Receivable_Nature', 'radio', { array: source, tellsPreset: true }],
    ['单据日期', 'ReceiptSourceDateRange', 'date', { placeholder: '' }],
    ['含已出库未对账', 'ShowStockBill', 'checkBox'],
    ['含未审核单据', 'Show11500', 'checkBox'],
  ],
  'arap/paymentreport/summary': [
    ['供应商', 'SupplierNick', 'input', { placeholder: '搜索供应商名称' }],
    ['币别', 'CurrencyNick', 'input'],
    ['应收来源', 'PaymentSource', 'radio', { array: source, tellsPreset: true }],
    ['单据日期', 'PaymentSourceDateRange', 'date', { placeholder: '' }],
    ['部门', 'DepartmentId', 'inputDepartment'],
    ['已付、预付分列显示', 'split', 'checkBox'],
    ['显示本位币金额', 'baseCurrency', 'checkBox'],
    ['无发生额且余额为零不显示', 'BalanceZeroHide', 'checkBox'],
  ],
  'arap/paymentreport/summarydetail': [
    ['供应商', 'SupplierNick', 'input', { placeholder: '搜索供应商名称' }],
    ['币别', 'CurrencyNick', 'input'],
    ['应收来源', 'PaymentSource', 'radio', { array: source, tellsPreset: true }],
    ['单据日期', 'PaymentSourceDateRange', 'date', { placeholder: '' }],
    ['显示本位币金额', 'HideIfEmpty', 'checkBox'],
  ],
  'outsourcing/manage/list': [
    // 全部订单 (the page's other seven tabs get none)
    [
      ['模糊搜索', 'Fuzzy', 'input', { placeholder: '订单号/物料/批号/客户/备注' }],
      ['订单日期', 'PurchaseOrder_DateTime', 'date', { placeholder: '订单日期' }],
      ['供应商', 'Supplier_Nick', 'input', { placeholder: '请输入供应商' }],
      ['物料编号', 'Material_Name', 'input'],
      ['物料名称', 'Material_Nick', 'input'],
      ['物料规格', 'Material_Specifications', 'input'],
      ['订单编号', 'PurchaseOrder_Name', 'input'],
      ['订单状态', 'PurchaseOrder_Status', 'radio', { array: documentStatus }],
      ['制单人', 'PurchaseOrder_Biller', 'inputEmployee'],
      ['批号', 'PurchaseOrderEntry_BatchNo', 'input'],
      ['生产订单号', 'PurchaseOrderEntry_AssignNameProductName', 'input'],
    ],
  ],
} satisfies Record<string, PerTab<ConditionRow>>
