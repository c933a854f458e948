import { usePage } from '@/host'
import { baseList } from '@/api/lists'
import { getDictionary, getDictionaryRoot } from '@/api/proposals'
import { tellFailure } from '@/api/tellFailure'
import type { ConditionType } from '@/config/conditions'
import { usePick, type Picked } from '../pick'
import { same, type Filter } from './filters'

interface Trip {
  /** The picker that is opened. */
  kind: string
  /** What it is given; throws what there has to be first. */
  input?: (filter: Filter, filters: readonly Filter[]) => object | Promise<object>
}

const dictionary = (root: string) => async () => ({
  showList: (await getDictionaryRoot(`{DictionaryRoot:'${root}'}`)).list,
})

/** The filters whose value is chosen on a page of its own. */
const trips: Partial<Record<ConditionType, Trip>> = {
  inputEmployee: { kind: 'employee' },
  inputBiller: { kind: 'employee' },
  inputInventory: { kind: 'warehouse' },
  inputDepartment: { kind: 'department' },
  inputCustomer: { kind: 'customer' },
  inputSupplies: { kind: 'supplier' },
  inputStation: { kind: 'station' },
  inputStationType: { kind: 'stationType' },
  inputProcess: { kind: 'process' },
  inputLevel: { kind: 'customerLevel' },
  inputExpress: { kind: 'express' },
  inputMaterialType: { kind: 'materialCategory' },
  inputPlace: {
    kind: 'place',
    async input(_, filters) {
      const chosen = filters.find(({ type }) => type === 'inputInventory')?.value
      if (!chosen) throw '请先选择仓库'
      const warehouses = await baseList('stockList')
      return { showList: warehouses.find(({ value }) => same(value, chosen))?.PlaceList ?? [] }
    },
  },
  inputWorkshop: { kind: 'workshop', input: async () => ({ showList: await baseList('workshopList') }) },
  inputOutBoundType: { kind: 'outBoundType', input: dictionary('04EB0283-E38B-40DB-AE68-D144BC5D00E8') },
  inputInBoundType: { kind: 'inBoundType', input: dictionary('A996EB2C-08A9-46E0-A504-54F34342755E') },
  inputDictionary: {
    kind: 'dictionaryItem',
    input: async ({ DictionaryText }) => ({
      showList: await getDictionary(JSON.stringify({ DictionaryName: DictionaryText })),
    }),
  },
  radio: { kind: 'radio', input: ({ array = [] }) => ({ radioList: array }) },
}

export const isPicked = ({ type }: Filter) => type in trips

/** Trips to the selection pages: one at a time, each with the filter that it is for. */
export function useTrips(back: (picked: Picked, fieldName: string) => void) {
  const page = usePage()
  const pick = usePick()
  let away = false
  let last = Promise.resolve(false)

  async function travel(filter: Filter, filters: readonly Filter[]) {
    const { kind, input } = trips[filter.type]!
    away = true
    try {
      const given = input ? await input(filter, filters) : {}
      // the user may have gone on while the list was asked for
      if (!page.active) return false
      const picked = await pick(kind, given)
      if (picked.outcome === 'left' && !picked.opened) return false
      back(picked, filter.fieldName)
      return true
    } catch (error) {
      tellFailure(page)(error)
      return false
    } finally {
      away = false
    }
  }

  return {
    toPick(filter: Filter, filters: readonly Filter[]) {
      if (!away) last = travel(filter, filters)
    },
    /** True when the trip that just ended started a search. */
    async ended() {
      const trip = last
      const searched = await trip
      if (trip === last) last = Promise.resolve(false)
      return searched
    },
  }
}
