import type { Card, Cell } from '@/component/info-card/card'
import { placesOf, warehouseOf } from './lineEdit'
import type { useScanBill } from './useScanBill'

const asks = '请点击扫码'
const red = '#ee0a24'

/**
 * The card of a scanned line: its place in the bill, by which faults name it; the numbers of its orders, each with the
 * switch that shows it; where it lies; and what a page counts of it.
 */
export const scanCard = (
  bill: Pick<ReturnType<typeof useScanBill>, 'lines' | 'switches'>,
  orders: Record<string, Cell>,
  counts: Cell[],
): Card => ({
  head: Object.entries(orders).map(([name, cell]) => ({ ...cell, shown: () => !!bill.switches[name] })),
  title: [
    { text: (line) => bill.lines.indexOf(line) + 1, suffix: '.' },
    { field: ['MaterialName', 'MaterialNick', 'Material_Specifications'] },
    { field: 'StockBillEntry_AllExtendAttr', chips: true },
  ],
  cells: [
    {
      caption: '仓库',
      required: true,
      link: 'warehouse',
      text: (line) => warehouseOf(line)?.label ?? '',
      empty: asks,
      color: (line) => (warehouseOf(line) ? undefined : red),
    },
    {
      caption: '仓位',
      required: true,
      link: 'place',
      field: 'StockBillEntryPlaceDetail_Name',
      empty: asks,
      color: ({ StockBillEntryPlaceDetail_Name: name }) => (name ? undefined : red),
      shown: (line) => !!placesOf(line).length,
    },
    { caption: '批号', field: 'StockBillEntry_BatchNo' },
    { caption: '箱号', field: 'BoxNum', ifFilled: true },
    ...counts,
  ],
})
