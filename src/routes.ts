/** What the host knows of a page before it opens. */
export interface Route {
  /**
   * The one field that each entry must give; the others are left out where they don't apply, since
   * the flags are typed `true` and an entry can't say `false`. A title does not identify a page:
   * '/pagesA/select/selectProducts/selectProducts' and
   * '/pagesA/select/selectMaterial/selectMaterial' both carry '选择物料', and the list and the detail
   * page under '/pagesA/scanCode/sale' share theirs as well. Whatever must tell pages apart has to
   * go by the path, the key of the table, and a title can be reworded without touching the type
   * `Path`.
   */
  title: string
  /** One of the three pages of the tab bar. */
  tab?: true
  /** The system's back key leaves the app here, since no page lies below. */
  quit?: true
  /** Pulling down reloads the page. */
  pullDown?: true
  /** The page may be scrolled a little past its ends. */
  bounce?: true
  /** The button at the right end of the title bar: the text "+", or the icon. */
  button?: '+' | 'icon'
  /** The menu path without which it doesn't open for a user, by whatever way. */
  menu?: string
}

/** Whoever may change users can make himself anything. */
const users = { menu: '/settings/settings-group/user-permissions' }

/**
 * The closed table of pages: what it lacks can't be opened. A path is also the place of the page's file,
 * `src` + path + `.vue`.
 */
