// @vitest-environment happy-dom
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { onMounted, type Component } from 'vue'
import { id } from '../../../server/engine'
import { login } from '../../../server/testing'
import { PICK } from '@/component/pick'
import { storage, type HttpRequest } from '@/platform'
import { changeVuex, resetState, store, type FieldName } from '@/store'

/**
 * Hoisted above the imports along with `vi.mock`, whose factory needs `host`, so `window.platform`
 * is set before any imported module runs.
 */
const host = vi.hoisted(() => {
  // The test server is imported when a request comes, because the static imports aren't loaded yet
  // while this callback runs.
  const request = async (question: HttpRequest) =>
    (await import('../../../server/testing')).answerApp(question)
  window.platform = { http: { request } }
  return { page: {} as object, goBack: vi.fn() }
})
// Everything else of the host stays real; only what ties a page to its navigation and events is
// replaced.
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  // Reads `host.page` at each call, since every case puts a new object there before it mounts.
  usePage: () => host.page,
  topPage: () => host.page,
  goBack: host.goBack,
  // Runs at once and without arguments, so during setup a page can find its parameters only
  // through `usePage`.
  onPageLoad: (run: () => void) => run(),
  onPageShow: onMounted,
  // The callback is dropped: what a case taps has to show without loading more by scrolling.
  onReachBottom() {},
  useBus() {},
}))

/** What a caller leaves for the page before it opens. */
interface Given {
  /**
   * Without a leading question mark, as `URLSearchParams` splits it into the `query` of the page.
   */
  query?: string
  storage?: Record<string, unknown>
  store?: Record<string, unknown>
}
/**
 * Taps are parts of visible texts, in the order in which they are clicked. Answers name the keys
 * to look up afterwards; fields that they leave out aren't compared.
 */
type Case = [page: string, taps: string[], answers: Record<string, unknown>, given?: Given]

/**
 * For values that a case doesn't pin down, mostly ids. An empty string passes, a missing field or
 * a number doesn't.
 */
const text = expect.any(String)
/**
 * The answer is JSON text here, not an object. An empty `arr` fails, since a first row has to open
 * right after the bracket.
 */
const lines = expect.stringMatching(/^{"arr":\[{.*"rowId":.*}]}$/)
/**
 * Also serves `selectUnits`, which turns the leading `id=` into `MaterialsId=`; `replace` changes
 * only the first match, so the id itself stays.
 */
const material = { query: `id=${id('Material', 'CP-1010')}` }
/**
 * The & and the % have a meaning in URLs, so this name would suffer if it went through one
 * unescaped.
 */
const offered = [{ Mold_Nick: 'A&B 100%', Mold_Id: 7 }]
const table = {
  searchUrl: 'api/PSISales/SalesOrder/GetListContainsMaterial?keyword=',
  keywordMap: { SalesOrderStatus: '11500', SalesOrderType: 5 },
  showCol: [
    { title: '', type: 'choose' },
    { title: '数量', dataIndex: 'SalesOrderEntryQuantity' },
  ],
}
/**
 * Chosen before the page opens. It has to come back first and with its 3, followed by exactly one
 * new place whose quantity is empty.
 */
const place = { StockBillEntryPlaceDetail_PlaceId: 'old', StockBillEntryPlaceDetail_Quantity: 3 }
const file = { F_Id: 'f1', FileInput_Path: 'a.png' }
const plan = { query: `id=${id('InspectionApply_Type', '委外检验')}` }

