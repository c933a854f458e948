import { computed, shallowReactive, shallowRef } from 'vue'
import { readList } from '@/api/askErp'
import { failureText } from '@/api/send'
import { savedView, useSaveView } from '@/component/search-box'
import { onPageShow, useBus, usePage } from '@/host'
import { tellChange, watchChanges } from '@/session/changes'
import type { Row } from '@/utils/records'

/** A machine as the server tells it now: its running process, the mold on it, its latest call. */
export interface Station extends Row {
  F_Id: string
  Station_Id: string
  Station_Name: string
  Station_Nick: string
  Station_Department?: string
  Station_DepartmentNick?: string
  Station_Mold?: string
  /** The last step of a mold, "1" to "5". */
  Mold_Busy?: string
}

/** The last step of the mold on a machine, 1 to 4; 0 when there is none. */
export const moldStep = ({ Mold_Busy }: Station) => Number(Mold_Busy || 0) % 5

/** A mold that was put on from here, and the one that the server named right after that. */
interface Mounted {
  mold: string
  named?: string
}

/**
 * The machine's record may not follow: what was put on here counts until the server names another mold than it did then,
 * or none is on the machine.
 */
function stillMounted(mounted: Mounted | undefined, station: Station): Mounted | undefined {
  const named = station.Station_Mold ?? ''
  if (!mounted || !moldStep(station)) return
  return (mounted.named ?? named) === named ? { ...mounted, named } : undefined
}

const identity = 'internetOfThingsCurStation'

/**
 * For the page of a tablet beside a machine: which one that is, and how it is doing. It is read again after each
 * change, as lists are; where that fails, what is known stays.
 */
export function useStation() {
  const page = usePage()
  const saveView = useSaveView()
  const stations = shallowRef<Station[]>([])
  // of what was saved, all but the id is out of date
  const id = shallowRef(savedView<Partial<Station>>(identity)?.F_Id)
  const state = shallowRef<'loading' | 'failed' | 'ready'>('loading')
  const fault = shallowRef('')
  /** The mounted molds, by machine. */
  const molds = shallowReactive<Record<string, Mounted | undefined>>({})

  const station = computed(() => {
    const found = stations.value.find(({ F_Id }) => F_Id === id.value)
    return found && { ...found, Station_Mold: molds[found.F_Id]?.mold || found.Station_Mold }
  })

  let question = 0
  const isReading = shallowRef(false)
  async function read() {
    const own = ++question
    isReading.value = true
    if (state.value === 'failed') state.value = 'loading'
    try {
      const path = 'api/Manufacture/AssignCraft/GetAssignCraftStation'
      const list = await readList<Station>(path, { keyWord: '' })
      if (own !== question) return
      stations.value = list
      for (const one of list) molds[one.F_Id] = stillMounted(molds[one.F_Id], one)
      state.value = 'ready'
    } catch (error) {
      if (own !== question) return
      fault.value = failureText(error)
      if (state.value === 'ready') page.showMsg(`机台状态读取失败：${fault.value}`)
      else state.value = 'failed'
    } finally {
      if (own === question) isReading.value = false
    }
  }
  const hasChanged = watchChanges()
  onPageShow(() => hasChanged() && void read())
  useBus('changed', () => page.active && hasChanged() && void read())

  return {
    stations,
    station,
    state,
    fault,
    isReading,
    read,
    /** Reads the machines and all lists again, unless a change has just done so. */
    refresh: () => isReading.value || tellChange(),
    choose(chosen: Station) {
      id.value = chosen.F_Id
      saveView(identity, chosen)
    },
    keepMold: (mold: string) => (molds[station.value!.F_Id] = { mold }),
  }
}
