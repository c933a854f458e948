/*
 * Declares the cards as plain data: captions paired with row fields, and small functions where the
 * text must be worked out from a row. The short card of a needed material is spread into the full
 * one, so both name it alike.
 */
import { materialNames, type Card, type Cell } from '@/list'
import { store } from '@/store'

// The cards of 投料: the materials that an order needs, and what was fed in of one.

const quantity = (caption: string, field: string): Cell => ({
  caption,
  field,
  unit: 'AssignEntryMaterialUnitNick',
  empty: '0',
})
/**
 * A status that has no entry here, or none at all, leaves its cell with an empty text.
 */
const states: Record<string, string> = { ABNORMAL: '超领', LOCK: '缺料', NORMAL: '正常' }

export const neededMaterial: Card = { title: { field: materialNames('AssignEntryMaterial') } }

export const materialCard: Card = {
  ...neededMaterial,
  cells: [
    quantity('计划量', 'AssignEntryQuantity'),
    quantity('投料量', 'ReportEntry_SNCount'),
    quantity('未领数', 'AssignEntryResidueQuantity'),
    { caption: '状态', text: ({ AssignEntryPickingStatus: status }) => states[String(status)] ?? '' },
  ],
}

export const feedCard: Card = {
  title: { field: materialNames('Feed_Material') },
  cells: [
    { caption: '投料单号', field: 'Feed_Name' },
    { caption: '投料时间', field: 'Create_Time', day: true },
    { caption: '投料数量', field: 'Feed_Quantity', empty: '0' },
    { caption: '投料批号', field: 'Feed_BatchNo' },
    {
      caption: '生产车间',
      field: 'Feed_Department',
      nameIn: ['departmentList', 'DepartmentId', 'DepartmentNick'],
      orId: true,
    },
    {
      caption: '机台',
      // A row holds only the id of its station, so the name is looked up in the store when the
      // text is asked for. An id that the list lacks is shown itself, and a missing one as ''.
      text({ Feed_Station: id }) {
        const station = store.stationList.find(({ F_Id }) => F_Id === id)
        return station ? [station.Station_Name, station.Station_Nick].join(' ') : String(id ?? '')
      },
    },
    { caption: '序列号', field: 'Feed_Serial' },
    { caption: '投料人', field: 'Feed_BillerNick' },
  ],
}
