import type { SelectItem } from '@/store'
import type { Row } from '@/utils/records'
import { askErp } from './askErp'
import { rowsIn, withRows, wordsOf, type PagedList, type Values } from './send'

// What a new document asks for. A refusal rejects with the server's message, so that it never becomes a value.

async function ask<T>(path: string, query: Values): Promise<T> {
  const outcome = await askErp<T>({ path, query })
  if (outcome.end === 'answered') return outcome.data
  throw outcome.end === 'refused' ? wordsOf(outcome.envelope) : { message: '网络超时' }
}

/** The next number of a series, such as "SalesOutStockBill". */
export const getBatchNumber = (series: string) =>
  ask<string>('api/PSIBase/BatchNo/GetNext', { BatchNoType: series })

/** A system parameter, as the server has it now. */
export const getParameter = (ParaName: string) =>
  ask<unknown>('api/SystemManager/Parameter/GetValue', { ParaName })

/** The entries of a dictionary by a filter text; with a name, in a record under that name. */
export function getDictionary(keyword: string): Promise<SelectItem[]>
export function getDictionary<Name extends string>(
  keyword: string,
  name: Name,
): Promise<Record<Name, SelectItem[]>>
export async function getDictionary(keyword: string, name?: string) {
  const path = 'api/SystemManager/Dictionary/GetDictionaryToSelectList'
  const entries = rowsIn(await ask<SelectItem[] | null>(path, { keyword }))
  return name ? { [name]: entries } : entries
}

/** The entries below a dictionary root. */
export const getDictionaryRoot = (keyword: string) =>
  ask<PagedList<Row> | null>('api/SystemManager/Dictionary/GetList', { keyword }).then(withRows)
