import { shallowReactive } from 'vue'
import { isBlank } from '@/component/data-select/choice'
import { today } from '@/utils/dates'
import { readNumber } from '@/utils/numbers'
import { spread } from '@/utils/places'
import type { Row } from '@/utils/records'
import { unitsOf, type UnitOption } from '@/utils/units'
import { agreedUnit, followUnits } from './agreedUnits'
import { attributeItem, attributesOf, attributeValues, isBusiness, writtenAttributes } from './attributes'
import { unitFields, type FormRow, type LineKind } from './lineKind'
import { linePrice } from './linePrice'
import { afterTyping, proposalOf } from './pricing'
import { proposedPrices } from './proposedPrices'
import { batchFinder } from './stockOnHand'
import { unitCaptions, unitValues } from './unitValues'

interface Surroundings {
  kind: LineKind
  /** The document's exchange rate. */
  rate?: unknown
  /** The line is only shown. */
  readOnly?: boolean
  /** Called with what the document's own line takes before this one is done. */
  reach?: (changes: Row) => void
}
export type EditedLine = ReturnType<typeof editLine>

const choices = ['select', 'department', 'employee', 'storehouse']

/** A copy of a line while it is edited, with its attributes. What follows from an edit arrives with it. */
export function editLine(given: Row, { kind, rate, readOnly, reach }: Surroundings) {
  const { prefix } = kind
  const names = unitFields(kind)
  const line = shallowReactive<Row>({ ...given })
  if (!readOnly && !line[`${prefix}_Deadline`]) line[`${prefix}_Deadline`] = today()

  const rows = attributesOf(given, prefix)
  const attributes = shallowReactive(attributeValues(given, prefix))
  const [business, basic] = [true, false].map((side) =>
    rows.filter((row) => isBusiness(row) === side).map(attributeItem),
  )

  const captions = async () => ({ units: await unitCaptions(line, names, attributes) })
  /** Edits from which others follow wait for each other: formulas may take a while. */
  let settled: Promise<void> = captions().then((units) => void Object.assign(line, units))

  const batch = batchFinder(line, prefix)
  let asking: ReturnType<typeof setTimeout>
  ask()

  return {
    line,
    attributes,
    business: business!,
    basic: basic!,
    edit,
    editAttributes,
    /** Whether all that follows is there. */
    async settled() {
      const isLocated = await batch.settled()
      await settled
      return isLocated
    },
    finished() {
      const done = { ...line, ...writtenAttributes(line, prefix, rows, attributes) }
      return { ...done, ...kind.confirmed?.(done) }
    },
  }

  function edit(changes: Row, { fieldName, type = '', prices, asks, located }: FormRow) {
    // an emptied main quantity is what the unit tells
    const isEmptied = fieldName === names.mQuantity && isBlank(changes[fieldName])
    const counts = fieldName === names.quantity || fieldName === names.unit || isEmptied
    if (!prices && !counts) take(changes, choices.includes(type))
    else
      follow(async () => {
        const whole: Row = { ...line, ...changes }
        // orders have no field for the place of the stock row that was chosen
        if (!kind.follows)
          whole.PlaceDetails &&= spread(whole.PlaceDetails as Row[], readNumber(whole[names.quantity]))
        const counted = counts ? await count(whole) : {}
        if (!kind.follows) {
          const followed = {
            ...changes,
            ...(prices && linePrice(line, fieldName, changes[fieldName], { ...kind, rate })),
            ...(prices && !counts && afterTyping(line, fieldName.slice(prefix.length + 1))),
            ...counted,
            ...(fieldName === names.unit && (await proposed(changes))),
          }
          return { ...followed, ...kind.settles?.({ ...line, ...followed }, fieldName) }
        }
        const followed = await goodsFollow({ ...changes, ...counted })
        return {
          ...followed,
          ...(fieldName !== names.unit && afterTyping(followed, fieldName.slice(prefix.length + 1))),
        }
      })
    if (fieldName === names.mQuantity) follow(captions)
    // a batch that was chosen knows its place
    if (located) {
      if ('PlaceDetails' in changes && `${prefix}_BatchNo` in changes) batch.chosen()
      batch.follow((lot) => take(located(lot, line), true))
    }
    if (asks) ask(500)
  }

  /** Waits while the user may still be typing. */
  function ask(ms = 0) {
    if (!kind.asks) return
    clearTimeout(asking)
    asking = setTimeout(async () => {
      const own = asking
      const found = await kind.asks!(line).catch(() => {})
      if (found && own === asking) Object.assign(line, found)
    }, ms)
  }

  /** What follows from a quantity. Attributes by which it is counted stay with it, however the line is left. */
  async function count(whole: Row): Promise<Row> {
    const isByThem = unitsOf(whole).some(({ value, Formula }) => Formula && value === whole[names.unit])
    return {
      ...(await unitValues(whole, names, attributes)),
      ...(isByThem && writtenAttributes(line, prefix, rows, attributes)),
    }
  }

  /** Changes of a stock bill's line with its prices, and all that follows. `before`: the attributes that it had. */
  async function goodsFollow(changes: Row, before = attributes): Promise<Row> {
    const edited = { ...line, ...changes }
    const agreed = await agreedUnit(line, names, before)
    const { worth, ...remembered } = await followUnits(line, edited, agreed, names, attributes)
    return { ...changes, ...remembered, ...kind.follows!(edited, worth) }
  }

  function editAttributes(changes: Row) {
    const before = { ...attributes }
    Object.assign(attributes, changes)
    const following = () =>
      ((line.units ?? []) as UnitOption[]).filter(({ Formula }) =>
        Object.keys(changes).some((id) => Formula?.includes(id)),
      )
    if (following().length)
      follow(async () => {
        // in a unit that doesn't follow it is as many as before
        const counts = following().some(({ value }) => value === line[names.unit])
        if (!counts) return { ...(await captions()), ...(await proposed()) }
        const counted = await count(line)
        return kind.follows ? goodsFollow(counted, before) : { ...counted, ...(await proposed()) }
      })
  }

  /** Proposed prices are those of the line's unit. */
  async function proposed(changes: Row = {}): Promise<Row> {
    const proposal = proposalOf(line)
    return proposal ? proposedPrices(kind, { ...line, ...changes }, proposal, rate, attributes) : {}
  }

  function follow(work: () => Promise<Row>) {
    // one that fails must not keep the next from its turn
    settled = settled.then(async () => take(await work(), true)).catch((error) => reportError(error))
  }

  function take(changes: Row, follows: boolean) {
    Object.assign(line, changes)
    if (follows || !kind.live) reach?.(changes)
  }
}
