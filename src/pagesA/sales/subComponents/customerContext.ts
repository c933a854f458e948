import { reactive } from 'vue'
import { pendingWork } from '@/api/pendingWork'
import { onPageUnload, usePage } from '@/host'
import type { MasterRecord, useRecordPage } from '@/record/useRecordPage'
import { changeVuex, store } from '@/store'

export interface Contact extends MasterRecord {
  Contact_Nick?: string
  Contact_Mobile?: string
  /** The contact is deleted with the next save of the customer. */
  IsDelete?: boolean
}
export interface Customer extends MasterRecord {
  Customer_Name?: string
  Customer_Nick?: string
  Contact?: Contact[]
}

/**
 * The customer whose page lies below, if any, as he was stored last: what is being typed there is no matter here. One who
 * was never stored is that page's own record, and may lack the field by which he is known.
 */
export function customerBelow(field?: 'F_Id' | 'Customer_Nick'): Customer | undefined {
  const customer: Customer = store.customerData
  return (field ? customer[field] : Object.keys(customer).length) ? customer : undefined
}

/** His page, for what is changed of him above it: what is on its way for him, for which its own save waits, and what was saved. */
let owner: ReturnType<typeof pendingWork> & { saved(customer: Customer): void }
export const customerPage = () => owner

/** For the customer's page: a function that makes its customer the one below the pages that it opens. */
export function useCustomerContext() {
  const page = usePage()
  let own: Customer | undefined
  onPageUnload(() => {
    if (own && store.customerData === own) changeVuex({ name: 'customerData', data: {} })
  })
  return (form: ReturnType<typeof useRecordPage>) => {
    const customer: Customer = reactive(form.asStored())
    owner = {
      ...pendingWork(page),
      saved(now) {
        Object.assign(customer, now)
        form.take(now)
      },
    }
    changeVuex({ name: 'customerData', data: (own = customer) })
  }
}
