import type { Path, Query } from '@/host'
import type { FieldName, Row, SelectItem } from '@/store'
import type { Customer, Department, Employee, Station, Warehouse } from '@/store/baseData'

/** Where pages hand something to each other: a key of the storage or a field of the store. */
export type Place = { storage: string } | { store: FieldName }

export interface Picker {
  page: Path
  /** The query that makes the page this picker. */
  query?: Query
  /** How each thing that the picker takes reaches it. */
  takes?: Readonly<Record<string, 'query' | 'storage' | 'store'>>
  /** Where it finds all that it takes as one record, to which the same texts belong at every call. */
  takesAll?: { in: Place; always?: Row }
  answer: Place | ((input: never) => Place)
  /** The fields of a choice that are its value and its text. A choice without the first stands for "none". */
  value: string
  text: string
}
/** A row with the types of what its picker takes and gives. */
interface Typed<Choice, Input> extends Picker {
  choice?: Choice
  input?: Input
}
const picker = <Choice extends object, Input extends object = Record<never, never>>(
  row: Picker,
): Typed<Choice, Input> => row

interface List<Choice = object> {
  showList: readonly Choice[]
}
interface Generic extends List<Row> {
  /** The storage key of the answer. */
  backName: string
  /** The field that is shown and searched. */
  showLabel: string
}

const genericPage = '/pagesA/select/selectGeneric/selectGeneric'
/** Entries of the caller's, with a key of their own for the answer. */
const listed = <Choice extends object = SelectItem>(backName: string, value = 'value', text = 'label') =>
  picker<Choice, List<Choice>>({
    page: genericPage,
    takesAll: { in: { store: 'selectGeneric' }, always: { backName, showLabel: text } },
    answer: { storage: backName },
    value,
    text,
  })

interface DictionaryItem extends Row {
  F_Id: string
  Dictionary_Nick: string
}

/** Every picker: its page, what it takes, and where its answer lies. No page names these keys itself. */
export const pickers = {
  employee: picker<Employee>({
    page: '/pagesA/select/selectUserList/selectUserList',
    answer: { storage: 'SelectUserNick' },
    value: 'value',
    text: 'label',
  }),
  department: picker<Department>({
    page: '/pagesA/select/selectDepartment/selectDepartment',
    answer: { storage: 'fromDepartmentObj' },
    value: 'DepartmentId',
    text: 'DepartmentNick',
  }),
  warehouse: picker<Warehouse>({
    page: '/pagesA/select/selectCangku/selectCangku',
    answer: { storage: 'cangkuObj' },
    value: 'StockId',
    text: 'StockNick',
  }),
  customer: picker<Customer>({
    page: '/pagesA/select/selectCustomer/selectCustomer',
    answer: { storage: 'fromDingdanCustomerObj' },
    value: 'F_Id',
    text: 'Customer_Nick',
  }),
  supplier: picker<{ rowId: string; Name: string; Nick: string }>({
    page: '/pagesA/select/selectSupplier/selectSupplier',
    answer: { storage: 'selectSupplierObj' },
    value: 'rowId',
    text: 'Nick',
  }),
  customerLevel: picker<SelectItem>({
    page: '/pagesA/select/selectCustomerLevel/selectCustomerLevel',
    answer: { storage: 'chooseCustomerLevel' },
    value: 'value',
    text: 'label',
  }),
  materialCategory: picker<{ Id: string; name: string }>({
    page: '/pagesA/select/selectMaterialCategory/selectMaterialCategory',
    answer: { storage: 'SelectMaterialCategory' },
    value: 'Id',
    text: 'name',
  }),
  /** Kept by its text, which begins with the courier's code. */
  express: picker<SelectItem>({
    page: '/pagesA/select/selectExpress/selectExpress',
    answer: { storage: 'chooseExpress' },
    value: 'label',
    text: 'label',
  }),
  station: picker<Station>({
    page: '/pagesA/select/selectStation/selectStation',
    answer: { storage: 'selectStation' },
    value: 'F_Id',
    text: 'Station_Nick',
  }),
  stationType: picker<SelectItem>({
    page: '/pagesA/select/selectStationType/selectStationType',
    answer: { storage: 'selectStationType' },
    value: 'value',
    text: 'label',
  }),
  process: picker<SelectItem>({
    page: '/pagesA/select/selectProcess/selectProcess',
    query: { type: '2' },
    answer: { store: 'chooseProcess' },
    value: 'value',
    text: 'label',
  }),
  /** Several, in the order in which they were ticked. */
  processes: picker<SelectItem[]>({
    page: '/pagesA/select/selectProcess/selectProcess',
    answer: { store: 'chooseProcess' },
    value: 'value',
    text: 'label',
  }),

  radio: picker<
    { value: unknown; label: string },
    { radioList: readonly { value: unknown; label: string }[] }
  >({
    page: '/pagesA/select/selectRadio/selectRadio',
    takes: { radioList: 'store' },
    answer: { store: 'chooseRadio' },
    value: 'value',
    text: 'label',
  }),
  /** Any list of the caller's; it stands before those with a key of their own, since it reads them all. */
  generic: picker<Row, Generic>({
    page: genericPage,
    takesAll: { in: { store: 'selectGeneric' } },
    answer: ({ backName }: Generic) => ({ storage: backName }),
    value: 'value',
    text: 'label',
  }),
  workshop: listed('inputWorkshop'),
  place: listed('inputPlace'),
  dictionaryItem: listed('inputDictionary'),
  outBoundType: listed<DictionaryItem>('inputOutBoundType', 'F_Id', 'Dictionary_Nick'),
  inBoundType: listed<DictionaryItem>('inputInBoundType', 'F_Id', 'Dictionary_Nick'),
} satisfies Record<string, Picker>

export type Kind = keyof typeof pickers
export type ChoiceOf<K extends Kind> = NonNullable<(typeof pickers)[K]['choice']>
export type InputOf<K extends Kind> = NonNullable<(typeof pickers)[K]['input']>
