// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import { crmKinds, missingDates, type CrmKind } from './crmKinds'
import { followBody } from './followUps'

/**
 * Builds what would be sent for a record: the missing dates are filled in first, and only then
 * does `body` rename the fields, since it looks the dates up by the record's own names. A kind
 * without `body`, such as project, sends the filled record itself, `rowId` included.
 */
const sent =
  (kind: CrmKind) =>
  (record: Row, opened: string): Row => {
    // The filled dates are spread last so that they replace a date that is there but empty:
    // `Project_EndDate: null` becomes `opened`, while a chosen `Project_DateTime` gets no entry
    // and stays.
    const whole = { ...record, ...missingDates(kind, record, opened) }
    return kind.body?.(whole) ?? whole
  }
const opened = '2027-01-05 08:30:12'
const chosen = '2027-02-01 00:00:00'

test.each<[string, (record: Row, opened: string) => Row, Row, Row]>([
  [
    'an opportunity without dates',
    sent(crmKinds.opportunity),
    { Nick: '叶轮', CustomerId: 'c1', CustomerNick: '东海' },
    {
      Opportunity_Nick: '叶轮',
      Opportunity_Customer: 'c1',
      Opportunity_SignBillDate: opened,
      Opportunity_DateTime: opened,
    },
  ],
  [
    'a stored one, closed, without its amount',
    sent(crmKinds.opportunity),
    { rowId: 'o1', F_Id: 'x', IsClose: true, Amount: '', Stage: 40, SignBillDate: chosen, DateTime: chosen },
    {
      F_Id: 'o1',
      IsClose: true,
      Opportunity_Amount: '',
      Opportunity_Stage: 40,
      Opportunity_SignBillDate: chosen,
      Opportunity_DateTime: chosen,
    },
  ],
  [
    'a clue with a number that begins with 0',
    sent(crmKinds.clue),
    { Nick: '询价', Company: '东海', Tel: '0574-8800', Phone: '' },
    {
      Clue_Nick: '询价',
      Clue_Company: '东海',
      Clue_Tel: '0574-8800',
      Clue_Phone: '',
      Clue_NextFollowTime: opened,
      Customer_isLatent: true,
    },
  ],
  [
    'a project with what its page does not show',
    sent(crmKinds.project),
    {
      rowId: 'p1',
      Project_Biller: 'u1',
      Project_Amount: '',
      Project_DateTime: chosen,
      Project_EndDate: null,
    },
    {
      rowId: 'p1',
      Project_Biller: 'u1',
      Project_Amount: '',
      Project_DateTime: chosen,
      Project_BeginDate: opened,
      Project_EndDate: opened,
    },
  ],
  [
    'a follow-up whose state was emptied',
    followBody,
    { rowId: 'o1', Nick: '叶轮', CustomerId: 'c1', Follow_DateTime: opened, Follow_Status: '' },
    {
      Follow_Target: 'o1',
      Follow_TargetName: '叶轮',
      Follow_TargetTitle: '商机',
      Follow_DateTime: opened,
      Follow_Status: '',
    },
  ],
])('%s', (_, body, record, expected) => {
  // The trip through JSON drops keys whose value is undefined, such as `F_Id` for a record without
  // `rowId`. Empty strings survive it, so a field that the user emptied, like `Opportunity_Amount:
  // ''`, must still be in the body.
  expect(JSON.parse(JSON.stringify(body(record, opened)))).toEqual(expected)
})
