/*
 * Turns the description of a form's field into the row that draws it. rowOf looks up the item's
 * kind in `kinds` and lays the part it gets over the common attributes, so a part may replace the
 * placeholder. Some kinds are edited in place, others are chosen on a page that onPage opens; the
 * chosen value comes back as a set of changes, to which `companions` adds the further fields named
 * by the item's `answer`. Most parts hold functions of the record, which read it when they are
 * called. Only "units" reports a change by itself, through the form's `change`.
 */
import { choiceLabel, chosenOption, keptChoice } from '@/component/data-select/choice'
import { keepName, nameOf } from '@/api/names'
import dataSelect from '@/component/data-select/dataSelect.vue'
import { haveCome } from '@/component/entries'
import { optionsOf, type FieldItem } from '@/component/field-row/fieldItem'
import type { OpenPicker, Picked } from '@/component/pick'
import TreeSelect from '@/component/tree-select/TreeSelect.vue'
import { formatNum, showNumber } from '@/utils/numbers'
import { placeNames } from '@/utils/places'
import type { Row } from '@/utils/records'
import DateTimeField from './DateTimeField.vue'
import { kindOf, type DataFormItem } from './formItem'
import UnitsField from './UnitsField.vue'

interface Form {
  pick: OpenPicker
  /** Options and departments are chosen on pages of their own instead of in place. */
  onPages: boolean
  /**
   * `item` is the one whose field was changed: for a unit that is the item in `canChange`, not the
   * number beside it.
   */
  change: (changes: Row, item: DataFormItem) => void
}

/** The row that draws an item. */
export const rowOf = (item: DataFormItem, form: Form): FieldItem => ({
  label: item.label ?? '',
  fieldName: item.fieldName,
  required: item.required,
  placeholder: item.inputProps?.placeholder ?? '请选择',
  ...(kinds[kindOf(item)] ?? nothing)(item, form),
})

/**
 * Only what differs from the common attributes in rowOf; whatever a part sets wins over them.
 */
type RowPart = (item: DataFormItem, form: Form) => Partial<FieldItem>

const nothing = (): Partial<FieldItem> => ({ type: 'read', text: () => '' })
/**
 * For fields that are typed into; it replaces the 请选择 that rowOf starts from.
 */
const placeholderOf = ({ inputProps }: DataFormItem) => inputProps?.placeholder ?? '请输入'
const isLocked = ({ inputProps = {} }: DataFormItem) => !!(inputProps.disabled || inputProps.readOnly)

const text: RowPart = (item) => ({ type: 'text', placeholder: placeholderOf(item) })

/**
 * Called while `kinds` is being built, so it has to be defined above it.
 */
const tree =
  (kind?: 'department' | 'materialType' | 'materialFamily'): RowPart =>
  (item) => ({
    type: 'control',
    control: TreeSelect,
    // Without a kind the tree is built from the item's own options; with one, no options are
    // passed.
    controlProps: () => ({ kind, title: item.label, ...(!kind && { options: optionsOf(item) }) }),
  })

type Chosen = Extract<Picked, { outcome: 'chosen' }>

/** A choice on a page of its own. `written` gives what it writes beside what the item itself names. */
const onPage = (
  item: DataFormItem,
  { pick }: Form,
  kind: string,
  written: (picked: Chosen) => unknown,
  { input, more }: { input?: (record: Row) => object; more?: (picked: Chosen) => Row } = {},
): Partial<FieldItem> => ({
  type: 'choose',
  async choose(record) {
    const picked = await pick(kind, input?.(record))
    if (picked.outcome !== 'chosen') return undefined
    // Later entries win: what `answer` fills may override both the item's own field and what
    // `more` gives.
    return {
      [item.fieldName]: written(picked),
      ...more?.(picked),
      ...companions(item, picked.choice, record),
    }
  },
})

