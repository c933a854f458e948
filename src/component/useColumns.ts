import { shallowReactive, shallowRef } from 'vue'
import { failureText } from '@/api/send'
import { usePage } from '@/host'
import { cache } from '@/session/cache'
import { currentUser } from '@/session/currentUser'
import { editUserView } from '@/session/userViews'
import { dataparse } from '@/utils/text'

/** One field, as the server keeps its settings. */
interface Column {
  colsPath: string
  dataIndex: string
  initialTitle: string
  customerTitle: string
  title: string
  hidden: boolean
}

/**
 * Which fields of a page are shown: the user or his company has settled it, by that identity. `titles` has those that
 * there are, by field. `ColumnSettings` changes it.
 */
export function useColumns(identity: string, titles: Readonly<Record<string, string>>) {
  const page = usePage()
  const saved = () => cache.get('userColumnSettings')?.[identity]
  const columns = shallowRef(read())
  /** Shown or not, as the user has switched them since the last save. */
  const switched = shallowReactive<Record<string, boolean>>({})
  const isShown = (field: string) =>
    columns.value.some(({ dataIndex, hidden }) => dataIndex === field && !hidden)

  return {
    isShown,
    /** As the switches stand. */
    get switches() {
      return columns.value.map(({ dataIndex: field, initialTitle: title }) => ({
        field,
        title,
        on: switched[field] ?? isShown(field),
      }))
    },
    turn: (field: string, on: boolean) => void (switched[field] = on),
    save,
  }

  function read(): Column[] {
    const stored = dataparse(saved()?.config) as Column[] | undefined
    return stored?.length
      ? stored
      : Object.entries(titles).map(([dataIndex, initialTitle]) => ({
          colsPath: identity,
          dataIndex,
          initialTitle,
          customerTitle: '',
          title: '',
          hidden: false,
        }))
  }

  /** For whom the switches hold from now on; with "nobody" all fields are shown again. Gives whether the server has it. */
  async function save(whom: 'nobody' | 'everybody' | 'me') {
    const config = columns.value.map((column) => ({
      ...column,
      hidden: !(switched[column.dataIndex] ?? !column.hidden),
    }))
    const view = {
      F_Id: saved()?.id ?? '',
      UserView_Config: JSON.stringify(whom === 'nobody' ? [] : config),
      UserView_Identity: identity,
      UserView_Type: 'column',
      ...(whom === 'me' && { UserView_User: currentUser().UserId ?? null }),
    }
    let isSaved = true
    await editUserView(view, 'userColumnSettings', whom === 'nobody' ? 'Remove' : '', (failure) => {
      isSaved = false
      page.showMsg(failureText(failure))
    })
    if (!isSaved) return false
    columns.value = read()
    for (const field in switched) delete switched[field]
    return true
  }
}
