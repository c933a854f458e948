import { shallowReactive, shallowRef } from 'vue'
import { failureText } from '@/api/send'
import { usePage } from '@/host'
import { readView, saveView } from '@/session/userViews'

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
  const columns = shallowRef(read())
  /** What the user has changed of them since the last save. */
  const edits = shallowReactive<Record<string, Partial<Column>>>({})
  const edit = (field: string, changes: Partial<Column>) => (edits[field] = { ...edits[field], ...changes })
  const edited = () => columns.value.map((column) => ({ ...column, ...edits[column.dataIndex] }))
  const find = (field: string) => columns.value.find(({ dataIndex }) => dataIndex === field)

  return {
    isShown: (field: string) => columns.value.some(({ dataIndex, hidden }) => dataIndex === field && !hidden),
    /** The title that the field was given, if any. */
    titleOf: (field: string) => find(field)?.customerTitle || undefined,
    /** A switch for each field, as the settings stand. */
    get switches() {
      return edited().map(({ dataIndex: field, initialTitle: title, customerTitle: name, hidden }) => ({
        field,
        title,
        name,
        on: !hidden,
      }))
    },
    turn: (field: string, on: boolean) => void edit(field, { hidden: !on }),
    /** An emptied title leaves the last one. */
    rename: (field: string, name: string) =>
      void edit(field, { customerTitle: name.trim() || find(field)?.customerTitle }),
    save,
  }

  function read(): Column[] {
    const stored = readView<Column[]>('userColumnSettings', identity)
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

  /** For whom the settings hold from now on; with "nobody" all fields are shown again. Gives whether the server has it. */
  async function save(whom: 'nobody' | 'everybody' | 'me') {
    const isReset = whom === 'nobody'
    let isSaved = true
    await saveView('userColumnSettings', identity, isReset ? [] : edited(), {
      forAll: whom !== 'me',
      action: isReset ? 'Remove' : undefined,
      failed(failure) {
        isSaved = false
        page.showMsg(failureText(failure))
      },
    })
    if (!isSaved) return false
    columns.value = read()
    for (const field in edits) delete edits[field]
    return true
  }
}
