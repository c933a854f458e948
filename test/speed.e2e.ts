import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { base, openApp } from './app'
import { listed, tap } from './document'
import { ask, loggedIn } from './session'

/**
 * Tells how long a page's main thread has been busy, in ms on a cheap phone, which is a quarter as fast. Time on the
 * processor is counted, so that a busy machine changes little. Whole tasks: Vue draws in promises, which the time
 * spent on scripts leaves out.
 */
async function stopwatch(page: Page) {
  // Such a session exists only in Chromium, and belongs to this one page: a new page needs a
  // stopwatch of its own.
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () => {
    const { metrics } = await cdp.send('Performance.getMetrics')
    // The total is in seconds: 0.02 s here become 0.02 * 1000 * 4 = 80 ms. A limit of 100 in the
    // tests is thus 25 ms on this machine.
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000 * 4
  }
}

/** The work for an average one of some steps, up to the frame that shows it. */
async function median(page: Page, steps: (() => Promise<void>)[]) {
  // One stopwatch serves all steps, since each step subtracts its own first reading.
  const spent = await stopwatch(page)
  const times: number[] = []
  for (const step of steps) {
    const before = await spent()
    await step()
    // The frame's callback runs before the frame is drawn, and the timer set in it after that.
    // Without this wait the drawing would count for the next step, or for none after the last.
    await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))))
    times.push((await spent()) - before)
  }
  // An even number has no middle, so the upper one counts: of 8 times the fifth smallest. Without
  // any step the result is undefined, whatever its type says.
  return times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!
}

test('the first load is small and quick', async () => {
  const first = await openApp({ moves: true })
  const loaded = await first.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))
  const scripts = loaded.filter((address) => address.endsWith('.js'))
  const texts = await Promise.all(scripts.map(async (address) => (await fetch(address)).text()))
  // Each file is compressed by itself, as it would travel, instead of all as one text.
  const size = texts.reduce((sum, text) => sum + gzipSync(text).length, 0) / 1000

  const times: number[] = []
  for (let start = 0; start < 3; start++) {
    const page = await first.context().newPage()
    // Started while the page is still blank, so one reading after the load is enough and nothing
    // is subtracted.
    const spent = await stopwatch(page)
    await page.goto(base)
    await page.locator('#start').waitFor({ state: 'detached' })
    times.push(await spent())
  }
  console.log(`first load: ${size.toFixed()} kB of script, ${Math.min(...times).toFixed()} ms`)
  // A floor too: if no address ended in ".js", the size would be 0 and pass the limit below.
  expect(size).toBeGreaterThan(50)
  expect(size).toBeLessThan(150)
  // The least of three loads is the one that was disturbed least.
  expect(Math.min(...times)).toBeLessThan(2000)
})

test('a list and a document come in few files', async () => {
  const page = await openApp({ moves: true, storage: await loggedIn() })
  const scripts: string[] = []
  // Listens only from here on, so scripts that were requested before the tap on the list don't
  // count.
  page.on('request', (request) => request.resourceType() === 'script' && scripts.push(request.url()))
  await tap(page, '销售订单')
  await listed(page).first().click()
  await page.locator('.document-page .info-card').first().waitFor()
  console.log(`first list and document: ${scripts.length} files`)
  expect(scripts.length).toBeGreaterThan(1)
  expect(scripts.length).toBeLessThan(10)
})

test('a page opens at once, also as the tenth on the stack', async () => {
  const page = await openApp({ moves: true, storage: await loggedIn() })
  const spent = await stopwatch(page)
  const times: number[] = []
  for (let depth = 1; depth <= 18; depth++) {
    const before = await spent()
    await page.evaluate(async (depth) => {
      // Each depth gets another id, since setting the hash that is already there would open
      // nothing.
      location.hash = `#/pages/account/settings?id=${depth}`
      // The new page is there once the history entry carries its depth. This counts from a start
      // page at depth 0; with another start the loop would never end.
      while (history.state?.depth !== depth) await new Promise((resolve) => setTimeout(resolve, 10))
    }, depth)
    times.push((await spent()) - before)
  }
  // Drops depths 1 to 8. With the start page below them, depth 9 is the tenth page on the stack.
  const late = Math.min(...times.slice(8))
  console.log(`opening a page: ${late.toFixed()} ms`)
  expect(late).toBeLessThan(100)
})

test('a list of a thousand rows scrolls and ticks', async () => {
  const page = await openApp({ moves: true, storage: await loggedIn(), address: '/pagesA/sales/manage/list' })
  // Set before the tab is tapped, whose request it changes. The first five rows of the real answer
  // are repeated with a `rowId` of their own, so the server must have at least five.
  await page.route(/GetWaitOutPut/, async (route) => {
    const { Data, ...answer } = await (await route.fetch()).json()
    const list = Array.from({ length: 1000 }, (_, i) => ({ ...Data.list[i % 5], rowId: `row ${i}` }))
    await route.fulfill({
      json: { ...answer, Data: { list, pagination: { ...Data.pagination, Total: 1000 } } },
    })
  })
  await page.getByRole('tab', { name: '待出库' }).click()
  const cards = page.locator('.info-card')
  await cards.first().waitFor()
  const first = await cards.first().boundingBox()

  // The wheel turns whatever lies under the mouse, so the mouse has to be over the list first.
  await page.mouse.move(180, 400)
  const times = (count: number, step: () => Promise<void>) => Array.from({ length: count }, () => step)
  const scrolling = await median(
    page,
    times(60, () => page.mouse.wheel(0, 600)),
  )
  // more would make the phone pause for its memory
  expect(await cards.count()).toBeLessThan(150)
  // Goes back the 60 * 600 = 36000 pixels untimed. The first card must end exactly where it was,
  // and the taps below need it there.
  for (const up of times(60, () => page.mouse.wheel(0, -600))) await up()
  await expect.poll(() => cards.first().boundingBox()).toEqual(first)

  // Measured once, so that the timed taps go straight to a point and no search for the element
  // adds to them.
  const tick = (await cards.first().locator('.tick').boundingBox())!
  const ticking = await median(
    page,
    times(5, () => page.touchscreen.tap(tick.x + 10, tick.y + 10)),
  )
  console.log(`in a long list: ${scrolling.toFixed()} ms to scroll, ${ticking.toFixed()} ms to tick`)
  // The slower of the two has to keep the limit.
  expect(Math.max(scrolling, ticking)).toBeLessThan(100)
})

