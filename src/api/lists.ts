import { shallowReactive, toRef } from 'vue'
import { changeVuex, store, storeEpoch, type FieldName, type Fields, type SelectItem } from '@/store'
import type { Row } from '@/utils/records'
import { isId } from '@/utils/text'
import { erp } from './client'
import type { Values } from './send'

interface Source {
  field: FieldName
  path: string
  query?: Values
  /** What is stored of each row, where it isn't the row itself. */
  convert?: (row: Row) => Row
}

/** An account that money goes through. */
export interface Account extends Row {
  rowId: string
  PayType_Name: string
  PayType_Nick: string
  /** The subject that it belongs to. */
  PayType_Account?: string
}
/** A subject of the accounts. */
export interface Subject extends SelectItem {
  rowId: string
  InoutTypeId: string
  InoutTypeName: string
  InoutTypeNick: string
}

const dictionaryPath = 'api/SystemManager/Dictionary/GetDictionaryToSelectList'

/** A dictionary of the sales pages. */
const crmEntries = <Field extends FieldName>(field: Field, name: string) => ({
  field,
  path: dictionaryPath,
  query: { keyword: `{"DictionaryName":"LiteCRM_${name}"}`, 'pagi.pageSize': 10000, 'pagi.pageIndex': 1 },
})

/** The shared lists of base data by their fetchers. Some servers depend on the very texts of the keywords. */
const sources = {
  getProcessList: {
    field: 'processList',
    path: 'api/PSIBase/Process/GetList',
    query: { keyword: '', 'pagi.pageSize': 9999, 'pagi.pageIndex': 1 },
    convert: (row) => ({ value: row.F_Id, label: String(row.Process_Nick ?? ''), data: row }),
  },
  getProjectList: {
    field: 'projectList',
    path: 'api/PSIBase/Project/GetList',
    query: { keyWord: '', 'pagi.pageSize': 10000 },
  },
  getSupplierList: {
    field: 'supplierList',
    path: 'api/PSIBase/Supplier/GetList',
    query: { keyword: '', 'pagi.pageSize': 10000 },
  },
  getCustomerList: {
    field: 'customerList',
    path: 'api/PSIBase/Customer/GetList',
    query: { keyword: '{"Customer_Nick":""}', 'pagi.pageSize': 10000, 'pagi.pageIndex': 1 },
  },
  getDepartmentList: {
    field: 'departmentList',
    path: 'api/SystemManager/Department/GetList',
    query: { keyword: '{"DepartmentNick":""}', 'pagi.pageSize': 10000, 'pagi.pageIndex': 1 },
  },
  getFeeTypeList: { field: 'feeTypeList', path: 'api/PSIBase/FeeType/GetList', query: { keyword: '{}' } },
  getSipList: {
    field: 'sipList',
    path: 'api/PSIInventory/Plan/GetList',
    query: { keyword: '', 'pagi.pageSize': 999, 'pagi.pageIndex': 1 },
  },
  getStationList: {
    field: 'stationList',
    path: 'api/PSIBase/Station/GetList',
    query: { keyword: '', 'pagi.pageSize': 999, 'pagi.pageIndex': 1 },
  },
  getStockList: {
    field: 'stockList',
    path: 'api/PSIBase/Stock/GetStockListToSelectList',
    convert: (row) => ({ ...row, ...(row.Data as Row), StockId: row.value, StockNick: row.label }),
  },
  getCurrencyList: { field: 'currencyList', path: 'api/PSIBase/Currency/GetCurrencyListToSelectList' },
  getUserListToSelectList: {
    field: 'userListToSelectList',
    path: 'api/SystemManager/User/GetUserListToSelectList',
  },
  getWorkshopList: {
    field: 'workshopList',
    path: 'api/SystemManager/Department/GetWorkshopToSelectedItem',
  },
  getMaterialType: { field: 'materialTypeList', path: 'api/PSIBase/MaterialType/GetAll' },
  getRoleList: { field: 'roleList', path: 'api/SystemManager/Role/GetAll' },
  getReportCraftType: {
    field: 'reportCraftTypeList',
    path: dictionaryPath,
    query: { keyword: '{DictionaryName:"PSIReportCraft_Type"}' },
  },
  getAssignType: {
    field: 'assignTypeList',
    path: dictionaryPath,
    query: { keyword: '{"DictionaryName": "PSIAssign_Type"}' },
  },
  getSalesStages: crmEntries('CRMSalesStageList', 'SalesStage'),
  getOpportunityTypes: crmEntries('CRMOpportunityTypeList', 'OpportunityType'),
  getOpportunitySources: crmEntries('CRMSource', 'Source'),
  getClueSources: crmEntries('clueSourceList', 'Source'),
  getFollowStates: crmEntries('followStatusList', 'FollowStatus'),
} as const satisfies Record<string, Source>

