import { contextBridge } from 'electron'

/** Any function. */
export type Callback = (...values: never) => void

/**
 * The shell wraps a page's function anew each time the page hands it over, so the bridge can't see that two callbacks
 * are the same one. A wrapped function that goes back to the page becomes the page's own again; so the page's world
 * numbers them. The stand-in for the shell wraps each function once and has no way to run a script there.
 */
const numberInPage =
  'executeInMainWorld' in contextBridge
    ? (contextBridge.executeInMainWorld({ func: createNumbering }) as (callback: Callback) => number)
    : undefined

function createNumbering(): (callback: Callback) => number {
  const numbers = new WeakMap<Callback, number>()
  let last = 0
  return (callback) => {
    const number = numbers.get(callback) ?? ++last
    numbers.set(callback, number)
    return number
  }
}

export const callbackIdentity = (callback: Callback): unknown => numberInPage?.(callback) ?? callback
