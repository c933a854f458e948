import { act, derived, rows, type Entity, type Functions } from '../engine'
import { nextNumber } from '../logic/numbers'

// Materials that were checked by their label and fed into a step.

export const entities: Entity[] = [
  {
    name: 'Feed',
    modules: ['Manufacture'],
    unique: { Feed_Name: '投料单号' },
  },
]

const fed = derived((book) => {
  const sums = new Map<string, number>()
  for (const { Feed_AssignEntry: line, Feed_Quantity } of rows(book, 'Feed'))
    sums.set(line, (sums.get(line) ?? 0) + (Number(Feed_Quantity) || 0))
  return sums
})

/** How much was fed of a material that an order needs. */
export const fedOf = (book: string, line: string) => fed(book).get(line) ?? 0

export const functions: Functions = {
  'api/Manufacture/Feed/Add'(ask) {
    act(ask, 'Feed', 'Add', ask.body)
    return ''
  },
  'api/Manufacture/Feed/GetFeedName': (ask) => nextNumber(ask.book, 'TL'),
}
