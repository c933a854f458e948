import { nextTick, reactive, shallowRef, watch } from 'vue'
import { askErp } from '@/api/askErp'
import { baseList } from '@/api/lists'
import { saveTwice } from '@/api/saveTwice'
import { failureText } from '@/api/send'
import { tellFailure } from '@/api/tellFailure'
import { tellOutcome } from '@/api/tellOutcome'
import Tool from '@/common/tool'
import { labelsOf, notNow } from '@/component/labels'
import { savedView, useSaveView } from '@/component/search-box/views'
import { gapIn } from '@/document/gaps'
import type { DocumentKind } from '@/document/kinds'
import { nextNumber } from '@/document/nextNumber'
import { unpriced } from '@/document/stockFields'
import { ask, goBack, isFree, toast, usePage, whileCovered } from '@/host'
import { otherBill } from '@/lines/kinds/otherBill'
import { linesFault } from '@/lines/lineFault'
import { storedIn } from '@/lines/stockLine'
import { currentUser } from '@/session/currentUser'
import { today } from '@/utils/dates'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { goodsOf, type LabelUse } from './goodsLabel'
import { lineEdit, placesOf, warehouseOf } from './lineEdit'
import { scanned, type ScanRules } from './scanLines'

/** What a page says of the bill that it builds of labels. */
export interface ScanKind {
  kind: DocumentKind
  /** Goods come in, and the next bill follows; or they go out, and the page leads back. */
  direction: 1 | -1
  labels: LabelUse
  rules: ScanRules
  /** The user's view that keeps the switches, and what they are called. Labels of one thing are merged by `automerge`. */
  view: string
  switches: Record<string, string>
  /** Fields of a new bill beside those that all have. */
  create(user: ReturnType<typeof currentUser>): Row
  /** The number of a new one, where that isn't the next of its kind. */
  number?: () => Promise<string>
  /** Reads the lines that wait to be booked. Until they are there, labels wait, too. */
  sources?: () => Promise<Row[]>
  /** Fields that need a value, with what the page says without one. */
  needed?: Record<string, string>
  /** What is sent beside the fields of the bill. */
  sends?(bill: Row, lines: readonly Row[]): Row
  /** What the server knows about a line that is new or has changed. Without an answer the line stays as it is. */
  completes?(line: Row): Promise<Row>
  /** Hears of the line after each label that counts, once nothing lies over the page. Until then the next labels wait. */
  counted?(line: Row): void
}

/**
 * For setup(): a stock bill from its first label to its booking; `ScanBill` shows it. Labels come one after the other,
 * so each finds the lines as the last one has left them.
 */
