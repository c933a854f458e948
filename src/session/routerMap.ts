// The menu of the workbench.
import type { Path } from '@/routes'

/**
 * One entry as the workbench offers it. `permittedMenu` shows it when the user's paths contain its
 * `path` as the very same string: no slash is added or dropped, and a parent doesn't cover what
 * lies below it, so '/sales' doesn't bring '/sales/manage'. The filter hands out the objects of
 * `routerMap` themselves, not copies, so whoever changed one would change it for later calls as
 * well. An entry has no field for its group or its place: both follow from where its row stands in
 * `routerMap`, while `groups` sets the order of the groups.
 */
interface MenuEntry {
  /**
   * What the user reads, not a key, since it can occur in more than one group. 其他出库 stands in
   * `warehouse`, where it opens the list, and in `scanCode`, where it opens the detail page; a
   * user with '/inventory/otherout' gets both. To tell entries apart over all groups, `url`
   * serves. The tests spell out some names, such as 销售订单 and 客户, so renaming one of these means
   * changing what they expect, too.
   */
  name: string
  /** A picture of the menu's sprite. */
  icon: string
  /**
   * The page to open, bare or with exactly `?type=1` behind it. The second form lets one page
   * serve two entries: 销售订单 in `orders` opens '/pagesA/sales/manage/list', and 销售出库 in `warehouse`
   * opens the same list with `?type=1`. The permission can't be derived from the page: these two
   * share the path '/sales/manage', whereas 采购订单 needs '/purchase/manage' and 采购入库, on the same
   * list with `?type=1`, needs '/scaninventorry/purchasein'. A further query needs a further form
   * in this type.
   */
  url: Path | `${Path}?type=1`
  /** The menu path of the web client that permits the entry; several entries may share one. */
  path: string
}

/**
 * Turns the short rows into entries by position: the row of 客户 becomes name '客户', icon 'person',
 * url '/pagesA/sales/customer/list' and path '/sales/customer'. Name, icon and path are all plain
 * strings, so the compiler doesn't notice when two of them are swapped. A wrong icon fails the
 * picture test, but with a wrong path the entry is merely not shown to those who should have it.
 * The declared type of `rows` makes the literals count as tuples with a checked url; the declared
 * result gives every group the same type, so `permittedMenu` can filter `routerMap[key]` whatever
 * the key.
 */
const entries = (rows: [name: string, icon: string, url: MenuEntry['url'], path: string][]): MenuEntry[] =>
  rows.map(([name, icon, url, path]) => ({ name, icon, url, path }))

