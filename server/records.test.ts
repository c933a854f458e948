// @vitest-environment node
import { expect, it } from 'vitest'
import type { Row } from './engine'
import { beginAfresh, erp, list, token } from './testing'

beginAfresh()

const post = (path: string, body: Row) => erp(path, token, body)

// The bodies are built from the rows listed just before the request. A name of blanks counts as
// none, and a taken name with a blank after it counts as taken.
it.each([
  ['a customer without a name', 'Customer/Add', () => ({ Customer_Nick: ' ' }), '请填写客户名称'],
  [
    'a name that is taken',
    'Customer/Add',
    ([one]) => ({ Customer_Nick: `${one!.Customer_Nick} ` }),
    '已存在',
  ],
  [
    'a change to such a name',
    'Customer/Edit',
    ([one, other]) => ({ ...one, Customer_Nick: other!.Customer_Nick }),
    '已存在',
  ],
  ['to remove a customer with orders', 'Customer/Remove', ([one]) => ({ F_Id: one!.F_Id }), '引用'],
] as [string, string, (rows: Row[]) => Row, string][])('%s is refused', async (_, path, body, message) => {
  // The entity is the first part of the path: 'Customer/Add' gives 'PSIBase/Customer'.
  const entity = `PSIBase/${path.split('/')[0]}`
  const all = await list(`${entity}/GetList`)
  expect(await post(`PSIBase/${path}`, body(all))).toMatchObject({
    Succeed: false,
    Message: expect.stringContaining(message),
  })
  // A refusal must leave no trace, so the whole list is compared with the one from before.
  expect(await list(`${entity}/GetList`)).toEqual(all)
})

it('two users who ask for a code get two, both unused', async () => {
  const ask = async () => (await erp('PSIBase/Customer/GetCustomerName', token)).Data.Customer_Name
  // Both codes are asked for before either is saved, so a code counted from the stored customers
  // alone would come out twice.
  const codes = [await ask(), await ask()]
  const taken = (await list('PSIBase/Customer/GetList')).map((row) => row.Customer_Name)
  // Grows by two only if the codes differ from each other and from those taken.
  expect(new Set([...codes, ...taken]).size).toBe(taken.length + 2)
})

it('the units in use stay with their material, whose conversions can be corrected', async () => {
  // The id serves as the name too, which is why the refusals below can be expected to show it. A
  // conversion of 1 marks the main unit; a box of 12 holds twelve of it.
  const unit = (Unit_Id: string, Unit_Conversion = 1) => ({ Unit_Id, Unit_Conversion, Unit_Nick: Unit_Id })
  const [piece, box, pallet] = [unit('件'), unit('箱', 12), unit('托', 480)]
  const { Data: material } = await post('PSIBase/Material/Add', {
    Material_Name: 'U-1',
    MaterialUnits: [unit('个'), box, pallet],
  })
  // Sends the full list of units: one that is left out is to be removed. Gives true, or the
  // message of the refusal.
  const edit = async (...MaterialUnits: Row[]) => {
    const { Succeed, Message } = await post('PSIBase/Material/Edit', { F_Id: material.F_Id, MaterialUnits })
    return Succeed || Message
  }
  // Swaps the main unit 个 for 件, which is allowed as long as no order uses the material. The order
  // below has to come after this.
  expect(await edit(piece, box, pallet)).toBe(true)
  const line = { SalesOrderEntry_Material: material.F_Id, SalesOrderEntry_Unit: '箱' }
  await post('PSISales/SalesOrder/Add', { SalesOrder_Name: 'XS-U', Details: [line] })
  // Leaves out 箱, the unit of the order line.
  expect(await edit(piece, pallet)).toBe('已被 XS-U 引用，不能移除单位 箱')
  // Drops the unused 托 and changes 箱 from 12 to 10: use protects a unit from removal, not its
  // conversion from correction.
  expect(await edit(piece, unit('箱', 10))).toBe(true)
  // Refused although the order line is in 箱, not in the main unit: any use of the material fixes
  // that one.
  expect(await edit(unit('个'), box)).toBe('已被 XS-U 引用，不能更换计量单位')
})

it('contacts come and go with their customer, who keeps the rest', async () => {
  const contact = (Contact_Nick: string, more: Row = {}) => ({ Contact_Nick, ...more })
  const { Data: first } = await post('PSIBase/Customer/Add', {
    Customer_Nick: 'T-1',
    Contact: [contact('A'), contact('B')],
    Address: [{ Address_Nick: '工厂' }],
  })
  const [a, b] = first.Contact
  // One contact is marked for removal, one is changed and one is new, without an id.
  const { Data: next } = await post('PSIBase/Customer/Edit', {
    ...first,
    Contact: [{ ...a, IsDelete: true }, { ...b, Contact_Mobile: '1' }, contact('C')],
  })
  // An exact comparison: A is gone, B keeps its id and C has been given one.
  expect(next.Contact).toEqual([{ ...b, Contact_Mobile: '1' }, contact('C', { F_Id: expect.any(String) })])
  expect(next.Address).toEqual(first.Address)
  // another phone hasn't heard of C
  const { Data: last } = await post('PSIBase/Customer/Edit', { ...first, Contact: [b, contact('D')] })
  expect(last.Contact.map((one: Row) => one.Contact_Nick)).toEqual(['B', 'C', 'D'])
  expect((await list('PSIBase/Customer/GetList', { Customer_Nick: 'T-1' }))[0]).not.toHaveProperty('Contact')
})

// Three functions of the customer make up a case: what is saved, what the list must show for it
// and the filter that finds it.
it.each([
  [
    'LiteCRM/Opportunity',
    ({ F_Id }) => ({ Opportunity_Customer: F_Id, Opportunity_Stage: '10' }),
    ({ F_Id, Customer_Nick }) => ({ CustomerId: F_Id, CustomerNick: Customer_Nick, Stage: '10' }),
    ({ F_Id }) => ({ isEnable: true, isLatent: true, Customer_Id: F_Id }),
  ],
  [
    'LiteCRM/Clue',
    ({ Customer_Nick }) => ({ Clue_Company: Customer_Nick, Clue_NextFollowTime: '2027-01-05 00:00:00' }),
    ({ Customer_Nick }) => ({ Company: Customer_Nick, Date: '2027-01-05 00:00:00' }),
    ({ Customer_Nick }) => ({ Customer: Customer_Nick }),
  ],
  [
    'PSIBase/Project',
    ({ F_Id }) => ({ Project_Partner: F_Id, ProjectPartnerStr: '', rowId: '' }),
    ({ F_Id, Customer_Nick }) => ({ Project_Partner: F_Id, ProjectPartnerStr: `KH9 ${Customer_Nick}` }),
    ({ F_Id }) => ({ Customer_Id: F_Id }),
  ],
] as [string, ...((customer: Row) => Row)[]][])(
  'a %s is found by its customer, under the names of its list',
  async (path, stored, listed, filter) => {
    // The name is set here because the project case expects it joined to the nick, as 'KH9 T-1'.
    const { Data: customer } = await post('PSIBase/Customer/Add', {
      Customer_Name: 'KH9',
      Customer_Nick: 'T-1',
    })
    const { Data } = await post(`${path}/Add`, stored!(customer))
    // One row exactly, so the filter must keep out all other records. The row's id appears under
    // both rowId and F_Id, even where the saved body brought a rowId of its own.
    expect(await list(`${path}/GetList`, filter!(customer))).toEqual([
      expect.objectContaining({ ...listed!(customer), rowId: Data.F_Id, F_Id: Data.F_Id }),
    ])
  },
)
