/*
 * Answers what pages ask about materials: option lists with or without stock, prices agreed with a
 * partner, the next free code of a type, and family entries or properties by id. The handlers in
 * `functions` read the rows of the asking book, and most reshape them without changing anything.
 * Asking for a code is different, as it uses up a number. Stock comes from `inventory` and is
 * shown either as a nested list by warehouse or as a row for each lot.
 */
import { materialOption, proposedPrice } from '../entities/materials'
import { find, page, readFilter, rows, type Ask, type Entity, type Functions, type Row } from '../engine'
import { inventory } from './inventory'
import { rounded } from './lines'
import { nextCode } from './numbers'

/** One id or several, as a list or a text with commas. */
const ids = (value: unknown): string[] =>
  (Array.isArray(value) ? value : String(value ?? '').split(',')).filter(Boolean)

const every = (n: number, book: string, name: string) => rows(book, name).filter((_, i) => i % n === 0)
/**
 * Both the seed and the price lookup build the id here; if they differed, no agreement would be
 * found.
 */
const agreement = (partner: unknown, material: unknown) => `${partner} ${material}`

/** Who pays less for what, as agreed long ago: nobody has agreed on anything with a new partner, or for a new material. */
export const entities: Entity[] = [
  {
    name: 'Agreement',
    modules: [],
    seed: (book) =>
      [...every(2, book, 'Customer'), ...every(2, book, 'Supplier')].flatMap((partner) =>
        every(3, book, 'Material').map((own) => ({ F_Id: agreement(partner.F_Id, own.F_Id) })),
      ),
  },
]

/** Prices by material id for a partner that has some of its own, in its currency. */
function specialPrices({ book, body }: Ask, partner: 'Customer' | 'Supplier'): Row {
  const own = find(book, partner, body[`${partner}Id`])
  // Without a partner, a currency or a rate this is 1, so the division below never meets zero.
  const rate = find(book, 'Currency', own?.[`${partner}_Currency`])?.Currency_ExRate || 1
  const trade = partner === 'Customer' ? 'Sales' : 'Purchase'
  return Object.fromEntries(
    ids(body.MaterialId).flatMap((id) => {
      const price = proposedPrice(find(book, 'Material', id) ?? {}, trade)
      const isAgreed = price && find(book, 'Agreement', agreement(own?.F_Id, id))
      // A price of 100 at a rate of 7.2 gives 100 * 0.9 / 7.2 = 12.5. Materials without a price or
      // an agreement are left out of the answer, not set to zero.
      return isAgreed ? [[id, rounded((price * 0.9) / rate, 4)]] : []
    }),
  )
}

/** Materials with a row for each warehouse, place and batch in which there are some: `value` names them all. */
function expanded(options: Row[], book: string): Row[] {
  const stocks = inventory(book)
  return options.flatMap((option) => {
    const own = stocks.filter((row) => row.Inventory_Material === option.value)
    // A material without stock still gets one row, with quantity 0 and a `value` of its id and
    // four underscores, so the number of parts stays the same.
    return (own.length ? own : [{} as Row]).map((stock) => ({
      ...option,
      value: [
        option.value,
        stock.InventoryStockId,
        stock.InventoryPlaceId,
        stock.InventoryBatchNo?.replace('无', ''),
        stock.OrderExtendAttr,
      ].join('_'),
      MaterialQuantity: stock.InventoryQuantity ?? 0,
      MaterialOccupy: stock.InventoryOccupy ?? 0,
    }))
  })
}

/** The stock of one material, by warehouse and batch. */
function byWarehouse(stocks: Row[]): Row[] {
  const found = new Map<string, Row[]>()
  for (const row of stocks) {
    const batches = found.get(row.InventoryStockId) ?? []
    found.set(row.InventoryStockId, batches)
    const { InventoryBatchNo: BatchNo, InventoryQuantity: Quantity, InventoryPrice } = row
    // One batch may lie in several places of a warehouse: 5 and 3 become one entry of 8, which
    // keeps the price of the row met first.
    const same = batches.find((batch) => batch.BatchNo === BatchNo)
    if (same) same.Quantity = rounded(same.Quantity + Quantity, 4)
    else batches.push({ BatchNo, Quantity, Price: InventoryPrice ?? 0 })
  }
  return [...found].map(([value, Propertys]) => ({ value, Propertys }))
}

export const functions: Functions = {
  'api/PSIBase/Material/GetListBykeyword': (ask) => {
    const wanted = ids(ask.param('Materials'))
    // Materials asked for by id are found even when disabled; without ids only enabled ones are
    // offered.
    const found = rows(ask.book, 'Material').filter((row) =>
      wanted.length ? wanted.includes(row.F_Id) : row.IsEnabled,
    )
    const stocks = readFilter(ask.param('keyword')).ExpandStock ? inventory(ask.book) : []
    const options = found.map((row) => ({
      ...materialOption(row, ask.book),
      ...(stocks.length && {
        StockArr: byWarehouse(stocks.filter((one) => one.Inventory_Material === row.F_Id)),
      }),
    }))
    // Lots are expanded before paging, so a page counts lots, not materials.
    return page(ask, ask.body.ExpandStock && ask.body.ExpandBatchNo ? expanded(options, ask.book) : options, {
      search: ['MaterialName', 'MaterialNick', 'MaterialSpecifications'],
      filters: {
        // The ids were applied above, so this filter lets each row pass.
        Materials: () => true,
        Material: (row, text) =>
          [row.value, row.MaterialName, row.MaterialNick, row.MaterialSpecifications]
            .join(' ')
            .includes(String(text)),
      },
    })
  },
  'api/PSIBase/Material/GetSalesPrice': (ask) => specialPrices(ask, 'Customer'),
  'api/PSIBase/Material/GetPurchasePrice': (ask) => specialPrices(ask, 'Supplier'),
  'api/PSIBase/Material/GetMaterialNameByTypeId': (ask) => {
    const type = find(ask.book, 'MaterialType', ask.param('TypeId'))
    // `nextCode` remembers what it gave: after a stored 0012 the first call answers 0013 and the
    // next 0014, even if nothing was saved. An unknown type uses up no number.
    return { MaterialName: type ? nextCode(ask.book, 'Material', `${type.MaterialType_Name}-`, 4) : '' }
  },
  'api/PSIBase/FamilyEntry/GetFamilyEntryListByFamilyId': (ask) => {
    const families = ids(ask.param('FamilyId'))
    return rows(ask.book, 'FamilyEntry')
      .filter((row) => families.includes(row.FamilyId))
      .map((row) => ({
        FamilyEntryId: row.F_Id,
        rowId: row.F_Id,
        ...Object.fromEntries(
          Object.entries(row).map(([name, value]) => [name.replace('FamilyEntry_', 'FamilyEntry'), value]),
        ),
      }))
  },
  'api/PSIBase/MaterialProperty/GetMaterialPropertyByMaterialId': (ask) =>
    ids(ask.param('MaterialIds')).flatMap((MaterialId) =>
      (find(ask.book, 'Material', MaterialId)?.MaterialPropertys ?? []).map((row: Row) => ({
        MaterialId,
        PropertyId: row.Property_Id,
        PropertyValue: row.Property_Value,
      })),
    ),
}
