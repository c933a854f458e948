// An action asks the server several times, each time with the login of the moment. Whoever replaces that waits until
// all actions have ended.

let actions = 0
/** What surely ends of all that they wait for: requests, and questions to the user. */
let answers = 0
let heard = 0

/** Runs an action, whatever it consists of. */
export async function underWay<T>(action: () => T): Promise<Awaited<T>> {
  actions++
  heard = performance.now()
  try {
    return await action()
  } finally {
    actions--
  }
}

/** For what an action waits for, where that always ends. */
export async function surely<T>(answer: Promise<T>) {
  answers++
  try {
    return await answer
  } finally {
    answers--
    heard = performance.now()
  }
}

/** One that has asked for nothing for a while waits for its user, who is elsewhere: that may last for ever. */
export const isUnderWay = () => actions > 0 && (answers > 0 || performance.now() - heard < 1000)
