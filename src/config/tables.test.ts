/*
 * Checks the tables of search conditions, list cards and detail fields through the functions that
 * hand them out, not by reading the stored objects. Keys come from the tables, while the values
 * come from the getters, so a key that its getter doesn't serve shows up in the totals. What a key
 * gives may be nested by tab, so it is flattened to plain lists first.
 */
import { expect, test } from 'vitest'
import { getListConfig, type ListCardField } from './cards'
import { table as cards } from './cardTable'
import { getConditions, type SearchCondition } from './conditions'
import { table as conditions } from './conditionTable'
import { getDetail } from './details'
import { table as details } from './detailTable'
import { listOfTab, type ListKey, type PerTab } from './lookup'

/**
 * The first element decides: an array there means one more level of tabs. An empty list has none
 * and so still counts as one list.
 */
const lists = <T extends object>(found: PerTab<T>): T[][] =>
  Array.isArray(found[0]) ? (found as PerTab<T>[]).flatMap(lists) : [found as T[]]
const keysOf = <T extends object>(table: T) => Object.keys(table) as (keyof T)[]
/**
 * Gives the number of keys, of lists and of entries, in that order.
 */
const counts = <T extends object>(table: T, found: (key: keyof T) => object[][]) => {
  const all = keysOf(table).flatMap(found)
  return [keysOf(table).length, all.length, all.flat().length]
}

test('the tables are whole', () => {
  // Adding or removing an entry on purpose means changing these totals too.
  expect(counts(conditions, (key) => lists<SearchCondition>(getConditions(key)))).toEqual([46, 80, 589])
  expect(counts(cards, (key) => lists<ListCardField>(getListConfig(key)))).toEqual([15, 37, 278])
  expect(counts(details, (key) => [getDetail(key)])).toEqual([19, 19, 137])
})

test('no list asks for a field twice, and every choice has its options', () => {
  for (const list of keysOf(conditions).flatMap((key) => lists(getConditions(key)))) {
    expect(new Set(list.map((entry) => entry.fieldName)).size).toBe(list.length)
    // Options without a radio fail as well as a radio without options.
    for (const entry of list) expect(Boolean(entry.array), entry.fieldName).toBe(entry.type === 'radio')
  }
})

test('a wrong key does not compile, and each caller owns what it gets', () => {
  // @ts-expect-error: it is written otherin
  expect(getConditions('inventory/otherIn/list')).toEqual([])
  // @ts-expect-error: a document
  expect(getListConfig('sales/manage/detail')).toEqual([])
  // @ts-expect-error: a list
  expect(getDetail('sales/manage/list')).toEqual([])

  const changed = listOfTab(getConditions('sales/manage/list'), 0, 1)
  // Cloned before the changes below, which reach both an entry and its nested options: a copy of
  // the outer list alone would not pass.
  const before = structuredClone(changed)
  changed.find((entry) => entry.array)!.array!.pop()
  changed[0]!.value = 'x'
  expect(listOfTab(getConditions('sales/manage/list'), 0, 1)).toEqual(before)

  getDetail('sales/manage/outstore/creat').pop()
  expect(getDetail('sales/manage/outstore/creat').at(-1)!.value).toEqual(['isPick'])
})

test('a tab finds its list', () => {
  const fields = (key: ListKey, tab: number, mode?: number) =>
    listOfTab(getConditions(key), tab, mode).map((entry) => entry.fieldName)
  expect(fields('sales/manage/list', 5, 1)).toEqual([
    'SalesOrder_Name',
    'SalesOrder_DateTime',
    'Customer_Nick',
  ])
  expect(fields('cloud/warehouse/list', 1)).toEqual(['materialKeyWord', 'enterpriseKeyWord'])
  expect(fields('outsourcing/manage/list', 3)).toEqual([])
  // Without a mode the tab alone picks the list.
  expect(listOfTab(getListConfig('manufacture/manage/list'), 0)[11]!.value).toBe('AssignStatus')
})