export function useScanBill(of: ScanKind) {
  const { rules, direction } = of
  const page = usePage()
  page.msgTime = 1000
  const tell = tellFailure(page)
  const { isDone } = tellOutcome(page)
  const saveView = useSaveView()
  const saved = savedView<Record<string, boolean>>(of.view)

  const bill = reactive({
    head: {} as Row,
    lines: [] as Row[],
    /** What waits to be booked, once it is read. */
    sources: undefined as Row[] | undefined,
    isUnread: false,
    /** 1: what waits is shown in place of the lines. */
    tab: 0,
    switches: Object.fromEntries(Object.keys(of.switches).map((name) => [name, !!saved?.[name]])),
    /** How many labels wait. Until there are none, nothing is booked. */
    waiting: 0,
    isBusy: false,
  })
  let post = saveTwice(page)
  let proposedDate = ''
  begin()
  for (const list of ['stockList', 'supplierList', 'departmentList'] as const) void baseList(list)

  const saveSwitches = () => saveView(of.view, bill.switches)
  const labels = labelsOf(page)
  const edit = lineEdit(of, () => bill.lines, complete, labels.enter)
  watch(
    () => edit.isEditing,
    (isEditing) => isEditing || labels.resume(),
  )
  /** The line that a label has made or changed, until the page hears of it. */
  const due = shallowRef<Row>()
  watch(() => !!due.value && isFree(page), tellCounted)
  return Object.assign(bill, { of, edit, take, complete, remove, submit, readSources, saveSwitches })

  function begin(kept?: Row) {
    const { UserId, UserDepartmentId } = currentUser()
    proposedDate = dateNow()
    const head: Row = reactive({
      StockBill_Name: '',
      StockBill_DateTime: proposedDate,
      StockBill_Currency: unpriced.StockBillEntry_Currency,
      StockBill_Biller: UserId ?? '',
      StockBill_Employee: UserId ?? '',
      StockBill_Department: UserDepartmentId ?? '',
      ...of.create(currentUser()),
      ...kept,
    })
    bill.head = head
    void takeNumber(head)
  }

  function dateNow() {
    return today(direction > 0 ? 'day' : 'miao')
  }

  /** The page may have been open since yesterday: a bill begins with its first label. Its number has the day in it. */
  function renewDate(head: Row) {
    if (proposedDate.startsWith(today())) return
    const isChosen = head.StockBill_DateTime !== proposedDate
    proposedDate = dateNow()
    if (!isChosen) head.StockBill_DateTime = proposedDate
    head.StockBill_Name = ''
    void takeNumber(head)
  }

  /** Asks for the number of the bill, also once more as it is booked. Without one the server gives the next. */
  async function takeNumber(head: Row) {
    if (head.StockBill_Name) return
    const number = await (of.number ?? (() => nextNumber(of.kind)))().catch(() => '')
    head.StockBill_Name ||= number
  }

  async function readSources() {
    bill.isUnread = false
    try {
      return (bill.sources ??= (await of.sources?.()) ?? [])
    } catch (failure) {
      bill.isUnread = true
      throw failure
    }
  }

  /** A label counts, or rejects with the reason why it doesn't. */
  async function take(text: string) {
    // a bill on its way takes no more lines
    if (bill.isBusy) await new Promise((resolve) => watch(() => bill.isBusy, resolve, { once: true }))
    if (isPutOff()) throw notNow
    const again = rules.again?.(!!bill.switches.automerge)
    if (again && bill.lines.some(({ keyWord }) => keyWord === text)) throw again
    const [label, sources] = await Promise.all([
      goodsOf(text, of.labels),
      readSources().catch((failure) => {
        // no fault of the label, which waits
        throw { Message: failureText(failure) }
      }),
      // for a name alone
      baseList('departmentList').then(undefined, () => {}),
    ])
    if (isPutOff()) throw notNow
    bill.tab = 0
    if (!label) throw '暂无数据'

    const { lines, head, switches } = bill
    const found = { lines, sources, head, merges: !!switches.automerge }
    const effect = scanned(rules, { ...label, keyWord: text }, found)
    Object.assign(head, effect.head)
    if ('refusal' in effect) {
      if (effect.beeps) Tool.playErrorSound()
      throw effect.refusal
    }
    if (!lines.length) renewDate(head)
    if (effect.at < lines.length) Object.assign(lines[effect.at]!, effect.line)
    else lines.push(effect.line)
    void complete(lines[effect.at]!)
    if (of.counted) due.value = lines[effect.at]
  }

  /** No line changes behind the popup that edits it, and a page that was left has none. */
  function isPutOff() {
    return edit.isEditing || !!due.value || page.closed
  }

  async function tellCounted(isTime: boolean) {
    if (!isTime) return
    of.counted!(due.value!)
    // what it opens takes the next label
    await nextTick()
    due.value = undefined
    labels.resume()
  }

  async function complete(line: Row) {
    const warehouse = line.StockBillEntry_Stock
    const known = await of.completes?.(line).catch(() => undefined)
    if (warehouse === line.StockBillEntry_Stock) Object.assign(line, known)
  }

  function remove(at: number) {
    bill.lines.splice(at, 1)
    if (!bill.lines.length && direction > 0)
      Object.assign(bill.head, { StockBill_Sender: '', StockBill_Department: '' })
  }

  async function submit() {
    if (bill.isBusy) return
    bill.isBusy = true
    await book().finally(() => (bill.isBusy = false))
  }

  async function book() {
    if (isWaiting() || !(await ask({ title: '确定要提交吗？' })) || isWaiting()) return
    // without them nobody knows which lines need a place
    if (!(await baseList('stockList').then(undefined, tell))) return
    const fault =
      faultIn(bill.lines, direction > 0) ??
      gapIn({ ...bill.head, Details: bill.lines }, of.needed ?? {}) ??
      linesFault(bill.lines, otherBill)
    if (fault) return page.showMsg(fault)

    const send = async () => {
      await takeNumber(bill.head)
      return askErp({ path: 'api/PSIInventory/StockBill/Add', method: 'POST', data: body() })
    }
    const outcome = await whileCovered('提交中', () => post(send), page)
    if (!outcome || !isDone(outcome, direction > 0 ? booked : '')) return
    if (direction < 0) await nameLeft()
    if (page.closed) return
    if (direction < 0) {
      toast(booked)
      return goBack()
    }
    post = saveTwice(page)
    bill.lines = []
    begin({ StockBill_Department: bill.head.StockBill_Department, StockBill_Sender: '' })
  }

  /** Names the labels that were scanned while the bill was on its way, or while the user reads this: none was booked. */
  async function nameLeft() {
    while (labels.waiting.length) {
      const left = labels.waiting.splice(0).map(({ text }) => text)
      await ask({ title: '单据已提交，标签未录入', text: left.join('\n'), cancel: '' })
    }
  }

  function isWaiting() {
    if (bill.waiting) page.showMsg(`还有 ${bill.waiting} 个标签未处理，单据未提交`)
    return bill.waiting > 0
  }

  /** The bill as it is sent: approved at once, so no flow is asked for. */
  function body(): Row {
    const { head, lines } = bill
    return {
      F_Id: '',
      DecimalDigits: head.StockBill_DecimalDigits ?? '',
      StockBill_Auditor: '',
      StockBill_Returns: false,
      StockBill_Iszg: false,
      StockBill_Status: '11500',
      StockBill_Type: of.kind.type,
      StockBill_Direction: direction,
      ...head,
      ...(direction > 0 && { StockBill_DateTime: `${String(head.StockBill_DateTime).slice(0, 10)} 00:00` }),
      ...of.sends?.(head, lines),
      Details: lines.map(sentLine),
    }
  }
}