const table = {
  '/pages/work/work': { title: '工作台', tab: true, quit: true },
  '/pages/userCenter/index': { title: '我的', tab: true, quit: true },
  '/pages/message/list': { title: '消息', tab: true, quit: true, pullDown: true },

  '/pagesA/select/selectGeneric/selectGeneric': { title: '' },
  '/pagesA/select/selectTable/selectTable': { title: '请选择' },
  '/pagesA/select/selectStationType/selectStationType': { title: '选择设备组' },
  '/pagesA/select/selectCustomer/selectCustomer': { title: '选择客户' },
  '/pagesA/select/selectSupplier/selectSupplier': { title: '选择供应商' },
  '/pagesA/select/selectProducts/selectProducts': { title: '选择物料' },
  '/pagesA/select/selectMaterial/selectMaterial': { title: '选择物料' },
  '/pagesA/select/selectCangku/selectCangku': { title: '选择仓库' },
  '/pagesA/select/selectSubMaterial/selectSubMaterial': { title: '选择替代料' },
  '/pagesA/select/selectCurrency/selectCurrency': { title: '选择币种' },
  '/pagesA/select/selectStorePlace/selectStorePlace': { title: '选择仓位' },
  '/pagesA/select/selectExpress/selectExpress': { title: '选择物流公司' },
  '/pagesA/select/selectCustomerLevel/selectCustomerLevel': { title: '选择客户等级' },
  '/pagesA/select/selectBatchNo/selectBatchNo': { title: '选择批号' },
  '/pagesA/select/selectPeriod/selectPeriod': { title: '选择结算期限' },
  '/pagesA/select/selectSalesOutOrder/selectSalesOutOrder': { title: '选择出库源单' },
  '/pagesA/select/selectSalesOrder/selectSalesOrder': { title: '选择销售源单' },
  '/pagesA/select/selectDepartment/selectDepartment': { title: '选择部门' },
  '/pagesA/select/selectUserList/selectUserList': { title: '选择人员' },
  '/pagesA/select/selectMaterialCategory/selectMaterialCategory': { title: '选择物料类别' },
  '/pagesA/select/selectProductProcess/selectProductProcess': { title: '选择上道工序' },
  '/pagesA/select/selectProcess/selectProcess': { title: '选择工序' },
  '/pagesA/select/selectCraft/selectCraft': { title: '选择工艺路线' },
  '/pagesA/select/selectCraftSort/selectCraftSort': { title: '工序排序' },
  '/pagesA/select/selectAttachment/selectAttachment': { title: '图档' },
  '/pagesA/select/selectFailReason/selectFailReason': { title: '选择不良品原因' },
  '/pagesA/select/selectAccount/selectAccount': { title: '选择账户' },
  '/pagesA/select/selectExpenseProject/selectExpenseProject': { title: '选择项目' },
  '/pagesA/select/selectRadio/selectRadio': { title: '请选择' },
  '/pagesA/select/selectReportCraftType/selectReportCraftType': { title: '选择报工类型' },
  '/pagesA/select/selectStation/selectStation': { title: '选择机台' },
  '/pagesA/select/selectLedger/selectLedger': { title: '选择会计科目' },
  '/pagesA/select/selectUnInvoiceOrder/selectUnInvoiceOrder': { title: '选择未对账源单' },
  '/pagesA/select/selectUnits/selectUnits': { title: '选择单位' },
  '/pagesA/select/selectprint/selectprint': { title: '选择打印模板' },
  '/pagesA/select/selectInspectionPlan/selectInspectionPlan': { title: '选择sip检验方案' },
  '/pagesA/select/flowPath/flowPath': { title: '全程跟踪' },
  '/pagesA/select/addFeeType/addFeeType': { title: '收支项目维护' },
  '/pagesA/select/addPeriod/addPeriod': { title: '结算期限维护' },
  '/pagesA/select/addAccount/addAccount': { title: '会计科目维护' },
  '/pagesA/select/addPhrase/addPhrase': { title: '常用短语' },
  '/pagesA/select/addApp/addApp': { title: '加入企业' },
  '/pagesA/select/selecthostlist/selecthostlist': { title: '数据中心' },
  '/pagesA/select/selectmessage/selectmessage': { title: '消息详情' },

  '/pagesA/flowcenter/mywork/list': { title: '审批中心' },
  '/pagesA/flowcenter/transfer': { title: 'Varnolt' },
  '/pagesA/flowcenter/design/detail': { title: '表单详情' },
  '/pagesA/flowcenter/design/selectPage': { title: '选择' },
  '/pagesA/flowcenter/newwork/list': { title: '新建工作' },

  '/pagesA/bidashboard/index': { title: 'BI商业' },

  '/pagesA/scanCode/purchase/list': { title: '采购入库扫码' },
  '/pagesA/scanCode/manufacture/list': { title: '产品入库扫码' },
  '/pagesA/scanCode/sale/list': { title: '销售出库扫码' },
  '/pagesA/scanCode/sale/detail': { title: '销售出库扫码' },
  '/pagesA/scanCode/sale/selectBatchNo': { title: '批号详情' },
  '/pagesA/scanCode/assignOut/list': { title: '领料出库扫码' },
  '/pagesA/scanCode/assignOut/detail': { title: '领料出库扫码' },

  '/pagesA/sales/manage/detail': { title: '销售订单' },
  '/pagesA/sales/manage/outstore': { title: '销售出库单', bounce: true },
  '/pagesA/sales/orderreport/detail': { title: '对账结算单', bounce: true },
  '/pagesA/sales/quotation/list': { title: '报价单-列表' },
  '/pagesA/sales/quotation/detail': { title: '报价单' },
  '/pagesA/sales/customer/list': { title: '客户' },
  '/pagesA/sales/customer/detail': { title: '客户详情' },
  '/pagesA/sales/crm/clue/list': { title: '线索' },
  '/pagesA/sales/crm/clue/detail': { title: '线索详情' },
  '/pagesA/sales/crm/selectFollow/selectFollow': { title: '跟进记录' },
  '/pagesA/sales/crm/selectFollow/addFollow': { title: '新增跟进' },
  '/pagesA/sales/crm/opportunity/list': { title: '商机列表' },
  '/pagesA/sales/crm/opportunity/detail': { title: '商机详情' },
  '/pagesA/sales/crm/project/list': { title: '项目列表' },
  '/pagesA/sales/crm/project/detail': { title: '项目详情' },
  '/pagesA/sales/customer/contactList': { title: '联系人列表' },
  '/pagesA/sales/customer/contactDetail': { title: '联系人详情' },
  '/pagesA/sales/manage/list': { title: '销售订单' },
  '/pagesA/sales/issuePlan/list': { title: '发货计划' },
  '/pagesA/sales/issuePlan/detail': { title: '出库通知单' },
  '/pagesA/sales/issuePlan/detail-edit': { title: '编辑 - 详情' },

  '/pagesA/purchase/apply/list': { title: '采购申请列表', bounce: true },
  '/pagesA/purchase/apply/detail': { title: '采购申请单', bounce: true },
  '/pagesA/purchase/receivePlan/list': { title: '收料计划', bounce: true },
  '/pagesA/purchase/manage/list': { title: '采购订单列表', bounce: true, button: '+' },
  '/pagesA/purchase/manage/instore': { title: '采购入库单', bounce: true },
  '/pagesA/purchase/orderreport/detail': { title: '采购对账单', bounce: true },
  '/pagesA/purchase/manage/detail': { title: '采购订单', bounce: true, button: '+' },
  '/pagesA/purchase/supplier/list': { title: '供应商', bounce: true, button: '+' },
  '/pagesA/purchase/supplier/detail': { title: '供应商详情' },

  '/pagesA/manufacture/manage/list': { title: '生产订单列表', bounce: true, button: '+' },
  '/pagesA/manufacture/manage/detail': { title: '生产订单' },
  '/pagesA/manufacture/manage/product-detail': { title: '材料详情' },
  '/pagesA/manufacture/productIn/detail': { title: '产品入库单' },
  '/pagesA/manufacture/productIn/detail-edit': { title: '产品入库单' },
  '/pagesA/manufacture/processreport/list': { title: '工序汇报-列表' },
  '/pagesA/manufacture/processreport/detail': { title: '工序汇报-详情' },
  '/pagesA/manufacture/processplan/list': { title: '工序排产-列表' },
  '/pagesA/manufacture/processreportbatch/list': { title: '工序汇报(批量)-列表' },
  '/pagesA/manufacture/productionorderreport/detail': { title: '订单生产进度查询' },
  '/pagesA/manufacture/productionorderreport/list': { title: '生产完工情况表' },
  '/pagesA/manufacture/processreportbatch/detail': { title: '工序汇报单' },
  '/pagesA/manufacture/productionReporting/list': { title: '智造平板' },
  '/pagesA/manufacture/materialCost/list': { title: '生产投料' },
  '/pagesA/manufacture/productionoutputtable/list': { title: '生产产出' },
  '/pagesA/manufacture/updownmachinetime/list': { title: '工序上下机记录' },
  '/pagesA/manufacture/abnormalcall/list': { title: '异常处理' },
  '/pagesA/manufacture/overuse/list': { title: '超领申请 - 列表' },
  '/pagesA/manufacture/overuse/detail': { title: '超领申请 - 详情' },
  '/pagesA/manufacture/assignclosure/list': { title: '完工汇报 - 列表' },
  '/pagesA/manufacture/assignclosure/sourcelist': { title: '列表' },
  '/pagesA/manufacture/assignclosure/detail': { title: '完工汇报 - 详情' },

  '/pagesA/devices/devicestatusacquisition/list': { title: '设备管理' },
  '/pagesA/devices/devicestatusacquisition/detail': { title: '设备详情' },
  '/pagesA/devices/devicestatusacquisition/edit': { title: '设备编辑' },
  '/pagesA/devices/devicestatus/list': { title: '设备状态' },
  '/pagesA/devices/devicestatus/detail': { title: '设备详情' },

  '/pagesA/check/checklist/list': { title: '检验单 - 列表' },
  '/pagesA/check/checklist/SIPTable': { title: 'sip检验方案' },
  '/pagesA/check/checklist/detail': { title: '检验单 - 详情' },
  '/pagesA/check/sipcheck/list': { title: 'sip检验方案 - 列表' },
  '/pagesA/check/sipcheck/detail': { title: 'sip检验方案 - 详情' },
  '/pagesA/check/spotcheck/list': { title: '点检计划 - 列表' },
  '/pagesA/check/spotcheck/detail': { title: '点检单 - 详情' },
  '/pagesA/check/spotcheck/plandetail': { title: '点检计划 - 详情' },

  '/pagesA/outsourcing/manage/list': { title: '委外订单-列表' },
  '/pagesA/outsourcing/manage/detail': { title: '委外订单' },

  '/pagesA/inventory/query': { title: '即时库存查询', bounce: true, button: 'icon' },
  '/pagesA/inventory/count': { title: '库存盘点' },
  '/pagesA/inventory/stocktaking/list': { title: '库存盘点 - 列表' },
  '/pagesA/inventory/stocktaking/details': { title: '库存盘点 - 详情' },
  '/pagesA/inventory/stocktaking/operation': { title: '库存管理 - 操作' },
  '/pagesA/inventory/bluetooth/list': { title: '蓝牙打印' },
  '/pagesA/inventory/materialOut/list': { title: '领料出库' },
  '/pagesA/inventory/materialOut/materialrequisition': { title: '领料单' },
  '/pagesA/inventory/materialOut/detail-edit': { title: '修改' },
  '/pagesA/inventory/outsourcingIn/list': { title: '委外入库' },
  '/pagesA/inventory/outsourcingIn/detail': { title: '委外入库单' },
  '/pagesA/inventory/outsourcingStoreIssue/list': { title: '委外发料-列表' },
  '/pagesA/inventory/outsourcingStoreIssue/detail': { title: '委外发料单' },
  '/pagesA/inventory/otherin/list': { title: '其他入库-列表' },
  '/pagesA/inventory/otherin/detail': { title: '其他入库-详情' },
  '/pagesA/inventory/otherin/project': { title: '编辑' },
  '/pagesA/inventory/otherout/list': { title: '其他出库-列表' },
  '/pagesA/inventory/otherout/detail': { title: '其他出库-详情' },
  '/pagesA/inventory/saleOut': { title: '销售出库' },
  '/pagesA/inventory/transFer/list': { title: '调拨单 - 列表' },
  '/pagesA/inventory/transFer/detail': { title: '调拨单 - 详情' },
  '/pagesA/inventory/transfer': { title: '仓库调拨' },
  '/pagesA/inventory/outorin/list': { title: '出入库列表' },

  '/pagesA/finance/expenses/detail': { title: '资金收支', bounce: true, button: 'icon' },
  '/pagesA/finance/expenses/list': { title: '日常收支-列表' },
  '/pagesA/finance/payment/list': { title: '付款单列表' },
  '/pagesA/finance/payment/detail': { title: '付款单' },
  '/pagesA/finance/payment/detail-edit': { title: '修改付款单' },
  '/pagesA/finance/receipt/list': { title: '收款单列表', bounce: true },
  '/pagesA/finance/receipt/detail': { title: '收款单', bounce: true },
  '/pagesA/finance/receipt/salelist': { title: '销售订单' },
  '/pagesA/finance/receipt/detail-edit': { title: '修改', bounce: true },
  '/pagesA/finance/expensesQueryAdd': { title: '查看报销' },
  '/pagesA/finance/financeProfitsList': { title: '利润' },
  '/pagesA/finance/PieceRateWage': { title: '计时计件工资' },
  '/pagesA/finance/Payable': { title: '应付款' },
  '/pagesA/finance/Receivable': { title: '应收款' },

  '/pagesA/systemsettings/settingsgroup/detail': { title: 'ERP个人设置' },
  '/pagesA/systemsettings/webview/webview': { title: '浏览附件' },

  '/pagesA/arap/otherreceipt/list': { title: '其他应收单' },
  '/pagesA/arap/otherreceipt/detail': { title: '其他应收单-详情' },
  '/pagesA/arap/otherreceipt/project': { title: '编辑项目' },
  '/pagesA/arap/otherpayment/list': { title: '其他应付单' },
  '/pagesA/arap/otherpayment/detail': { title: '其他应付单-详情' },
  '/pagesA/arap/receiptreport/summary': { title: '应收款汇总' },
  '/pagesA/arap/paymentreport/summary': { title: '应付款汇总' },
  '/pagesA/arap/receiptreport/summarydetail': { title: '应收款明细' },
  '/pagesA/arap/paymentreport/summarydetail': { title: '应付款明细' },

  '/pagesA/cloud/warehouse/list': { title: '第三方友仓查询' },

  '/pagesA/basicdata/materialclassification/detail': { title: '物料分类-编辑' },
  '/pagesA/basicdata/imganddocmgt/list': { title: '图文档列表' },
  '/pagesA/basicdata/imganddocmgt/detail': { title: '图文档详情' },
  '/pagesA/basicdata/imganddocmgt/materialdetail': { title: '文档关联详情' },
  '/pagesA/basicdata/imganddocmgt/imgwindow': { title: '图文档' },
  '/pagesA/basicdata/materials/list': { title: '物料列表', bounce: true, button: '+' },
  '/pagesA/basicdata/materials/detail': { title: '物料详情', bounce: true },
  '/pagesA/basicdata/materials/unit-detail': { title: '固定换算单位' },
  '/pagesA/basicdata/schedule/list': { title: '日程' },
  '/pagesA/basicdata/userPermissions/list': { title: '用户列表', ...users },
  '/pagesA/basicdata/userPermissions/detail': { title: '用户详情', ...users },
  '/pagesA/basicdata/texteditor/details': { title: '文本编辑' },
  '/pagesA/basicdata/study/list': { title: '教学' },
  '/pagesA/basicdata/study/detail': { title: '教学' },
  '/pagesA/basicdata/systemchat/list': { title: '系统服务' },
  '/pagesA/basicdata/transport/list': { title: '运输管理' },
  '/pagesA/basicdata/transport/detail': { title: '运输详情' },

  '/pages/login/index': { title: '登录' },
  '/pages/login/service': { title: '用户协议' },
  '/pages/login/conceal': { title: '隐私政策' },
  '/pages/login/setAdress': { title: '网络环境设置' },

  '/pages/account/account-set/list': { title: '更换企业账号' },
  '/pages/account/settings': { title: '设置' },

  '/pages/user/password/change': { title: '重置密码' },
  '/pages/user/password/new': { title: '设置密码' },
  '/pages/user/logOff/logOff': { title: '注销账户' },
  '/pages/user/reg/reg': { title: '注册', bounce: true, button: 'icon' },
  '/pages/user/captcha': { title: '验证码', bounce: true, button: 'icon' },
  '/pages/user/forget/forget': { title: '忘记密码', bounce: true, button: 'icon' },
  '/pages/user/bindPhone/bindPhone': { title: '绑定手机' },
} satisfies Record<string, Route>

