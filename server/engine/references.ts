import { refuse } from './ask'
import { entityOf, ownEntities, rows } from './entity'
import type { Row } from './state'

/**
 * Refuses to remove a record that another one names, there or in its lines; or to take something off it that is named
 * beside it there. Files and their links only belong to theirs.
 */
export function refuseNamed(book: string, { F_Id }: Row, refusal = '不能删除', beside: unknown = F_Id) {
  const names = (value: unknown): boolean => {
    if (!value || typeof value !== 'object') return false
    const own = Object.values(value)
    return (own.includes(F_Id) && own.includes(beside)) || own.some(names)
  }
  for (const name of ownEntities()) {
    if (name.startsWith('FileInput')) continue
    const found = rows(book, name).find((row) => row.F_Id !== F_Id && names(row))
    if (!found) continue
    const { prefix = name } = entityOf(name)
    refuse(`已被 ${found[`${prefix}_Name`] ?? found[`${prefix}_Nick`] ?? name} 引用，${refusal}`)
  }
}
