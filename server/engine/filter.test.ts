// @vitest-environment node
import { expect, it } from 'vitest'
import { filterRows, readFilter } from './filter'

/**
 * The rows differ in which fields they have at all: only the first has Order_Urgent, only the last
 * has Details, and that one lacks Order_Name.
 */
const rows = [
  { F_Id: 'a', Order_Name: 'SO-1', Order_Count: 12, Order_Urgent: true, Order_Date: '2024-03-01 08:00:00' },
  {
    F_Id: 'b',
    Order_Name: 'so-12 A&B "50%"',
    Order_Count: 120,
    Order_Date: '2024-03-31 23:59:59',
    Partner: "O'Neil",
  },
  { F_Id: 'c', Details: [{ OrderEntry_Material: '叶轮' }, { OrderEntry_Material: '法兰' }] },
]

// Each case pairs a filter text with the ids it must find. A broken text such as `{not json` is
// searched for literally, which is why it finds nothing rather than everything.
it.each([
  ['', 'abc'],
  ['so-1', 'ab'],
  ['{}', 'abc'],
  ['{"Order_Name":"SO-1"}', 'ab'],
  ['{OrderName:"12 a&b"}', 'b'],
  ['{ Order_Name: \'"50%"\' }', 'b'],
  ["{Partner:'O\\'Neil', Unheard_Of: 'x'}", 'b'],
  ['{"Order_Name":"","Order_Count":null,"F_Id":[]}', 'abc'],
  ['{"Order_Count":12}', 'a'],
  ['{"Order_Count":"12"}', 'a'],
  ['{"Order_Urgent":true}', 'a'],
  ['{"Order_Urgent":false}', 'bc'],
  ['{"F_Id":["a","c"]}', 'ac'],
  ['{"Order_Date":["2024-03-02","2024-03-31"]}', 'b'],
  ['{"Order_Date":["2024-03-01 00:00:00","2024-03-01"]}', 'a'],
  ['{"Order_Date":["2024-03-02",""]}', 'b'],
  ['{"OrderEntry_Material":"法"}', 'c'],
  ['{"Order_Fuzzy":"so-12"}', 'b'],
  ['{not json', ''],
])('%s finds %s', (text, found) => {
  // Joining the ids also checks that the rows keep their order; an empty text means none was
  // found.
  expect(
    filterRows(rows, readFilter(text), ['Order_Name'])
      .map((row) => row.F_Id)
      .join(''),
  ).toBe(found)
})
