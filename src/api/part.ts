/**
 * Asks for what belongs to a record and lies apart from it. One that nobody can save does without: it gets `none`, and
 * its page says what is missing.
 */
export type Part = <T, None = T>(name: string, asked: PromiseLike<T>, none: None) => Promise<T | None>

/** For a record of which every part is needed: nothing goes on without it. */
export const needed: Part = async (_name, asked) => asked
