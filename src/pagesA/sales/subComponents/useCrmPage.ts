/*
 * Sets up the record page for one entry of `crmKinds`, which supplies the entity, the fields, the
 * check and the body. A stored record and a new one both go through `begin`, which adds the
 * customer's fields and whatever the kind completes. The kind's own hooks hear of a record when it
 * is read and when it has changed.
 */
import { baseList } from '@/api/lists'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { usePage } from '@/host'
import { openedRow } from '@/record/openRecord'
import { useRecordPage, type RecordOptions } from '@/record/useRecordPage'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { crmKinds, missingDates, type CrmName } from './crmKinds'
import { customerBelow } from './customerContext'
import { findRow } from '@/record/findRow'

interface CrmOptions extends Partial<Pick<RecordOptions, 'reading' | 'after' | 'done'>> {
  /** Fields below those of its kind. */
  more?: readonly FieldItem[]
}

/** `useRecordPage` for an opportunity, a clue or a project; the customer whose page lies below is also its own. */
export function useCrmPage(name: CrmName, { more = [], ...options }: CrmOptions = {}) {
  const kind = crmKinds[name]
  const opened = getShijian()
  const row = openedRow(name)
  const customer = customerBelow(kind.context)
  void baseList('userListToSelectList')

  async function begin(record: Row) {
    // A record that already names its owner keeps it, even when opened from another customer's
    // page.
    const own = customer && !record[kind.owner] ? kind.take(customer) : {}
    // Later spreads win: what `complete` returns replaces the customer's fields. It is given the
    // bare record, without them.
    return { ...record, ...own, ...(await kind.complete?.(record)) }
  }

  return useRecordPage({
    ...options,
    entity: kind.entity,
    idField: 'rowId',
    id: usePage().query.id,
    row,
    async read(id) {
      const stored = await findRow(kind.entity, id)
      kind.stored?.(stored)
      return begin(stored)
    },
    create: () => begin({}),
    cards: [kind.fields(!!customer), more],
    check: kind.fault,
    fills: (record) => missingDates(kind, record, opened),
    body: kind.body,
    changed(_, record) {
      kind.stored?.(record)
      kind.changed?.()
    },
  })
}
