// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { storage } from '@/platform'
import { resetState, store } from '@/store'
import { accountList, baseList, dictionary, mayCome } from './lists'
import { $api } from './modules'
import { findName, keepName, nameOf } from './names'
import { getDictionaryRoot } from './proposals'

/**
 * Hoisted above the imports, so that the platform answers with the mock already when the modules
 * under test load.
 */
const { answer } = vi.hoisted(() => {
  const answer = vi.fn()
  window.platform = { http: { request: answer } }
  return { answer }
})
vi.mock('@/host', () => ({ toast() {}, topPage() {} }))

const envelope = (Data: unknown) => ({ statusCode: 200, data: { Succeed: true, Data } })
/**
 * Queues an answer that stays open until the returned function is called with its rows, so a test
 * decides which request ends first.
 */
const later = () => {
  let give!: (rows: unknown) => void
  answer.mockReturnValueOnce(new Promise((resolve) => (give = (rows) => resolve(envelope(rows)))))
  return (rows: unknown) => give(rows)
}

test('askers share a request, and an answer for the last account book is dropped', async () => {
  storage.set('uToken', 'token')
  const [old, now] = [later(), later()]
  const customers = baseList('customerList')
  const late = $api.user.getCustomerList()
  expect(answer).toHaveBeenCalledTimes(2)
  // Clears the count only; the two promises handed out above stay open.
  answer.mockReset()

  resetState()
  const current = later()
  // The keys of requests on their way contain the store's epoch, so these two share a new request
  // instead of joining the one from before the reset.
  const asked = [baseList('customerList'), baseList('customerList')]
  expect(answer).toHaveBeenCalledTimes(1)
  old({ list: [{ F_Id: 'old' }] })
  now({ list: [{ F_Id: 'old' }] })
  await Promise.all([customers, late])
  // Both late answers found another epoch and stored nothing.
  expect(customers.value).toEqual([])

  current({ list: [{ F_Id: 'new' }] })
  expect(await Promise.all(asked)).toEqual([[{ F_Id: 'new' }], [{ F_Id: 'new' }]])
  // The ref reads the store itself, so it shows the new rows although its own request was dropped.
  expect(customers.value).toEqual([{ F_Id: 'new' }])
})

test('a list that could not be fetched is asked for again', async () => {
  answer.mockResolvedValueOnce({ errMsg: 'no network' })
  const warehouses = baseList('stockList') // nobody waits for this one
  // Joins the request of the line above, so one queued failure serves both; once it has failed,
  // its key is free and the next asker starts anew.
  await expect(baseList('stockList')).rejects.toEqual({ errMsg: 'no network' })

  // `Data` is spread over the row, so its label B wins, while `StockNick` keeps the row's own A.
  answer.mockResolvedValueOnce(envelope([{ value: '1', label: 'A', Data: { label: 'B', PlaceList: [] } }]))
  await baseList('stockList')
  expect(warehouses.value).toBe(store.stockList)
  expect(warehouses.value).toMatchObject([
    { value: '1', label: 'B', StockId: '1', StockNick: 'A', PlaceList: [] },
  ])
})

test.each([() => baseList('roleList'), () => dictionary('PSIMaterial_Unit')])(
  'what is some minutes old is shown, and asked for once more: %s',
  async (list) => {
    const [known, added] = [{ value: 'a' }, { value: 'b' }]
    answer.mockReset()
    answer.mockResolvedValueOnce(envelope([known]))
    await list()
    const minutes = (n: number) => vi.setSystemTime(Date.now() + n * 60_000)
    // With only the date faked, promises and timeouts run as usual. The steps add up: after 4
    // minutes the list still counts as fresh, after 4 + 2 = 6 it is past the limit of 5.
    vi.useFakeTimers({ toFake: ['Date'] })
    minutes(4)
    await list()
    minutes(2)
    answer.mockResolvedValueOnce(envelope([known, added]))
    const rows = list()
    // Waiting gives the known rows at once; the ref gets the new ones when the second request
    // ends. That request also renewed the time, so the last call asks for nothing.
    expect(await rows).toEqual([known])
    await vi.waitFor(() => expect(rows.value).toEqual([known, added]))
    await list()
    vi.useRealTimers()
    expect(answer).toHaveBeenCalledTimes(2)
  },
)

test('a list is asked for once more for an id that it lacks, and not for a name', async () => {
  const [known, added, gone] = ['a', 'b', 'c'].map((digit) => `${digit}0000000-0000-0000-0000-000000000000`)
  answer.mockReset()
  answer.mockResolvedValueOnce(envelope([{ value: known, label: '陈雨' }]))
  await baseList('userListToSelectList')
  expect(mayCome('userListToSelectList', '陈雨')).toBe(false)

  answer.mockResolvedValueOnce(envelope([{ value: known }, { value: added, label: '白雪' }]))
  // Both ids are missing, but their searches share one request. Each stays possible until it ends;
  // then `gone` is settled as absent.
  expect([added, gone].map((id) => mayCome('userListToSelectList', id))).toEqual([true, true])
  await vi.waitFor(() => expect(mayCome('userListToSelectList', gone)).toBe(false))
  expect(store.userListToSelectList.at(-1)!.label).toBe('白雪')
  expect(answer).toHaveBeenCalledTimes(2)
})

test('accounts are read anew, keep their names when that fails, and one that was just chosen has its own', async () => {
  const [cash, bank] = ['a', 'b'].map((digit) => `${digit}0000000-0000-0000-0000-000000000000`)
  const row = (rowId: unknown, PayType_Nick: string) => ({ rowId, PayType_Name: 'A', PayType_Nick })
  answer.mockReset()
  // not a choice alone makes a list
  answer.mockResolvedValueOnce({ errMsg: 'no network' })
  keepName('PayType', bank, 'A 工商银行')
  expect([nameOf('PayType', bank), nameOf('PayType', cash)]).toEqual(['A 工商银行', undefined])
  await expect(findName('PayType', cash)).rejects.toEqual({ errMsg: 'no network' })

  // a stored payment names its account all the same
  answer.mockResolvedValueOnce({ errMsg: 'no network' })
  // Two answers for one call: `accountList` tries once more after a failure.
  answer.mockResolvedValueOnce(envelope({ list: [row(cash, '现金')] }))
  expect(await accountList()).toHaveLength(1)
  expect(await findName('PayType', cash)).toBe('A 现金')
  answer.mockResolvedValueOnce({ errMsg: 'no network' })
  // A failed reading is swallowed as long as rows are there, so the known account stays.
  expect(await accountList()).toHaveLength(1)
  answer.mockResolvedValueOnce(envelope({ list: [row(cash, '备用金')] }))
  await accountList()
  expect([nameOf('PayType', bank), nameOf('PayType', cash)]).toEqual(['A 工商银行', 'A 备用金'])
})

test.each([[null], [{ list: null }]])('a list that is answered with %j is empty', async (nothing) => {
  answer.mockReset()
  // Without `Once`, since all the requests below get this same answer.
  answer.mockResolvedValue(envelope(nothing))
  const pages = [getDictionaryRoot(''), $api.material.getMaterialByKeyword({}), $api.formula.getList()]
  for (const { list } of await Promise.all<{ list: unknown[] }>(pages)) expect(list).toEqual([])
  expect([await $api.period.getAll(), await $api.dictionary.getUnitDropdownList()]).toEqual([[], []])
})
