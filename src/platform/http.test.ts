// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { browserHttp as http } from './http'

const server = createServer(async (request, response) => {
  const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
  if (pathname === '/text') return response.writeHead(500).end('<h1>Error</h1>')
  // Drops the connection before any header is sent, so the client gets no status at all.
  if (pathname === '/gone') return response.destroy()
  // Sends the headers and the start of a body but never ends it, which keeps the client waiting
  // for the rest.
  if (pathname === '/half') return response.write('{"Succeed":')
  const { 'content-type': type, requestorigin: origin } = request.headers
  response.end(JSON.stringify({ query: [...searchParams], body: await text(request), type, origin }))
})
let root: string
beforeAll(async () => {
  // Port 0 lets the system choose a free one; the address is known only once the server listens.
  await new Promise<void>((ready) => server.listen(0, ready))
  root = `http://localhost:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  // `close` alone would wait for connections that are still open.
  server.closeAllConnections()
  server.close()
})

it('joins the data of a GET to the query, each value encoded once', async () => {
  const hard = 'a&b=c#d+e%20 "中文"?'
  // Undefined is left out, null becomes an empty value and a list goes as JSON.
  const data = { 'pagi.pageIndex': 1, keyword: hard, none: undefined, empty: null, list: ['甲'] }
  const joined = [
    ['pagi.pageIndex', '1'],
    ['keyword', hard],
    ['empty', ''],
    ['list', '["甲"]'],
  ]
  const query = async (url: string) => (await http.request({ url: root + url, data })).data.query
  expect(await query('/list')).toEqual(joined)
  expect(await query('/list?')).toEqual(joined)
  // The query already in the address comes first and isn't encoded again: %26 arrives as one &.
  expect(await query('/list?type=%26')).toEqual([['type', '&'], ...joined])
})

it('sends the data of a POST as JSON', async () => {
  const sent = { method: 'POST', url: `${root}/add?a=1`, headers: { Requestorigin: 2 } } as const
  const answered = { query: [['a', '1']], type: 'application/json', origin: '2' }
  expect((await http.request({ ...sent, data: { 名称: '&' } })).data).toEqual({
    ...answered,
    body: '{"名称":"&"}',
  })
  // A POST without data still sends an empty object.
  expect((await http.request(sent)).data).toEqual({ ...answered, body: '{}' })
})

it('answers every status, with the text of a body that is no JSON', async () => {
  expect(await http.request({ url: `${root}/text` })).toEqual({ statusCode: 500, data: '<h1>Error</h1>' })
})

it('gives a reason when there is no answer', async () => {
  expect(await http.request({ url: `${root}/gone` })).toEqual({ errMsg: '网络连接失败，请检查网络' })
})

it('waits 20 s for the whole body', async () => {
  // Only these two are faked, so the real exchange with the server goes on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const headersCame = vi.spyOn(Response.prototype, 'text')
  const done = vi.fn()
  const asked = http.request({ url: `${root}/half` }).then(done)
  // Once `text` is called the headers have come, so what runs out below is the wait for the body.
  // `waitFor` moves the faked clock a little at each check, which the 19 s leave room for.
  await vi.waitFor(() => expect(headersCame).toHaveBeenCalled())
  await vi.advanceTimersByTimeAsync(19_000)
  expect(done).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  await asked
  expect(done).toHaveBeenCalledWith({ errMsg: '请求超时，请稍后重试' })
  vi.useRealTimers()
})
