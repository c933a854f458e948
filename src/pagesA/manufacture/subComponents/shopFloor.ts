import { askErp } from '@/api/askErp'
import { mayBeDone } from '@/api/send'
import { tellOutcome } from '@/api/tellOutcome'
import { usePage, whileCovered } from '@/host'
import { currentUser } from '@/session/currentUser'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'

// What a worker does at a process beside reporting. A process is a row of the shop-floor tablet, whatever the host; the
// tablet also gives its station, as the list of station states has it.

/**
 * For setup(): gives what starts the work on a process, or pauses it where it runs. Whether that may be asked for, the
 * rules of reports tell. `renew` reads the processes again and gives whether it could: until then the page is covered,
 * and what a process does is unknown.
 */
export function useStartOrPause(renew: () => Promise<boolean>) {
  const page = usePage()
  let isKnown = true
  return (process: Row) =>
    whileCovered('请稍后', async () => {
      const wasKnown = isKnown
      const mayDiffer = !wasKnown || (await send(process))
      isKnown = (await renew()) || !mayDiffer
      if (isKnown && !wasKnown) page.showMsg('上次操作未收到答复，已刷新，请核对')
    })

  /** Gives whether the process may be in another state: a refused session, say, has changed nothing. */
  async function send(process: Row) {
    const isPause = Number(process.AssignCraft_Busy) === 1
    const data = {
      AssignHour_AssignCraft: process.rowId,
      AssignHour_Busy: isPause ? 2 : 1,
      AssignHour_Station: process.AssignCraft_Station || '',
      AssignHour_Time: getShijian(),
    }
    const outcome = await askErp({ path: 'api/Manufacture/AssignHour/Add', method: 'POST', data })
    tellOutcome(page).isDone(outcome, isPause ? '已暂停' : '已开始')
    return mayBeDone(outcome)
  }
}

/** What was read from a label, or typed. */
export interface FedGoods extends Row {
  Feed_MaterialName?: string
  batchNo?: string
  SN?: string
  quantity?: number | ''
}

/** The record of goods that are fed into a process for a material that its order needs. */
export function feedRecord(process: Row, material: Row, goods: FedGoods, number: string, station?: Row): Row {
  const { UserId = '', UserNick = '' } = currentUser()
  return {
    Feed_Name: number,
    Feed_Assign: material.AssignId,
    Feed_AssignName: material.AssignName,
    Feed_AssignProduct: material.AssignProductId,
    Feed_AssignProductName: material.AssignProductMaterialName,
    Feed_AssignCraft: process.AssignCraft_Craft,
    Feed_Material: material.AssignEntryMaterialId,
    Feed_MaterialName: material.AssignEntryMaterialName,
    Feed_MaterialNick: material.AssignEntryMaterialNick,
    Feed_MaterialSpecifications: material.AssignEntryMaterialSpecifications,
    Feed_AssignEntry: material.AssignEntryId,
    // a station without a running process doesn't name itself there
    Feed_Station: station ? station.AssignCraft_Station || station.Station_Id : process.AssignCraft_Station,
    Feed_Department: station
      ? station.Station_Department
      : material.AssignDepartmentId || process.AssignCraft_Department,
    Feed_BatchNo: goods.batchNo,
    Feed_Quantity: goods.quantity,
    Feed_Serial: goods.SN,
    Feed_Biller: UserId,
    Feed_BillerNick: UserNick,
    Feed_DateTime: getShijian(),
  }
}

/** What a call for an inspector takes of its process; the phone belongs to no station. */
export const inspectionOf = (process: Row, station?: Row): Row => ({
  Call_AssignProductName: process.AssignProductName,
  Call_ProcessNick: process.AssignProductCraftProcessNick,
  Call_MaterialName: process.AssignProductMaterialName,
  Call_MaterialNick: process.AssignProductMaterialNick,
  Call_MaterialSpecifications: process.AssignProductMaterialSpecifications,
  Call_SupplierNick: process.AssignProductCraftSupplierNick,
  Call_Material: process.AssignProductMaterialId,
  Call_Process: process.AssignCraft_Craft,
  Call_Supplier: process.AssignCraft_Supplier ?? process.AssignProductCraftSupplier,
  ...(station
    ? {
        Call_Department: station.Station_Department,
        Call_StationNick: station.Station_Nick,
        Call_Station: station.Station_Id,
      }
    : {
        Call_Department: '',
        Call_StationNick: '',
        Call_Station: '',
        Call_Quantity: 1,
      }),
})
