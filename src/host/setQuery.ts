import { writeAddress, type Query } from './address'
import { entry } from './entries'
import type { HostPage, LivePage } from './page'

/**
 * Changes the query of a page in place, as when it has just stored the record that it shows: a reload of the browser
 * finds it then, and the history gets no new entry.
 */
export function setQuery(page: HostPage, query: Query) {
  ;(page as LivePage).query = query
  if (entry()?.id === page.id) history.replaceState(entry(), '', `#${writeAddress(page.path, query)}`)
}
