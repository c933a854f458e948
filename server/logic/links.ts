import { rows, type Row } from '../engine'

/**
 * Lines of later documents name the line that they come from. What is ordered, delivered or billed of a line is
 * never kept beside it: it is the sum of the stored lines that name it.
 */
export interface Link {
  /** the later documents, and the field of their lines that names the earlier line */
  by: string
  field: string
  /** the field that says how much of it they take, in main units */
  amount: string
  /** which documents count; missing: those that are approved */
  counts?: (document: Row) => boolean
}

export const isApproved = (document: Row, name: string) => String(document[`${name}_Status`]) === '11500'

/** How much is taken of each line, by its id. */
export function taken(book: string, { by, field, amount, counts }: Link): Map<string, number> {
  const sums = new Map<string, number>()
  for (const document of rows(book, by))
    if (counts ? counts(document) : isApproved(document, by))
      for (const line of document.Details ?? [])
        if (line[field]) sums.set(line[field], (sums.get(line[field]) ?? 0) + (line[amount] || 0))
  return sums
}
