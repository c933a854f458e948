import { askErp } from '@/api/askErp'
import { failureText } from '@/api/send'
import { tellOutcome } from '@/api/tellOutcome'
import { usePage, whileCovered } from '@/host'
import { currentUser } from '@/session/currentUser'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { processNow } from './latest'
import { isBusy, machineOf, runFault, type Process } from './process'

// What a worker does at a process beside reporting. A process is a row of the shop-floor tablet, whatever the host; the
// tablet also gives its station, as the list of station states has it.

/**
 * For setup(): gives what starts the work on a process, or pauses it, as its button says; not where others were faster.
 * Whether that may be asked for, the rules of reports tell. `renew` reads the processes again: until then the page is
 * covered.
 */
export function useStartOrPause(renew: () => Promise<unknown>) {
  const { isDone, tellFault } = tellOutcome(usePage())
  return (process: Process, station?: Row) =>
    whileCovered('请稍后', async () => {
      const time = getShijian()
      const isPause = isBusy(process)
      try {
        const now = await processNow(process, !!station)
        const fault = runFault(isPause, now)
        if (fault) tellFault(fault)
        else isDone(await send(now!, isPause, time, station), isPause ? '已暂停' : '已开始')
      } catch (error) {
        return tellFault(failureText(error))
      }
      await renew()
    })
}

function send({ rowId, AssignCraft_Station: last }: Process, isPause: boolean, time: string, station?: Row) {
  const own = station && machineOf(station)
  const data = {
    AssignHour_AssignCraft: rowId,
    AssignHour_Busy: isPause ? 2 : 1,
    // what another machine began ends there
    AssignHour_Station: (isPause ? last || own : own || last) || '',
    AssignHour_Time: time,
  }
  return askErp({ path: 'api/Manufacture/AssignHour/Add', method: 'POST', data })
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
    Feed_Station: station ? machineOf(station) : process.AssignCraft_Station,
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
