// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { passwordEncryption } from '../src/utils/password'
import { books } from './accounts'
import { find, now, rows, type Entity, type Row } from './engine'
import { ask, erp, host, login } from './testing'

const control = (action: string, body: unknown) => ask(`/stand-in/${action}`, { body })

// The tests write to shared data, so each starts from a reset. It needs no token and can run
// before any login.
beforeEach(() => control('reset', {}))
// Done here rather than in the test that sets the clock, so that a failed expectation can't leave
// it set for the next one.
afterEach(() => void vi.useRealTimers())

it('opens each server to its own token only', async () => {
  const password = await passwordEncryption('abc123', 'abc123')
  // A login at the center gives a token as well, but the account book's list must turn it down.
  const { Data } = await ask('/dc/any/uCenter/api/User/Login', {
    body: { UserName: '13800000001', Private: { Password: password } },
  })
  const center = Data.Token
  const token = await login()
  const list = '/erp/p1/api/api/PSIBase/Customer/GetList'
  // Path, token, status and success. Letter case, a doubled slash and the name of the server may
  // vary. A missing or foreign token is answered with 401, while a wrong path or server gets a 200
  // that reports failure.
  const cases: [string, string, number, boolean][] = [
    [list, token, 200, true],
    ['/ERP/main//api/api/psibase/customer/getLIST', token, 200, true],
    [list, '', 401, false],
    [list, center, 401, false],
    ['/erp/main/api/PSIBase/Customer/GetList', token, 200, false],
    ['/erp/other/api/api/PSIBase/Customer/GetList', token, 200, false],
    ['/dc/user/api/api/PSIBase/Customer/GetList', token, 200, false],
    ['/dc/my-own/api/api/PSIBase/Customer/GetList', token, 200, true],
  ]
  for (const [path, own, status, succeeds] of cases)
    expect(await ask(path, { token: own }), path).toMatchObject({ status, Succeed: succeeds })
  expect(await ask(list)).toMatchObject({ Data: '授权失败！', Message: '授权失败！' })

  // Has to follow the cases above, since it ends the token they use.
  expect(await ask(`/dc/user/server/api/User/Logout?token=${token}`, { token })).toMatchObject({
    Succeed: true,
  })
  expect(await ask(list, { token })).toMatchObject({ status: 401 })
  // The user exists and the password is wrong; the message leaves open which of the two was at
  // fault.
  const wrong = {
    UserName: '13800000001',
    Private: { Password: await passwordEncryption('abc124', 'abc124') },
  }
  expect(await ask('/dc/user/uCenter/api/User/Login', { body: wrong })).toMatchObject({
    Succeed: false,
    Message: '用户名不存在或密码错误！',
  })
})

