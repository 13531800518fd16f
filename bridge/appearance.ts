import { contextBridge, ipcRenderer } from 'electron'
import type { DesktopAppearanceBridge } from '../shared/bridgeObjects'
import type { DesktopAppearance } from '../shared/channels/appearance'
import type { IpcListenerRegistry } from './listeners'
import { ask } from './messages'
import { firstAppearance } from './pageArguments'

/** The page stands still until the host has answered: the first one, which people wait for, has it from the start. */
const askAppearance = () => ipcRenderer.sendSync('appearance:initial') as DesktopAppearance | undefined

function isFirstDocument(): boolean {
  const [navigation] = performance.getEntriesByType('navigation')
  return history.length === 1 && (navigation as PerformanceNavigationTiming | undefined)?.type === 'navigate'
}

/** Gives a page its colours before it draws, and the object through which it follows them. */
export function exposeAppearance(listeners: IpcListenerRegistry): void {
  const initial = (isFirstDocument() && firstAppearance()) || askAppearance()
  if (!initial) return
  if (location.protocol === 'file:') {
    whenRootExists((root) => {
      root.dataset.theme = initial.resolved
      root.style.colorScheme = initial.resolved
    })
  }
  // the page subscribes only when its program has loaded
  let latest = initial
  listeners.onPush('appearance:changed', (appearance) => {
    latest = appearance
  })
  contextBridge.exposeInMainWorld('desktopAppearance', {
    initial,
    set: (preference) => ask('appearance:set', preference),
    subscribe: (callback) => {
      if (latest !== initial) callback(latest)
      return listeners.onPush('appearance:changed', callback)
    },
  } satisfies DesktopAppearanceBridge)
}

/** A bridge script runs before the document has its root element. */
function whenRootExists(apply: (root: HTMLElement) => void): void {
  if (document.documentElement) return apply(document.documentElement)
  const observer = new MutationObserver(() => {
    if (!document.documentElement) return
    observer.disconnect()
    apply(document.documentElement)
  })
  observer.observe(document, { childList: true })
}
