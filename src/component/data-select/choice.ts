export interface Choice {
  /** Compared strictly: "5" isn't 5. */
  value: unknown
  label: string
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

/** The option of a kept value, in whichever form it is. */
export function chosenOption<Option extends Choice>(options: readonly Option[], kept: unknown) {
  const value = valueOf(kept)
  return options.find((option) => option.value === value)
}

function valueOf(kept: unknown): unknown {
  if (typeof kept === 'string' && /^\{"[^]*"\}$/.test(kept)) {
    try {
      return valueOf(JSON.parse(kept))
    } catch {
      return kept
    }
  }
  return kept && typeof kept === 'object' ? (kept as { value?: unknown }).value : kept
}

/** Whether a field holds nothing; an emptied pair is nothing, too. */
export const isBlank = (value: unknown) =>
  value === undefined ||
  value === null ||
  value === '' ||
  value === '{}' ||
  (typeof value === 'object' && !Array.isArray(value) && valueOf(value) === undefined)