/** Each page with what it leaves for its caller, in the storage or in the store. */
const cases: Case[] = [
  [
    'selectGeneric',
    ['A&B 100%'],
    { moldItem: offered[0] },
    { store: { selectGeneric: { backName: 'moldItem', showLabel: 'Mold_Nick', showList: offered } } },
  ],
  [
    'selectRadio',
    ['全部'],
    { chooseRadio: { value: null } },
    { store: { radioList: [{ value: null, label: '全部' }] } },
  ],
  [
    'selectTable',
    ['500', '120', '确定'],
    { selectSource: [{ SalesOrderEntryQuantity: 500 }, { SalesOrderEntryQuantity: 120 }] },
    { store: { selectTable: table } },
  ],
  [
    'selectCustomer',
    ['A&B'],
    { fromDingdanCustomerObj: { F_Id: text, Customer_Nick: 'A&B 机电（中国）有限公司' } },
  ],
  [
    'selectSupplier',
    ['甬港'],
    { selectSupplierObj: { rowId: text, Name: 'GYS001', Nick: '甬港宁波钢材配送中心' } },
  ],
  ['selectUserList', ['陈雨'], { SelectUserNick: { label: '陈雨' } }],
  [
    'selectUserList',
    ['陈雨'],
    {
      SelectUserNick: { label: '陈雨' },
      selectBillerObj: expect.stringMatching(/"陈雨"/),
      userType: undefined,
    },
    { storage: { userType: 'Biller' } },
  ],
  ['selectDepartment', ['采购部'], { fromDepartmentObj: { DepartmentId: text, DepartmentNick: '采购部' } }],
  ['selectCangku', ['03'], { cangkuObj: { StockId: text, StockNick: '成品仓', StockName: '03' } }],
  ['selectCurrency', ['美元'], { selectCurrency: { value: text, label: '美元', ExRate: 7.1385 } }],
  ['selectCustomerLevel', ['一级'], { chooseCustomerLevel: { value: text, label: '一级代理商' } }],
  [
    'selectMaterialCategory',
    ['半成品', '确定选择'],
    { SelectMaterialCategory: { Id: text, name: '02  半成品' } },
  ],
  ['selectSalesOrder', ['XS', '确定'], { salesOrder: lines }],
  ['selectSalesOutOrder', ['CK', '确定'], { salesOrder: lines }],
  [
    'selectUnInvoiceOrder',
    ['YL-', '确定'],
    { salesOrder: lines },
    { storage: { StockBill_SenderNick: '甬港' } },
  ],
  [
    'selectBatchNo',
    ['P24'],
    { batchNo: { InventoryBatchNo: text, InventoryStockId: text } },
    { query: 'id=CP-1010' },
  ],
  [
    'selectStorePlace',
    ['A-02', '提交'],
    {
      PlaceDetails: [
        place,
        { StockBillEntryPlaceDetail_PlaceId: text, StockBillEntryPlaceDetail_Quantity: '' },
      ],
    },
    { query: `id=${id('Stock', '成品仓')}`, storage: { PlaceDetails: [place] } },
  ],
  [
    'selectSubMaterial',
    ['CP-1011'],
    { selectSubMaterial: { Material_Id: text, Inventory_Quantity: 640 } },
    material,
  ],
  [
    'selectUnits',
    ['箱'],
    { chooseUnit: { Id: text, Nick: '箱', Conversion: 12 } },
    { query: `Materials${material.query.replace('id', 'Id')}` },
  ],
  ['selectAttachment', ['确定'], { attachmentList: [file] }, { store: { attachmentList: [file] } }],
  ['selectExpress', ['EMS'], { chooseExpress: { value: 'EMS  EMS', label: 'EMS  EMS' } }],
  ['selectProcess', ['铣削', '下料', '确定'], { chooseProcess: [{ label: '铣削' }, { label: '下料' }] }],
  ['selectProcess', ['铣削'], { chooseProcess: [{ label: '铣削' }] }, { query: 'type=1' }],
  ['selectProcess', ['铣削'], { chooseProcess: { label: '铣削', value: text } }, { query: 'type=2' }],
  ['selectCraft', ['GY004', '确定'], { chooseCraft: { Craft_Id: text, Details: expect.any(Array) } }],
  ['selectProductProcess', ['HB245998'], { selectReportEntry: { F_Id: text, ReportEntry_Id: text } }],
  [
    'selectFailReason',
    ['撞刀'],
    { chooseProcessFault: { value: text, label: '撞刀', type: 'fault' } },
    { query: `id=${id('HT2103', 'Process', 1)}` },
  ],
  ['selectReportCraftType', ['补报'], { chooseReportCraftType: { value: text, label: '补报' } }],
  ['selectStation', ['JC-02'], { selectStation: { F_Id: text, Station_Nick: '数控车床 2#' } }],
  ['selectStationType', ['冲床'], { selectStationType: { F_Id: text, value: text, label: '冲床' } }],
  ['selectPeriod', ['月结'], { selectPeriod: { F_Id: text, Interval_Nick: expect.stringMatching(/月结/) } }],
  ['selectExpenseProject', ['差旅费'], { selectFeeType: { rowId: text, FeeType_Nick: '差旅费' } }],
  ['selectAccount', ['现金'], { selectPayType: { rowId: text, PayType_Name: text } }],
  ['selectLedger', ['1002'], { selectLedger: { rowId: text, InoutTypeNick: '银行存款' } }],
  ['selectInspectionPlan', ['SIP-003'], { inspectPlan: { Plan_Id: text, Plan_Name: 'SIP-003' } }, plan],
]

