import { emit, goBack, listen, openPage, shownAgain, topPage, usePage, type Path } from '@/host'

/**
 * Opens a page that talks to this one: it gets `payload`, functions included, as it loads. Settles when this page
 * shows again, with what the other one has handed in. `aside` is for one on which the user only chooses.
 */
export async function openWithChannel<Result>(
  path: Path,
  payload: object,
  aside = false,
): Promise<Result | undefined> {
  const caller = topPage()
  const id = `instance_${Math.random()}`
  let result: Result | undefined
  const ends = [
    listen(`${id}-onload`, () => emit(`${id}-propsUpdate`, payload)),
    listen(`${id}-submit`, (given: Result) => (result = given)),
  ]
  if (caller && (await openPage(path, { instance_id: id }, { slide: true, aside }))) await shownAgain(caller)
  for (const end of ends) end()
  return caller?.closed ? undefined : result
}

/** For the setup() of such a page. Opened in any other way, it gets no payload. */
export function useChannel<Payload extends object, Result = unknown>() {
  const id = usePage().query.instance_id
  const channel = {
    payload: undefined as Payload | undefined,
    /** Hands in what the page was opened for, and goes back. */
    submit(result: Result) {
      emit(`${id}-submit`, result)
      void goBack()
    },
  }
  if (!id) return channel
  const end = listen(`${id}-propsUpdate`, (payload: Payload) => (channel.payload = payload))
  emit(`${id}-onload`)
  end()
  return channel
}
