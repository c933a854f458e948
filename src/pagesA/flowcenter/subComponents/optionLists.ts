import { shallowReactive } from 'vue'
import { askErp } from '@/api/askErp'
import { propsOf, type Choice, type FormDesignNode } from './formTree'

/** The lists that a form's controls take from the server. Each path is asked once while the form is open. */
export function optionLists() {
  const answers = shallowReactive(new Map<string, unknown>())
  const asked = new Map<string, Promise<unknown>>()
  return { load, fetchFor, choicesOf, takeAlong }

  /** Gives null where nothing came; a later call asks again then. */
  function load(path: string): Promise<unknown> {
    return read(path).catch(() => null)
  }

  /** What a tap on a select waits for; nothing once its choices are there. */
  function fetchFor(node: FormDesignNode) {
    const source = sourceOf(node)
    return source && !choicesOf(node).length ? read(source) : undefined
  }

  function read(path: string) {
    const asking = asked.get(path) ?? ask(path)
    asked.set(path, asking)
    return asking
  }

  async function ask(path: string) {
    const outcome = await askErp<{ list?: unknown } | null>({ path: path.slice(1) })
    if (outcome.end !== 'answered') {
      asked.delete(path)
      throw outcome
    }
    const answer = outcome.data?.list ?? outcome.data
    answers.set(path, answer)
    return answer
  }

  /** What can be chosen in a select: its own list, else that of its data source. */
  function choicesOf(node: FormDesignNode): Choice[] {
    const own = propsOf(node)[listField(node)]
    return own?.length ? own : loadedFor(node)
  }

  function loadedFor(node: FormDesignNode): Choice[] {
    const loaded = answers.get(sourceOf(node))
    return Array.isArray(loaded) ? loaded : []
  }

  /** Whoever reads the saved form finds the list that a value was chosen from. */
  function takeAlong(node: FormDesignNode) {
    if (!isSelect(node) || propsOf(node)[listField(node)]?.length || !loadedFor(node).length) return
    ;(node.props ??= {})[listField(node)] = loadedFor(node)
  }
}
export type OptionLists = ReturnType<typeof optionLists>

export const isSelect = ({ type }: FormDesignNode) => type === 'RJSelect' || type === 'TreeSelect'
export const listField = ({ type }: FormDesignNode) => (type === 'TreeSelect' ? 'treeData' : 'selectData')

/** The path of a control's data source. */
const sourceOf = ({ props, dynamicData }: FormDesignNode) =>
  props?.initDynamicDataPath || dynamicData?.initDynamicDataPath || ''

/** An entry and all below it. */
export const flatten = (choices: Choice[]): Choice[] =>
  choices.flatMap((choice) => [choice, ...flatten(choice.children ?? [])])
