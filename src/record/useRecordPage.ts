import { reactive, shallowReactive } from 'vue'
import { askErp } from '@/api/askErp'
import { saveTwice } from '@/api/saveTwice'
import { failureText } from '@/api/send'
import { isBlank } from '@/component/data-select/choice'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { goBack, topPage, usePage } from '@/host'
import type { Row } from '@/utils/records'
import { removeRecord, sendChange } from './changes'

export interface MasterRecord extends Row {
  F_Id?: string
}

/** What one kind of master record says; everything else is the same for all of them. */
export interface RecordOptions<R extends MasterRecord = MasterRecord> {
  /** Its path on the ERP server, such as "api/PSIBase/Interval"; `Add`, `Edit` and `Remove` lie below it. */
  entity: string
  /** Its fields, card by card. */
  cards: readonly (readonly FieldItem<R>[])[]
  /** The stored record as its opener has it. It is edited as it is, unless `id` is there to read it by. */
  row?: R
  id?: string
  /** Reads the stored record, where `GetEntity` with the id as `keyValue` doesn't do. */
  read?(id: string): Promise<R>
  /** A new record with its defaults, for a page opened without a stored one. */
  create(): R | Promise<R>
  /** A stored record opens for reading, and is shown so again after a save. Without this a save closes the page. */
  reading?: true
  /** A save leaves the page open, and the record editable. */
  stays?: true
  removable?: true
  /** What is wrong with the record beside missing values; nothing is sent then. */
  check?(record: R): string | undefined
  /** What is sent, where it isn't the record itself. */
  body?(record: R): object
  /** What else follows a change, such as a message or a list to be fetched anew. */
  changed?(action: 'Add' | 'Edit' | 'Remove', record: R): unknown
}

/**
 * The life of a master record on its page: made anew or read, changed, saved, removed. A whole page is
 *
 *   const page = useRecordPage({ entity: 'api/PSIBase/Interval', row: takeHandOff('selectPeriod'), create, cards })
 *   <RecordPage :page="page" />
 *
 * Lists open it by `openRecord`, which hands over the row.
 */
export function useRecordPage<R extends MasterRecord>(options: RecordOptions<R>) {
  const { entity, cards, id } = options
  const row = options.row?.F_Id ? options.row : undefined
  const page = usePage()
  const sendNew = saveTwice()

  const state = shallowReactive({
    cards,
    removable: options.removable,
    record: reactive({ ...row }) as R,
    /** Until it is "ready" there is nothing to change. */
    state: 'loading' as 'loading' | 'ready' | 'failed' | 'left',
    /** Why the record could not be had. */
    failure: '',
    editing: !(options.reading && (row || id)),
    get editable() {
      return this.state === 'ready' && this.editing
    },
    running: false,
    /** A save was tried: missing values are told from then on. */
    tried: false,
    get faults(): Record<string, string> {
      const missing = cards
        .flat()
        .filter(({ required, fieldName }) => typeof required === 'string' && isBlank(this.record[fieldName]))
      return this.tried
        ? Object.fromEntries(missing.map((item) => [item.fieldName, String(item.required)]))
        : {}
    },
    load,
    edit: () => void (state.editing = true),
    save,
    remove,
  })
  void load()
  return state

  /** Also once more, after a failure. */
  async function load() {
    state.state = 'loading'
    try {
      if (id) state.record = reactive(await (options.read ?? read)(id)) as R
      else if (!row) state.record = reactive(await options.create()) as R
      state.state = 'ready'
    } catch (error) {
      state.failure = failureText(error)
      state.state = 'failed'
    }
  }

  async function read(id: string) {
    const outcome = await askErp<R>({ path: `${entity}/GetEntity`, query: { keyValue: id } })
    if (outcome.end !== 'answered') throw outcome
    return outcome.data
  }

  async function save() {
    if (state.running || !state.editable) return
    state.tried = true
    const { record, faults } = state
    const fault = options.check?.(record)
    if (fault) page.showMsg(fault)
    if (fault || Object.keys(faults).length) return
    state.running = true
    const action = record.F_Id ? 'Edit' : 'Add'
    const data = options.body?.(record) ?? record
    const manner = action === 'Add' ? { sendNew } : {}
    const saved = await sendChange<Partial<R>>(page, `${entity}/${action}`, data, manner)
    state.running = false
    if (!saved) return
    // what is saved once more is changed, not added
    record.F_Id ||= (saved as R).F_Id
    state.editing = !options.reading
    options.changed?.(action, record)
    if (!options.reading && !options.stays) leave()
  }

  async function remove() {
    const { record } = state
    if (!(await removeRecord(page, entity, record.F_Id))) return
    options.changed?.('Remove', record)
    leave()
  }

  /** Until the page is gone there is nothing more to do; one that the user has left already closes no other. */
  function leave() {
    state.state = 'left'
    if (topPage() === page) void goBack()
  }
}
