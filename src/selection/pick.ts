import type { Picked } from '@/component/pick'
import { goBack, openPage, shownAgain, topPage, usePage, type HostPage } from '@/host'
import type { Row } from '@/utils/records'
import type { Picker, Place } from './picker'
import { pickers, type ChoiceOf, type InputOf, type Kind } from './pickers'
import { empty, giveInput, inputPlaces, read, readInput, write } from './places'

type Chosen<Choice> = Extract<Picked<Choice>, { outcome: 'chosen' }>
/** What the user did; a choice says of which kind it is. */
export type PickedOf<K extends Kind> =
  Exclude<Picked, { outcome: 'chosen' }> | { [Each in K]: Chosen<ChoiceOf<Each>> & { kind: Each } }[K]

type Given<K extends Kind> =
  Record<never, never> extends InputOf<K> ? [input?: InputOf<K>] : [input: InputOf<K>]

interface Answer {
  kind: Kind
  /** The choice is read from the first; the others get it, too. */
  places: Place[]
}
/** One way to a picker and back, with the answers that it may bring. */
interface Trip {
  answers: readonly Answer[]
  given?: Answer
}
/** The trips under way, the latest last: a picker may open another one. */
const trips: Trip[] = []

/**
 * Lets the user choose on another page. The promise settles once the page that called shows again, however many
 * pages were opened on the way, and the answer reaches this call alone. Of several kinds the first one's page
 * opens, which offers a switch to the others.
 */
export async function pick<K extends Kind>(
  kind: K | readonly K[],
  ...[input = {}]: Given<K>
): Promise<PickedOf<K>> {
  const caller = topPage()
  const kinds = [kind].flat() as K[]
  const row: Picker = pickers[kinds[0]!]
  const trip: Trip = { answers: kinds.map((kind) => ({ kind, places: answerPlaces(pickers[kind], input) })) }

  // nothing that was left behind may reach this picker, and nothing of this one a later page
  const places = [...trip.answers.flatMap(({ places }) => places), ...inputPlaces(row)]
  places.forEach(empty)
  const query = { ...giveInput(row, input as Row), ...(kinds.length > 1 && { type: 'both' }) }

  trips.push(trip)
  const opened = !!caller && (await openPage(row.page, query, { aside: !row.edits }))
  if (opened) await shownAgain(caller)
  trips.splice(trips.indexOf(trip), 1)
  const choice = trip.given && !caller?.closed && read(trip.given.places[0]!)
  places.forEach(empty)
  return (choice ? outcomeOf(trip.given!.kind, choice as Row) : { outcome: 'left', opened }) as PickedOf<K>
}

/** The choice alone, for what stays as it is without one. */
export async function choose<K extends Kind>(kind: K, ...input: Given<K>): Promise<ChoiceOf<K> | undefined> {
  const picked = await pick(kind, ...input)
  return picked.outcome === 'chosen' ? picked.choice : undefined
}

function outcomeOf(kind: Kind, choice: Row) {
  const { value, text, emptyIsLeft }: Picker = pickers[kind]
  if (emptyIsLeft && Array.isArray(choice) && !choice.length) return { outcome: 'left', opened: true }
  return Array.isArray(choice) || choice[value] !== undefined
    ? { outcome: 'chosen', kind, choice, value: choice[value], text: String(choice[text] ?? '') }
    : { outcome: 'none' }
}

const answering = new WeakSet<HostPage>()

/**
 * For a picker's page: hands over the choice and goes back; without one nothing changes for the caller. A page
 * that asks the server before it answers hands in itself, since the user may have left it meanwhile.
 */
export function answer(choice?: object, page = topPage()) {
  if (!page || answering.has(page) || !handIn(choice, page)) return
  answering.add(page)
  void goBack()
}

/** The same for a page that stays open: the last choice counts, whichever way it is left. Tells whether it was taken. */
export function handIn(choice?: object, page = topPage()) {
  const row = page && rowOf(page)
  if (!row || page !== topPage()) return false
  const isOwn = ({ kind }: Answer) => pickers[kind].page === page.path
  const trip = trips.findLast(({ answers }) => answers.some(isOwn))
  if (trip) trip.given = trip.answers.find(isOwn)
  // without a trip the page was opened by its address, and nobody waits for its answer
  const places = trip?.given?.places ?? answerPlaces(row, readInput(row, page.query))
  // some places serve both ways
  inputPlaces(row).forEach(empty)
  for (const place of places) write(place, choice ?? '')
  return true
}

/** The picker that a page is; some are several, by their query. */
function rowOf({ path, query }: HostPage) {
  const rows = Object.values<Picker>(pickers).filter(({ page }) => page === path)
  const isNamed = (row: Picker) =>
    !!row.query && Object.entries(row.query).every(([name, value]) => query[name] === value)
  return rows.find(isNamed) ?? rows[0]
}

function answerPlaces({ answer, also }: Picker, input: object): Place[] {
  const place = typeof answer === 'function' ? answer(input as never) : answer
  return [place, also?.(input as never) ?? []].flat()
}

/** For the setup() of a picker's page: what its caller gave. Taken once, since a picker opened later has its own. */
export const usePickerInput = <K extends Kind>(kind: K) =>
  readInput(pickers[kind], usePage().query) as Partial<InputOf<K>>
