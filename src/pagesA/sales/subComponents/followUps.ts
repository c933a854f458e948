import Tool from '@/common/tool'
import { usePage } from '@/host'
import { store } from '@/store'
import type { Row } from '@/utils/records'
import { findRow } from '@/record/findRow'

// What is done about an opportunity, which lies in `opportunityDetail` as the server has it.

/** Opens the follow-ups of an opportunity, or a new one. */
export const openFollow = (page: 'selectFollow' | 'addFollow', target: unknown) =>
  Tool.toPage(`/pagesA/sales/crm/selectFollow/${page}`, { target })

/** For the setup() of these pages: the id of the opportunity, and what reads it. */
export function followed() {
  const row = store.opportunityDetail
  // an empty id would find those of all
  const { target = String(row.rowId ?? '-') } = usePage().query
  return {
    target,
    read: async () => (row.rowId === target ? row : findRow('api/LiteCRM/Opportunity', target)),
  }
}

export const followBody = (record: Row): Row => ({
  Follow_Content: record.Follow_Content,
  Follow_DateTime: record.Follow_DateTime,
  Follow_Remind: record.Follow_Remind,
  Follow_Status: record.Follow_Status,
  Follow_Target: record.rowId,
  Follow_TargetName: record.Nick,
  Follow_TargetTitle: '商机',
  Follow_Type: record.Follow_Type,
})
