import { $get } from '@/api/client'
import { otherList } from '@/api/lists'
import type { DataFormItem } from '@/component/data-form/formItem'
import { isBlank, type Choice } from '@/component/data-select/choice'
import type { ExtendAttr } from '@/utils/attributes'
import type { Row } from '@/utils/records'
import { dataparse } from '@/utils/text'

/** The extended attributes of a line: the text holds them all, the list at times only those that count in stock. */
export function attributesOf(line: Row, prefix: string): ExtendAttr[] {
  const parsed = dataparse(line[`${prefix}_AllExtendAttr`])
  const rows = Array.isArray(parsed) ? parsed : line.ExtendAttr
  return Array.isArray(rows) ? rows : []
}

/** The values of a line's attributes by their ids, as formulas look for them. */
export const attributeValues = (line: Row, prefix: string): Row =>
  Object.fromEntries(
    attributesOf(line, prefix).map((row) => [row.OrderExtendAttr_PId, row.OrderExtendAttr_Value]),
  )

/** Entered on each line; the others belong to the material. */
export const isBusiness = (row: ExtendAttr) => Number(row.OrderExtendAttr_Type) === 2

const formats: Partial<Record<string, Partial<DataFormItem>>> = {
  Decimal: { type: 'number', inputProps: { digits: 4 } },
  INT: { type: 'number', inputProps: { digits: 0 } },
  Bit: { type: 'number', inputProps: { digits: 0 } },
  DropDown: { type: 'select', inputProps: { labelInValue: true, stringifyValue: true } },
}

/** The field in which an attribute is entered. */
export function attributeItem(row: ExtendAttr): DataFormItem {
  const { source } = row
  const entries =
    row.OrderExtendAttr_Format === 'DropDown' && source
      ? otherList(source, () => readChoices(source), true)
      : undefined
  return {
    label: row.OrderExtendAttr_Name,
    fieldName: row.OrderExtendAttr_PId,
    required: row.OrderExtendAttr_CalcInventory,
    ...formats[row.OrderExtendAttr_Format],
    options: () => entries?.value ?? [],
    load: entries?.load,
  }
}

async function readChoices(path: string) {
  const answer = await $get<Choice[] | null>(path)
  return Array.isArray(answer) ? answer : []
}

/** What a finished line says of its attributes. One without any keeps what it has. */
export function writtenAttributes(line: Row, prefix: string, rows: readonly ExtendAttr[], values: Row): Row {
  const text = `${prefix}_AllExtendAttr`
  if (!rows.length)
    return {
      ExtendAttr: line.ExtendAttr ?? [],
      OrderExtendAttr: line.OrderExtendAttr ?? '',
      [text]: line[text] || '[]',
    }
  const entered = rows.map((row) => {
    const value = values[row.OrderExtendAttr_PId]
    return { ...row, OrderExtendAttr_Value: isBlank(value) ? '' : value }
  })
  return {
    ExtendAttr: entered,
    OrderExtendAttr: entered.map((row) => row.OrderExtendAttr_Value).join(';'),
    [text]: JSON.stringify(entered),
  }
}
