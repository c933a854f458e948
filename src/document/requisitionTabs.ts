import type { Cell } from '@/list'
import { ofOne, toReturn, type HubOptions } from './hub'
import { kinds } from './kinds'
import type { useStockMatching } from './useStockMatching'

type Tab = NonNullable<HubOptions['tabs']>[number]

/** Whether there is enough of a material that waits. */
export const pickingTag: Cell = {
  text: ({ AssignEntryPickingStatus: status }) =>
    ({ LOCK: '缺料', ABNORMAL: '超领' })[String(status)] ?? '正常',
  tag: true,
  colors: { 缺料: '#f7b869', 正常: '#89c389', 超领: '#f7b869' },
}

/**
 * Two tabs of a `DocumentHub`: the materials that production orders wait for, and those that were issued. The first is
 * made into requisitions, with the matched stock where that is switched on, the second into returns.
 */
export const requisitionTabs = ({ isOn, match }: ReturnType<typeof useStockMatching>) =>
  [
    {
      title: '待发料',
      path: 'api/Manufacture/Assign/GetListContainsMaterial',
      preset: () => ({ CurrentTab: 'WaitStoreIssue', ShowNotDone: true }),
      view: 'InventoryMaterialRequisitionWaitStoreIssue',
      sort: {
        identity: 'ManufactureManage,ManufactureProduct,manufactureProductList,WaitStoreIssue',
        stays: true,
      },
      opens: kinds.productionOrder,
      tap: 'ticks',
      ticks: { all: 'untick all' },
      actions: [
        {
          text: '发料',
          always: true,
          makes: kinds.materialRequisition,
          async gives(rows) {
            if (!isOn.value) return { reqData: rows }
            return rows.length ? { reqData: await match(rows) } : undefined
          },
        },
      ],
    },
    {
      title: '已发料',
      path: 'api/PSIInventory/StockBill/GetListContainsMaterial',
      parameter: 'keyWord',
      preset: () => ({ StockBill_Type: '400100' }),
      view: 'InventoryMaterialRequisitionAlreadyStoreIssue',
      opens: kinds.materialRequisition,
      tap: 'ticks',
      ticks: { ...toReturn(ofOne('部门的领料单', 'StockBillDepartment')), all: 'untick all' },
      actions: [
        {
          text: '退料',
          always: true,
          makes: kinds.materialRequisition,
          gives: (outData) => ({ outData }),
        },
      ],
    },
  ] as const satisfies Tab[]
