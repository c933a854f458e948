import type { Row } from '../engine'

interface BillType {
  /** what approvals and messages call it */
  title: string
  /** what its numbers begin with */
  letters: string
  form?: string
  madeByClient?: true
  /** what its goods do; the other way where they return */
  moves: 'in' | 'out'
}

/** Stock bills share one record; a code tells them apart. */
const types: Record<string, BillType> = {
  100100: { title: '销售出库', letters: 'CK', moves: 'out', form: '6ba40be7-d6a2-4381-9c6b-86545e4eede3' },
  200100: { title: '委外发料单', letters: 'WF', moves: 'out', form: '92da10e1-bddd-4560-93c4-843961e3946d' },
  200200: { title: '采购入库单', letters: 'RK', moves: 'in' },
  300100: {
    title: '其他出库',
    letters: 'QC',
    moves: 'out',
    form: '92da10e1-bddd-4560-93c4-843961e3946d',
    madeByClient: true,
  },
  300200: {
    title: '其他入库',
    letters: 'QR',
    moves: 'in',
    form: '2bbccf64-0f0c-439a-b25c-265911a8c296',
    madeByClient: true,
  },
  400100: { title: '领料单', letters: 'LL', moves: 'out', form: '8ceda7b4-4e93-4f96-8fea-c2d2f9ac87c5' },
  400200: {
    title: '产品入库',
    letters: 'CR',
    moves: 'in',
    form: '10ddfc1c-8001-4e1d-8a18-5722828bebbe',
    madeByClient: true,
  },
  500200: { title: '委外入库单', letters: 'WR', moves: 'in', form: '1149edc9-f51c-4359-8657-82c7923b40a3' },
  600200: { title: '库存盘点', letters: 'PD', moves: 'in', form: '1149edc9-f51c-4359-8657-82c7923b40a3' },
  700100: { title: '调拨单', letters: 'DB', moves: 'out', form: '1149edc9-f51c-4359-8657-82c7923b40a3' },
}

export const billType = (bill: Row): BillType =>
  types[bill.StockBill_Type] ?? { title: '库存单据', letters: 'KC', moves: 'in' }
