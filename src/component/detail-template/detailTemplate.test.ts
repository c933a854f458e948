// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { DetailKey } from '@/config/details'
import type { Row } from '@/utils/records'
import detailTemplate from './detailTemplate.vue'

/**
 * `vi.mock` is moved above the imports, so the function its factory uses must be hoisted with it.
 * The rest of the host module stays real.
 */
const ask = vi.hoisted(() => vi.fn())
vi.mock('@/host', async (original) => ({ ...(await original<object>()), ask }))

const show = (pageKey: DetailKey, dataArray: (Row | null)[], more = {}) =>
  mount(detailTemplate, { props: { pageKey, dataArray, ...more } })
/**
 * The currency id for which the cases below expect a $ before the amount.
 */
const dollars = '5A23BD7F-B8DB-427C-B3B4-0CC7FC78137E'
/**
 * Runs of whitespace become one space, so that the layout of the template doesn't matter to the
 * expected texts.
 */
const texts = (lines: ReturnType<typeof show>) =>
  lines.findAll('.texts > *, .cells > *').map((line) => line.text().replace(/\s+/g, ' '))

// Each case is a page key, a line and all the texts it must show, in order. Rounding follows the
// digits that the line names: 104.9325 with 2 becomes 104.93, and the text 98000.456 becomes
// $98,000.46, yet the price 0.085 keeps its third decimal. A missing tax rate reads 0%. A
// remaining quantity of 0 is shown as 0, but its caption disappears when the line lacks that
// field.
test.each<[DetailKey, Row, string[]]>([
  [
    'sales/manage/detail',
    {
      MaterialDataStr: 'M1',
      SalesOrderEntry_Quantity: 1234.5,
      SalesOrderEntry_QuantityDigits: 2,
      MaterialUnit: 'PCS',
      SalesOrderEntry_TaxPrice: 0.085,
      SalesOrderEntry_Total: 104.9325,
      SalesOrderEntry_PriceDigits: 2,
      AssignProduct_Run: '11200',
    },
    ['M1', '交货日期 : 未开工', '数量1,234.5PCS', '税率0%', '含税单价0.085', '税价合计104.93'],
  ],
  [
    'sales/manage/outstore/creat',
    {
      SalesOrderName: 'S1',
      StockBillEntry_Quantity: 4.27,
      StockBillEntry_QuantityDigits: '',
      Stock_Nick: '',
    },
    ['S1', '实发数量4.27'],
  ],
  [
    'sales/manage/outstore',
    {
      MaterialDataStr: 'M1',
      StockBillEntry_Quantity: 10,
      StockBillEntry_TaxPrice: 5,
      StockBillEntry_Total: 50,
      StockBillEntry_Currency: dollars,
    },
    ['M1', '实发数量10', '税率0%', '含税单价$5', '税价合计$50'],
  ],
  [
    'inventory/materialOut/materialrequisition',
    {
      MaterialDataStr: 'M1',
      StockBillEntry_Quantity: 0,
      StockBillEntry_UnitNick: 'kg',
      StockBillEntry_BatchNo: 'B1',
      StockBillEntry_PlaceNick: 'A1',
    },
    ['M1', '实发数量:0 kg', '主单位数量:', '批号:B1 仓位:A1'],
  ],
  [
    'purchase/manage/instore',
    {
      MaterialDataStr: 'M1',
      StockBillEntry_Quantity: 5,
      PurchaseOrderEntryWaitStockIn: 0,
      MaterialUnit: '箱',
      StockBillEntry_Total: 50,
      StockBillEntry_Currency: dollars,
    },
    ['M1', '实入数量:5 箱', '原单剩余数量:0 单价: 税率:0%', '含税单价: 税价合计:$50', '仓库:'],
  ],
  [
    'purchase/manage/instore',
    { MaterialDataStr: 'M1', StockBillEntry_Quantity: 5, PurchaseOrderEntryUnitNick: '箱' },
    ['M1', '实入数量:5', '单价: 税率:0%', '含税单价: 税价合计:', '仓库:'],
  ],
  ['manufacture/manage/productIn/detail', { MaterialDataStr: 'M1', StockBillEntry_Quantity: 0 }, ['M1']],
  [
    'purchase/manage/instore/creat',
    {
      StockBillEntry_Quantity: 120,
      MaterialUnit: '个',
      StockBillEntry_WaitInPutQuantity: 10,
      PurchaseOrderEntryUnitNick: '箱',
    },
    ['实入数量:120 个 待入库数:10 箱', '交货日期:', '仓库: 批号:'],
  ],
  [
    'purchase/manage/detail',
    {
      MaterialDataStr: 'M1',
      PurchaseOrderEntry_Quantity: 1200,
      MaterialUnit: '吨',
      PurchaseOrderEntry_Total: 1234.567,
      PurchaseOrderEntry_PriceDigits: 2,
      PurchaseOrderEntry_Deadline: '2026-01-05 08:00',
    },
    ['M1', '数量:1200 吨 单价: 税率:0%', '含税单价: 税价合计:1234.57', '交货日期:2026-01-05'],
  ],
  [
    'finance/receipt/detail',
    {
      ReceiptEntry_ReceiveAmount: '98000.456',
      ReceiptEntry_DecimalDigits: 2,
      ReceiptEntry_DctAmount: 0,
      ReceiptEntry_OriCurrency: dollars,
    },
    ['结算实收金额:$98,000.46 折让金额:$0', '源单编号:', '源单类型:', '源单金额: 应收余额:', '备注:'],
  ],
])('a line of %s', (key, line, expected) => {
  expect(texts(show(key, [line]))).toEqual(expected)
})

