/*
 * Checks what pages get from window.phone in a browser: the scanner, storage, files, a web view
 * and parts that a container supplies. Most calls run inside the page through evaluate, and a call
 * that waits for its user is started first and awaited after the test has played that user.
 * Window.phone is built when the page loads, so tests that reload wait for it again.
 */
import { expect, test } from 'vitest'
import { base, openApp } from './app'
import { fakeBluetooth } from './bluetooth'
import { loggedIn } from './session'

const open = (address = '') => openApp({ fixture: true, address })
const list = '/pagesA/sales/manage/list'

test('a code comes out of the scanner, typed or seen; the back key leaves the scanner alone', async () => {
  const page = await open(list)
  const scan = () => page.evaluate(() => window.phone.scanner.scan())

  // The promise isn't awaited yet, because the scan ends through the steps that follow.
  const left = scan()
  await page.getByRole('dialog', { name: '扫码' }).waitFor()
  await page.goBack()
  // Back ends the scan without a code, and the title shows that the page below was not left.
  expect(await left).toBeUndefined()
  expect(await page.title()).toBe('销售订单')

  const typed = scan()
  await page.getByText('请在上方输入条码').waitFor()
  await page.keyboard.type(' WL-002 ')
  await page.keyboard.press('Enter')
  // The blanks around the typed code are cut off.
  expect(await typed).toBe('WL-002')

  // a camera that sees the QR code of WL-001
  await page.evaluate(async (code) => {
    const picture = Object.assign(new Image(), { src: `data:image/png;base64,${code}` })
    await picture.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
    // Without smoothing the edges of the code stay sharp when it is enlarged.
    const pen = canvas.getContext('2d')!
    pen.imageSmoothingEnabled = false
    // The 270 px picture sits in the middle of 640 × 480: (640 - 270) / 2 = 185 and (480 - 270) /
    // 2 = 105. Drawing it again every 50 ms keeps new frames coming into the stream.
    setInterval(() => pen.drawImage(picture, 185, 105, 270, 270), 50)
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
  }, 'iVBORw0KGgoAAAANSUhEUgAAABsAAAAbAQAAAAClr8n4AAAAdElEQVR42k3NIQoCQQBA0X8IDyE2k8kBMdiM4nE27gGsCi4mQRA0aJmzTHPAhWmiZb9s0vLqQ5UfKVRSjlHyuZF86bk3Ug5R0qgSH0o32Eq7XsknzOQ1b6XbTcVnkDQcS9lvJJ9qyfEt+bqQEpeSJrf/sucLCBVW79U+9pIAAAAASUVORK5CYII=')
  expect(await scan()).toBe('WL-001')
})

test('values keep their types over a reload', async () => {
  const page = await open()
  // The number and its string, and a string that looks like JSON, would come back changed if
  // storage guessed their types.
  const values = ['1', 1, false, null, '{"arr":[]}', { rows: [{ id: '1' }] }]
  await page.evaluate((values) => window.phone.storage.set('values', values), values)
  await page.reload()
  await page.waitForFunction('window.phone')
  expect(await page.evaluate(() => window.phone.storage.get('values'))).toEqual(values)
})

test('pictures are picked, up to the count, and uploaded; leaving picks none', async () => {
  const page = await open()
  const { uToken } = await loggedIn()
  const pick = async (names: string[]) => {
    // The wait for the file chooser starts before the call that opens it, or the event could be
    // missed.
    const chosen = page.waitForEvent('filechooser')
    const picked = page.evaluate(
      async ({ url, Authorization }) => {
        const files = await window.phone.files.pickImages({ count: 2, compress: true })
        const upload = async (file: (typeof files)[0]) =>
          JSON.parse((await window.phone.files.upload({ url, file, headers: { Authorization } })).data!)
        return Promise.all(files.map(upload))
      },
      { url: `${base}erp/main/api/api/SystemManager/FileInput/SetFile`, Authorization: uToken },
    )
    // The files share these bytes, so they differ in name and type alone.
    const buffer = Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64')
    const files = names.map((name) => ({
      name,
      mimeType: /gif/.test(name) ? 'image/gif' : 'text/plain',
      buffer,
    }))
    await (await chosen).setFiles(files)
    return (await picked).map((answer) => answer.Data[0].FileInput_Name)
  }
  // Of four files the text is dropped for its type and 3.gif because the count of 2 is full. The &
  // in the first name must survive the upload.
  expect(await pick(['回单&1.gif', 'notes.txt', '2.gif', '3.gif'])).toEqual(['回单&1.gif', '2.gif'])
  await page.getByText(/未添加：notes\.txt\s.*未添加：3\.gif/).waitFor()
  expect(await pick([])).toEqual([])
})

test('a web view runs, but neither steers the app nor reads its session; back closes it, whatever it visited', async () => {
  const page = await open()
  // The page tries to move the app away and to read its storage, and reports the outcome in its
  // own title: a number if it could read, otherwise "refused".
  const script = `
    try { top.location = '/stolen' } catch {}
    try { document.title = top.localStorage.length } catch { document.title = 'refused' }`
  // whatever it is, it leads back to the app's own address
  const body = `<a href="${base}file.html?next">next</a><script>${script}</script>`
  await page.context().route(/file\.html/, (route) => route.fulfill({ contentType: 'text/html', body }))
  // Once the page comes from the app's own origin and once from a foreign one; the link leads to
  // the app's origin both times.
  for (const root of [base, 'http://files.example/']) {
    const name = `${root}file.html`
    await page.evaluate(
      (name) => window.host.openPage('/pagesA/systemsettings/webview/webview', { name }),
      name,
    )
    // on a busy machine a click may come before the frame takes any
    const next = async () => {
      const frame = page.frames()[1]!
      if (frame.url() === name) await frame.getByText('next').click({ timeout: 1000 })
      return [page.frames()[1]!.url(), await page.frames()[1]!.title()]
    }
    await expect.poll(next).toEqual([`${base}file.html?next`, 'refused'])
    // The frame has been to two addresses, yet one press has to return to the app's page.
    await page.locator('.host-back').click()
    await expect.poll(() => page.title()).toBe('工作台')
  }
})

test('a container replaces what it names', async () => {
  const page = await open()
  // The script runs before the page's own on the next load, hence the reload. The fake is put in
  // as source text, so it can't use anything from the module it was written in.
  await page.addInitScript(`window.platform = {
    system: { platform: 'android' },
    bluetooth: (${fakeBluetooth})([{ name: 'printer', address: '00:11' }]),
  }`)
  await page.reload()
  await page.waitForFunction('window.phone')
  const seen = await page.evaluate(async () => {
    const { bluetooth, system, weChat } = window.phone
    const link = await bluetooth.connect('00:11')
    await link.write([1, 2])
    // The class exists only inside the page, so the error is compared there and a plain boolean
    // comes out.
    const refused = await weChat.login().catch((error) => error instanceof window.phone.NotAvailable)
    return [system.platform, system.window.width, (bluetooth as never as { sent: number[] }).sent, refused]
  })
  // The container names a platform and Bluetooth, which are used. The width of 375 and the
  // refusing WeChat still come from the defaults.
  expect(seen).toEqual(['android', 375, [1, 2], true])
})