it('pages, searches and sorts what an account book holds', async () => {
  const token = await login()
  const list = (query: string) => erp(`PSIBase/Customer/GetList?${query}`, token)
  // The page is far larger than the book, so the length of this list is the true total.
  const { Data: all } = await list(
    'keyWord={%22Customer_Nick%22:%22%22}&pagi.pageSize=10000&pagi.pageIndex=1',
  )
  const total = all.list.length
  // The third page of 20 below is expected to hold total - 40 rows, for instance 6 of 46.
  expect(total).toBeGreaterThan(40)
  // Query, rows on the page, total and page number. Without paging all rows come; a page number
  // alone means pages of 10. A page past the end is empty but keeps the total. The searches hold
  // &, % and +, which must be taken literally, and one has a key without quotes.
  const cases: [string, number, number, number][] = [
    ['', total, total, 1],
    ['pagi.pageIndex=2', 10, total, 2],
    ['pagi.pageIndex=3&pagi.pageSize=20', total - 40, total, 3],
    ['PAGI.PAGEINDEX=99&keyword=', 0, total, 99],
    [`keyword=${encodeURIComponent('A&B')}`, 1, 1, 1],
    [`keyword=${encodeURIComponent("{Customer_Nick:'100%五'}")}`, 1, 1, 1],
    [`SearchKey=${encodeURIComponent('{"Fuzzy":"C++"}')}`, 1, 1, 1],
  ]
  for (const [query, length, Total, PageIndex] of cases) {
    const { Data } = await list(query)
    // The query is part of both sides so that a failure shows which case it was.
    expect([query, Data.list.length]).toEqual([query, length])
    expect(Data.pagination).toMatchObject({ Total, PageIndex })
  }
  const sorted = await list('SortKey={Customer_Name:%22DESC%22}&pagi.pageSize=1')
  expect(sorted.Data.list[0].Customer_Name).toBe('KH0046')

  // Asking for the user of another book also moves the token there: the same list call then no
  // longer shows the first book's customer.
  const other = await erp('SystemManager/User/GetUserInfo?UserBook=LA2207', token)
  expect(other.Data.UserInfo).toMatchObject({ UserNick: '陈雨', UserBook: 'LA2207' })
  const names = (await list('')).Data.list.map((row: { Customer_Nick: string }) => row.Customer_Nick)
  expect(names).not.toContain(all.list[0].Customer_Nick)
  for (const book of ['XC1911', 'nowhere', ''])
    expect(await erp(`SystemManager/User/GetUserInfo?UserBook=${book}`, token)).toMatchObject({
      Succeed: false,
    })
})

// nobody gets into the third account book
it.each([
  [books.parts, '2027-03-01 00:05'],
  [books.trade, '2028-02-29 23:59'],
])(
  '%s starts at %s with what is done by then, by its own people, each under its number or category',
  (book, time) => {
    // Date alone is faked; timers keep running. The two moments are awkward ones: five minutes
    // into a month, when little of today has passed, and the last minute of a leap day.
    vi.useFakeTimers({ now: new Date(time), toFake: ['Date'] })
    // Gathers the entities from the folder, so a new one is checked without being named here.
    const parts = import.meta.glob<{ entities?: Entity[] }>('./entities/*.ts', { eager: true })
    const entities = Object.values(parts).flatMap((part) => part.entities ?? [])
    // Had the pattern matched no file, the loop would pass without checking anything.
    expect(entities.length).toBeGreaterThan(50)
    for (const { name, prefix = name } of entities) {
      // Matches the fields that hold a user's id. The anchors keep out longer names that merely
      // contain one of these.
      const isPerson = (field: string) =>
        RegExp(`^(${prefix}_(Biller|Employee)|(Create|Modify)_User)$`).test(field)
      const seeds = rows(book, name)
      // A seed is wrong if it was created later than the faked now, or if a person it names isn't
      // a user of the same book. Empty person fields are allowed.
      const wrong = seeds.filter(
        (row: Row) =>
          row.Create_Time > now() ||
          Object.keys(row).some((field) => isPerson(field) && row[field] && !find(book, 'User', row[field])),
      )
      expect(wrong, name).toEqual([])
      // Rows without a status or a name give an empty array, which flatMap drops; the numbers of
      // the rest must not repeat.
      const numbers = seeds.flatMap((row) => (row[`${prefix}_Status`] && row[`${prefix}_Name`]) || [])
      expect(new Set(numbers).size, name).toBe(numbers.length)
    }
    // A category path such as 'a,b' is split, since each step of it has to exist, not just the
    // last.
    const paths = rows(book, 'Material').flatMap((row) => row.Material_FullCategory.split(','))
    expect(paths.filter((category) => !find(book, 'MaterialType', category))).toEqual([])
  },
)

