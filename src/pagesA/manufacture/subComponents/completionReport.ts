import { ifPermitted } from '@/api/part'
import { isBlank } from '@/component/data-select/choice'
import { materialNames } from '@/component/info-card/card'
import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { belowZero } from '@/lines/lineFault'
import { currentUser } from '@/session/currentUser'
import { getDiffSeconds, getShijian } from '@/utils/dates'
import { floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { productNow } from './latest'
import { fallenBelow, leftText, leftTo } from './lessLeft'

/** What a product, as lists of production orders have it, gives its report. */
const reportedProduct = (product: Row): Row => ({
  Closure_AssignTitle: ['AssignName', ...materialNames('AssignProductMaterial')]
    .map((field) => product[field] ?? '')
    .join(' '),
  Closure_Assign: product.AssignId,
  Closure_AssignProduct: product.AssignProductId,
  Closure_AssignProductId: product.AssignProductId,
  Closure_AssignProductQuantity: product.AssignProductQuantity,
  // the unit of that, and the one in which the report counts
  Closure_AssignProductMaterialUnit: product.AssignProductMaterialUnitNick,
  Closure_AssignProductMaterialMUnit: product.AssignProductMaterialMUnitNick,
})

/** How much of a product is planned and reported, in its main unit where the row has that. */
export const progressOf = (product: Row) =>
  isBlank(product.AssignProductMQuantity)
    ? {
        planned: product.AssignProductQuantity,
        made: product.AssignProductMaterialInPutQuantity,
        unit: product.AssignProductMaterialUnitNick,
      }
    : {
        planned: product.AssignProductMQuantity,
        made: product.AssignProductMaterialClosureQuantity,
        unit: product.AssignProductMaterialMUnitNick,
      }

/** How much of a product nobody has reported yet. */
export function unreported(product: Row) {
  const { planned, made } = progressOf(product)
  return floatSub(planned, made)
}

const counts = { made: 'Closure_MQuantity', good: 'Closure_MQualified', defective: 'Closure_MScrap' }

/** All that is left is proposed, and as good, as far as nobody has typed a quantity. */
function proposed(product: Row, report: Row = {}): Row {
  const left = unreported(product)
  return { left, ...leftTo(report, left > 0 ? left : '', counts) }
}
const plannedBatch = (product: Row) => ({ Closure_BatchNo: product.AssignProductBatchNo ?? '' })

/** Why a report isn't sent: its product, as it is now, lacks less than was shown. What nobody typed follows. */
export function leftFault(report: Row, product: Row): string | undefined {
  // a stored one may have waited for long
  const { left: shown = Infinity, Closure_MQuantity: made } = report
  const left = fallenBelow([Number(shown)], [unreported(product)], readNumber(made))
  if (left === undefined) return
  Object.assign(report, proposed(product, report))
  return leftText(Math.max(left, 0), progressOf(product).unit)
}

/** What only the form needs. */
const sentOf = (report: Row): Row => ({ ...report, left: undefined, typed: undefined })

/** What the form begins with: all that is left, made by the user himself until now. */
export function startedReport(product: Row): Row {
  const { UserNick = '', UserId = '' } = currentUser()
  const planned = product.AssignProductStartTime ?? ''
  const now = getShijian()
  return {
    ...proposed(product),
    ...plannedBatch(product),
    Closure_Operator: UserNick,
    Closure_Biller: UserId,
    // some are made before it was planned
    Closure_StartDateTime: getDiffSeconds(planned, now) < 0 ? now : planned,
    Closure_CompleteDateTime: now,
  }
}

/** The record of a filled form, approved at once. */
export const finishedReport = (product: Row, form: Row, number: string): Row => ({
  ...sentOf(form),
  ...reportedProduct(product),
  Closure_Type: 1,
  Closure_Status: '11500',
  Closure_Name: number,
  Closure_DateTime: getShijian().slice(0, 16),
  Closure_WorkHours: getDiffSeconds(form.Closure_StartDateTime, form.Closure_CompleteDateTime) / 3600,
})

/** None of these may be missing; of several the last is named. */
const needed = {
  Closure_MQuantity: '请填写实作数',
  Closure_MQualified: '请填写良品数',
  Closure_WorkHours: '请填写工序工时',
}

/** Of good pieces or of scrap there may be none. */
function quantityFault({ Closure_MQuantity: made, Closure_MQualified: good, Closure_MScrap: scrap }: Row) {
  if (!readNumber(made)) return needed.Closure_MQuantity
  return belowZero(made, '实做数') ?? belowZero(good, '良品数') ?? belowZero(scrap, '不良品数')
}

/** The report on a page of its own. */
export const completionReport: DocumentOptions = {
  kind: kinds.completionReport,
  lists: ['userListToSelectList', 'stockList'],
  messageTime: 1500,
  create: () => ({
    Closure_AssignTitle: '',
    Closure_StartDateTime: getShijian(),
    Closure_CompleteDateTime: getShijian(),
  }),
  // what is stored was typed once
  loaded: (record) => ({ ...record, typed: Object.values(counts) }),
  check: (record) =>
    Object.entries(needed).findLast(([field]) => isBlank(record[field]))?.[1] ?? quantityFault(record),
  overtaken: async (record, submit) => (submit ? leftNow(record) : undefined),
  body: sentOf,
}

async function leftNow(record: Row) {
  const [order] = String(record.Closure_AssignTitle ?? '').split(' ')
  const product =
    order && (await ifPermitted(productNow('sources', order, record.Closure_AssignProduct), undefined))
  // of one that is gone, or that he may not read, the server knows more
  return product ? leftFault(record, product) : undefined
}

/** What a report takes of the product that was chosen for it. */
export const plannedReport = (product: Row): Row => ({
  ...reportedProduct(product),
  ...plannedBatch(product),
  ...proposed(product),
  typed: [],
})

/** What was made is what is good and what is scrap: the other quantities that follow from the one typed last. */
export function balance(name: 'MQuantity' | 'MQualified' | 'MScrap', value: unknown, report: Row): Row {
  const typed = [...((report.typed ?? []) as string[]), `Closure_${name}`]
  return { ...others(name, value, report), typed }
}

function others(typed: Parameters<typeof balance>[0], value: unknown, report: Row): Row {
  if (typed === 'MQuantity') {
    const good = floatSub(value, report.Closure_MScrap)
    return good >= 0 ? { Closure_MQualified: good } : { Closure_MQualified: value, Closure_MScrap: 0 }
  }
  const other = typed === 'MScrap' ? 'Closure_MQualified' : 'Closure_MScrap'
  const rest = floatSub(report.Closure_MQuantity, value)
  return rest >= 0 ? { [other]: rest } : { [other]: 0, Closure_MQuantity: value }
}
