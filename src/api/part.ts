import { isRefusal } from './askErp'

/**
 * Asks for what belongs to a record and lies apart from it. One that nobody can save does without: it gets `none`, and
 * its page says what is missing.
 */
export type Part = <T, None = T>(name: string, asked: PromiseLike<T>, none: None) => Promise<T | None>

/** For a record of which every part is needed: nothing goes on without it. */
export const needed: Part = async (_name, asked) => asked

/**
 * For what only names something, or warns: gives `none` where the server refuses to show it, since users have different
 * rights. Without an answer nobody knows that, and the next try asks again.
 */
export async function ifPermitted<T, None = T>(asked: PromiseLike<T>, none: None): Promise<T | None> {
  try {
    return await asked
  } catch (reason) {
    if (!isRefusal(reason)) throw reason
    return none
  }
}
