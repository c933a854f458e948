import { readErp } from '@/api/askErp'
import type { Row } from '@/utils/records'

/** What the server reads labels for. */
export type LabelUse = 'PurchaseInStock' | 'AssignInStock' | 'SalesOutStock'

/** The goods that a label names, if any. */
export async function goodsOf(barcode: string, Type: LabelUse): Promise<Row | undefined> {
  const goods = await readErp<Row | null>('api/PSIBase/Decode/DecodeSource', { barcode, Type })
  return goods?.Material_Id || goods?.Inventory_Material ? goods! : undefined
}
