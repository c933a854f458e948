import type { Row } from '../engine'
import { formWithFlow } from './approval'
import { series } from './numbers'

interface BillType {
  /** what approvals and messages call it */
  title: string
  /** what its numbers begin with, and by what name pages ask for the next one */
  letters: string
  series?: string
  form?: string
  madeByClient?: true
  /** what its goods do; the other way where they return */
  moves: 'in' | 'out'
}

const stockForm = formWithFlow('1149edc9-f51c-4359-8657-82c7923b40a3', '库存单据', ['仓库主管审批', '周伟'])
// counting asks for this one, in which nobody decides
formWithFlow('5d45e5b0-8524-413a-b2c4-fc7577d50c36', '盘点')

/** Stock bills share one record; a code tells them apart. */
const types: Record<string, BillType> = {
  100100: {
    title: '销售出库',
    letters: 'CK',
    series: 'SalesOutStockBill',
    moves: 'out',
    form: formWithFlow('6ba40be7-d6a2-4381-9c6b-86545e4eede3', '销售出库', ['仓库主管审批', '周伟']),
  },
  200100: {
    title: '委外发料单',
    letters: 'WF',
    series: 'OutSourcingOutStockBill',
    moves: 'out',
    form: '92da10e1-bddd-4560-93c4-843961e3946d',
  },
  200200: { title: '采购入库单', letters: 'RK', series: 'PurchaseInStockBill', moves: 'in' },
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
    series: 'OtherInStockBill',
    moves: 'in',
    form: formWithFlow('2bbccf64-0f0c-439a-b25c-265911a8c296', '其他入库', ['仓库主管审批', '周伟']),
    madeByClient: true,
  },
  400100: {
    title: '领料单',
    letters: 'LL',
    series: 'StoreMaterialRequisition',
    moves: 'out',
    form: formWithFlow('8ceda7b4-4e93-4f96-8fea-c2d2f9ac87c5', '领料单', ['仓库主管审批', '周伟']),
  },
  400200: {
    title: '产品入库',
    letters: 'CR',
    series: 'ProductInStockBill',
    moves: 'in',
    form: formWithFlow('10ddfc1c-8001-4e1d-8a18-5722828bebbe', '产品入库', ['仓库主管审批', '周伟']),
    madeByClient: true,
  },
  500200: {
    title: '委外入库单',
    letters: 'WR',
    series: 'OutSourcingInStockBill',
    moves: 'in',
    form: stockForm,
  },
  600200: { title: '库存盘点', letters: 'PD', series: 'Stocktaking', moves: 'in', form: stockForm },
  700100: { title: '调拨单', letters: 'DB', series: 'TransferOrder', moves: 'out', form: stockForm },
}
for (const { series: name, letters } of Object.values(types)) if (name) series.set(name, letters)

export const billType = (bill: Row): BillType =>
  types[bill.StockBill_Type] ?? { title: '库存单据', letters: 'KC', moves: 'in' }
