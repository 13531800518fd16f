/**
 * The very first call runs at once. Each later one runs after the wait, unless one is already waiting: then it is
 * dropped, which the answer false tells.
 */
export function throttle<A extends unknown[]>(run: (...values: A) => void, wait = 500): (...values: A) => void | false {
  let ranOnce = false
  let waiting = false
  return (...values) => {
    if (!ranOnce) {
      ranOnce = true
      return run(...values)
    }
    if (waiting) return false
    waiting = true
    setTimeout(() => {
      waiting = false
      run(...values)
    }, wait)
  }
}
