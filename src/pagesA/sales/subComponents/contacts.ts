import { toRaw } from 'vue'
import { listFetchers } from '@/api/lists'
import { saveTwice } from '@/api/saveTwice'
import { usePage } from '@/host'
import { confirmed, sendChange, takeSaved } from '@/record/changes'
import { withoutNull } from '@/record/partner'
import type { Whole } from '@/record/useRecordPage'
import { customerWork, type Contact, type Customer } from './customerContext'

export const keptContacts = ({ Contact }: Customer) => (Contact || []).filter(({ IsDelete }) => !IsDelete)

/** For the setup() of a contact's page: contacts are saved and removed with their customer, whose answer takes his place. */
export function contactsOf(customer: Customer): Whole<Contact> {
  const page = usePage()
  const all = () => (customer.Contact ||= [])
  /** An answer may have put another record in his place. */
  const placeOf = (contact: Contact) =>
    all().findIndex((one) => one === contact || (!!contact.F_Id && one.F_Id === contact.F_Id))

  function put(contact: Contact) {
    const place = placeOf(contact)
    if (place < 0) all().push(contact)
    else all()[place] = contact
    return contact
  }

  /** One after the other, since each brings the ids that the next one needs. */
  async function send(contacts: () => Contact[]) {
    const { hold, isSettled } = customerWork()
    await isSettled('', true)
    const sending = post(contacts())
    hold(sending)
    return sending
  }

  async function post(Contact: Contact[]) {
    const sent = { ...customer }
    const data = withoutNull({ ...sent, Contact })
    const sendNew = sendContacts(customer)
    const saved = await sendChange<Customer>(page, 'api/PSIBase/Customer/Edit', data, { sendNew })
    if (!saved) return false
    takeSaved(customer, sent, withoutNull(saved))
    void listFetchers.getCustomerList()
    return true
  }

  return {
    has: (contact) => placeOf(contact) >= 0,
    async save(contact) {
      // he goes with the first save of the customer
      if (!customer.F_Id) return put(contact)
      let known: unknown[] = []
      const isSent = await send(() => {
        put(contact)
        known = all().map(({ F_Id }) => F_Id)
        return all()
      })
      if (!isSent) return undefined
      // one whom a colleague has removed meanwhile is a new one, too
      const same = all().find(({ F_Id }) => !!F_Id && F_Id === contact.F_Id)
      return same ?? all().findLast(({ F_Id }) => !known.includes(F_Id)) ?? contact
    },
    remove: (contact) =>
      confirmed('您确定要删除该单据吗', async () => {
        const { F_Id } = contact
        if (F_Id)
          return send(() => all().map((one) => (one.F_Id === F_Id ? { ...one, IsDelete: true } : one)))
        all().splice(placeOf(contact), 1)
        return true
      }),
  }
}

const posts = new WeakMap<Customer, ReturnType<typeof saveTwice>>()

/** Sends a customer. New contacts whose answer was lost may be stored already: they aren't sent again unasked. */
export const sendContacts =
  (customer: Customer): ReturnType<typeof saveTwice> =>
  async (send) => {
    if (!customer.Contact?.some(({ F_Id }) => !F_Id)) return send()
    const post = posts.get(toRaw(customer)) ?? saveTwice()
    posts.set(toRaw(customer), post)
    const outcome = await post(send)
    if (outcome?.end === 'answered') posts.delete(toRaw(customer))
    return outcome
  }
