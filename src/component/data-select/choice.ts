export interface Choice {
  value: unknown
  label: string
  /** It is shown, but can't be chosen. */
  disabled?: boolean
}

/** How a choice is kept: by its value alone, or as a pair with its label; either may become JSON text. */
export interface ChoiceForm {
  labelInValue?: boolean
  stringifyValue?: boolean
}

/** What is kept of an option, or of none. */
export function keptChoice(option: Choice | undefined, { labelInValue, stringifyValue }: ChoiceForm) {
  const { value, label } = option ?? {}
  if (labelInValue) return stringifyValue ? JSON.stringify({ value, label }) : { value, label }
  return !stringifyValue || value === undefined || typeof value === 'string' ? value : JSON.stringify(value)
}

/** Servers send as a number what was chosen as a text, and leave out what is empty. */
export const choiceKey = (value: unknown) => String(value ?? '')

/** The option of a kept value, in whichever form it is. */
export function chosenOption<Option extends Choice>(options: readonly Option[], kept: unknown) {
  const key = choiceKey(pairOf(kept).value)
  return options.find((option) => choiceKey(option.value) === key)
}

/** What a kept value is called; one that the options lack may have its label with it. */
export const choiceLabel = (options: readonly Choice[], kept: unknown) =>
  chosenOption(options, kept)?.label ?? pairOf(kept).label

/** The options. A kept value that they lack stands in front of them, so that it can stay. */
export const withKept = (options: readonly Choice[], kept: unknown): readonly Choice[] =>
  isBlank(kept) || chosenOption(options, kept)
    ? options
    : [{ label: '保持不变', ...pairOf(kept) } as Choice, ...options]

function pairOf(kept: unknown): Partial<Choice> {
  if (typeof kept === 'string' && /^\{"[^]*"\}$/.test(kept)) {
    try {
      return pairOf(JSON.parse(kept))
    } catch {
      return { value: kept }
    }
  }
  return kept && typeof kept === 'object' ? kept : { value: kept }
}

/** Whether a field holds nothing; an emptied pair is nothing, too. */
export const isBlank = (value: unknown) =>
  value === undefined ||
  value === null ||
  value === '' ||
  value === '{}' ||
  (typeof value === 'object' && !Array.isArray(value) && pairOf(value).value === undefined)