type Sources = typeof sources
type Fetcher = keyof Sources
export type ListField = Sources[Fetcher]['field']
type List<Name extends Fetcher> = Fields[Sources[Name]['field']]

/** Lists that have no field in the store, and that each page reads anew which opens with them. */
const otherSources = {
  PayType: () => {
    const query = { keyword: '', 'pagi.pageSize': 9999, 'pagi.pageIndex': 1 }
    return erp.list<Account>('api/PSIBase/PayType/GetList', query)
  },
  InoutType: () => erp.list<Subject>('api/PSIBase/InoutType/GetList', { keyword: '' }),
  // for who may not see the partners themselves
  customerNames: () => erp.list<SelectItem>('api/PSIBase/Customer/GetCustomerToSelectList'),
  supplierNames: () => erp.list<SelectItem>('api/PSIBase/Supplier/GetSupplierListToSelectList'),
}
type Others = typeof otherSources
export type ListName = FieldName | keyof Others

/** Each fills its field of the store, and gives what the field then holds. */
export const listFetchers = Object.fromEntries(
  Object.entries<Source>(sources).map(([name, source]) => [name, () => fetchList(source)]),
) as { [Name in Fetcher]: () => Promise<List<Name>> }

const sourceOf = (field: FieldName) => Object.values<Source>(sources).find((source) => source.field === field)

/** When each list was asked for. */
const asked = new Map<string, number>()
const isOld = (name: string) => Date.now() - (asked.get(name) ?? Infinity) > 5 * 60_000

function fetchList({ field, path, query, convert }: Source) {
  const epoch = storeEpoch()
  asked.set(field, Date.now())
  const fetched = erp.list(path, query).then((rows) => {
    // emptied in the meantime, the store belongs to another account book
    if (epoch === storeEpoch()) changeVuex({ name: field, data: convert ? rows.map(convert) : rows })
    return store[field]
  })
  // a page that doesn't wait has nothing to catch it with
  fetched.catch(() => {})
  return fetched
}

/**
 * A list of base data, fetched when the store lacks it: a ref to show it by, which can also be waited for:
 * `const rows = await baseList('customerList')`. Askers share one request. After a failure the list is empty,
 * and the next asker tries again. One that is some minutes old is shown, and asked for once more: colleagues change it.
 */
export function baseList<Field extends ListField>(field: Field) {
  const rows = () => store[field] as Fields[Field]
  return waited(field, rows, () => fetchList(sourceOf(field)!))
}

/** A row of such a list; when there is none, a colleague may have added it since. */
export async function findListed<Field extends ListField>(
  field: Field,
  fits: (row: Fields[Field][number]) => boolean,
) {
  await baseList(field)
  const find = () => (store[field] as Fields[Field][number][]).find(fits)
  const known = find()
  if (known) return known
  await once(field, () => fetchList(sourceOf(field)!)).catch(() => {})
  return find()
}

/** What is there of a list. */
export const listed = (name: ListName): readonly Row[] =>
  (name in otherSources ? (others[`${storeEpoch()} ${name}`] ?? []) : store[name as FieldName]) as Row[]

const isRead = (name: ListName) => name in otherSources || !!sourceOf(name as FieldName)

/** Asks for a list once more. */
export const readAgain = (name: ListName) =>
  once(name, () =>
    name in otherSources
      ? readOther(name, otherSources[name as keyof Others])
      : fetchList(sourceOf(name as FieldName)!),
  )

const sought = new Set<string>()
const answered = shallowReactive(new Set<string>())

