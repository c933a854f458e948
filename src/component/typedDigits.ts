import { plainDigits } from '@/utils/numbers'

/** For the `input` event of a field for numbers: what it holds, in plain digits, which it shows from then on. */
export function typedDigits({ target }: Event): string {
  const field = target as HTMLInputElement
  const text = plainDigits(field.value)
  if (text !== field.value) field.value = text
  return text
}
