import type { Path } from '@/host'
import type { FieldName, SelectItem } from '@/store'
import type { Row } from '@/utils/records'

/** Where pages hand something to each other: a key of the storage, some as JSON text, or a field of the store. */
export type Place =
  | { store: FieldName }
  | {
      storage: string
      /** "rows": the text of a record with the rows in `arr`. */
      text?: true | 'rows'
    }

export interface Picker {
  page: Path
  /** The query that makes the page this picker. */
  query?: Readonly<Record<string, string>>
  /** How each thing that the picker takes reaches it; "text" in a query is JSON, too. */
  takes?: Readonly<Record<string, Place | { query: string; text?: true }>>
  /** Where it finds all that it takes as one record, to which the same texts belong at every call. */
  takesAll?: { in: Place; always?: Row }
  answer: Place | ((input: never) => Place)
  /** Another place that gets the same choice. */
  also?: (input: never) => Place | undefined
  /** The fields of a choice that are its value and its text. A choice without the first stands for "none". */
  value: string
  text: string
  /** The user types there, and doesn't only choose: the page stays when he has to log in again. */
  edits?: true
  /** An empty list changes nothing, as if the page was left without a choice. */
  emptyIsLeft?: true
}

/** A row with the types of what its picker takes and gives. */
interface Typed<Choice, Input> extends Picker {
  choice?: Choice
  input?: Input
}
export const picker = <Choice extends object, Input extends object = Record<never, never>>(
  row: Picker,
): Typed<Choice, Input> => row

export interface List<Choice = object> {
  showList: readonly Choice[]
}

export const genericPage = '/pagesA/select/selectGeneric/selectGeneric'
/** Entries of the caller's, with a key of their own for the answer. */
export const listed = <Choice extends object = SelectItem>(
  backName: string,
  value = 'value',
  text = 'label',
) =>
  picker<Choice, List<Choice>>({
    page: genericPage,
    takesAll: { in: { store: 'selectGeneric' }, always: { backName, showLabel: text } },
    answer: { storage: backName },
    value,
    text,
  })