/**
 * For an id that a list lacks: a colleague may have added it since, so the list is asked for once more. Gives whether
 * the name may still come.
 */
export function mayCome(name: ListName, id: unknown) {
  const key = `${storeEpoch()} ${name} ${id}`
  // some rows have the name itself
  if (!isId(id) || answered.has(key) || !isRead(name) || !listed(name).length) return false
  if (!sought.has(key)) {
    sought.add(key)
    const isOver = () => answered.add(key)
    readAgain(name).then(isOver, isOver)
  }
  return true
}

/** The entries of a dictionary by its name, asked for at each call. */
export const fetchDictionary = (name: string) =>
  erp.list<SelectItem>(dictionaryPath, { keyword: JSON.stringify({ DictionaryName: name }) })

const others = shallowReactive<Record<string, object[] | null>>({})

/** The same, but shared and waited for like `baseList`, which has some of them. */
export function dictionary(name: string) {
  const kept = Object.values<Source>(sources).find(({ query }) => `${query?.keyword}`.includes(`"${name}"`))
  if (kept) return baseList(kept.field as 'assignTypeList')
  return otherList(name, () => fetchDictionary(name))
}

/** A list that has no field in the store. `anew`: each asker reads it, and what is there already is shown meanwhile. */
export function otherList<Row extends object>(
  name: string,
  fetch: () => Promise<Row[] | null>,
  anew = false,
) {
  const rows = () => (others[`${storeEpoch()} ${name}`] ?? []) as Row[]
  return waited(name, rows, () => readOther(name, fetch), anew)
}

async function readOther(name: string, fetch: () => Promise<object[] | null>) {
  const key = `${storeEpoch()} ${name}`
  asked.set(name, Date.now())
  others[key] = await fetch()
}

/** After a failure it is asked for once more: who approves a payment has nothing else to see its account by. */
const surely =
  <Rows>(fetch: () => Promise<Rows>) =>
  () =>
    fetch().catch(fetch)

/** The accounts that money goes through. */
export const accountList = () => otherList('PayType', surely(otherSources.PayType), true)

/** The subjects of the accounts. */
export const subjectList = () => otherList('InoutType', surely(otherSources.InoutType), true)

/** Exchange rates are reckoned with: while they are read again, nobody takes the old ones. */
const isAwaited = (name: string) => name === 'currencyList' && onWay.has(keyOf(name))

/** What is there already stays when it can't be read `anew`. */
function waited<Rows extends unknown[]>(
  name: string,
  read: () => Rows,
  fetch: () => Promise<unknown>,
  anew = false,
) {
  if (read().length && isOld(name)) once(name, fetch).catch(() => {})
  const ask = () =>
    once(name, fetch).catch((error: unknown) => {
      if (!read().length) throw error
    })
  const isThere = () => read().length > 0 && !isAwaited(name)
  const ready = (async () => {
    if (anew || !isThere()) await ask()
    return read()
  })()
  ready.catch(() => {})
  return Object.assign(toRef(read), {
    then: ready.then.bind(ready) as typeof ready.then,
    /** For a tap on what shows it: gives nothing where there are rows, and asks again where they could not be had. */
    load: () => (isThere() ? undefined : ask()),
  })
}

const onWay = new Map<string, Promise<unknown>>()
// after the store was emptied, the request on its way is for another account book
const keyOf = (name: string) => `${storeEpoch()} ${name}`

/** What could not be read, by its key. */
const missing = new Map<string, { name: string; fetch: () => Promise<unknown> }>()

function once(name: string, fetch: () => Promise<unknown>) {
  const key = keyOf(name)
  const asked = onWay.get(key)
  if (asked) return asked
  const request = fetch().finally(() => onWay.delete(key))
  onWay.set(key, request)
  request.then(
    () => missing.delete(key),
    () => missing.set(key, { name, fetch }),
  )
  return request
}

/** For a user who has logged in again: the pages that are open wait for the names that his last session didn't get. */
export function readMissing() {
  const lists = [...missing]
  missing.clear()
  for (const [key, { name, fetch }] of lists) if (key === keyOf(name)) once(name, fetch).catch(() => {})
}
