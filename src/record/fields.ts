import type { Ref } from 'vue'
import { accountList, baseList, dictionary, mayCome, subjectList } from '@/api/lists'
import { keepName, nameOf } from '@/api/names'
import { chosenOption } from '@/component/data-select/choice'
import { haveCome } from '@/component/entries'
import type { FieldItem, Option } from '@/component/field-row/fieldItem'
import type { Picked } from '@/component/pick'
import { usePage } from '@/host'
import { choose, pick } from '@/selection/pick'
import type { ListedKind } from '@/selection/pickers'
import { store } from '@/store'
import type { Period } from '@/store/baseData'
import type { Row } from '@/utils/records'

// Fields that keep an id, are chosen on a page of their own, and show the name that the list of base data has.

/** Marks that stand before the quantities of good and of defective pieces. */
export const marks = {
  good: { text: '良', color: '#07c160' },
  bad: { text: '次', color: '#ee0a24' },
}

/** What a field takes of a choice; nothing when the picker was left. */
export const taken = (fieldName: string, picked: Picked, nick?: string) => {
  if (picked.outcome === 'left') return undefined
  const { value, text } = picked.outcome === 'chosen' ? picked : { value: '', text: '' }
  return { [fieldName]: value, ...(nick && { [nick]: text }) }
}

/** The name of a member of the staff, "" while it may still come; one whom the list lacks has none. */
export function employeeName(id: unknown) {
  const people = store.userListToSelectList
  return labelIn(people, id) ?? (!people.length || mayCome('userListToSelectList', id) ? '' : undefined)
}

/** A member of the staff; whom the list doesn't name the record does in `nick`, or else the id. */
export const employeeField = (
  label: string,
  fieldName: string,
  placeholder: string,
  nick?: string,
): FieldItem => ({
  label,
  fieldName,
  placeholder,
  type: 'choose',
  text({ [fieldName]: id, ...record }) {
    const name = employeeName(id)
    return name || String((nick && record[nick]) || (name ?? id ?? ''))
  },
  choose: async () => taken(fieldName, await pick('employee'), nick),
})

/** One that the list lacks shows by the name that the record has in `nick`. */
export const departmentField = (
  label: string,
  fieldName: string,
  placeholder: string,
  nick?: string,
): FieldItem => ({
  label,
  fieldName,
  placeholder,
  type: 'choose',
  text: ({ [fieldName]: id, ...record }) =>
    nameOf('departmentList', id) || String((nick && record[nick]) ?? ''),
  async choose() {
    const picked = await pick('department')
    if (picked.outcome === 'chosen') keepName('departmentList', picked.value, picked.text)
    return taken(fieldName, picked, nick)
  },
})

/** The name that a list has for an id. */
export const labelIn = (list: readonly Option[], id: unknown) => chosenOption(list, id)?.label

/**
 * For setup(): an entry of a dictionary, or of the shared list that holds it, chosen by the picker that is there for it.
 * A record that keeps the name, too, has it in `nick`.
 */
export function dictionaryField(
  label: string,
  fieldName: string,
  name: string,
  picker: ListedKind,
  nick?: string,
): FieldItem {
  const page = usePage()
  const entries = name in store ? baseList(name as 'CRMSource') : dictionary(name)
  return {
    label,
    fieldName,
    type: 'choose',
    text: ({ [fieldName]: id, ...record }) =>
      nick ? String(record[nick] ?? '') : labelIn(entries.value, id),
    async choose() {
      if (!(await haveCome(entries.load())) || page.closed) return undefined
      return taken(fieldName, await pick(picker, { showList: entries.value }), nick)
    },
  }
}

/** A settlement term. Its record has the names beside the id, as the server sends them. */
export const periodField = (fieldName: string): FieldItem => ({
  label: '结算期限',
  fieldName,
  type: 'choose',
  placeholder: '请选择结算期限',
  text: ({ IntervalName, IntervalNick }) => [IntervalName, IntervalNick].filter(Boolean).join(' - '),
  async choose() {
    const period = await choose('period')
    return period && periodTerms(fieldName, period)
  },
})

export const periodTerms = (fieldName: string, { F_Id, Interval_Name, Interval_Nick }: Period): Row => ({
  [fieldName]: F_Id,
  IntervalName: Interval_Name,
  IntervalNick: Interval_Nick,
})

/** An entry of a list, or none. */
export const optionField = (
  label: string,
  fieldName: string,
  list: Readonly<Ref<readonly Option[]>> & Pick<FieldItem, 'load'>,
): FieldItem => ({
  label,
  fieldName,
  type: 'select',
  placeholder: '请选择',
  options: () => [{ value: '', label: '请选择' }, ...list.value],
  load: list.load,
  text: ({ [fieldName]: id }) => labelIn(list.value, id),
})

/** For setup(): the account that money goes through, which brings its subject; one that was deleted has no name. */
export function payTypeField(label: string, prefix: string): FieldItem {
  const accounts = accountList()
  return {
    label,
    fieldName: `${prefix}_PayType`,
    type: 'choose',
    required: true,
    placeholder: `选择${label}`,
    text: ({ [`${prefix}_PayType`]: id }) => nameOf('PayType', id),
    async choose({ [`${prefix}_PayType`]: last, [`${prefix}_Account`]: subject }) {
      const account = await choose('payType')
      // a subject of the document's own stays
      if (!account || account.rowId === last) return undefined
      keepName('PayType', account.rowId, [account.PayType_Name, account.PayType_Nick].join(' '))
      const isOfLast = accounts.value.some((row) => row.rowId === last && row.PayType_Account === subject)
      return {
        [`${prefix}_PayType`]: account.rowId,
        [`${prefix}_Account`]: account.PayType_Account || (isOfLast ? '' : subject),
      }
    },
  }
}

/** For setup(): a subject of the accounts. */
export function ledgerField(prefix: string): FieldItem {
  subjectList()
  return {
    label: '关联会计科目',
    fieldName: `${prefix}_Account`,
    type: 'choose',
    placeholder: '选择关联会计科目',
    text: ({ [`${prefix}_Account`]: id }) => nameOf('InoutType', id),
    async choose() {
      const subject = await choose('ledger')
      if (!subject) return undefined
      keepName('InoutType', subject.value, [subject.InoutTypeName, subject.InoutTypeNick].join(' '))
      return { [`${prefix}_Account`]: subject.value }
    },
  }
}
