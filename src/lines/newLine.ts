import { baseList } from '@/api/lists'
import { getAttrsAndBasicAttrs } from '@/api/materialAttr'
import { genExtendAttrs } from '@/utils/attributes'
import { today } from '@/utils/dates'
import { prefixed, type Row } from '@/utils/records'
import { addUnitDropdownList, findMainUnit, type MaterialUnit } from '@/utils/units'
import { unitFields, type TradeKind } from './lineKind'
import { proposals } from './proposedPrices'

/** A material as the picker lists it, with the stock of one warehouse, place and batch where it has several. */
export interface MaterialStockRow extends Row {
  /** The ids of material, warehouse, place and the batch number, joined by "_"; all but the first may be missing. */
  value: string
  MaterialName?: string
  MaterialNick?: string
  MaterialSpecifications?: string
  MaterialIcon?: string
  MaterialQuantity?: number
  MaterialOccupy?: number
  MaterialFamily?: string | null
  MaterialUnitList?: MaterialUnit[] | null
}

/** The bare id of the material that a row of the stock stands for. */
export const materialId = (row: { value?: string }) => row.value?.split('_')[0] ?? ''

/** Where the goods lie that a row of the stock stands for; empty where it stands for its material alone. */
export function lotOf({ value = '' }: { value?: string }) {
  const [, warehouse = '', place = '', ...others] = value.split('_')
  // a batch number may have the sign in it, too; another part follows it
  const batch = others.slice(0, Math.max(1, others.length - 1)).join('_')
  return { warehouse, place, batch }
}

/**
 * The line that a material becomes in a document: with the partner's price and discount, or else the material's own
 * price, its tax rate, units and attributes. Rejects when the server fails to tell any of them.
 */
export async function newLine(kind: TradeKind, material: MaterialStockRow, header: Row): Promise<Row> {
  const { prefix, trade } = kind
  const names = unitFields(kind)
  const id = materialId(material)
  const { warehouse, ...lot } = lotOf(material)
  // what is bought becomes a batch of its own
  const { place, batch } = trade === 'Sales' ? lot : {}
  const [propose, [entries, properties], warehouses] = await Promise.all([
    proposals(kind, [id], header),
    getAttrsAndBasicAttrs([{ value: id, MaterialFamily: material.MaterialFamily }]),
    // for a name alone
    trade === 'Sales' ? baseList('stockList').then(undefined, () => []) : [],
  ])

  const { mainUnit, defaultUnit } = findMainUnit(material, trade)
  const stock = warehouse || material.MaterialDefaultStock || undefined
  const attributes = genExtendAttrs(
    { value: id, MaterialFamily: material.MaterialFamily },
    entries,
    properties,
  )
  const { MaterialName = '', MaterialNick = '', MaterialSpecifications = '' } = material
  const own = {
    Material: id,
    Specifications: MaterialSpecifications,
    Unit: defaultUnit.Id,
    Quantity: trade === 'Sales' ? '' : 0,
    MUnit: mainUnit.Id,
    MQuantity: 0,
    QuantityDigits: material.MaterialQuantityScale,
    PriceDigits: material.MaterialPriceScale,
    Deadline: today(),
    Stock: stock,
    BatchNo: batch || undefined,
    AllExtendAttr: JSON.stringify(attributes),
  }
  const line = {
    F_Id: '',
    MaterialDataStr: [MaterialName, MaterialNick, MaterialSpecifications].join('  '),
    MaterialName,
    MaterialNick,
    MaterialSpecifications,
    ...prefixed(prefix, own),
    Remark: material[`Material${trade}Remark`],
    MaterialQuantity: material.MaterialQuantity,
    MaterialUnit: defaultUnit.Nick,
    ...(trade === 'Sales' && { Stock_Nick: warehouses.find(({ value }) => value === stock)?.label ?? '' }),
    ...(place && {
      PlaceDetails: [
        {
          StockBillEntryPlaceDetail_StockBillEntry: '',
          StockBillEntryPlaceDetail_PlaceId: place,
          StockBillEntryPlaceDetail_Quantity: material.MaterialQuantity ?? 0,
        },
      ],
    }),
    // purchases keep the others in the text alone until the line is done
    ExtendAttr:
      trade === 'Sales' ? attributes : attributes.filter((row) => row.OrderExtendAttr_CalcInventory),
    attrs: entries,
    basicAttrs: properties,
    ...kind.made?.(material),
  }
  const counted = await addUnitDropdownList(material, line, names, true)
  return { ...counted, ...(await propose(counted, material)) }
}
