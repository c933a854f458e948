import { baseList } from '@/api/lists'
import { $api } from '@/api/modules'
import type { Row } from '@/utils/records'
import type { MaterialUnit } from '@/utils/units'
import type { LineKind } from './lineKind'

/** Gives the lines of a stored document what their editor needs: the units of their materials, by one request. */
export async function attachUnits({ prefix }: LineKind, lines: readonly Row[]): Promise<Row[]> {
  const ids = [...new Set(lines.map((line) => line[`${prefix}_Material`]).filter(Boolean))]
  if (!ids.length) return [...lines]
  const [answer, warehouses] = await Promise.all([
    $api.material.getMaterialByKeyword({ NeedProperties: true, Materials: ids }),
    // for a name alone
    baseList('stockList').then(undefined, () => []),
  ])
  const materials = new Map(answer.list.map((material) => [material.value, material]))
  return lines.map((line) => {
    const units = (materials.get(line[`${prefix}_Material`])?.MaterialUnitList ?? []) as MaterialUnit[]
    return {
      ...line,
      units,
      MaterialUnit: units.find((unit) => unit.Id === line[`${prefix}_Unit`])?.Nick ?? '',
      Stock_Nick: warehouses.find(({ value }) => value === line[`${prefix}_Stock`])?.label ?? '',
    }
  })
}
