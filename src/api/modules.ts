/*
 * Puts the requests for base and master data in one object, `$api`, so that callers name a domain
 * and an action instead of a path. Small builders, `entity`, `prices` and `familyEntries`, make
 * fetchers that differ just in path, party or the form of their ids; the rest go through `erp`
 * directly, through `fetchDictionary`, or come from `listFetchers`. Paged answers pass through
 * `withRows`, while files, parameters and a user's data get their final shape here. The code here
 * keeps no state, and its fetchers can be called in whatever order.
 */
import type { ErpUserInfo, MenuNode, SysParam, UserViewEntry } from '@/session/records'
import type { Department, MaterialCategory, SelectItem } from '@/store'
import type { Period } from '@/store/baseData'
import type { FamilyEntry, MaterialProperty } from '@/utils/attributes'
import type { Row } from '@/utils/records'
import { transUrl } from '@/utils/text'
import { erp } from './client'
import { fetchDictionary, listFetchers } from './lists'
import { withRows, type PagedList } from './send'

/**
 * `url` may be missing in what the server sends; `getFileList` passes it through `transUrl` in
 * either case and leaves `FileInput_Path` as it came.
 */
interface FileRecord extends Row {
  F_Id: string
  FileInput_Path: string
  url?: string
}
interface CurrencyRecord extends Row {
  F_Id: string
  Currency_Nick: string
  Currency_ExRate: number
  Currency_DecimalDigits: number
}

/** A record by its id, from the entity's own action. */
const entity =
  <T = Row>(path: string) =>
  (id: string) =>
    erp.get<T>(`${path}/GetEntity`, { keyValue: id })

/** Prices by material id; a material without a special one is missing. */
const prices = (party: 'CustomerId' | 'SupplierId', path: string) => (materials: string[], id: string) =>
  erp.post<Record<string, number>>(path, { MaterialId: materials, [party]: id })

/**
 * `ids` is one text: a single id, or several joined by commas, so both fetchers of
 * `materialFamily` can share this request.
 */
const familyEntries = (ids: string) =>
  erp.list<FamilyEntry>('api/PSIBase/FamilyEntry/GetFamilyEntryListByFamilyId', { FamilyId: ids })

