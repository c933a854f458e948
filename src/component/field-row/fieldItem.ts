import type { Component } from 'vue'
import type { Row } from '@/utils/records'
import type { Choice } from '../data-select/choice'

export type Option = Choice

/** What can be done with a value: its number called, its text copied, or something of the page's own, by its text or its icon. */
export type ValueAction<R = Row> = 'call' | 'copy' | { text: string; icon?: string; act(record: R): unknown }

/** One labelled field of a record: how it is called, shown and edited. */
export interface FieldItem<R = Row> {
  label: string
  fieldName: string
  /**
   * text: typed in its row; longText: on a sheet with room; number; date; select: one of `options`, on a sheet;
   * radio: one of `options`, in its row; switch; choose: by `choose`, as a rule on a page of its own; control: by a
   * component; read: only shown. Missing: text.
   */
  type?:
    'text' | 'longText' | 'number' | 'date' | 'select' | 'radio' | 'switch' | 'choose' | 'control' | 'read'
  /** Marks the field with a star; a text is what a record's page says when there is no value. */
  required?: boolean | string
  placeholder?: string
  /** What an icon beside the label tells. */
  info?: string
  /** A small mark before the label. */
  mark?: { text: string; color: string }
  /** The keys that the phone shows for a text of digits: it stays a text, and keeps its zeros. */
  keys?: 'tel' | 'numeric'
  /** Opens also while its record can't be edited; "look": but takes no change then. */
  always?: boolean | 'look'
  /** The row is there only while this says so. */
  shown?(record: R): boolean
  /** What is shown in place of the stored value. */
  text?(record: R): string | undefined
  /** Colours what is shown. */
  tone?(record: R): 'good' | 'bad' | undefined
  options?: readonly Option[] | (() => readonly Option[])
  /** For options that are read: a tap waits for them, and says why there are none. Gives nothing once they are there. */
  load?(): PromiseLike<unknown> | undefined
  /** A small line below the value. */
  note?(record: R): string | undefined
  /** What is wrong with the value, which stands below it in red. No master record is saved with it. */
  fault?(value: unknown): string | undefined
  /**
   * Lets the user choose; gives the changed fields, or nothing when left without a choice. A text can be typed, too; of a
   * number it is the unit that is chosen. A choice that only other pages make has none.
   */
  choose?(record: R): Promise<Partial<R> | undefined>
  /** Beside a typed text stands a camera: what it reads fills the field, or gives the fields that change. */
  scan?: true | ((text: string, record: R) => Promise<Partial<R> | undefined>)
  /** A text that came from a hand scanner may be a label, which is taken then: the field keeps what it held. */
  isLabel?(text: string): Promise<boolean>
  /** Beside the value stands a mark that empties it. */
  clearable?: true
  /** Beside a value that isn't typed. */
  actions?: readonly ValueAction<R>[]
  /** Draws and edits the value by v-model; takes `readOnly`, and what `controlProps` gives. */
  control?: Component
  controlProps?(record: R): object
  /** Further fields that change with this one. It may ask the user first; with false the old value stays. */
  follow?(value: unknown, record: R): Partial<R> | undefined | Promise<Partial<R> | false>
  /** The least value of a number: what is typed below it becomes it. */
  min?: number
  /** Most decimals of a number. */
  digits?: number
  /** The number is kept as a text that has all its decimals, such as "12.30". */
  fixed?: true
  /** A short text before a value that is there or typed, such as the symbol of its currency. */
  before?(record: R): string
  /** The field with the name of a number's unit. */
  unit?: string
  /** A typed 0 counts as no value. */
  noZero?: boolean
  /** Follows the day in a stored date. */
  time?: string
}

export const optionsOf = ({ options = [] }: Pick<FieldItem, 'options'>) =>
  typeof options === 'function' ? options() : options
