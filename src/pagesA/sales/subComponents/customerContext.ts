import { pendingWork } from '@/api/pendingWork'
import { onPageUnload, usePage, type HostPage } from '@/host'
import type { MasterRecord } from '@/record/useRecordPage'
import { changeVuex, store } from '@/store'

export interface Contact extends MasterRecord {
  Contact_Nick?: string
  Contact_Mobile?: string
  /** It goes with the next save. */
  IsDelete?: boolean
}
export interface Customer extends MasterRecord {
  Customer_Name?: string
  Customer_Nick?: string
  Contact?: Contact[]
}

/**
 * The customer whose page lies below, if any: that page's own record and no copy, so that a change of his contacts shows
 * there, too. One that isn't stored yet may lack the field by which he is known.
 */
export function customerBelow(field?: 'F_Id' | 'Customer_Nick'): Customer | undefined {
  const customer: Customer = store.customerData
  return (field ? customer[field] : Object.keys(customer).length) ? customer : undefined
}

let owner: HostPage

/** What is on its way for him, for which his page's own save waits. */
export const customerWork = () => pendingWork(owner)

/** For the customer's page: a function that makes its record the one below the pages that it opens. */
export function useCustomerContext() {
  const page = usePage()
  let own: Customer | undefined
  onPageUnload(() => {
    if (own && store.customerData === own) changeVuex({ name: 'customerData', data: {} })
  })
  return (customer: Customer) => {
    owner = page
    changeVuex({ name: 'customerData', data: (own = customer) })
  }
}
