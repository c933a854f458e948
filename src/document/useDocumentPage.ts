import { reactive, shallowReactive, watchEffect } from 'vue'
import { baseList, readAgain, type ListField } from '@/api/lists'
import { $api } from '@/api/modules'
import { gone, othersChanges } from '@/api/othersChanges'
import type { Part } from '@/api/part'
import { pendingWork } from '@/api/pendingWork'
import { failureText, wordsOf } from '@/api/send'
import { maybeSaved, tellOutcome } from '@/api/tellOutcome'
import type { Attachment } from '@/component/upload-file/attachment'
import { onPageShow, onPageUnload, setQuery, showLoading, usePage, type Query } from '@/host'
import type { LineNumbers } from '@/lines/lineFault'
import { tellChange } from '@/session/changes'
import { isPermitted } from '@/session/permissions'
import type { Row } from '@/utils/records'
import { loadApproval, makeRecordsAgain, nextApproval, noApproval, type Approval } from './approval'
import { documentButtons, isEditable } from './buttons'
import { documentActions, type ActionTools } from './documentActions'
import { editedFields } from './editedFields'
import type { Action, DocumentKind } from './kinds'
import { nextNumber } from './nextNumber'
import { absence, openedId, takeFound, type Found } from './openDocument'
import { pageActions } from './pageActions'
import { isWaiting } from './progress'
import { readDocument } from './readDocument'

export interface DocumentRecord extends Row {
  F_Id?: string
  IsClosed?: boolean | null
  Details?: Row[] | null
  Children?: Row[] | null
  Attachment?: Attachment[] | null
}

/**
 * What keeps a save from being sent: false where the user was asked and said no, or what he is told once; the next try
 * sends then. What holds for every try is thrown.
 */
export type Confirmed = string | false | undefined

/** What one kind of document says; everything else is the same for all of them. */
export interface DocumentOptions {
  kind: DocumentKind
  /** The id of the stored document to open; none for a new one. Without this `openedId` finds it. */
  opened?(query: Query): string | undefined
  /** A new record with its defaults, of what its kind says that it is made from. A kind without this is never new. */
  create?(query: Query, found: Found): DocumentRecord | Promise<DocumentRecord>
  /** Goes with the question for the number of a new one. */
  numberFor?(record: DocumentRecord): object
  /**
   * Completes a record as it was read, in place of the one `before`; its failure is a failure of the load, but for
   * what it asks for by `part`.
   */
  loaded?(
    record: DocumentRecord,
    before: DocumentRecord,
    part: Part,
  ): DocumentRecord | Promise<DocumentRecord>
  /** The files aren't in the record: this module of the server has them by its id. */
  filesApart?: 'SystemManage' | 'SystemManager'
  /** The kind whose approval a record goes through, where that isn't always its own. */
  approvedAs?(record: DocumentRecord): DocumentKind
  /**
   * What the numbers of its lines may be. Without this a quantity is above 0, and a price not below it; the fields begin
   * with the prefix of the document and "Entry".
   */
  line?: LineNumbers
  /** What is wrong with the record; nothing is sent then. */
  check?(record: DocumentRecord, submit: boolean): string | undefined | Promise<string | undefined>
  /** Asks the user before a submit, once nothing is wrong with it. */
  confirm?(record: DocumentRecord): Promise<Confirmed>
  /** Why others were faster, which is asked last before a save. */
  overtaken?(record: DocumentRecord, submit: boolean): Promise<Confirmed>
  /** What is sent, where it isn't the record itself. */
  body?(record: DocumentRecord): unknown
  /** Finds the id of a record that was just added, where the answer doesn't name it. */
  findAdded?(record: DocumentRecord): Promise<string | undefined>
  /** Lists of base data that its fields are named by. */
  lists?: ListField[]
  /** Goes with the reversal beside id and status. */
  reversal?(record: DocumentRecord): object
  /** Actions that this kind alone has, or does in another way. */
  more?: Partial<Record<Action, OwnAction>>
  title?(record: DocumentRecord): string
  /** Texts of the overlays that cover the page meanwhile. Without one: a skeleton, and nothing. */
  waiting?: { load?: string; save?: string }
  /** The page goes back so many ms after it has saved. Without this it stays, and reads the document again. */
  leavesAfter?: number
  /** How long messages stay, in ms; 1000 when missing. */
  messageTime?: number
}

