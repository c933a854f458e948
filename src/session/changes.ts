import { emit } from '@/host/bus'
import { cache } from './cache'

/**
 * To be called after every successful change on the server, and after one that may have been made: each list reloads
 * once, at once when it is on screen, else when it shows again.
 */
export function tellChange() {
  cache.set('changeOrder', true)
  emit('changed')
}

let changes = 0

/** For a list: a function that tells whether something has changed since it was called last. */
export function watchChanges() {
  let known = -1
  return () => {
    // the stored word is the first reader's; the others go by the count
    if (cache.get('changeOrder')) changes++
    cache.remove('changeOrder')
    const isNew = known !== changes
    known = changes
    return isNew
  }
}
