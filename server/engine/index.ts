export type { Dictionaries } from './dictionary'
export { escapeHtml, htmlPage, refuse, type Ask, type Functions } from './ask'
export { readFilter, textIn } from './filter'
export {
  act,
  cut,
  find,
  isEntity,
  linesOf,
  listed,
  page,
  plainNames,
  query,
  rows,
  type Entity,
  type Lines,
  type Search,
} from './entity'
export { refuseNamed } from './references'
export { changed, day, derived, id, kept, keptPerBook, newId, now, table, type Row } from './state'
