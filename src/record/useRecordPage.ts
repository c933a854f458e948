import { reactive, shallowReactive } from 'vue'
import { readErp } from '@/api/askErp'
import { gone, hasNewFile, othersChanges } from '@/api/othersChanges'
import { pendingWork } from '@/api/pendingWork'
import { saveTwice } from '@/api/saveTwice'
import { failureText } from '@/api/send'
import { tellOutcome } from '@/api/tellOutcome'
import { isBlank } from '@/component/data-select/choice'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { goBack, setQuery, toast, topPage, usePage } from '@/host'
import { tellChange } from '@/session/changes'
import type { Row } from '@/utils/records'
import { leaveField } from '@/utils/taps'
import { underWay } from '@/utils/underWay'
import { confirmed, sendChange, sendRemoval, takeSaved } from './changes'

export interface MasterRecord extends Row {
  F_Id?: string
}

/** How a record is shown: open for changes, for reading, or for reading without any button. */
type Mode = 'editing' | 'reading' | 'locked'

/**
 * A save that the page itself starts, as for a picture that has arrived. Everything goes on as before it; it is done
 * also when the user has left.
 */
interface OwnSave {
  /** Values that go out with the record, which takes them only once the server has accepted them. */
  values?: Row
  /** What is missing or wrong is no matter. */
  unchecked?: true
}

type Change = 'Add' | 'Edit' | 'Remove'

/** Where a record lies that is a part of another one, such as a contact of a customer. */
export interface Whole<R> {
  has(record: R): boolean
  /** Gives the record as the server has it. Missing while it has nothing of the whole. */
  read?(id: string): Promise<R | null>
  /** Gives the record as it is now; nothing after a refusal, which it tells. */
  save(record: R): Promise<R | undefined>
  /** Asks first; gives whether it is gone. */
  remove(record: R): Promise<boolean>
}

/** What one kind of master record says; everything else is the same for all of them. */
export interface RecordOptions<R extends MasterRecord = MasterRecord> {
  /**
   * Its path on the ERP server, such as "api/PSIBase/Interval"; `Add`, `Edit` and `Remove` lie below it. One that lies in
   * another record goes to the server with that, and is edited there in place until then.
   */
  entity: string | Whole<R>
  /** The field of its own id; missing: `F_Id`. */
  idField?: string
  /** Its fields, card by card. */
  cards: readonly (readonly FieldItem<R>[])[]
  /** What can be edited beside the fields of the cards. */
  edits?: readonly string[]
  /** Its lists of files to which several people add, without a question to anybody. */
  joined?: readonly string[]
  /**
   * Its lists by the field by which a row is known that has no id yet: one that was stored though its answer was lost isn't
   * added again.
   */
  lists?: Readonly<Record<string, string>>
  /** The stored record as its opener has it: shown until it is read, which `id` can ask for without it, too. */
  row?: R
  id?: string
  /** Reads the stored record, where `GetEntity` with the id as `keyValue` doesn't do. */
  read?(id: string): Promise<R | null>
  /** A new record with its defaults, for a page opened without a stored one. */
  create(): R | Promise<R>
  /** A stored record opens for reading. */
  reading?: true
  /** The user may not change it. */
  readOnly?: boolean
  /** What follows an addition, and a change. Missing: reading where stored records open so, else the page closes. */
  after?: Partial<Record<'Add' | 'Edit', Mode | 'closed'>>
  /** The server makes up a record as it saves it: that comes with the answer, or the record is read again. */
  completed?: 'answer' | 'read'
  /** 删除 is offered: always, or only then; "behind" another button while it is read. */
  removable?: true | Mode | 'behind'
  /** Where its removal goes, and what is asked before it, if these aren't the usual ones. */
  removal?(record: R): { entity?: string; question?: string }
  /** What is wrong with the record beside missing values; nothing is sent then. */
  check?(record: R): string | undefined
  /** What goes to the server in place of what the user has left empty. */
  fills?(record: R): Partial<R>
  /** What is sent, where it isn't the record itself. */
  body?(record: R): object
  /** What the page says after its changes. */
  done?: Partial<Record<Change, string>>
  /** What it says where the server refuses a save without a word; "失败" when missing. */
  refused?: string
  /** What else follows a change, such as a list to be fetched anew. `own` is that of the page's own save. */
  changed?(action: Change, record: R, own?: OwnSave): unknown
}

