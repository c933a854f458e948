import { inject, type InjectionKey } from 'vue'

/** How a selection page was left. */
export type Picked<Choice = Record<string, unknown>> =
  /** Without a choice: nothing changes. `opened` is false where the page didn't even come. */
  | { outcome: 'left'; opened: boolean }
  /** With the row that stands for no choice: the field is emptied. */
  | { outcome: 'none' }
  | { outcome: 'chosen'; choice: Choice; value: unknown; text: string }

/**
 * Lets the user choose on another page. The pickers are known to `@/selection`, which lies above the components:
 * the app provides its `pick` under this key.
 */
export type OpenPicker = (kind: string, input?: object) => Promise<Picked>
export const PICK: InjectionKey<OpenPicker> = Symbol('pick')

export const usePick = () => inject(PICK)!
