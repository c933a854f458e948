import { genExtendAttrs } from './attributes'
import { getDiffDay, getDiffSeconds } from './dates'
import { digitUppercase, floatMul, floatSub, formatNum, formatThousands } from './numbers'
import { passwordEncryption } from './password'
import { toTree } from './records'
import { dataparse, isId, transUrl } from './text'
import * as units from './units'

export * from './attrChips'
export * from './attributes'
export * from './dates'
export * from './formula'
export * from './numbers'
export * from './password'
export * from './records'
export * from './status'
export * from './text'
export * from './units'

/** The form in which a password travels, see `passwordEncryption`. */
export const encryptPassword = (password: string): Promise<string> => passwordEncryption(password, password)

/** What templates reach as `$utils`. Its `materialAttr` lacks the half that asks the server. */
export const utils = {
  formatNum,
  formatThousands,
  floatSub,
  floatMul,
  digitUppercase,
  encryptPassword,
  transUrl,
  toTree,
  isId,
  dataparse,
  getDiffDay,
  getDiffSeconds,
  units: { ...units },
  materialAttr: { genExtendAttrs },
}
