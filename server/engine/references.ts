import { refuse } from './ask'
import { entityOf, ownEntities, rows } from './entity'
import type { Row } from './state'

/** Refuses to remove a record that another one names, there or in its lines. Files and their links only belong to theirs. */
export function refuseNamed(book: string, { F_Id }: Row) {
  const names = (value: unknown): boolean =>
    value === F_Id || (!!value && typeof value === 'object' && Object.values(value).some(names))
  for (const name of ownEntities()) {
    if (name.startsWith('FileInput')) continue
    const found = rows(book, name).find((row) => row.F_Id !== F_Id && names(row))
    if (!found) continue
    const { prefix = name } = entityOf(name)
    refuse(`已被 ${found[`${prefix}_Name`] ?? found[`${prefix}_Nick`] ?? name} 引用，不能删除`)
  }
}