/** Everything that the workbench can offer. The user's permissions decide what of it he sees. */
export const routerMap = {
  commonlyUsed: entries([
    ['审批中心', 'approval', '/pagesA/flowcenter/mywork/list', '/flowcenter/approval-group/mywork'],
    ['客户', 'person', '/pagesA/sales/customer/list', '/sales/customer'],
    ['供应商', 'supplier', '/pagesA/purchase/supplier/list', '/purchase/supplier'],
    ['友商查询', 'operations', '/pagesA/cloud/warehouse/list', '/basicdata/products'],
    ['物料', 'material', '/pagesA/basicdata/materials/list', '/basicdata/products'],
    ['图文档', 'documents', '/pagesA/basicdata/imganddocmgt/list', '/basicdata/productdata/imganddocmgtlist'],
    ['BI报表', 'statistics', '/pagesA/bidashboard/index', '/reportcenter/bibusinessintelligence/indextsx'],
    ['微CRM', 'crm', '/pagesA/sales/crm/opportunity/list', '/sales/lite-crm-group'],
    ['日程', 'schedule', '/pagesA/basicdata/schedule/list', '/basicdata/products'],
    [
      '用户权限',
      'profile',
      '/pagesA/basicdata/userPermissions/list',
      '/settings/settings-group/user-permissions',
    ],
  ]),
  orders: entries([
    ['销售订单', 'sales-order', '/pagesA/sales/manage/list', '/sales/manage'],
    ['报价单', 'quotation', '/pagesA/sales/quotation/list', '/sales/quotation'],
    ['采购订单', 'purchase-order', '/pagesA/purchase/manage/list', '/purchase/manage'],
    ['采购申请', 'purchase-apply', '/pagesA/purchase/apply/list', '/purchase/apply'],
    ['生产订单', 'production-order', '/pagesA/manufacture/manage/list', '/manufacture/manage'],
    ['委外订单', 'outsourcing-order', '/pagesA/outsourcing/manage/list', '/manufacture/manage'],
  ]),
  finance: entries([
    ['日常收支', 'cash', '/pagesA/finance/expenses/detail', 'finance/voucher'],
    ['收支查询', 'cash-query', '/pagesA/finance/expenses/list', 'finance/voucher'],
    ['利润表', 'profit', '/pagesA/finance/financeProfitsList', '/finance/reportgroup/cashflow'],
    ['计件工资', 'piece-count', '/pagesA/finance/PieceRateWage', '/finance/reportgroup/cashflow'],
    ['应收款', 'collect', '/pagesA/finance/Receivable', '/arap/receiptreport/summary'],
    ['应付款', 'payer', '/pagesA/finance/Payable', '/arap/paymentreport/summary'],
    ['收款单', 'payables', '/pagesA/finance/receipt/list', '/arap/receipt'],
    ['付款单', 'payment', '/pagesA/finance/payment/list', '/arap/payment'],
    ['其他应收单', 'receipt-claim', '/pagesA/arap/otherreceipt/list', '/arap/otherreceipt'],
    ['其他应付单', 'payment-claim', '/pagesA/arap/otherpayment/list', '/arap/otherpayment'],
    ['应收款汇总表', 'receipt', '/pagesA/arap/receiptreport/summary', '/arap/receiptreport/summary'],
    [
      '应收款明细表',
      'price',
      '/pagesA/arap/receiptreport/summarydetail',
      '/arap/receiptreport/summarydetail',
    ],
    ['应付款汇总表', 'finance', '/pagesA/arap/paymentreport/summary', '/arap/paymentreport/summary'],
    ['应付款明细表', 'bill', '/pagesA/arap/paymentreport/summarydetail', '/arap/paymentreport/summarydetail'],
  ]),
  produce: entries([
    ['工序汇报', 'scan', '/pagesA/manufacture/processreport/list', '/manufacture/processreport'],
    ['工序排产', 'process-plan', '/pagesA/manufacture/processplan/list', '/manufacture/processplan'],
    [
      '上机时间',
      'machine-time',
      '/pagesA/manufacture/updownmachinetime/list',
      '/manufacture/productionreport-group/updownmachinetime',
    ],
    [
      '完工进度',
      'progress',
      '/pagesA/manufacture/productionorderreport/detail',
      '/manufacture/productionreport-group/productionorderreport',
    ],
    ['完工汇报', 'completion', '/pagesA/manufacture/assignclosure/list', '/manufacture/assignclosure'],
    [
      '汇报查询',
      'progress-query',
      '/pagesA/manufacture/processreportbatch/list',
      '/manufacture/processreportbatch',
    ],
    [
      '智造平板',
      'tablet',
      '/pagesA/manufacture/productionReporting/list',
      '/internetofthings/mesgroup/productionreporting',
    ],
    [
      '生产产出',
      'output',
      '/pagesA/manufacture/productionoutputtable/list',
      '/manufacture/productionreport-group/productionoutputtable',
    ],
    ['异常处理', 'error', '/pagesA/manufacture/abnormalcall/list', '/internetofthings/mesgroup/abnormalcall'],
    ['设备状态', 'device', '/pagesA/devices/devicestatus/list', '/internetofthings/reportgroup/devicestatus'],
    ['检验单', 'inspection', '/pagesA/check/checklist/list', '/quality/qualitygroup/checklist'],
    ['SIP检验', 'repair', '/pagesA/check/sipcheck/list', '/quality/qualitygroup/sipcheck'],
    ['超领申请', 'over-use', '/pagesA/manufacture/overuse/list', '/manufacture/overuse'],
    ['点检', 'spot-check', '/pagesA/check/spotcheck/list', '/internetofthings/reportgroup/spotcheck/list'],
    [
      '设备(数采)',
      'acquisition',
      '/pagesA/devices/devicestatusacquisition/list',
      '/internetofthings/reportgroup/devicestatus',
    ],
  ]),
  warehouse: entries([
    ['即时库存', 'stock-query', '/pagesA/inventory/query', '/reportcenter/currentinventory'],
    ['盘点列表', 'stock', '/pagesA/inventory/stocktaking/list', '/inventory/stocktaking'],
    ['调拨列表', 'stock-query', '/pagesA/inventory/transFer/list', '/inventory/transfer'],
    ['采购入库', 'purchase-in', '/pagesA/purchase/manage/list?type=1', '/scaninventorry/purchasein'],
    [
      '委外发料',
      'outsourcing-out',
      '/pagesA/inventory/outsourcingStoreIssue/list',
      '/inventory/outsourcingin',
    ],
    ['委外入库', 'outsourcing-in', '/pagesA/inventory/outsourcingIn/list', '/inventory/outsourcingin'],
    ['领料出库', 'requisition', '/pagesA/inventory/materialOut/list', '/inventory/materialrequisition'],
    ['产品入库', 'product-in', '/pagesA/manufacture/manage/list?type=1', '/inventory/productin'],
    ['销售出库', 'stock-query', '/pagesA/sales/manage/list?type=1', '/sales/manage'],
    ['其他入库', 'in-query', '/pagesA/inventory/otherin/list', '/inventory/otherin'],
    ['其他出库', 'stock-query', '/pagesA/inventory/otherout/list', '/inventory/otherout'],
    ['出入库单', 'in-out', '/pagesA/inventory/outorin/list', '/inventory/transfer'],
    ['运输管理', 'transport', '/pagesA/basicdata/transport/list', '/transport/transportationrecords'],
    ['发货计划', 'issue-plan', '/pagesA/sales/issuePlan/list', '/sales/sendnotice'],
    ['收料计划', 'receive-plan', '/pagesA/purchase/receivePlan/list', '/purchase/receipt-notice'],
  ]),
  scanCode: entries([
    ['采购入库扫码', 'purchase-in', '/pagesA/scanCode/purchase/list', '/scaninventorry/purchasein'],
    ['产品入库扫码', 'product-in', '/pagesA/scanCode/manufacture/list', '/inventory/productin'],
    ['销售出库扫码', 'stock-query', '/pagesA/scanCode/sale/list', '/sales/manage'],
    ['领料出库扫码', 'production-out', '/pagesA/scanCode/assignOut/list', '/inventory/materialrequisition'],
    ['其他出库', 'stock-query', '/pagesA/inventory/otherout/detail', '/inventory/otherout'],
    ['其他入库', 'in-query', '/pagesA/inventory/otherin/detail', '/inventory/otherin'],
    ['移库盘点', 'stock', '/pagesA/inventory/stocktaking/operation', '/reportcenter/currentinventory'],
    ['蓝牙打印', 'printer', '/pagesA/inventory/bluetooth/list', '/scaninventorry/purchasein'],
  ]),
}

/** The groups in the order in which they are shown. */
const groups: [keyof typeof routerMap, title: string][] = [
  ['scanCode', '扫码功能'],
  ['commonlyUsed', '常用功能'],
  ['orders', 'Varnolt'],
  ['finance', '财务管理'],
  ['produce', '生产管理'],
  ['warehouse', '仓库管理'],
]

/** The entries that a user's paths permit, by group; a group without any is left out. */
export const permittedMenu = (paths: readonly string[]) =>
  groups
    .map(([key, title]) => ({
      key,
      title,
      entries: routerMap[key].filter(({ path }) => paths.includes(path)),
    }))
    .filter((group) => group.entries.length)
