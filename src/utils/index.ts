import { genExtendAttrs } from './attributes'
import { getDiffDay, getDiffSeconds } from './dates'
import { digitUppercase, floatMul, floatSub, formatNum, formatThousands } from './numbers'
import { encryptPassword } from './password'
import { toTree } from './records'
import { dataparse, isId, transUrl } from './text'
import * as units from './units'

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