const booked = '订单入库成功'

/** The last line that lacks something is named. */
function faultIn(lines: readonly Row[], counts: boolean) {
  const last = (isFaulty: (line: Row) => boolean) => lines.findLastIndex(isFaulty) + 1
  const place = last((line) => !!placesOf(line).length && !line.StockBillEntryPlaceDetail_PlaceId)
  if (place) return `请选择第${place}条数据的仓位`
  const warehouse = last((line) => !warehouseOf(line))
  if (warehouse) return `请选择第${warehouse}条数据的仓库`
  const quantity = counts && last((line) => readNumber(line.StockBillEntry_Quantity) <= 0)
  return quantity ? `第${quantity}条数据的实入数为0` : undefined
}

/** A line as it is sent: its place stands both in the line and in the list of its places. */
const sentLine = (line: Row): Row => ({
  ...line,
  ...storedIn(line.StockBillEntry_Stock),
  PlaceList: placesOf(line),
  PlaceDetails: line.StockBillEntryPlaceDetail_PlaceId
    ? [
        {
          StockBillEntryPlaceDetail_PlaceId: line.StockBillEntryPlaceDetail_PlaceId,
          StockBillEntryPlaceDetail_Name: line.StockBillEntryPlaceDetail_Name,
          StockBillEntryPlaceDetail_Quantity: line.StockBillEntry_Quantity,
          StockBillEntryPlaceDetail_MQuantity: line.StockBillEntry_MQuantity,
          StockBillEntryPlaceDetail_StockBillEntry: line.F_Id,
        },
      ]
    : [],
})
