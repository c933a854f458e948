import type { SelectItem } from '@/store'
import type { Row } from '@/utils/records'

/** A process of a production line. Its number says where it stands. */
export interface CraftRow extends Row {
  ProcessNick?: string
  AssignCraft_IsLast?: boolean
  AssignCraft_IsOts?: boolean
  AssignCraft_Supplier?: string
  Sort?: string | number
}

/** One row taken out and put behind another, or first. The numbers that there are go to the rows in their new order. */
export function moveRow(rows: readonly CraftRow[], row: CraftRow, front?: CraftRow) {
  const moved = rows.filter((other) => other !== row)
  moved.splice(front ? moved.indexOf(front) + 1 : 0, 0, row)
  const numbers = rows.map(numberOf).sort((a, b) => a - b)
  moved.forEach((row, i) => (row.Sort = numbers[i]))
  return moved
}

/** The rows for chosen processes; their numbers go on from that of the last row. */
export function rowsOf(processes: readonly SelectItem[], last?: CraftRow): CraftRow[] {
  return processes.map((process, i) => {
    const { Process_Name, Process_Nick, F_Id } = process.data as Row
    return {
      AssignCraft_IsLast: false,
      AssignCraft_IsOts: false,
      AssignCraft_Name: Process_Name,
      AssignCraft_Nick: Process_Nick,
      AssignCraft_Process: process.value,
      AssignCraft_Supplier: '',
      CraftEntry_Sort: 0,
      F_Id,
      ProcessNick: Process_Nick as string,
      Sort: (process.Sort as string | undefined) ?? String(numberOf(last) + i + 1),
    }
  })
}

const numberOf = (row?: CraftRow) => Number(row?.Sort) || 0
