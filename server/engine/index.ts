export type { Dictionaries } from './dictionary'
export { escapeHtml, htmlPage, refuse, type Ask, type Functions } from './ask'
export { find, isEntity, listed, page, rows, type Entity } from './entity'
export { day, id, kept, keptPerBook, newId, now, table, type Row } from './state'