/**
 * With { Stock_Id: 'StockId' } a choice { StockId: 7 } gives { Stock_Id: 7 }. A property that the
 * choice lacks is written as undefined, which clears the field.
 */
const companions = ({ answer = {} }: DataFormItem, choice: Row, record: Row): Row =>
  typeof answer === 'function'
    ? answer(choice, record)
    : Object.fromEntries(Object.entries(answer).map(([field, own]) => [field, choice[own]]))

/**
 * Stores the shown name, not an id; an id gets into the record only through `answer`.
 */
const employee: RowPart = (item, form) => onPage(item, form, 'employee', ({ text }) => text)

const kinds: Partial<Record<string, RowPart>> = {
  text,
  textarea: text,
  number: (item) => ({
    type: item.inputProps?.disabled ? 'read' : 'number',
    text: item.inputProps?.disabled ? (record) => shownNumber(record[item.fieldName], item) : undefined,
    digits: item.inputProps?.digits,
    noZero: !item.inputProps?.keepZero,
    placeholder: placeholderOf(item),
  }),
  switch: (item) =>
    isLocked(item)
      ? { type: 'read', text: (record) => (record[item.fieldName] ? '是' : '否') }
      : { type: 'switch' },
  date: (item) => ({ type: 'date', shown: (record) => !!record[item.fieldName] }),
  datetime: (item) => ({
    type: 'control',
    shown: (record) => item.evenEmpty || !!record[item.fieldName],
    control: DateTimeField,
    controlProps: () => ({ label: item.label }),
  }),
  units: (item, { change }) => ({
    type: 'control',
    control: UnitsField,
    // Runs with the record at hand, so the unit's name follows the field that `units` names.
    controlProps(record) {
      const { canChange, digits } = item.inputProps ?? {}
      // Without `units` this looks up the field '', which a record normally lacks, and the name
      // stays empty.
      const id = record[item.units ?? '']
      return {
        digits,
        placeholder: placeholderOf(item),
        label: item.label,
        name: canChange ? '' : String(item.mapData?.find((unit) => unit.Id === id)?.Nick ?? id ?? ''),
        unit: canChange && record[canChange.fieldName],
        choice: canChange && kindOf(canChange) === 'select' ? canChange : undefined,
        // Only reached with a `canChange`, since `choice` is missing otherwise; hence the `!`
        // below.
        onChoose(value: unknown) {
          const unit = canChange!
          // Unit and companions go in one change. Where no option fits the value, the spread gives
          // an empty choice, and the fields in a record-like `answer` are cleared.
          change(
            {
              [unit.fieldName]: value,
              ...companions(unit, { ...chosenOption(optionsOf(unit), value) }, record),
            },
            unit,
          )
        },
      }
    },
  }),
  // Three shapes: only shown when locked, a dropdown in place, or a page of its own. All of them
  // look the label up in the options.
  select(item, form) {
    const { fieldName, load, inputProps = {} } = item
    // A function, because `load` may bring the options after the row was built.
    const options = () => optionsOf(item)
    const label = (record: Row) => choiceLabel(options(), record[fieldName])
    if (isLocked(item)) return { type: 'read', text: label }
    if (!form.onPages)
      return {
        type: 'control',
        control: dataSelect,
        // The dropdown writes the field itself; this adds what depends on the choice.
        follow: (kept, record) => companions(item, { ...chosenOption(options(), kept) }, record),
        controlProps: () => ({
          options: options(),
          load,
          labelInValue: inputProps.labelInValue,
          stringifyValue: inputProps.stringifyValue,
          keeps: inputProps.keeps,
        }),
      }
    // keptChoice gets the same inputProps as the dropdown, so the record holds the same shape
    // whichever way was used.
    const row = onPage(item, form, 'generic', ({ choice }) => keptChoice(choice as never, inputProps), {
      input: () => ({ backName: fieldName, showLabel: 'label', showList: options() }),
    })
    return {
      ...row,
      text: label,
      // The list is handed to the page as it opens, so the options must be there before. If they
      // don't come, no page opens and nothing changes.
      choose: async (record) => ((await haveCome(load?.())) ? row.choose!(record) : undefined),
    }
  },
  cascader: tree(),
  materialtype: tree('materialType'),
  materialfamily: tree('materialFamily'),
  department: (item, form) =>
    form.onPages
      ? {
          ...onPage(item, form, 'department', ({ value, text }) => {
            // The record keeps only the id; without the name stored here, `text` below might have
            // nothing to show for it.
            keepName('departmentList', value, text)
            return value
          }),
          // Takes the id out of the record by the item's field name.
          text: ({ [item.fieldName]: id }) => nameOf('departmentList', id),
        }
      : {
          ...tree('department')(item, form),
          // The tree gives only an id, so the choice is put together here: `answer` can refer to
          // DepartmentId and DepartmentNick.
          follow: (id, record) =>
            companions(
              item,
              { DepartmentId: id, DepartmentNick: nameOf('departmentList', id) ?? '' },
              record,
            ),
        },
  employee,
  operator: employee,
  storehouse(item, form) {
    // its places belong to the old warehouse
    const row = onPage(item, form, 'warehouse', ({ text }) => text, { more: () => ({ PlaceDetails: [] }) })
    return {
      ...row,
      async choose(record) {
        const changes = await row.choose!(record)
        // chosen again, it keeps them
        const isSame = Object.entries(changes ?? {}).every(
          ([name, value]) => !/_Stock$|_Nick$/.test(name) || value === record[name],
        )
        // A cancelled pick ends here too: without changes `every` is true. So are changes without
        // such a name, which is why the item's field or its `answer` must have one.
        return isSame ? undefined : changes
      },
      placeholder: '请选择仓库',
      // Needs both a stock field and a chosen warehouse; a missing stock is shown as 0.
      note: ({ [item.fieldName]: name, [item.number ?? '']: stock }) =>
        item.number && name ? `当前库存 ${String(stock || 0)}` : undefined,
    }
  },
  // Here the choice is a list of places. The field gets their joined names, or 请选择 when the list
  // is empty, and PlaceDetails the list itself.
  stockplace: (item, form) => ({
    ...onPage(item, form, 'places', ({ choice }) => placeNames(choice as unknown as Row[]) || '请选择', {
      // The places already chosen go along, so that the page can start from them; the line's own
      // warehouse comes before Stock_Id.
      input: (record) => ({
        warehouse: record.StockBillEntry_Stock || record.Stock_Id,
        places: record.PlaceDetails,
      }),
      more: ({ choice }) => ({ PlaceDetails: choice }),
    }),
    placeholder: '请选择仓位',
  }),
  // The spread of `text` comes last and turns the type into 'text', while `choose` stays: a batch
  // number can be typed as well as picked.
  disable: (item, form) => ({
    ...onPage(item, form, 'batch', ({ text }) => text, {
      input: (record) => ({ material: record.StockBillEntry_MaterialName, line: record }),
    }),
    ...text(item, form),
  }),
  disabletext: (item) => ({
    type: 'read',
    text({ [item.fieldName]: value }) {
      // Without digits, or with 0, the value is shown as it stands, even 'abc'. With digits,
      // whatever doesn't begin with a number shows as nothing.
      const digits = item.inputProps?.digits
      if (!digits) return String(value ?? '')
      return Number.isFinite(parseFloat(String(value))) ? formatNum(value, digits, 'round', false) : ''
    },
  }),
}

/**
 * 0 is shown; only a missing or empty value gives ''. Standing below `kinds` does no harm, as it
 * is called only when a row shows its text.
 */
const shownNumber = (value: unknown, { inputProps }: DataFormItem) =>
  value === undefined || value === null || value === ''
    ? ''
    : showNumber(value, inputProps?.digits ?? 8, 'plain')
