import { shallowReactive } from 'vue'
import { failureText } from './send'

/**
 * What was asked for last, as a `LoadFrame` shows it: an answer to an earlier question is dropped.
 *
 *   const tasks = latestAnswer((day: string) => readErp<Task[]>('api/…/GetList', { day }))
 *   tasks.ask('2027-3-5')  // the tasks of another day go at once; those of the same one stay until they are there anew
 */
export function latestAnswer<Question, Data>(read: (question: Question) => Promise<Data>) {
  const state = shallowReactive({
    state: 'loading' as 'loading' | 'ready' | 'failed',
    /** The answer, once it is there. */
    data: undefined as Data | undefined,
    failure: '',
    ask,
    again: () => ask(asked!),
  })
  let asked: Question | undefined
  let turn = 0
  return state

  async function ask(question: Question) {
    const mine = ++turn
    if (question !== asked) state.data = undefined
    asked = question
    state.state = 'loading'
    const answer = await read(question).then(
      (data) => ({ state: 'ready' as const, data, failure: '' }),
      (error) => ({ state: 'failed' as const, data: undefined, failure: failureText(error) }),
    )
    if (mine === turn) Object.assign(state, answer)
  }
}
