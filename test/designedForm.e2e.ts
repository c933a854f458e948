/*
 * Takes forms that are laid out by a stored design through filling, saving and approval. The first
 * journey passes one form between an applicant and two approvers, each on a phone of their own,
 * and reads the stored record at the end to see what of their entries was kept. The second puts a
 * small design of its own on the server, so that a table row can move while its upload runs. Both
 * ask the server directly through `erp` for what they compare in the record.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { fromMenu, stamp, tap } from './document'
import { ask, loggedIn, next } from './session'

const erp = (path: string, token: string) => ask(`erp/main/api/api/${path}`, { token })
async function decide(page: Page, opinion: string) {
  await page.getByPlaceholder('请输入意见(非必填)').fill(opinion)
  await tap(page, '确定')
  await page.getByText('您已审批成功').waitFor()
}

test('a designed form is filled in, refused, sent again and approved by two users', async () => {
  const storage = await loggedIn()
  const token = storage.uToken
  const [design] = (await erp('Audit/DesignForm/GetList', token)).Data.list
  const maker = await openApp({
    storage,
    address: `/pagesA/flowcenter/design/detail?mode=view&id=${design.F_Id}`,
  })
  await maker.getByLabel('出差事由').fill('验厂 & 100%')
  // The applicant can't write the department's opinion; the approver fills it in further down.
  expect(await maker.getByLabel('部门意见').isDisabled()).toBe(true)
  await tap(maker, '飞机')
  await maker.getByRole('switch').click()
  const advance = maker.getByLabel('预支金额').getByRole('textbox')
  await advance.fill('1050.2')
  await advance.blur()
  // This text isn't taken as an amount: the words awaited next are still those of 1050.2.
  await advance.fill('304-60+B1')
  await maker.getByText('大写壹仟零伍拾元贰角').waitFor()
  await tap(maker, '请选择部门或项目')
  await tap(maker, '外贸组 (Export & OEM)')
  for (const kind of ['住宿费', '餐饮补贴']) {
    await tap(maker, '新增一行')
    await maker.locator('tbody tr').last().click()
    await tap(maker, '请选择类别')
    await tap(maker, kind)
    await maker.getByRole('button', { name: '保存' }).click()
  }
  // Of the two rows only the second is left, which the reopened form has to show.
  await maker.locator('tbody tr', { hasText: '住宿费' }).click()
  await tap(maker, '删除')
  await tap(maker, '确定')
  for (const name of ['行程 A.png', '行程 B.png']) {
    // The wait starts before the tap, or the event could pass unheard.
    const chooser = maker.waitForEvent('filechooser')
    await maker.getByLabel('添加附件').click()
    await (await chooser).setFiles({ name, mimeType: 'image/png', buffer: Buffer.from(name) })
    await maker.getByLabel(name).waitFor()
  }
  // The refusal meets the first save only; what was entered has to last until the second.
  await next('FormData/Add', 'refuse', { message: '表单正在维护' })
  await fromMenu(maker, '暂存')
  await maker.getByText('表单正在维护').waitFor()
  await fromMenu(maker, '暂存')
  await stamp(maker, '已暂存')
  await maker.getByText('审批流创建成功').waitFor()

  // The server's to-do list names the saved form; its id opens the same form on the other phones.
  const [{ OrderAuditOrderId: id }] = (
    await erp('Audit/OrderAudit/GetList?keyWord={"AuditStatus":"TodoWork"}', token)
  ).Data.list
  const address = `/pagesA/flowcenter/design/detail?mode=use&id=${id}`
  const again = await openApp({ storage, address })
  await again.getByText('外贸组 (Export & OEM)').waitFor()
  expect(await again.getByLabel('出差事由').inputValue()).toBe('验厂 & 100%')
  expect(await again.locator('tbody').innerText()).toMatch(/^\s*餐饮补贴\s*$/)
  expect(await again.getByRole('switch').getAttribute('aria-checked')).toBe('true')
  await again.getByLabel('行程 A.png').waitFor()
  // saved, but how far it has come can't be read: the user can go on
  await next('OrderAudit/GetOrderAuditEntity', 'refuse', { message: '审批服务忙' })
  await fromMenu(again, '暂存')
  await again.getByText('审批状态读取失败：审批服务忙').waitFor()
  await tap(again, '提交')
  await stamp(again, '审核中')

  const approver = await openApp({ storage: await loggedIn('13800000002'), address })
  await fromMenu(approver, '拒绝')
  await decide(approver, '请补充日期')
  await stamp(approver, '已拒绝')
  // The refusal came from another phone, so the state is loaded afresh before the form is sent
  // again.
  await again.reload()
  await tap(again, '提交')
  await stamp(again, '审核中')
  await approver.reload()
  await approver.getByLabel('部门意见').fill('同意出差')
  // another approver of the same step was quicker: his entries stay
  const { uToken } = await loggedIn('13800000002')
  const { FormData_Json: json } = (await erp(`OA/FormData/GetEntity?keyValue=${id}`, token)).Data
  // The stored text is changed while the approver's page still holds the older one with 100%.
  const body = { F_Id: id, FormData_Json: json.replace('100%', '120%') }
  await ask('erp/main/api/api/Audit/FormData/Edit', { token: uToken, body })
  await tap(approver, '同意')
  await tap(approver, '确定')
  await approver.getByText('表单已被他人修改').waitFor()
  // Loading again drops the unsaved opinion, so it is typed a second time, now into the newer
  // form.
  await approver.reload()
  await approver.getByLabel('部门意见').fill('同意出差')
  await tap(approver, '同意')
  await decide(approver, '好')
  await stamp(approver, '审核中')

  const last = await openApp({ storage: await loggedIn('13800000003'), address })
  await last.getByLabel('实付金额').fill('1000')
  expect(await last.getByLabel('部门意见').inputValue()).toBe('同意出差')
  await tap(last, '同意')
  await decide(last, '')
  await stamp(last, '已审核')
  expect(await last.locator('input:enabled').count()).toBe(0)
  const { FormData_Json, Attachment } = (await erp(`OA/FormData/GetEntity?keyValue=${id}`, token)).Data
  expect(FormData_Json).toContain('"value":"1000"')
  // The other approver's change outlived both approvals that followed.
  expect(FormData_Json).toContain('120%')
  // `type` holds the extension with its dot, so a name that ends in .png shows it twice.
  expect(Attachment.map(({ name, type }: { name: string; type: string }) => name + type)).toEqual([
    '行程 A.png.png',
    '行程 B.png.png',
  ])
})

test('a photo in a row of a table arrives though the row is closed, and has moved up', async () => {
  const storage = await loggedIn()
  const design = 'design-photos'
  const cell = {
    type: 'RJImgUploader',
    EventType: 'RJImgUploader',
    props: { name: 'photo' },
    dataIndex: 'photo',
  }
  const columns = [{ title: '照片', childrens: [{ childrens: [cell] }] }]
  const tree = [{ id: 'f', type: 'Form', childrens: [{ id: 't', type: 'Table', props: { columns } }] }]
  // The field powers are stored as JSON text inside the step, and name the cell by its `photo`.
  const StepFieldPowers = JSON.stringify({ AllowWriteField: [{ FieldName: 'photo' }] })
  const FlowSteps = [{ StepId: 's', StepNick: '申请', StepIsStart: true, StepAuthUser: [], StepFieldPowers }]
  const fill = (entity: string, row: object) => ask('stand-in/fill', { body: { entity, rows: [row] } })
  await fill('DesignForm', { F_Id: design, DesignForm_Json: JSON.stringify(tree) })
  // The flow has a single step, so submitting alone already approves the form.
  await fill('DesignFlow', { F_Id: 'flow-photos', FormId: design, FlowSteps })

  const page = await openApp({ storage, address: `/pagesA/flowcenter/design/detail?mode=view&id=${design}` })
  await tap(page, '新增一行')
  await tap(page, '新增一行')
  await page.locator('tbody tr').last().click()
  // For four seconds the upload is on its way, while its row is saved, the row above it is deleted
  // and the second becomes the first.
  await next('FileInput/SetFile', 'delay', { ms: 4000 })
  const chooser = page.waitForEvent('filechooser')
  await page.getByLabel('添加附件').click()
  await (await chooser).setFiles({ name: '货损.png', mimeType: 'image/png', buffer: Buffer.from('1') })
  await page.getByRole('button', { name: '保存' }).click()
  await page.locator('tbody tr').first().click()
  await tap(page, '删除')
  await tap(page, '确定')
  await tap(page, '提交')
  await stamp(page, '已审核')
  expect(await page.locator('tbody').innerText()).toBe('货损.png')
  // The query stands behind the hash, where the search part of a URL wouldn't hold it.
  const id = new URLSearchParams(page.url().split('?')[1]).get('id')
  const { Attachment } = (await erp(`OA/FormData/GetEntity?keyValue=${id}`, storage.uToken)).Data
  expect(Attachment).toEqual([expect.objectContaining({ name: '货损.png' })])
})
