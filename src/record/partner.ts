import { readErp } from '@/api/askErp'
import { listFetchers } from '@/api/lists'
import { usePage } from '@/host'
import { takeHandOff } from '@/selection'
import type { Row } from '@/utils/records'
import { useRecordPage, type MasterRecord, type RecordOptions } from './useRecordPage'

/** Where the code of a new one comes from, and the shared list from which documents take them all. */
const kinds = {
  Customer: { code: ['GetCustomerName', 'Customer_Name'], renew: listFetchers.getCustomerList },
  Supplier: { code: ['GetSupplierNumber', 'SupplierNumber'], renew: listFetchers.getSupplierList },
} as const

interface PartnerOptions extends Pick<RecordOptions, 'cards' | 'removable'> {
  create(code: string): Row
}

/** `useRecordPage` for a customer or a supplier: the page says its fields, and how a new one begins. */
export function usePartnerPage(entity: keyof typeof kinds, options: PartnerOptions) {
  const path = `api/PSIBase/${entity}`
  const { code, renew } = kinds[entity]
  return useRecordPage({
    ...options,
    entity: path,
    id: usePage().query.id,
    row: withoutNull(takeHandOff('shuju')),
    read: async (keyValue) => withoutNull(await readErp<Row>(`${path}/GetEntity`, { keyValue })),
    async create() {
      const answer = await readErp<Row>(`${path}/${code[0]}`)
      return options.create(String(answer[code[1]] ?? ''))
    },
    reading: true,
    after: { Add: 'closed' },
    done: { Add: '添加成功', Edit: '修改成功', Remove: '删除成功' },
    changed: renew,
  })
}

/** Older records have the word in place of a value. */
const withoutNull = (row: Row = {}): MasterRecord =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [name, value === null || value === 'null' ? '' : value]),
  )