interface OwnAction {
  shown?(record: DocumentRecord): boolean
  run(record: DocumentRecord, tools: ActionTools): unknown
}

/**
 * The life of a document on its page: read or made anew, saved, submitted, decided, withdrawn, reversed, closed,
 * deleted. What can be edited and done follows from the record and the user's permission.
 */
export function useDocumentPage(options: DocumentOptions) {
  const { kind, waiting = {}, more = {} } = options
  const page = usePage()
  page.msgTime = options.messageTime ?? 1000
  const { hold, isSettled } = pendingWork(page)
  const approvedAs = (record: DocumentRecord): DocumentKind => options.approvedAs?.(record) ?? kind

  const doc = shallowReactive({
    kind,
    record: reactive<DocumentRecord>({}),
    /** Until it is "ready" there is nothing to edit or to do; a failure keeps its message. */
    state: 'loading' as 'loading' | 'ready' | 'failed' | 'left',
    failure: '',
    /** Parts that could not be read, by their names, with the reason. */
    missing: {} as Record<string, string>,
    hasSkeleton: !waiting.load,
    approval: noApproval,
    running: undefined as Action | undefined,
    /** Something changes the record that nobody may edit meanwhile. */
    settling: false,
    /** The answer to a change was lost: the server may be further than the page. */
    isInDoubt: false,
    /** Counts the readings, for what stands beside the record. */
    readings: 0,

    get facts() {
      return factsOf(this.record)
    },
    get approvedAs() {
      return approvedAs(this.record)
    },
    get editable() {
      return this.state === 'ready' && isEditable(kind, this.facts)
    },
    /** Whether a change can be stored. That of a refused product receipt can, though the page is locked. */
    get canSave(): boolean {
      return this.buttons.some(({ action }) => action === 'draft')
    },
    get buttons() {
      if (this.state !== 'ready') return []
      const own = (Object.keys(more) as Action[]).filter((action) => more[action]!.shown?.(this.record))
      return documentButtons(kind, this.facts, this.approval.ownPermission, own)
        .filter(({ action }) => !kind.asksMenu || isPermitted(kind.menu, action))
        .map((button) => ({ ...button, loading: button.action === this.running }))
    },
    start,
    act,
    read,
    hold,
    settle,
  })

  const { tellFault } = tellOutcome(page)
  const others = othersChanges(page, editedFields(kind))
  const { act: actAlone, leave } = pageActions(page, doc)
  const actions = documentActions(options, {
    page,
    doc,
    cover,
    leave,
    maySave,
    lookAgain,
    isUnchanged,
    showAnew,
    sent: others.sent,
  })

  /** The newest question: an answer to an older one is dropped. */
  let question = 0
  let approving: Promise<void> | undefined
  /** The parts that the reading under way could not get, with the reason. */
  let missing: Record<string, string> = {}
  let uncover = () => {}
  let isUnread = false

  options.lists?.forEach(baseList)
  // the rates of exchange may have been corrected since
  if (options.lists?.includes('currencyList')) readAgain('currencyList').catch(() => {})
  const id = options.opened ? options.opened(page.query) : openedId(kind, page.query)
  const found = takeFound(kind)
  const absent = absence(gone)
  // what was handed over is gone after a reload of the browser
  if (id && kind.idIn && !page.query[kind.idIn]) setQuery(page, { ...page.query, [kind.idIn]: id })
  void start()

  watchEffect(() => {
    if (options.title && doc.state === 'ready') page.title = options.title(doc.record)
  })
  // nothing can be typed there; the session may have ended before somebody was asked to approve it
  onPageShow(() => isUnread && doc.state === 'ready' && !doc.editable && void read(doc.record.F_Id!))
  onPageUnload(() => cover())
  return doc

  function factsOf({ F_Id, [`${kind.prefix}_Status`]: status, ...record }: DocumentRecord) {
    const closed = String(status) === '11000' || !!record[kind.closedBy ?? 'IsClosed']
    return { stored: !!F_Id, closed, status: kind.noStatus ? undefined : (status as string | undefined) }
  }

  /** Reads the document or makes a new one, also once more after a failure; one made here may be stored by then. */
  function start() {
    const known = doc.record.F_Id ?? id
    doc.state = 'loading'
    return known ? read(known) : create()
  }

  async function act(action: Action) {
    if (doc.state === 'ready') await actAlone(action, () => run(action).finally(() => cover()))
  }

  async function run(action: Action) {
    if (action === 'draft' || action === 'submit') {
      hold(takeNumber(true))
      if (!(await isSettled('单据未保存'))) return
    } else if (!(await isAsShown())) return
    await actions[action]?.()
  }

  /** After a lost answer the document is read again before anything else is done with it. */
  async function isAsShown() {
    if (!doc.isInDoubt || !doc.record.F_Id) return true
    await showAnew()
    return false
  }

  /** Tells the text, unless it can't be read. */
  async function showAnew(
    text = `${doc.isInDoubt ? '上次操作未收到答复' : '他人已更改'}，单据已刷新，请核对`,
  ) {
    if ((await read(doc.record.F_Id!)) && text) page.showMsg(text)
  }

  /** Whether the server has the document as it was read here; else it has been changed, or is gone. */
  async function isUnchanged() {
    missing = {}
    try {
      // files that can't be read now are no change
      const isSame = !others.hasChanged(await readStored(doc.record.F_Id!, doc.record.Attachment))
      if (isSame) doc.isInDoubt = false
      return isSame
    } catch (error) {
      if (error === gone) return false
      throw error
    }
  }

  /**
   * Whether a document may be saved as `mine`. A stored one is read again first: what somebody else has changed isn't
   * taken back unasked, and one that can't be saved any more is shown as it is now.
   */
  async function maySave(mine: Row) {
    const { F_Id } = doc.record
    if (!F_Id) return true
    let now: DocumentRecord | undefined
    try {
      now = await readStored(F_Id)
    } catch (error) {
      if (error !== gone) {
        tellFault(failureText(error))
        return false
      }
    }
    if (now && offers(now, doc.running!)) return others.mayOverwrite(now, mine)
    if (page.closed) tellFault(doc.isInDoubt ? maybeSaved : '他人已更改，单据未保存')
    else await showAnew()
    return false
  }

  /**
   * After a change that was refused or got no answer: shows what is there, but for what was typed and can still be saved.
   * Gives whether the change is still offered.
   */
  async function lookAgain(action: Action) {
    const { F_Id } = doc.record
    if (!F_Id || page.closed) return false
    if (doc.editable && (await isOpen(F_Id))) return true
    // without an answer nobody knows better
    if (!(await read(F_Id))) return doc.state === 'ready'
    await approving
    return !!doc.approval.failure || doc.buttons.some((button) => button.action === action)
  }

  /** Whether what is edited here can still be saved, as far as anybody knows. */
  function isOpen(id: string) {
    return readStored(id).then(
      (now) => offers(now, 'draft'),
      (error) => error !== gone,
    )
  }

  function offers(record: DocumentRecord, action: Action) {
    return documentButtons(kind, factsOf(record)).some((button) => button.action === action)
  }

  /** Holds work that changes the record itself, such as a customer's terms: nobody edits it meanwhile. */
  async function settle<Result>(work: Promise<Result>) {
    hold(work)
    doc.settling = true
    try {
      return await work
    } finally {
      doc.settling = false
    }
  }

  async function create() {
    if (!options.create) return fail(gone)
    try {
      doc.record = reactive(await options.create(page.query, found))
    } catch (error) {
      return fail(error)
    }
    doc.state = 'ready'
    hold(takeNumber())
    question++
    if (kind.showsSteps) void showApproval(question)
  }

  /** Takes the number of a new document. Without an answer it is asked for again at the save, and `isNeeded` then. */
  async function takeNumber(isNeeded = false) {
    const record: DocumentRecord = doc.record
    const field = `${kind.prefix}_Name`
    if (!kind.number || record.F_Id || record[field]) return
    try {
      const number = await nextNumber(kind, options.numberFor?.(doc.record))
      // the user may have typed one
      record[field] ||= number
    } catch (error) {
      if (isNeeded && !wordsOf(error)) throw error
      page.showMsg(`单据编号读取失败：${failureText(error)}`)
    }
  }

  /**
   * Reads the document and all about its approval. A failure leaves a record that was there as it is, unless it is gone.
   * Gives whether the page shows it as it is now.
   */
  async function read(id: string) {
    const asked = ++question
    const isFirst = doc.state === 'loading'
    if (isFirst) cover(waiting.load)
    // what was allowed before a change may be so no longer
    const before = doc.approval
    doc.approval = { ...before, ownPermission: {} }
    missing = {}
    let approved = options.approvedAs ? undefined : askApproval(id)
    let isRead = false
    try {
      const stored = await readStored(id)
      // as what it is approved follows from the document
      approved ??= askApproval(id, approvedAs(stored))
      const isShown = others.read(stored)
      const record = (await options.loaded?.(stored, doc.record, partOf(stored))) ?? stored
      if (asked !== question) return false
      doc.record = reactive(record)
      doc.missing = missing
      isShown()
      doc.state = 'ready'
      doc.isInDoubt = false
      isRead = true
    } catch (error) {
      if (isFirst || error === gone) fail(error)
      else page.showMsg(`单据读取失败：${failureText(error)}`)
      if (error === gone) tellChange()
    } finally {
      if (isFirst) cover()
      doc.readings++
    }
    isUnread = !isRead
    if (!approved && isFirst) return false
    approving = (approved ?? askApproval(id)).then(async (approval) => {
      if (asked !== question) return
      doc.approval = nextApproval(approval, before, isRead)
      if (isRead) await renewRecords(asked, id, approval)
      // whom the document waits for would find no buttons, and not know why
      const { failure } = doc.approval
      if (failure && asked === question && isInApproval()) doc.missing = { ...doc.missing, 审批状态: failure }
    })
    return isRead
  }

  /** The document as the server has it. */
  async function readStored(id: string, knownFiles?: Attachment[] | null): Promise<DocumentRecord> {
    const files = options.filesApart && $api.file.getFileList(id, options.filesApart)
    // heard of below
    if (files) files.catch(() => {})
    const outcome = await readDocument<DocumentRecord>(kind, id)
    if (outcome.end !== 'answered') throw outcome
    if (!outcome.data) throw gone
    const record = { ...outcome.data, F_Id: outcome.data.F_Id || id }
    if (files) record.Attachment = await partOf(record)('附件', files, knownFiles ?? [])
    return record
  }

  /** What can't be saved anyway opens without a part that could not be read. */
  function partOf(record: DocumentRecord): Part {
    return async (name, asked, none) => {
      try {
        return await asked
      } catch (error) {
        if (offers(record, 'draft')) throw error
        missing[name] = failureText(error)
        return none
      }
    }
  }

  async function askApproval(id?: string, own = doc.approvedAs) {
    const { formId, audit } = own
    if (!formId) return noApproval
    if (id && audit?.atReload) void makeRecordsAgain(own, id)
    return loadApproval({ formId, orderId: id })
  }

  async function showApproval(asked: number, id?: string) {
    const approval = await askApproval(id)
    if (asked === question) doc.approval = nextApproval(approval, doc.approval, true)
  }

  function isInApproval() {
    return String(doc.facts.status) === '11100'
  }

  /** In approval without a record that waits nobody could decide: the server makes them again. */
  async function renewRecords(asked: number, id: string, { records }: Approval) {
    const isOrphan = () => asked === question && isInApproval() && !records.some(isWaiting)
    if (!doc.approvedAs.audit || !isOrphan()) return
    await makeRecordsAgain(doc.approvedAs, id)
    if (isOrphan()) await showApproval(asked, id)
  }

  function fail(reason: unknown) {
    if (reason instanceof Error) reportError(reason)
    doc.failure = reason === gone && !doc.record.F_Id ? absent : failureText(reason)
    doc.state = 'failed'
  }

  /** Covers the page with a text, or uncovers it. */
  function cover(text?: string) {
    uncover()
    uncover = text ? showLoading(text, { mask: true, page }) : () => {}
  }
}
