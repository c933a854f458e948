import { isTraded, type LineKind } from './lineKind'

const files = import.meta.glob<Record<string, LineKind>>('./kinds/*.ts', { eager: true })
const kinds = Object.values(files)
  .flatMap((file) => Object.values(file))
  .filter(isTraded)

/** The kind of lines that a page names. */
export const lineKind = (comp: string) => kinds.find((kind) => kind.comp === comp)