/** Base and master data by domain. Every fetcher gives the answer's `Data` and fails as `request` does. */
export const $api = {
  user: {
    ...listFetchers,
    /** By the code of the account book. What the session keeps as `erpUserInfo` is the whole `UserInfo`. */
    getUserInfo: async (book: string) => ({
      UserInfo: await erp.get<ErpUserInfo>('api/SystemManager/User/GetUserInfo', { UserBook: book }),
    }),
    // Wrapped under a name like its neighbours: a caller reads `UserMenus` from the result, which
    // isn't the list itself.
    getUserMenus: async (user: string) => ({
      UserMenus: await erp.get<MenuNode[]>('api/SystemManager/User/GetUserMenus', { UserId: user }),
    }),
    // Here the user goes as `keyword`, not as `UserId` like for the menus.
    getUserViewConfig: async (user: string) => ({
      UserViewConfig: await erp.get<UserViewEntry[]>('api/SystemManager/UserView/GetAll', { keyword: user }),
    }),
  },
  material: {
    // Paging goes along just with a `PageIndex` other than 0, since spreading 0 or undefined adds
    // no fields. `{ PageIndex: 2, pageSize: 20 }` sends both `pagi` fields; `{ pageSize: 20 }`
    // alone sends the filter and no paging at all.
    getMaterialList: (filter: Row = {}, page: { PageIndex?: number; pageSize?: number } = {}) =>
      erp
        .get<PagedList<Row> | null>('api/PSIBase/Material/GetList', {
          keyword: filter,
          ...(page.PageIndex && { 'pagi.pageSize': page.pageSize, 'pagi.pageIndex': page.PageIndex }),
        })
        .then(withRows),
    getMaterialDetail: entity('api/PSIBase/Material'),
    // `F_Id` alone decides: missing or empty, the material is added, else edited. Whoever saves a
    // new one twice has to put its id into the record in between, or the second save asks to add
    // it again.
    saveOrUpdateMaterial: (material: Row) =>
      erp.post<Row>(`api/PSIBase/Material/${material.F_Id ? 'Edit' : 'Add'}`, material),
    remove: (id: string) => erp.post('api/PSIBase/Material/Remove', { F_Id: id }),
    // Gives the record around the name, so the caller still has to read `MaterialName`.
    getMaterialNameByTypeId: (category: string) =>
      erp.get<{ MaterialName: string }>('api/PSIBase/Material/GetMaterialNameByTypeId', { TypeId: category }),
    getSalesPrice: prices('CustomerId', 'api/PSIBase/Material/GetSalesPrice'),
    getPurchasePrice: prices('SupplierId', 'api/PSIBase/Material/GetPurchasePrice'),
    // The ids go as a list in the body, unlike family ids, which are joined. The answer is passed
    // on as it is; `fetchAttrs` turns a missing one into an empty list itself.
    getMaterialPropertyByMaterialId: (materials: string[]) =>
      erp.post<MaterialProperty[]>('api/PSIBase/MaterialProperty/GetMaterialPropertyByMaterialId', {
        MaterialIds: materials,
      }),
    /** Materials with their units; `Materials` is one id or a list. `keyword` says what else comes with them. */
    getMaterialByKeyword: (filter: Row, keyword?: Row) =>
      erp
        .post<PagedList<Row> | null>('api/PSIBase/Material/GetListBykeyword', filter, {
          SearchFrom: 'window',
          keyword,
          'pagi.pageSize': 1000,
          'pagi.pageIndex': 1,
        })
        .then(withRows),
  },
  materialType: { getAll: () => erp.list<MaterialCategory>('api/PSIBase/MaterialType/GetAll') },
  materialFamily: {
    getAll: () => erp.list<MaterialCategory>('api/PSIBase/Family/GetAll'),
    getFamilyEntry: familyEntries,
    // `['a', 'b']` is sent as "a,b". An empty list would still make a request, with an empty
    // `FamilyId`; `fetchAttrs` returns before that when no material has a family.
    getFamilyEntryListByFamilyIds: (families: string[]) => familyEntries(families.join(',')),
  },
  dictionary: {
    getUnitDropdownList: () => fetchDictionary('PSIMaterial_Unit'),
    getDiffDropdownList: () => fetchDictionary('PSIMaterial_Differ'),
    getInspectionDropdownList: () => fetchDictionary('Inspection_Type'),
    // Not a dictionary like its neighbours: these types have a path of their own.
    getInoutTypeList: () => erp.list('api/PSIBase/InoutType/GetList', { keyword: '' }),
  },
  file: {
    /** The files of a document. The server knows this path also without the "r" of its neighbours. */
    getFileList: async (object: string, module: string) => {
      // `module` is part of the path, so the same `object` asked under another module goes to
      // another address.
      const files = await erp.list<FileRecord>(`api/${module}/FileInput/GetListByObject`, {
        Object_Id: object,
      })
      // Copies of the records, in which `url` alone is replaced.
      return files.map((file) => ({ ...file, url: transUrl(file.url) }))
    },
  },
  customer: { getEntity: entity('api/PSIBase/Customer') },
  supplier: {
    getEntity: entity('api/PSIBase/Supplier'),
    getDropdownList: () => erp.list<SelectItem>('api/PSIBase/Supplier/GetSupplierListToSelectList'),
  },
  warehouse: {
    getDropdownList: () => erp.list<SelectItem>('api/PSIBase/Stock/GetStockListToSelectList'),
  },
  period: {
    getAll: () => erp.list<Period>('api/PSIBase/Interval/GetList', { keyword: '' }),
  },
  formula: {
    getList: () =>
      erp
        .get<PagedList<{ FormulaNick: string; rowId: string }> | null>('api/PSIBase/Formula/GetList', {
          keyword: '',
        })
        .then(withRows),
  },
  department: {
    getAll: () =>
      erp.list<Department & { ParentDepartment: string; DepartmentLevel: number }>(
        'api/SystemManager/Department/GetAll',
      ),
  },
  sysParam: {
    /** The first 100 parameters, as a list and by name. */
    fetchSysParams: async () => {
      // A parameter outside this page is in neither result, and looking up its name in `paramMap`
      // gives undefined. `getParameter` asks for a single one by name instead.
      const paramList = await erp.list<SysParam>('api/SystemManager/Parameter/GetList', {
        keyword: '',
        'pagi.pageSize': 100,
      })
      // Where a name comes twice, the later value wins: entries A = 1 and A = 2 give `{ A: 2 }`,
      // while `paramList` keeps both.
      const paramMap = Object.fromEntries(
        paramList.map(({ Parameter_Name, Parameter_Value }) => [Parameter_Name, Parameter_Value]),
      )
      return { paramList, paramMap }
    },
  },
  level: { getEntity: entity<{ Level_Discount?: number } | null>('api/PSIBase/Level') },
  currency: { getDetail: entity<CurrencyRecord>('api/PSIBase/Currency') },
}