test('typing in a designed form of 200 controls keeps up', async () => {
  const id = 'long-form'
  const types = ['Input', 'InputNumber', 'Input.TextArea', 'Switch', 'RJSelect', 'CustomizeDatePicker']
  const childrens = Array.from({ length: 200 }, (_, i) => {
    const field = { id: i, type: types[i % types.length], props: { name: `f${i}` } }
    return { id: `item ${i}`, type: 'Form.Item', props: { label: `字段 ${i}` }, childrens: [field] }
  })
  // Names the same fields as the controls' props, "f0" to "f199".
  const powers = { AllowWriteField: childrens.map((_, i) => ({ FieldName: `f${i}` })) }
  const step = { StepId: 's', StepIsStart: true, StepFieldPowers: JSON.stringify(powers) }
  const DesignForm_Json = JSON.stringify([{ id: 'form', type: 'Form', childrens }])
  await ask('stand-in/fill', { body: { entity: 'DesignForm', rows: [{ F_Id: id, DesignForm_Json }] } })
  await ask('stand-in/fill', { body: { entity: 'DesignFlow', rows: [{ FormId: id, FlowSteps: [step] }] } })

  const address = `/pagesA/flowcenter/design/detail?mode=view&id=${id}`
  const page = await openApp({ moves: true, storage: await loggedIn(), address })
  // 96 % 6 is 0, so this control is an "Input", which takes plain text.
  await page.getByLabel('字段 96', { exact: true }).focus()
  // Nine characters are nine steps, each inserted without key events.
  const time = await median(
    page,
    [...'现场验厂 AB12'].map((key) => () => page.keyboard.insertText(key)),
  )
  expect(await page.getByLabel('字段 96', { exact: true }).inputValue()).toBe('现场验厂 AB12')
  console.log(`a letter in a long form: ${time.toFixed()} ms`)
  expect(time).toBeLessThan(100)
})

test('typing in one of 200 lines of an order keeps up', async () => {
  const storage = await loggedIn()
  const token = storage.uToken
  const keyword = encodeURIComponent('{"SalesOrder_Status":"10000"}')
  const orders = 'erp/main/api/api/PSISales/SalesOrder'
  const { SalesOrder_Id: id } = (await ask(`${orders}/QryList?keyword=${keyword}`, { token })).Data.list[0]
  const { Data: order } = await ask(`${orders}/GetSalesOrderData?SalesOrderId=${id}`, { token })
  order.Details = Array.from({ length: 200 }, () => ({ ...order.Details[0], F_Id: '' }))
  // Saved before the page opens, which then loads the 200 lines like those of any order.
  await ask('erp/main/api/api/PSIBase/SalesOrder/Edit', { token, body: order })

  const page = await openApp({ moves: true, storage, address: `/pagesA/sales/manage/detail?id=${id}` })
  await page.getByLabel('修改').first().click()
  expect(await page.locator('.info-card').count()).toBe(200)
  // each leaves the other field, whose edit changes prices and the line's card
  const labels = ['数量', '单价', '数量', '单价', '数量', '单价', '数量', '单价']
  // found before: looking for a label takes longer than the edit
  const fields = await Promise.all(
    labels.map((label) => page.getByLabel(label, { exact: true }).elementHandle()),
  )
  // The quantity gets 2, 4, 6, 8 and the price 3, 5, 7, 9, so each step is a real change.
  const time = await median(
    page,
    fields.map((field, i) => () => field!.fill(`${i + 2}`)),
  )
  console.log(`an edit in a long order: ${time.toFixed()} ms`)
  expect(time).toBeLessThan(100)
})

test('typing in a table of 200 lines keeps up', async () => {
  const id = 'long-plan'
  const Details = Array.from({ length: 200 }, (_, i) => ({ F_Id: `item ${i}` }))
  await ask('stand-in/fill', { body: { entity: 'Plan', rows: [{ F_Id: id, Plan_Id: id, Details }] } })

  const page = await openApp({
    moves: true,
    storage: await loggedIn(),
    address: `/pagesA/check/sipcheck/detail?id=${id}`,
  })
  const limits = page
    .getByRole('row')
    .nth(1)
    .getByLabel(/[上下]公差/)
  await limits.first().waitFor()
  // lines that were on the screen stay drawn
  await page.mouse.move(180, 400)
  // Scrolls 12 * 500 pixels down and up again. `median` only serves to wait for a frame after each
  // turn here; its result is dropped.
  for (const way of [500, -500])
    await median(
      page,
      Array.from({ length: 12 }, () => () => page.mouse.wheel(0, way)),
    )
  const fields = await limits.elementHandles()
  const time = await median(
    page,
    Array.from({ length: 8 }, (_, i) => () => fields[i % 2]!.fill(`${i}`)),
  )
  // The first field got 0, 2, 4 and 6 in turn, the second the odd numbers.
  expect(await limits.first().inputValue()).toBe('6')
  console.log(`an edit in a long table: ${time.toFixed()} ms`)
  expect(time).toBeLessThan(100)
})
