import { reactive } from 'vue'
import { readErp } from '@/api/askErp'
import { listFetchers } from '@/api/lists'
import { gone } from '@/api/othersChanges'
import { saveTwice } from '@/api/saveTwice'
import { failureText } from '@/api/send'
import { tellOutcome } from '@/api/tellOutcome'
import { usePage } from '@/host'
import { confirmed, sendChange } from '@/record/changes'
import { withoutNull } from '@/record/partner'
import type { Whole } from '@/record/useRecordPage'
import { customerPage, type Contact, type Customer } from './customerContext'

const path = 'api/PSIBase/Customer'
const question = '您确定要删除该单据吗'

export const keptContacts = ({ Contact }: Customer) => (Contact || []).filter(({ IsDelete }) => !IsDelete)

/** For the setup() of a contact's page: contacts lie in their customer. */
export const contactsOf = (customer: Customer): Whole<Contact> =>
  customer.F_Id ? storedContacts(customer) : newContacts(customer)

/** Contacts of a new customer go with his first save. */
function newContacts(customer: Customer): Whole<Contact> {
  const all = () => (customer.Contact ||= [])
  const has = (contact: Contact) => all().includes(contact)
  return {
    has,
    async save(contact) {
      if (!has(contact)) all().push(contact)
      return contact
    },
    remove: (contact) => confirmed(question, async () => all().splice(all().indexOf(contact), 1)),
  }
}

/** Once the answer to a new contact was lost, also the next one isn't sent unasked. */
const posts = new WeakMap<Customer, ReturnType<typeof saveTwice>>()

/** Each is saved and removed with the whole of his customer, as that is stored then. */
function storedContacts(below: Customer): Whole<Contact> {
  const page = usePage()
  const { tellFault } = tellOutcome(page)
  const { hold, isSettled, saved } = customerPage()
  let customer: Customer = below
  const isOf =
    ({ F_Id }: Contact) =>
    (one: Contact) =>
      one.F_Id === F_Id

  return {
    has: ({ F_Id }) => !!F_Id,
    read: async (F_Id) => (await read()).find(isOf({ F_Id })) ?? null,
    async save(contact) {
      if (!contact.F_Id && !(await isRead())) return undefined
      const { Contact: before = [] } = customer
      const now = await send(contact)
      const found = now?.find((one) => (contact.F_Id ? isOf(contact)(one) : !before.some(isOf(one))))
      // what is typed here next is nothing that the customer's page has
      return found && reactive({ ...found })
    },
    remove: (contact) =>
      confirmed(question, async () => (await isRead()) && send({ ...contact, IsDelete: true })),
  }

  async function read() {
    // one change after the other: each takes along what the last one has stored
    await isSettled('', true)
    const found = await readErp<Customer | null>(`${path}/GetEntity`, { keyValue: below.F_Id })
    if (!found) throw gone
    customer = withoutNull(found)
    return (customer.Contact ||= [])
  }

  async function isRead() {
    try {
      return !!(await read())
    } catch (error) {
      tellFault(failureText(error))
      return false
    }
  }

  /** Gives all contacts as they are then; nothing when the change wasn't made, which the page tells. */
  async function send(contact: Contact) {
    const { Contact: before = [] } = customer
    const Contact = contact.F_Id
      ? before.map((one) => (isOf(contact)(one) ? contact : one))
      : [...before, contact]
    const data = { ...customer, Contact }
    const sendNew = contact.F_Id ? undefined : (posts.get(below) ?? saveTwice())
    if (sendNew) posts.set(below, sendNew)
    const sending = sendChange<Customer>(page, `${path}/Edit`, data, { sendNew })
    hold(sending)
    const answer = await sending
    if (answer && sendNew) posts.delete(below)
    // without an answer the list shows what has become of it
    if (answer) customer = { ...data, ...withoutNull(answer) }
    else await read().catch(() => {})
    saved(customer)
    if (!answer) return undefined
    void listFetchers.getCustomerList()
    return customer.Contact
  }
}
