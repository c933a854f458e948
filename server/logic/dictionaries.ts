import { dictionary } from '../engine/dictionary'
import { readFilter } from '../engine/filter'
import { page, type Functions } from '../engine'

export const functions: Functions = {
  'api/SystemManager/Dictionary/GetDictionaryToSelectList': (ask) =>
    dictionary(readFilter(ask.param('keyword')).DictionaryName).map((entry) => ({
      value: entry.F_Id,
      label: entry.Dictionary_Nick,
    })),
  'api/SystemManager/Dictionary/GetList': (ask) => {
    const { DictionaryRoot, DictionaryName } = readFilter(ask.param('keyword'))
    return page(
      { ...ask, param: (name) => (name === 'keyword' ? '' : ask.param(name)) },
      dictionary(DictionaryRoot ?? DictionaryName),
    )
  },
}
