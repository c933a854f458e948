import { readNumber } from '@/utils/numbers'

// What is wrong with numbers that documents take from materials, and new materials from their categories.

export const taxRateFault = (value: unknown) =>
  readNumber(value) < 0 || readNumber(value) > 100 ? '税率应在0到100之间' : undefined

export const decimalsFault = (value: unknown) =>
  /^[0-8]$/.test(String(readNumber(value))) ? undefined : '小数位数应为0到8的整数'
