import type { Row } from '@/utils/records'
import { jpPrinter } from './jpPrinter'

/** The label of a stock row, 40 × 30 mm: its material and batch as text, the material's code to scan. */
export function stockLabel(row: Row): number[] {
  const text = (name: string) => `${row[name] ?? ''}`
  const label = jpPrinter.createNew()
  label.init()
  label.setSize(40, 30)
  label.setGap(2)
  label.setCls()
  const lines = [
    ['编号', 'MaterialName'],
    ['名称', 'MaterialNick'],
    ['规格', 'MaterialSpecifications'],
    ['批号', 'InventoryBatchNo'],
  ] as const
  lines.forEach(([title, name], i) =>
    label.setText(50, 10 + 26 * i, 'TSS24.BF2', 1, 1, `${title}：${text(name)}`),
  )
  label.setQR(170, 114, 'H', 6, 'A', text('MaterialName'))
  label.setPagePrint()
  return label.getData()
}
