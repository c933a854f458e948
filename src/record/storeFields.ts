import { watch, watchEffect } from 'vue'
import { baseList } from '@/api/lists'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { belowZero } from '@/lines/lineFault'
import { allIn, namedPlaces, placedQuantities } from '@/lines/stockLine'
import { batchFinder, inWarehouse } from '@/lines/stockOnHand'
import { choose } from '@/selection/pick'
import type { ChoiceOf } from '@/selection/pickers'
import { formatNum, readNumber } from '@/utils/numbers'
import { placeNames } from '@/utils/places'
import type { Row } from '@/utils/records'
import { unrounded, type MaterialUnit } from '@/utils/units'

/** A warehouse as lines name it. */
export const warehouseName = ({ StockName, StockNick }: Row) =>
  [StockName, StockNick].filter(Boolean).join(' - ')

/**
 * For setup() of the page of one line: where its goods lie, and how many they are. The fields of the line begin with
 * `prefix`. The page puts them among its own, and calls them as it likes:
 *
 *   const { warehouse, places, batch, quantity, mainQuantity } = storeFields('StockNoticeEntry', line)
 *   const rows = [warehouse, places, batch, { ...quantity, label: '实发数量' }, mainQuantity]
 *
 * `batch` is typed. `batchInStock` can be chosen, too, and brings its warehouse and place. Where the goods leave, the
 * place follows from batch and warehouse: before the line is done the page waits for `located`, and stops where that is
 * false.
 */
export function storeFields(prefix: string, line: Row, leaves = false) {
  const field = (ending: string) => `${prefix}_${ending}`
  let perMain = unitsPerMain(line, prefix)
  // another material has units of its own
  watch(
    () => line.units,
    () => (perMain = unitsPerMain(line, prefix)),
  )

  const warehouses = baseList('stockList')
  const warehouse = () => warehouses.value.find(({ value }) => value === line[field('Stock')])
  const placesThere = () => warehouse()?.PlaceList
  const places = () => namedPlaces((line.PlaceDetails ?? []) as ChoiceOf<'places'>, warehouse())
  watchEffect(() => {
    const named = places()
    if (placesThere() && named.length) line[field('PlaceNick')] = placeNames(named)
  })

  let question = 0
  watch(
    () => [line[field('Stock')], line[field('Material')]],
    async ([warehouse, material]) => {
      const asked = ++question
      if (!warehouse) return
      const sum = await inWarehouse(warehouse, material)
      if (asked === question && typeof sum === 'number') line.InventoryQuantity = sum || ''
    },
    { immediate: true },
  )

  const noPlace: Row = { [field('Place')]: '', [field('PlaceNick')]: '', PlaceDetails: [] }
  /** Puts the line into another warehouse: there it has no places yet, and nobody knows how much there is. */
  const moveTo = (id: unknown, StockName: unknown, StockNick: unknown): Row => ({
    [field('Stock')]: id,
    Stock_Name: StockName,
    Stock_Nick: StockNick,
    Stock_FullName: warehouseName({ StockName, StockNick }),
    ...(id !== line[field('Stock')] && {
      ...noPlace,
      InventoryQuantity: '',
    }),
  })
  const split = (places: unknown, quantity = line[field('Quantity')]) =>
    placedQuantities((places ?? []) as Row[], readNumber(quantity), perMain)
  const amount = (quantity: number, main: number): Row => ({
    [field('Quantity')]: quantity,
    [field('MQuantity')]: main,
    PlaceDetails: split(line.PlaceDetails, quantity),
  })

  const inPlace = ({ InventoryPlaceId: id, InventoryPlaceName, InventoryPlaceNick }: Row): Row => ({
    [field('Place')]: id ?? '',
    [field('PlaceNick')]: [InventoryPlaceName, InventoryPlaceNick].join(''),
    PlaceDetails: split(allIn(id, {})),
  })
  const { follow, chosen: found, settled } = batchFinder(line, prefix)
  const followGoods = () => void follow((lot = {}) => void Object.assign(line, inPlace(lot)))
  const batch: FieldItem = {
    label: '批号',
    fieldName: field('BatchNo'),
    placeholder: '请输入',
    follow: leaves ? followGoods : undefined,
  }
  const fields = {
    warehouse: {
      label: '仓库',
      fieldName: field('Stock'),
      required: true,
      placeholder: '请选择',
      type: 'choose',
      text: ({ Stock_FullName }) => warehouseName(warehouse() ?? {}) || String(Stock_FullName ?? ''),
      note: ({ InventoryQuantity }) =>
        line[field('Stock')] ? `当前库存:${String(InventoryQuantity ?? '')}` : undefined,
      async choose() {
        const chosen = await choose('warehouse')
        return chosen && moveTo(chosen.StockId, chosen.StockName, chosen.StockNick)
      },
      follow: leaves ? (id) => (id === line[field('Stock')] ? undefined : followGoods()) : undefined,
    },
    places: {
      label: '仓位',
      fieldName: field('PlaceNick'),
      placeholder: '请选择',
      type: 'choose',
      shown: () => !!placesThere()?.length || !!line[field('PlaceNick')],
      async choose() {
        const chosen = await choose('places', {
          warehouse: String(line[field('Stock')] ?? ''),
          places: places(),
        })
        return chosen && { ...(!chosen.length && noPlace), PlaceDetails: split(chosen) }
      },
    },
    batch,
    batchInStock: {
      ...batch,
      async choose(record) {
        const chosen = await choose('batch', {
          material: String(record.MaterialName ?? record.AssignEntryMaterialName ?? ''),
          line: record,
        })
        if (!chosen) return undefined
        if (leaves) found()
        return {
          ...moveTo(chosen.InventoryStockId, chosen.InventoryStockName, chosen.InventoryStockNick),
          [field('BatchNo')]: chosen.InventoryBatchNo || '无',
          ...inPlace(chosen),
        }
      },
    },
    quantity: {
      label: '数量',
      fieldName: field('Quantity'),
      required: true,
      placeholder: '请输入',
      type: 'number',
      fault: belowZero,
      unit: field('UnitNick'),
      follow(value) {
        const typed = readNumber(value)
        return amount(typed, formatNum(unrounded(typed / perMain, typed)))
      },
    },
    mainQuantity: {
      label: '主单位数量',
      fieldName: field('MQuantity'),
      required: true,
      placeholder: '请输入',
      type: 'number',
      fault: belowZero,
      unit: field('MUnitNick'),
      follow: (value) => amount(formatNum(readNumber(value) * perMain), readNumber(value)),
    },
  } satisfies Record<string, FieldItem>
  return { ...fields, located: settled }
}

/** How much of a line's unit is one main unit, by the quantities that it came with, or else by what is known of it. */
export function unitsPerMain(line: Row, prefix: string) {
  const [quantity = 0, mainQuantity = 0] = ['Quantity', 'MQuantity'].map((ending) =>
    readNumber(line[`${prefix}_${ending}`]),
  )
  const units = (line.units ?? []) as MaterialUnit[]
  const unit = units.find(({ Id }) => Id === line[`${prefix}_Unit`])
  const conversion = readNumber(line.conversionRate) || readNumber(unit?.Conversion)
  // 98 pieces came as 8.17 boxes of twelve
  const isRounded = conversion && Math.abs(mainQuantity / conversion - quantity) < 0.005
  return (!isRounded && mainQuantity && quantity && quantity / mainQuantity) || 1 / (conversion || 1)
}
