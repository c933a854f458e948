import type { Row } from '@/utils/records'
import type { Column } from './RowTable.vue'

// What the pickers of earlier documents' lines have in common.

/** The prompt of a document that has no customer yet is no name. */
export const nameOf = (partner?: string) => (partner === '选择客户' ? '' : partner)

export const ticks: Column = { title: '', width: 44, ticks: 'all' }
export const text = (title: string, field: string, more?: Partial<Column>): Column => ({
  title,
  cell: (row) => row[field],
  ...more,
})
export const date = (title: string, field: string): Column => ({
  title,
  cell: (row) => String(row[field] ?? '').slice(0, 10),
  width: 96,
})
export const material = (prefix: string): Column => ({
  title: '物料',
  width: 220,
  cell: (row: Row) =>
    ['Name', 'Nick', 'Specifications'].map((part) => row[`${prefix}Material${part}`] ?? '').join(' '),
})

export const search = [
  { label: '', type: 'input', fieldName: 'Fuzzy', placeholder: '物料编码、名称、规格、默认客户' },
] as const