it('keeps what is written and refuses what makes no sense', async () => {
  const token = await login()
  const customer = (action: string, body: object) => erp(`PSIBase/Customer/${action}`, token, body)
  const { Data: added } = await customer('Add', { Customer_Nick: '新客户', Details: [{ Line: 1 }] })
  expect(added.F_Id).toMatch(/^[\da-f-]{36}$/)
  expect(added.Create_Time).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)

  // Sends three fields only. The name and the lines from Add must survive, and the bare date gains
  // a midnight time.
  await customer('Edit', { F_Id: added.F_Id, Customer_Phone: '1', Customer_DateTime: '2024-02-03' })
  const stored = await erp(`PSIBase/Customer/GetEntity?keyvalue=${added.F_Id}`, token)
  expect(stored.Data).toMatchObject({
    Customer_Nick: '新客户',
    Customer_Phone: '1',
    Customer_DateTime: '2024-02-03 00:00:00',
    Details: [{ Line: 1 }],
  })
  await customer('Close', { F_Id: added.F_Id, CloseRemark: '重复' })
  // Taking back the approval resets the status but doesn't reopen the record.
  expect((await customer('RollbackAudit', { F_Id: added.F_Id })).Data).toMatchObject({
    IsClosed: true,
    Customer_Status: '10000',
  })

  // An id that is in use can't be added again, and neither Edit nor Remove may act without the id
  // of an existing record.
  const refused: [string, object][] = [
    ['Add', { F_Id: added.F_Id }],
    ['Edit', { Customer_Nick: '无主' }],
    ['Edit', { F_Id: 'nobody' }],
    ['Remove', {}],
    ['Remove', { F_Id: 'nobody' }],
  ]
  for (const [action, body] of refused)
    expect(await customer(action, body), action).toMatchObject({ Succeed: false })
  // Succeeds after all the refusals, so none of them removed the record.
  expect(await customer('Remove', { F_Id: added.F_Id })).toMatchObject({ Succeed: true })
  expect(await erp(`PSIBase/Customer/GetEntity?keyValue=${added.F_Id}`, token)).toMatchObject({
    Data: null,
  })
})

it('gives each new line an id of its own in its place, whatever the page sends as one', async () => {
  const token = await login()
  const save = async (action: string, body: object): Promise<{ F_Id: string; Details: { F_Id: string }[] }> =>
    (await erp(`PSIBase/Supplier/${action}`, token, body)).Data
  // A number sent as an id is no id: both lines, with and without one, get a new one.
  const { F_Id, Details: first } = await save('Add', { Details: [{ F_Id: 0.42 }, {}] })
  const [kept, copied] = first
  // The same line is sent twice. Its first place keeps the id and the second gets a new one, while
  // the line that moved to the end takes its id along.
  const { Details: ids } = await save('Edit', { F_Id, Details: [{ F_Id: 0.7 }, copied, { ...copied }, kept] })
  expect(ids[1]!.F_Id).toBe(copied!.F_Id)
  expect(ids[3]!.F_Id).toBe(kept!.F_Id)
  expect(new Set(ids.map((line) => line.F_Id)).size).toBe(4)
  for (const line of [...first, ...ids]) expect(line.F_Id).toMatch(/^[\da-f-]{36}$/)
})

