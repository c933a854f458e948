import { ask, toast, type HostPage } from '@/host'
import type { Row } from '@/utils/records'

/** Whether a field can be changed here, of the record itself or of its lines. */
export type Edited = (field: string, isLine: boolean) => boolean

/** What pages say of a stored record that isn't there any more. */
export const gone = '单据不存在'

const question = {
  title: '已有新的修改',
  text: '您打开之后，有人保存了新的修改。仍要保存的话，会以您看到的内容覆盖这些修改。',
  ok: '仍要保存',
  cancel: '暂不保存',
}

/**
 * What the server has of a record that is open here. Before that is saved again, it is read again, so that nobody takes
 * back unasked what somebody else has saved meanwhile:
 *
 *   const others = othersChanges(page, isEdited)
 *   const show = others.read(answer)  // each time it is read, before anything changes it; `show()` once it is shown
 *   if (await others.mayOverwrite(await read(), record)) …
 *   others.sent(record)  // the server has it, or may have it
 */
export function othersChanges(page: HostPage, isEdited: Edited) {
  /** As texts: the page changes the records themselves. */
  let versions: string[] = []
  /** What it was when it was read last, or saved with an answer. */
  let stored: string | undefined
  const keep = (record: object) => JSON.stringify(record)

  return {
    read(record: Row) {
      const text = keep(record)
      return () => void (versions = [(stored = text)])
    },
    stored: storedRecord,
    sent: (record: object) => void versions.push(keep(record)),
    /**
     * Takes over what has changed there and not here, of all fields that `isTaken` names. In lists of files that are
     * `joined` there is what either has added, but not what either has taken off.
     */
    takeOver(now: Row, record: Row, isTaken: (field: string) => boolean, joined: readonly string[] = []) {
      const known = versions.map((text) => JSON.parse(text) as Row)
      const last = known.at(-1) ?? {}
      for (const field in now)
        if (joined.includes(field)) {
          const [here, there, before] = [record, now, storedRecord()].map((one) => filesIn(one, field))
          const seen = known.flatMap((one) => filesIn(one, field))
          record[field] = last[field] = joinFiles(here!, there!, before!, seen)
        } else if (isTaken(field) && keep([record[field]]) === keep([last[field]]))
          record[field] = last[field] = now[field]
      versions.push(keep(last))
      stored = keep(now)
    },
    /** Asks the user where `now`, as it was just read, has changes that `mine` would take back. */
    async mayOverwrite(now: Row, mine: Row) {
      if (hasChanged(now, mine)) {
        // who has left can't be asked
        if (page.closed) toast(`${page.title}：${question.title}，您的修改未保存`, { isOutcome: true })
        if (page.closed || !(await ask(question))) return false
      }
      versions.push(keep(now))
      return true
    },
    hasChanged,
  }

  function storedRecord() {
    return stored ? (JSON.parse(stored) as Row) : undefined
  }

  function hasChanged(now: Row, ...mine: Row[]) {
    if (versions.includes(keep(now))) return false
    return isChanged(now, [...versions.map((text) => JSON.parse(text) as Row), ...mine], isEdited)
  }
}

const filesIn = (record: Row | undefined, field: string) => (record?.[field] ?? []) as Row[]
const hasFile = (files: readonly Row[], { F_Id }: Row) => files.some((file) => file.F_Id === F_Id)

/** Whether a list of files has one that none of the known records has. */
export const hasNewFile = (record: Row, field: string, known: readonly (Row | undefined)[]) =>
  filesIn(record, field).some((file) => !known.some((one) => hasFile(filesIn(one, field), file)))

/** `before` is what the server had last; what was `seen` here and is here no more was taken off. */
const joinFiles = (here: Row[], there: Row[], before: Row[], seen: Row[]) => [
  ...here.filter((file) => hasFile(there, file) || !hasFile(before, file)),
  ...there.filter((file) => !hasFile([...here, ...seen], file)),
]

/** Whether a field that can be edited has a value now that it has in no known version. */
export function isChanged(now: Row, known: readonly Row[], isEdited: Edited) {
  const [own, ...others] = [now, ...known].map((record) => valuesOf(record, isEdited))
  const fields = new Set([own!, ...others].flatMap((values) => [...values.keys()]))
  return [...fields].some((field) => others.every((values) => values.get(field) !== own!.get(field)))
}

/** What can be edited and isn't empty, in one form however it was written. Files come and go one by one. */
function valuesOf(record: Row, isEdited: Edited) {
  const edited = Object.entries(record).filter(([field]) => isEdited(field, false))
  const values = edited.flatMap(([field, value]): [string, string][] =>
    Array.isArray(value) && /(Attachment|Attchs)$/.test(field)
      ? value.map(({ F_Id }: Row) => [String(F_Id ?? ''), 'file'])
      : [[field, textOf(value, isEdited)]],
  )
  return new Map(values.filter(([field, text]) => field && text))
}

/** Lines in any order: those in which nobody has entered anything don't count. */
function textOf(value: unknown, isEdited: Edited): string {
  if (Array.isArray(value)) return joined(value.map((part) => textOf(part, isEdited)))
  if (typeof value === 'object' && value) {
    const parts = Object.entries(value).filter(([field]) => isEdited(field, true))
    return joined(parts.map(([field, part]) => named(field, textOf(part, isEdited))))
  }
  if (typeof value === 'number') return String(Number(value.toFixed(8)))
  const text = value === false ? '' : String(value ?? '').trim()
  if (/^-?\d+\.\d+$/.test(text)) return String(Number(text))
  // pages and servers write times with a blank or a "T", and a day with its midnight or without
  return text.replace(/^(\d{4}-\d\d-\d\d)T/, '$1 ').replace(/^(\d{4}-\d\d-\d\d) 00:00(:00.*)?$/, '$1')
}

const named = (field: string, text: string) => text && `${field}:${text}`
const joined = (texts: string[]) => texts.filter(Boolean).sort().join('\n')
