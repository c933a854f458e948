// What the app uses and older browsers lack. `index.html` loads this before the app, and only where it is needed.
import 'core-js/actual/array/at'
import 'core-js/actual/array/find-last'
import 'core-js/actual/array/find-last-index'
import 'core-js/actual/array/to-reversed'
import 'core-js/actual/array/to-sorted'
import 'core-js/actual/array/to-spliced'
import 'core-js/actual/array/with'
import 'core-js/actual/object/has-own'
import 'core-js/actual/string/at'
import 'core-js/actual/structured-clone'
import 'wicg-inert'

window.reportError ??= (error) => {
  setTimeout(() => {
    throw error
  })
}