it('fails as a test tells it to, and logs it', async () => {
  const token = await login()
  const path = 'api/PSIBase/Customer/GetList'
  // The order matters: 'expired' is set for two calls, and the empty rule after it sets nothing,
  // so it meets the second of them.
  const outcomes: [object, object][] = [
    [
      { outcome: 'refuse', message: '库存不足' },
      { status: 200, Succeed: false, Message: '库存不足' },
    ],
    [{ outcome: 'unauthorized' }, { status: 401, Data: '授权失败！' }],
    [
      { outcome: 'expired', times: 2 },
      { Succeed: false, Data: 'Token过期！' },
    ],
    [{}, { Succeed: false, Data: 'Token过期！' }],
    [{ outcome: 'delay', ms: 60 }, { Succeed: true }],
  ]
  for (const [rule, answer] of outcomes) {
    if ('outcome' in rule) await control('next', { path, ...rule })
    const start = Date.now()
    // Another entity is asked first, to show that the rule waits for its own path and isn't used
    // up by other calls.
    expect(await erp('PSIBase/Supplier/GetList', token)).toMatchObject({ Succeed: true })
    expect(await erp('PSIBase/Customer/GetList', token)).toMatchObject(answer)
    // Slightly under the 60 asked for, as timers and the clock may differ by a few milliseconds.
    if ('ms' in rule) expect(Date.now() - start).toBeGreaterThanOrEqual(55)
  }
  await control('next', { path, outcome: 'drop' })
  // A dropped request gets no answer, so awaiting it alone would hang; the timer wins the race
  // instead.
  const silent = Promise.race([
    erp('PSIBase/Customer/GetList', token),
    new Promise((done) => setTimeout(() => done('silent'), 30)),
  ])
  expect(await silent).toBe('silent')
  expect(await control('next', { path, outcome: 'explode' })).toMatchObject({ status: 400 })

  await erp('PSIBase/Nobody/GetList?a=1', token, { b: 2 })
  const log = JSON.parse((await ask('/stand-in/log')).text)
  // The entry before last is the dropped request, which has no status. The control call made in
  // between isn't logged, or it would stand here.
  expect(log.at(-2).status).toBeUndefined()
  expect(log.at(-1)).toMatchObject({
    method: 'POST',
    address: '/erp/main/api/api/PSIBase/Nobody/GetList?a=1',
    headers: { authorization: token },
    body: { b: 2 },
    unknown: true,
  })

  // Adds to the seeded customers, hence more than 1000. The reset takes them away and empties the
  // log, but the token stays valid.
  await control('fill', { entity: 'Customer', rows: 1000 })
  expect((await erp('PSIBase/Customer/GetList', token)).Data.pagination.Total).toBeGreaterThan(1000)
  await control('reset', {})
  // Read before the next request, which would be logged again.
  expect(JSON.parse((await ask('/stand-in/log')).text)).toEqual([])
  expect((await erp('PSIBase/Customer/GetList', token)).Data.pagination.Total).toBeLessThan(100)
})

it('stores a file, serves it and shows it, whatever its name', async () => {
  const token = await login()
  const body = new FormData()
  body.append('file', new File(['叶轮 <b>1</b>'], '图纸 #1 & 50%+.txt', { type: 'text/plain' }))
  const { Data } = await ask('/erp/main/api/api/SystemManager/FileInput/SetFile', { token, body })
  expect(Data[0]).toMatchObject({ FileInput_Name: '图纸 #1 & 50%+.txt', FileInput_Extension: '.txt' })
  // The stored path may have backslashes, which an address needs as slashes.
  const path = Data[0].FileInput_Path.replaceAll('\\', '/')
  const address = `${host}/erp/main/api${path}`
  // encodeURI leaves # as it is, and the rest of the name would be cut off as a fragment; hence
  // the extra step.
  expect((await ask(`/erp/main/api${encodeURI(path).replaceAll('#', '%23')}`)).text).toBe('叶轮 <b>1</b>')
  // The address is percent-encoded before base64, which leaves plain ASCII to encode despite the
  // Chinese name.
  const shown = Buffer.from(encodeURIComponent(address)).toString('base64')
  // The preview must show the tags as text, so the angle brackets are expected as character
  // references.
  expect((await ask(`/erp/main/FilePreview/onlinePreview?url=${shown}`)).text).toContain('叶轮 &#60;b&#62;1')

  const { Data: saved } = await erp('PSIBase/Customer/Add', token, {
    Customer_Nick: '有附件',
    Attachment: Data,
  })
  // The upload came before the customer existed; saving it as an attachment is what ties the file
  // to the new id.
  const files = await erp(`SystemManager/FileInput/GetListByObject?Object_Id=${saved.F_Id}`, token)
  expect(files.Data).toHaveLength(1)
})