/**
 * The life of a master record on its page: made anew or read, changed, saved, removed. A whole page is
 *
 *   const page = useRecordPage({ entity: 'api/PSIBase/Interval', row: takeHandOff('selectPeriod'), create, cards })
 *   <RecordPage :page="page" />
 *
 * Lists open it by `openRecord`, which hands over the row. A record that the server gives in a list alone has a `read` of
 * its own: `findRow` looks there.
 */
export function useRecordPage<R extends MasterRecord>(options: RecordOptions<R>) {
  const { entity, idField = 'F_Id', cards, edits = [], joined = [], lists = {} } = options
  const within = typeof entity === 'string' ? undefined : entity
  const idOf = (record: R) => record[idField] as string | undefined
  const isStored = (record: R) => (within ? within.has(record) : !!idOf(record))
  const row = options.row && isStored(options.row) ? options.row : undefined
  const id = options.id ?? (row && idOf(row))
  const page = usePage()
  const { tellFault } = tellOutcome(page)
  const sendNew = saveTwice(page)
  const shown = cards.flat().filter(({ type }) => type !== 'read')
  const listed = [...edits, ...joined, ...Object.keys(lists)]
  const edited = new Set([...listed, ...shown.map(({ fieldName }) => fieldName)])
  const others = othersChanges(page, (field, isLine) =>
    isLine ? !/^(F_Id$|Modify_)/.test(field) : edited.has(field),
  )
  const { hold, isSettled } = pendingWork(page)
  /** The save under way. */
  let saving: Promise<boolean> | undefined

  const state = shallowReactive({
    cards,
    record: reactive(row && !id ? row : { ...row }) as R,
    /** Until it is "ready" there is nothing to change. */
    state: 'loading' as 'loading' | 'ready' | 'failed' | 'left',
    /** Why the record could not be had. */
    failure: '',
    mode: (options.readOnly || (options.reading && (row || id)) ? 'reading' : 'editing') as Mode,
    readOnly: !!options.readOnly,
    get editable() {
      return this.state === 'ready' && this.mode === 'editing'
    },
    /** There is something to show, also while it is being loaded. */
    get stored() {
      return isStored(this.record)
    },
    /** How 删除 is offered now, if at all. */
    get removable() {
      const { removable } = options
      const when = removable === 'behind' ? 'reading' : removable
      return this.stored && (when === true || when === this.mode) ? removable : undefined
    },
    running: false,
    /** A save was tried: missing values are told from then on. */
    tried: false,
    /** What is missing or wrong, by field. */
    get faults(): Record<string, string> {
      if (!this.tried) return {}
      const faults = cards.flat().map((item) => [item.fieldName, faultOf(item, this.record[item.fieldName])])
      return Object.fromEntries(faults.filter(([, fault]) => fault))
    },
    /** The record as the server had it last, whatever was changed here since; or as it is here while it is new. */
    asStored: () => (others.stored() ?? state.record) as R,
    /** Takes what another page has changed on the server, but where something was changed here. */
    take: (now: R) => others.takeOver(now, state.record, () => true),
    load,
    edit: () => void (state.mode = 'editing'),
    save,
    remove,
    /** Lets the saves wait for files on their way. */
    hold,
  })
  void load()
  return state

  /** Reads the record or makes a new one, also once more after a failure. */
  async function load() {
    state.state = 'loading'
    try {
      if (id) await read(id)
      else if (!row) state.record = reactive(await options.create()) as R
      state.state = 'ready'
    } catch (error) {
      fail(error)
    }
  }

  async function read(id: string) {
    const stored = await readStored(id)
    const isShown = others.read(stored)
    state.record = reactive(stored) as R
    isShown()
  }

  async function readStored(id: string): Promise<R> {
    const stored = await ((within ?? options).read?.(id) ??
      readErp<R | null>(`${entity}/GetEntity`, { keyValue: id }))
    if (!stored) throw gone
    return stored
  }

  /** A stored record as it is before it is changed; nothing when it can't be had, which the page tells. */
  async function lookUp(): Promise<R | undefined> {
    try {
      return await readStored(idOf(state.record)!)
    } catch (error) {
      if (error !== gone) return void tellFault(failureText(error))
      tellFault(gone)
      fail(gone)
    }
  }

  function fail(reason: unknown) {
    state.failure = failureText(reason)
    state.state = 'failed'
    if (reason === gone) tellChange()
  }

  /** Gives whether the server has it. The page's own saves wait for their turn. */
  async function save(own?: OwnSave): Promise<boolean> {
    // as `pageActions` does
    if (!own) leaveField()
    while (own && saving) await saving
    if (state.running || state.state !== 'ready' || !(own || state.editable)) return false
    if (!own?.unchecked && isFaulty(own?.values)) return false
    state.running = true
    try {
      saving = underWay(async () => (await isSettled('未保存', !!own)) && send(own))
      return await saving
    } finally {
      saving = undefined
      state.running = false
    }
  }

  function faultOf({ required, fault }: FieldItem<R>, value: unknown) {
    return typeof required === 'string' && isBlank(value) ? required : fault?.(value)
  }

  function isFaulty(values?: Row) {
    state.tried = true
    const fault = options.check?.({ ...state.record, ...values })
    if (fault) page.showMsg(fault)
    return !!fault || Object.keys(state.faults).length > 0
  }

  async function send(own?: OwnSave, tries = 3): Promise<boolean> {
    const { record } = state
    const action = isStored(record) ? 'Edit' : 'Add'
    if (idOf(record) && !(await maySave(record, own))) return false
    const whole: R = { ...record, ...options.fills?.(record), ...own?.values }
    others.sent(whole)
    const saved: Partial<R> | undefined = await (within ? within.save(record) : post(action, whole))
    if (!saved) return false
    if (tries > 1 && action === 'Edit' && (await isOverwritten(whole))) return send(own, tries - 1)
    others.read({ ...whole, ...saved })()
    if (within) state.record = saved as R
    else {
      Object.assign(record, own?.values)
      if (options.completed === 'answer') takeSaved(record, whole, saved)
      // what is saved once more is changed, not added
      ;(record as Row)[idField] ||= saved[idField] || saved.F_Id
    }
    options.changed?.(action, state.record, own)
    const next = own ? state.mode : (options.after?.[action] ?? (options.reading ? 'reading' : 'closed'))
    if (next === 'closed') leave(action)
    else {
      const text = !own && options.done?.[action]
      if (text) page.showMsg(text, 'success')
      await stay(next, action === 'Add')
    }
    return true
  }

  /**
   * A stored record is read again first: what somebody else has changed isn't taken back unasked. What can't be edited
   * here goes along as it is there, and with a save of the page's own all that was left alone.
   */
  async function maySave(record: R, own?: OwnSave) {
    const now = await lookUp()
    if (!now) return false
    for (const [field, key] of Object.entries(lists))
      for (const line of (record[field] ?? []) as Row[])
        line.F_Id ||= ((now[field] ?? []) as Row[]).find((one) => one[key] === line[key])?.F_Id
    others.takeOver(now, record, (field) => !!own || !edited.has(field), joined)
    return others.mayOverwrite(now, { ...record, ...own?.values })
  }

  /** Whether new files are gone again: somebody who saved at the same moment knew nothing of them. */
  async function isOverwritten(whole: R) {
    const before = others.stored()
    const isNew = (...known: (Row | undefined)[]) => joined.some((field) => hasNewFile(whole, field, known))
    if (!isNew(before)) return false
    const now = await readStored(idOf(whole)!).catch(() => undefined)
    return !!now && isNew(before, now)
  }

  function post(action: 'Add' | 'Edit', whole: R) {
    const data = options.body?.(whole) ?? whole
    // what is worked out for it is none of a colleague's, either
    others.sent(data)
    const manner = { ownText: options.refused ?? '失败', sendNew: action === 'Add' ? sendNew : undefined }
    return sendChange<Partial<R>>(page, `${entity}/${action}`, data, manner)
  }

  async function stay(mode: Mode, isNew: boolean) {
    const id = idOf(state.record)
    state.mode = mode
    if (!id || within) return
    if (isNew) setQuery(page, { ...page.query, id })
    if (options.completed === 'read')
      await read(id).catch((error) => page.showMsg(`资料读取失败：${failureText(error)}`))
  }

  async function remove() {
    const { record } = state
    const { entity: path = `${entity}`, question } = options.removal?.(record) ?? {}
    const send = async () => (await sendRemoval(page, path, idOf(record))) ?? (await isGone())
    if (!(await (within ? within.remove(record) : confirmed(question, send)))) return
    options.changed?.('Remove', record)
    leave('Remove')
  }

  /** After a removal that was refused or got no answer. What nobody is editing here shows as it is. */
  async function isGone() {
    const id = idOf(state.record)!
    try {
      await (state.editable ? readStored(id) : read(id))
      return false
    } catch (error) {
      return error === gone
    }
  }

  /** Until the page is gone there is nothing more to do; one that the user has left already closes no other. */
  function leave(action: Change) {
    state.state = 'left'
    const text = options.done?.[action]
    if (text) toast(text)
    if (topPage() === page) void goBack()
  }
}
