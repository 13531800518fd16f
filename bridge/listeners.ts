/** The listeners that a page added, so that it can remove them by the callback that it gave. */
import { ipcRenderer } from 'electron'
import type { MessageCallback, Remover } from '../shared/bridgeObjects'
import type { Arguments, Pushes } from '../shared/channels'
import { callbackIdentity, type Callback } from './callbackIdentity'

interface Entry {
  callback: unknown
  heard: (event: unknown, ...values: unknown[]) => void
}

/** Stands for the shell's event, which would hand the page the unguarded message functions. */
const pageEvent = Object.freeze({})

export function createIpcListenerRegistry() {
  const entries = new Map<string, Entry[]>()

  function drop(name: string, entry: Entry | undefined): void {
    if (!entry) return
    ipcRenderer.removeListener(name, entry.heard)
    entries.set(name, entries.get(name)?.filter((other) => other !== entry) ?? [])
  }

  /** Pages keep removers for long after their use: a used one holds the page's callback no longer. */
  function removerOf(name: string, entry: Entry): Remover {
    let kept: Entry | undefined = entry
    return () => {
      drop(name, kept)
      kept = undefined
    }
  }

  /** `call` gets the values alone; a failure in it must not keep the message from other listeners. */
  function add(name: string, callback: Callback, call: (...values: unknown[]) => void): Remover {
    const heard = (_event: unknown, ...values: unknown[]): void => {
      try {
        call(...values)
      } catch (error) {
        console.error(`Error in IPC listener for channel "${name}":`, error)
      }
    }
    const entry = { callback: callbackIdentity(callback), heard }
    entries.set(name, [...(entries.get(name) ?? []), entry])
    ipcRenderer.on(name, heard)
    return removerOf(name, entry)
  }

  const removeListener = (name: string, callback: Callback): void => {
    const identity = callbackIdentity(callback)
    drop(
      name,
      entries.get(name)?.findLast((entry) => entry.callback === identity),
    )
  }

  function removeAllListeners(name: string): void {
    entries.delete(name)
    ipcRenderer.removeAllListeners(name)
  }

  window.addEventListener('pagehide', ({ persisted }) => {
    // a page that is only set aside comes back with its listeners
    if (!persisted) for (const [name, list] of entries) for (const entry of list) drop(name, entry)
  })

  return {
    add,
    removeListener,
    removeAllListeners,
    receive: (name: string, callback: MessageCallback): Remover =>
      add(name, callback, (...values) => callback(pageEvent, ...values)),
    once: (name: string, callback: MessageCallback): void => {
      ipcRenderer.once(name, (_event, ...values: unknown[]) => {
        try {
          callback(pageEvent, ...values)
        } catch (error) {
          console.error(`Error in IPC once listener for channel "${name}":`, error)
        }
      })
    },
    /** The callback gets the pushed values alone. */
    onPush: <K extends keyof Pushes>(name: K, callback: (...values: Arguments<Pushes[K]>) => void): Remover =>
      add(name, callback, (...values) => callback(...(values as Arguments<Pushes[K]>))),
  }
}

export type IpcListenerRegistry = ReturnType<typeof createIpcListenerRegistry>