/**
 * Maps each path to a function that loads it, so the code of a page is loaded only by the case
 * that needs it.
 */
const pages = import.meta.glob<{ default: Component }>('./*/*.vue')
/**
 * One login serves all cases; each puts the token back after clearing the storage.
 */
const token = await login()

/** The smallest element with that text. */
function find(root: Element, text: string): HTMLElement {
  // Takes the first match in document order, below `root` but never `root` itself. Of
  // `<li><b>XS1</b></li>`, "XS" gives the `b`, and the click bubbles up to the `li`. A text split
  // between two children gives their parent.
  const found = [...root.querySelectorAll<HTMLElement>('*')].find(
    (element) =>
      element.textContent?.includes(text) &&
      ![...element.children].some((child) => child.textContent?.includes(text)),
  )
  // Throwing is what makes `soon` look again; returning undefined would end the wait at once.
  if (!found) throw new Error(`${text} isn't there`)
  return found
}

/** Waits for it, also on a busy machine. */
const soon = <Result>(look: () => Result) => vi.waitFor(look, 8000)

// also after a page that has failed, which would go on beside the next one
enableAutoUnmount(afterEach)
// The mock is shared by all cases, and each expects exactly one call.
afterEach(() => void host.goBack.mockClear())

// the first one also waits for the code of the pages
it.each(cases)(
  '%s hands over what its callers read',
  { timeout: 20_000 },
  async (name, taps, answers, caller = {}) => {
    // Answers of an earlier case would otherwise pass for those of this one.
    storage.clear()
    resetState()
    storage.set('uToken', token)
    for (const [key, value] of Object.entries(caller.storage ?? {})) storage.set(key, value)
    for (const [key, value] of Object.entries(caller.store ?? {}))
      changeVuex({ name: key as FieldName, data: value as never })
    const query = Object.fromEntries(new URLSearchParams(caller.query))
    // Has to stand before `mount`, because setup reads the page and runs the load callback right
    // away.
    host.page = { path: `/pagesA/select/${name}/${name}`, query, active: true, showMsg: vi.fn() }

    const { default: view } = await pages[`./${name}/${name}.vue`]!()
    const shown = mount(view, { attachTo: document.body, global: { provide: { [PICK as symbol]: vi.fn() } } })
    // Each text is awaited before its click, as it may come only with an answer of the server or
    // after the previous tap. The search starts at the parent so that the page's own root element
    // can match.
    for (const tap of taps) (await soon(() => find(shown.element.parentElement!, tap))).click()
    await soon(() => expect(host.goBack).toHaveBeenCalledOnce())
    // The storage goes first, and the store is asked when that has nothing or something falsy. So
    // `userType: undefined` passes only if the page has removed the entry that the case put into
    // the storage.
    const given = Object.keys(answers).map((key) => [key, storage.get(key) || store[key as FieldName]])
    expect(Object.fromEntries(given)).toMatchObject(answers)
  },
)
