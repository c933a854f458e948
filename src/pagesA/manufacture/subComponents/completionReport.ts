import { currentUser } from '@/session/currentUser'
import { getDiffSeconds, getShijian } from '@/utils/dates'
import { floatSub } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/** What a product, as lists of production orders have it, gives its report. */
export const reportedProduct = (product: Row): Row => ({
  Closure_AssignTitle: [
    'AssignName',
    ...['Name', 'Nick', 'Specifications'].map((end) => `AssignProductMaterial${end}`),
  ]
    .map((field) => product[field] ?? '')
    .join(' '),
  Closure_Assign: product.AssignId,
  Closure_AssignProduct: product.AssignProductId,
  Closure_AssignProductId: product.AssignProductId,
  Closure_AssignProductQuantity: product.AssignProductQuantity,
})

/** How much of a product nobody has reported yet, in its main unit. */
export const unreported = ({
  AssignProductMQuantity: planned,
  AssignProductMaterialClosureQuantity: made,
}: Row) => floatSub(planned, made)

/** What the form begins with: all that is left, made by the user himself until now. */
export function startedReport(product: Row): Row {
  const left = unreported(product)
  const { UserNick = '', UserId = '' } = currentUser()
  return {
    Closure_MQuantity: left > 0 ? left : '',
    Closure_MQualified: left > 0 ? left : '',
    Closure_MScrap: 0,
    Closure_Operator: UserNick,
    Closure_Biller: UserId,
    Closure_StartDateTime: product.AssignProductStartTime ?? '',
    Closure_CompleteDateTime: getShijian(),
  }
}

/** The record of a filled form, approved at once. */
export const finishedReport = (product: Row, form: Row, number: string): Row => ({
  ...form,
  ...reportedProduct(product),
  Closure_Type: 1,
  Closure_Status: '11500',
  Closure_Name: number,
  Closure_DateTime: getShijian().slice(0, 16),
  Closure_WorkHours: getDiffSeconds(form.Closure_StartDateTime, form.Closure_CompleteDateTime) / 3600,
})
