import { useListPage, type ListOptions } from '@/list'
import type { Row } from '@/utils/records'

/** `useListPage` for a picker: an overlay with every request, no total, no word of the end, unless told otherwise. */
export const usePickerList = <R extends object = Row>(options: ListOptions<R>) =>
  useListPage<R>({ isPicker: true, total: false, end: false, overlay: 'always', ...options })