/**
 * The union of the literal keys above. It stays that narrow because the table is checked with
 * `satisfies`; annotated as `Record<string, Route>` instead, its keys would widen to `string` and
 * a mistyped path would compile. Adding an entry makes its path valid at once, while removing or
 * renaming one makes `home`, `tabs` and typed calls such as `openWithChannel` fail to compile
 * wherever they still name it. A query is not part of a path: '/pages/work/work?id=1' is no
 * `Path`, so `openWithChannel` passes its `instance_id` as a separate argument. The type exists
 * only while compiling and tests no string at run time.
 */
export type Path = keyof typeof table
/**
 * The same object as `table`, not a copy, under a wider type. In the type of `table` an entry has
 * just the fields written in it, so reading `menu` of '/pages/login/index' would not compile; here
 * each entry is a `Route`, and a field that it lacks reads as `undefined`. For
 * '/pagesA/basicdata/userPermissions/list' `menu` gives
 * '/settings/settings-group/user-permissions', spread in from `users`. `Readonly` stops entries
 * from being replaced, but not a field within one from being assigned, and nothing is frozen at
 * run time. A string cast to `Path` that is no key yields `undefined`, although the type promises
 * a `Route`.
 */
export const routes: Readonly<Record<Path, Route>> = table

/** The page that the app opens with. */
export const home: Path = '/pages/work/work'

/** The tab bar, from left to right; the pictures lie in `public/static/icon`. */
export const tabs = [
  { path: '/pages/message/list', text: '消息', icon: 'message', selectedIcon: 'messagelan' },
  { path: '/pages/work/work', text: '工作', icon: 'work', selectedIcon: 'worklan' },
  { path: '/pages/userCenter/index', text: '我的', icon: 'my', selectedIcon: 'mylan' },
] satisfies { path: Path; [name: string]: string }[]