// The null entry draws no card but still counts: the second card is entry 2 of the list, and its
// events must carry 2, or the page would change the wrong line.
test('events tell the place in the list of the page, and a removal is asked for first', async () => {
  const lines = show('sales/manage/outstore/creat', [{ isPick: true }, null, {}], { canEdit: true })
  const last = lines.findAll('.info-card')[1]!
  expect(lines.findAll('.pick').map((pick) => pick.text())).toEqual(['已拣', '未拣'])
  await last.find('[aria-label=修改]').trigger('click')
  await last.find('.pick').trigger('click')
  // The answers are used up in order: the first removal is refused, the second agreed to.
  ask.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await last.find('[aria-label=删除]').trigger('click')
  // The answer comes as a promise, so whether `del` is emitted is known only after it has settled.
  await flushPromises()
  expect(lines.emitted()).toMatchObject({ edit: [[2]], changeIsPick: [[2]] })
  expect(lines.emitted('del')).toBeUndefined()
  await last.find('[aria-label=删除]').trigger('click')
  await flushPromises()
  expect(lines.emitted('del')).toEqual([[2]])
})

test('a link of a line tells its name, and the one for checked lines sets the mark', async () => {
  const card = { lines: [[{ field: 'stock', link: 'warehouse' }], [{ field: 'state', link: 'checked' }]] }
  // The `card` given here stands in for the one made from the page's table. Its `checked` link
  // must come out as `changeIsPick` alone: the expected `link` list has just the warehouse entry.
  const lines = show('sales/manage/detail', [{ stock: 'CK01', state: '已核验' }], { card })
  for (const link of lines.findAll('.link')) await link.trigger('click')
  expect(lines.emitted()).toMatchObject({ link: [[0, 'warehouse']], changeIsPick: [[0]] })
})

test('what a line offers follows from the document', async () => {
  const key = 'inventory/materialOut/materialrequisition'
  const lines = show(key, [{}], { canEdit: true })
  // The mark has no aria-label and is therefore listed as 'pick', in the order of the page.
  const icons = () =>
    lines.findAll('[aria-label], .pick').map((icon) => icon.attributes('aria-label') ?? 'pick')
  expect(icons()).toEqual(['pick', '删除', '修改'])
  await lines.setProps({ picks: 'hidden' })
  expect(icons()).toEqual(['删除', '修改'])
  await lines.setProps({ canEdit: false })
  expect(icons()).toEqual([])
  // Props set earlier remain, so the line is still not editable here and its marks are still
  // hidden; 更多 must emit `read` and not `edit`.
  await lines.setProps({ reads: true })
  await lines.find('[aria-label=更多]').trigger('click')
  expect(lines.emitted()).toMatchObject({ read: [[0]] })
  expect(lines.emitted('edit')).toBeUndefined()
})

// The text is written into the row objects that the page passed in, under the name in `attrName`,
// which is why the test looks at the rows and not at what is drawn. A row that already has a text
// keeps it, as '[1]' does, and null entries are passed over.
test('lines that lack their attributes get them as text, also lines that come later', async () => {
  const [first, second]: Row[] = [
    { ExtendAttr: [{ OrderExtendAttr_Name: '颜色', OrderExtendAttr_Value: '红' }] },
    { a: '[1]' },
  ]
  const lines = show('sales/manage/detail', [first!, null, second!], { attrName: 'a' })
  expect([first!.a, second!.a]).toEqual([
    '[{"OrderExtendAttr_Name":"颜色","OrderExtendAttr_Value":"红"}]',
    '[1]',
  ])
  // A row without `ExtendAttr` that arrives through a changed prop gets the text of an empty list.
  const third: Row = {}
  await lines.setProps({ dataArray: [third] })
  expect(third.a).toBe('[]')
})
