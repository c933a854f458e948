import { readErp } from '@/api/askErp'
import { baseList, dictionary, listFetchers } from '@/api/lists'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { usePage } from '@/host'
import { useListPage, type ListOptions } from '@/list'
import { takeHandOff } from '@/selection'
import type { Row } from '@/utils/records'
import { optionField } from './fields'
import { useRecordPage, type MasterRecord, type RecordOptions } from './useRecordPage'

/** What a partner is called, where the code of a new one comes from, and the shared list from which documents take all. */
const kinds = {
  Customer: {
    noun: '客户',
    code: ['GetCustomerName', 'Customer_Name'],
    renew: listFetchers.getCustomerList,
  },
  Supplier: {
    noun: '供应商',
    code: ['GetSupplierNumber', 'SupplierNumber'],
    renew: listFetchers.getSupplierList,
  },
} as const
type PartnerKind = keyof typeof kinds

/** For setup(): the list of customers or of suppliers, found by their names. */
export const usePartnerList = (entity: PartnerKind, options?: Partial<ListOptions>) =>
  useListPage({
    path: `api/PSIBase/${entity}/GetList`,
    size: 20,
    scan: false,
    total: false,
    end: false,
    overlay: 'always',
    conditions: [
      {
        label: kinds[entity].noun,
        type: 'input',
        fieldName: `${entity}_Nick`,
        placeholder: `搜索${kinds[entity].noun}名称`,
      },
    ],
    ...options,
  })

/** For setup(): the fields that both have. */
export function partnerFields(entity: PartnerKind) {
  const { noun } = kinds[entity]
  return {
    name: { label: `${noun}名称`, fieldName: `${entity}_Nick`, placeholder: `请输入${noun}名称` },
    code: { label: `${noun}代码`, fieldName: `${entity}_Name`, type: 'read' },
    contact: { label: '联系人', fieldName: `${entity}_Contact`, placeholder: '请输入联系人' },
    phone: {
      label: '手机',
      fieldName: `${entity}_Phone`,
      placeholder: '请输入手机号',
      keys: 'tel',
      actions: ['call', 'copy'],
    },
    tel: {
      label: '电话',
      fieldName: `${entity}_Tel`,
      placeholder: '请输入电话',
      actions: ['call', 'copy'],
    },
    address: {
      label: '地址',
      fieldName: `${entity}_Address`,
      placeholder: '请输入地址',
      actions: ['copy'],
    },
    remark: { label: '备注', fieldName: 'Remark', placeholder: '请输入备注', actions: ['copy'] },
    type: optionField('类型', `${entity}_Type`, dictionary(`PSI${entity}_Type`)),
    currency: optionField('币别', `${entity}_Currency`, baseList('currencyList')),
  } satisfies Record<string, FieldItem>
}

interface PartnerOptions extends Pick<RecordOptions, 'cards' | 'removable' | 'completed'> {
  create(code: string): Row
}

/** `useRecordPage` for a customer or a supplier: the page says its fields, and how a new one begins. */
export function usePartnerPage(entity: PartnerKind, options: PartnerOptions) {
  const path = `api/PSIBase/${entity}`
  const { code, renew } = kinds[entity]
  return useRecordPage({
    ...options,
    entity: path,
    id: usePage().query.id,
    row: withoutNull(takeHandOff('shuju')),
    async read(keyValue) {
      const stored = await readErp<Row | null>(`${path}/GetEntity`, { keyValue })
      return stored && withoutNull(stored)
    },
    async create() {
      const answer = await readErp<Row>(`${path}/${code[0]}`)
      return options.create(String(answer[code[1]] ?? ''))
    },
    body: withoutNull,
    reading: true,
    after: { Add: 'closed' },
    done: { Add: '添加成功', Edit: '修改成功', Remove: '删除成功' },
    changed: renew,
  })
}

/** Older records have the word in place of a value. */
export const withoutNull = (row: Row = {}): MasterRecord =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [name, value === null || value === 'null' ? '' : value]),
  )
