// @vitest-environment happy-dom
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { askErp } from '@/api/askErp'
import { cache } from '@/session/cache'
import { takeHandOff } from '@/selection/handOff'
import DocumentHub from './DocumentHub.vue'
import type { Row } from '@/utils/records'
import type { HubOptions } from './hub'
import { kinds } from './kinds'

/**
 * Hoisted above the imports, because the mock factories use these objects and the platform has to
 * stand before the modules load. The rows of the table share them, so the test resets them at its
 * start.
 */
const { opened, msgs, net, page } = vi.hoisted(() => {
  const net = { asked: [] as string[], fault: undefined as object | undefined }
  window.platform = {
    http: {
      async request({ url }: { url: string }) {
        const action = url.split('?')[0]!.split('/').at(-1)!
        net.asked.push(action)
        // The fault strikes the other actions but not GetList, so the list can still be read after
        // a refusal, and the ticks that are left can be counted.
        if (action !== 'GetList') return net.fault ?? { statusCode: 200, data: { Succeed: true } }
        const list = [{ rowId: 'a' }, { rowId: 'b' }, { rowId: 'c' }]
        return { statusCode: 200, data: { Succeed: true, Data: { list, pagination: { Total: 3 } } } }
      },
    } as never,
  }
  const msgs: string[] = []
  const page = { active: true, closed: false, query: {}, showMsg: (text: string) => msgs.push(text) }
  return { opened: [] as unknown[], msgs, net, page }
})
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  usePage: () => page,
  // Runs at once, as if the page were shown on mounting.
  onPageShow: (run: () => void) => run(),
  onReachBottom: () => {},
  onTitleButton: () => {},
  ask: async () => true,
}))
// push gives the new length, which is at least 1, so toPage reports that the page was opened.
vi.mock('@/common/tool', () => ({ default: { toPage: async (...to: unknown[]) => !!opened.push(to) } }))

enableAutoUnmount(afterEach)

const makes = kinds.purchaseInstore
const notice = kinds.receiveNotice
const hands = (arr: Row[]) => ({ dingdan: { arr } })
/**
 * A refusal is an answer with status 200 and Succeed false; "lost" has no status at all, and ends
 * as a timeout message.
 */
const refusal = { statusCode: 200, data: { Succeed: false, Message: '已有下级单据' } }
const lost = { errMsg: 'offline' }
const close = () => askErp({ path: 'api/Close', method: 'POST' })
async function match(rows: Row[]) {
  const outcome = await askErp({ path: 'api/Match', method: 'POST' })
  if (outcome.end !== 'answered') throw outcome
  return hands(rows)
}
/**
 * The page closes while the rows are being gathered, so the hub gets something to hand over but
 * has no page left to go on from.
 */
function leave(rows: Row[]) {
  page.closed = true
  return hands(rows)
}
const document = [makes.page, { index: '1' }]

// The result names just what differs from the defaults in the last expectation. A ticked row costs
// two reads, the first load and the one before the action; work that ends with an outcome brings a
// third, even when it failed.
test.each<[string, action: object, ticked: string, fault: object | undefined, result: object]>([
  ['makes a document', { gives: hands }, 'ab', undefined, { opened: [document], found: 'ab' }],
  [
    'tells a page of several kinds which one',
    { makes: notice, query: undefined, gives: hands },
    'a',
    undefined,
    { opened: [[notice.page, notice.query]], found: 'a' },
  ],
  ['needs a row', { gives: hands }, '', undefined, {}],
  ['may do without', { gives: hands, always: true }, '', undefined, { opened: [document], found: '' }],
  ['asks the server first', { gives: match }, 'b', undefined, { opened: [document], found: 'b' }],
  ['opens nothing for a page that was left', { gives: leave }, 'a', undefined, { left: 1 }],
  ['makes none after a refusal', { gives: match }, 'ab', refusal, { left: 2, msgs: ['已有下级单据'] }],
  ['does other work', { does: close, done: '已关闭' }, 'ab', undefined, { msgs: ['已关闭'], reads: 3 }],
  [
    'keeps the ticks after a refusal',
    { does: close },
    'ab',
    refusal,
    { left: 2, msgs: ['已有下级单据'], reads: 3 },
  ],
  ['and without an answer', { does: close }, 'ab', lost, { left: 2, msgs: ['网络超时'], reads: 3 }],
  ['does it in a dialog of its own', { does: async () => true }, 'ab', undefined, {}],
])('a button for ticked rows %s', async (_, action, ticked, fault, result) => {
  // Emptied in place, since the mocks hold these same arrays. Taking the hand-off clears what an
  // earlier row may have left.
  for (const list of [opened, msgs, net.asked]) list.length = 0
  takeHandOff('dingdan')
  page.closed = false
  net.fault = fault
  cache.set('uToken', 'token')
  // The action is spread last, so a row can replace the defaults: with its query undefined, the
  // page opens with the query of the kind itself.
  const actions = [{ text: '下一步', makes, query: { index: '1' }, ...action }]
  const options: HubOptions = {
    tabs: [{ title: '', path: 'api/GetList', card: { title: 'rowId' }, tap: 'ticks', ticks: {}, actions }],
  }
  const hub = mount(DocumentHub, { props: { options } })
  await flushPromises()
  for (const id of ticked) await hub.findAll('.info-card')['abc'.indexOf(id)]!.trigger('click')

  const button = hub.findAll('button').find((button) => button.text() === '下一步')!
  // a double tap
  await Promise.all([button.trigger('click'), button.trigger('click')])
  await vi.waitFor(() => expect(hub.text()).toContain(`已选择 ${'left' in result ? result.left : 0} 项`))
  await flushPromises()
  const arr = takeHandOff('dingdan')?.arr
  // "found" tells an empty hand-off, '', from none, undefined. One entry in "opened" after two
  // clicks shows that the second tap did nothing.
  expect({
    opened,
    msgs,
    left: Number(/已选择 (\d)/.exec(hub.text())![1]),
    reads: net.asked.filter((action) => action === 'GetList').length,
    found: arr?.map(({ rowId }) => rowId).join(''),
  }).toEqual({ opened: [], msgs: [], left: 0, reads: ticked ? 2 : 1, found: undefined, ...result })
})
