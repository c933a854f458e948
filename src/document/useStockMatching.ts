import { ref } from 'vue'
import { askErp } from '@/api/askErp'
import { savedView, useSaveView } from '@/component/search-box'
import type { Row } from '@/utils/records'

/** What the server issues for a row that waits: the stock that it has set aside, batch by batch. */
interface Match {
  F_Id: unknown
  SKU?: unknown
  Details?: Row[] | null
}

const view = 'inventoryWaitStoreIntelligentMaterialRequisition'

/** For setup(): whether materials are issued from the stock that the server finds for them, as the user left it. */
export function useStockMatching() {
  const save = useSaveView()
  const isOn = ref(!!savedView<Row>(view)?.IntelligentMaterialRequisition)
  return {
    isOn,
    turn(on: boolean) {
      isOn.value = on
      save(view, { IntelligentMaterialRequisition: on })
    },
    match,
  }
}

/** Rows of materials that production orders wait for, with the stock for each; throws what failed. */
async function match(rows: readonly Row[]): Promise<Row[]> {
  const outcome = await askErp<Match[] | null>({
    path: 'api/PSIInventory/Inventory/GetListByMaterial',
    method: 'POST',
    data: rows.map((row) => ({
      F_Id: row.rowId,
      Material: row.AssignEntryMaterialId,
      Quantity: row.AssignEntryWaitPickingQuantity,
      SKU: row.AssignEntry_SKU,
    })),
  })
  if (outcome.end !== 'answered') throw outcome
  return matchedRows(rows, outcome.data ?? [])
}

/** One row for each stock that was found, in the order of the answer, and one with 0 where there is none. */
export function matchedRows(rows: readonly Row[], matches: readonly Match[]): Row[] {
  const unnamed = rows.filter(({ rowId }) => !matches.some(({ F_Id }) => F_Id === rowId))
  const all = [...matches, ...unnamed.map((row): Match => ({ F_Id: row.rowId, SKU: row.AssignEntry_SKU }))]
  return all.flatMap(({ F_Id, SKU, Details }) => {
    const row = rows.find(({ rowId }) => rowId === F_Id)
    if (!row) return []
    const matched: Row = { ...row, AssignEntry_SKU: SKU, AssignEntryInventoryQuantity: 0 }
    if (!Details?.length) return [matched]
    return Details.map((stock) => ({
      ...matched,
      AssignEntryBatchNo: stock.Inventory_BatchNo,
      AssignEntryStock: stock.Inventory_Stock,
      AssignEntryMaterialUnit: stock.Inventory_Unit,
      // what the order itself counts in
      AssignProductEntryUnit: row.AssignEntryMaterialUnit,
      AssignEntryInventoryQuantity: stock.Inventory_Quantity,
    }))
  })
}
