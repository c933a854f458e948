import { onScopeDispose } from 'vue'

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each event has data of its own
type Handler = (...data: any[]) => void

const events = new Map<string, Set<{ handler: Handler }>>()

/** Runs the event's handlers at once. One that fails doesn't keep the others from their turn. */
export function emit(event: string, ...data: unknown[]) {
  for (const entry of [...(events.get(event) ?? [])])
    if (events.get(event)?.has(entry)) attempt(() => entry.handler(...data))
}

/** Listens until the returned function is called. In setup(), use `useBus`. */
export function listen(event: string, handler: Handler) {
  const entry = { handler }
  const entries = events.get(event) ?? new Set()
  events.set(event, entries.add(entry))
  return () => {
    entries.delete(entry)
  }
}

/** For setup(): the handler goes with its component. Returns what ends it earlier. */
export function useBus(event: string, handler: Handler) {
  const off = listen(event, handler)
  onScopeDispose(off)
  return off
}

/** Runs a handler; its failure is reported like any uncaught error, and its caller goes on. */
export function attempt(run: () => unknown) {
  try {
    return run()
  } catch (error) {
    reportError(error)
  }
}
