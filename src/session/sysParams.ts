import { $api } from '@/api/modules'
import { sameSession } from './bookData'
import { cache } from './cache'

let isAsking = () => false

/** Reads the system parameters of the account book anew. Until the answer is there the stored ones serve. */
export async function readSysParams() {
  if (isAsking()) return
  const isSame = (isAsking = sameSession())
  const params = await $api.sysParam.fetchSysParams().catch(() => undefined)
  if (!isSame()) return
  isAsking = () => false
  if (!params) return
  cache.set('paramList', params.paramList)
  cache.set('paramMap', params.paramMap)
}
