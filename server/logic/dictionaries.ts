/*
 * Answers two dictionary lookups from the name inside the `keyword` filter, one as value and label
 * pairs and the other paged.
 */
import { dictionary } from '../engine/dictionary'
import { readFilter } from '../engine/filter'
import { page, type Ask, type Functions } from '../engine'

function entries(ask: Ask, name: unknown) {
  const found = dictionary(name)
  if (!found.length) ask.note(`no dictionary ${name}`)
  return found
}

export const functions: Functions = {
  'api/SystemManager/Dictionary/GetDictionaryToSelectList': (ask) =>
    entries(ask, readFilter(ask.param('keyword')).DictionaryName).map((entry) => ({
      value: entry.F_Id,
      label: entry.Dictionary_Nick,
    })),
  'api/SystemManager/Dictionary/GetList': (ask) => {
    const { DictionaryRoot, DictionaryName } = readFilter(ask.param('keyword'))
    // `page` gets an ask whose `keyword` reads as empty, because that filter has already chosen
    // the entries; other parameters pass through.
    return page(
      { ...ask, param: (name) => (name === 'keyword' ? '' : ask.param(name)) },
      entries(ask, DictionaryRoot ?? DictionaryName),
    )
  },
}
