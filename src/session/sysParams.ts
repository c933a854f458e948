import { $api } from '@/api/modules'
import { sameSession } from './bookData'
import { cache } from './cache'

/** The stored ones are still those of an earlier run of the app. */
let areOld = true

let reading: { isSame: () => boolean; done: Promise<void> } | undefined

/**
 * Reads the system parameters of the account book anew, once for all who ask meanwhile. Until the answer is there the
 * stored ones serve. Rejects when they can't be read.
 */
export function readSysParams() {
  if (reading?.isSame()) return reading.done
  const isSame = sameSession()
  const own = { isSame, done: read(isSame).finally(() => reading === own && (reading = undefined)) }
  // whoever doesn't wait has nothing to catch it with
  own.done.catch(() => {})
  reading = own
  return own.done
}

async function read(isSame: () => boolean) {
  const params = await $api.sysParam.fetchSysParams()
  // whoever waits goes on in another session, with its parameters
  if (!isSame()) return sysParamsKnown()
  cache.set('paramList', params.paramList)
  cache.set('paramMap', params.paramMap)
  areOld = false
}

/** What the company has set since the app last ran holds from now on, or from when the server can be asked. */
export function renewSysParams() {
  if (cache.get('erpUserInfo') && (areOld || !cache.get('paramMap'))) void readSysParams()
}

/** To be waited for by whoever acts on a parameter: before they are read nobody knows that one is missing. */
export async function sysParamsKnown() {
  if (!cache.get('paramMap')) await readSysParams()
}
