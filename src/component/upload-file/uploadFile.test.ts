// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { pendingWork } from '@/api/pendingWork'
import type { HostPage } from '@/host'
import { storage, type HttpAnswer } from '@/platform'
import type { Attachment } from './attachment'
import uploadFile from './uploadFile.vue'

/**
 * Hoisted above the imports, so that `window.platform` is there when the modules load and the mock
 * of the host can reach `page`. The test changes `device` to set what the next upload or removal
 * is answered.
 */
const { device, msgs, page } = vi.hoisted(() => {
  let count = 0
  const device = { picked: ['a.png'], uploaded: {} as object, removed: {} as object }
  window.platform = {
    files: {
      pickImages: async () =>
        device.picked.map((name) => ({ name, size: 1, file: new Blob(), url: `blob:${count++}` })),
      upload: async () => device.uploaded,
    } as never,
    http: { request: async () => device.removed as HttpAnswer },
  }
  const msgs: string[] = []
  return { device, msgs, page: { showMsg: (text: string) => void msgs.push(text) } as HostPage }
})
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  // The same object on which `pendingWork` is called below, and whose `showMsg` fills `msgs`.
  usePage: () => page,
  openPage: async () => true,
  ask: async () => true,
}))

/**
 * An upload's envelope comes as JSON text; the removals below have theirs as an object.
 */
const answer = (envelope: object) => ({ statusCode: 200, data: JSON.stringify(envelope) })

test('the tiles show what the server holds, and its refusals are told', async () => {
  let held: Attachment[] = [{ uid: '1', FileInput_Path: '\\files\\a 1.png' }]
  // Plays the parent: it keeps the new list and hands it back as a prop. Without `added` it is
  // told of a removal.
  const onUpdataAttachment = (list: Attachment[], added?: true) => {
    held = list
    if (!added) msgs.push('已删除')
    void block.setProps({ attachment: list })
  }
  const block = mount(uploadFile, { props: { canEdit: true, attachment: held, onUpdataAttachment } })
  await vi.waitFor(() => expect(block.findAll('img')).toHaveLength(1))
  const address = block.get('img').attributes('src')
  // Backslashes have become slashes, and the blank in the name is kept.
  expect(address).toMatch(/^http.*\/api\/files\/a 1\.png$/)
  // The first file has only a `uid`, the uploaded ones an `F_Id`.
  const files = () => held.map((file) => file.F_Id ?? file.uid)

  const lapsed = answer({ Succeed: false, Data: 'Token过期！' })
  // what the server answers to an upload; the message; the files then
  for (const [uploaded, text, ids] of [
    [answer({ Succeed: false, Message: '文件太大' }), '文件太大', ['1']],
    [{ statusCode: 502, data: '<html>' }, '添加失败', ['1']],
    [{ errMsg: '断网' }, '添加失败', ['1']],
    [lapsed, 'Token过期！', ['1']],
    [answer({ Succeed: true, Data: [] }), '添加失败', ['1']],
    [answer({ Succeed: true, Data: [{ F_Id: '2', FileInput_Path: '\\b.png' }] }), undefined, ['1', '2']],
  ] as const) {
    device.uploaded = uploaded
    // Emptied for each case, so that `msgs[0]` is undefined where an upload succeeds without a
    // message.
    msgs.length = 0
    await block.get('[aria-label=添加附件]').trigger('click')
    await vi.waitFor(() => expect(block.find('.wait').exists()).toBe(false))
    await vi.waitFor(() => expect([msgs[0], files()]).toEqual([text, ids]))
  }
  // three were no matter of the server's word: two are taken off, and a save waits for the last one
  const left = () => block.findAll('.left').length
  expect(left()).toBe(3)
  // The buttons are looked up anew for each click, as the last tile goes each time.
  for (let i = 0; i < 2; i++) await block.findAll('[aria-label=删除附件]').at(-1)!.trigger('click')
  const { isSettled } = pendingWork(page)
  device.uploaded = lapsed
  // The save is held up while the upload fails again, and the file stays for another try.
  expect([await isSettled('单据未保存'), left(), msgs.at(-1)]).toEqual([false, 1, '登录已失效，单据未保存'])
  // The same file goes through now, without another tap on the button for adding.
  device.uploaded = answer({ Succeed: true, Data: [{ F_Id: '3', FileInput_Path: '\\c.png' }] })
  expect([await isSettled(), files()]).toEqual([true, ['1', '2', '3']])
  msgs.length = 0
  // File 3 is dropped, so that the removals start from 1 and 2.
  held = held.slice(0, 2)
  await block.setProps({ attachment: held })
  // the list came back from the host: no address has grown
  expect(block.get('img').attributes('src')).toBe(address)

  // what the server answers to a removal; the messages, and the files then
  for (const [removed, texts, ids] of [
    [{ errMsg: '断网' }, ['网络超时'], ['1', '2']],
    [{ statusCode: 200, data: { Succeed: false, Message: 'Token过期！' } }, ['Token过期！'], ['1', '2']],
    [{ statusCode: 200, data: { Succeed: false, Message: '文件不存在' } }, ['已删除', '文件不存在'], ['2']],
    [{ statusCode: 200, data: { Succeed: true } }, ['已删除'], []],
  ] as const) {
    device.removed = removed
    msgs.length = 0
    // Cleared so that each case shows whether its own removal set it.
    storage.set('changeOrder', '')
    // The first button is tapped, and the files carry over from case to case: the third takes off
    // 1, the fourth 2. The order of the cases matters.
    await block.get('[aria-label=删除附件]').trigger('click')
    await vi.waitFor(() => expect([msgs, files()]).toEqual([texts, ids]))
    // Expects true where the parent was told of a removal, which includes a file that the server
    // no longer finds, and the cleared value otherwise.
    expect(storage.get('changeOrder')).toBe(texts[0] === '已删除' || '')
  }

  // An empty string has to count as not editable, though Vue casts it to true for a prop declared
  // as Boolean alone.
  await block.setProps({ canEdit: '' })
  expect(block.findAll('[aria-label=删除附件], [aria-label=添加附件]')).toEqual([])
})
