import { browser } from '../chromium/browser'
import type { Protocol } from '../chromium/protocol'

export interface Target {
  targetId: string
  sessionId: string
  onGone: (listener: () => void) => void
}

export type Popup = Target & { openerId: string; url: string }

const awaited = new Map<string, (target: Target) => void>()
const goneListeners = new Map<string, () => void>()

/** The page with this first address, once Chromium has made it. */
export const awaitTarget = (address: string): Promise<Target> => new Promise((resolve) => awaited.set(address, resolve))

/** Every new page arrives here and waits, before it has asked for anything. */
export async function watchTargets(onPopup: (popup: Popup) => boolean): Promise<void> {
  browser.on({
    'Target.attachedToTarget': (details) => arrive(details, onPopup),
    'Target.detachedFromTarget': ({ sessionId }) => {
      goneListeners.get(sessionId)?.()
      goneListeners.delete(sessionId)
    },
  })
  await browser.send('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
    filter: [{ type: 'page' }],
  })
}

function arrive(
  { targetInfo, sessionId }: Protocol.Target.attachedToTargetPayload,
  onPopup: (popup: Popup) => boolean,
): void {
  const { targetId, url, openerId } = targetInfo
  const target: Target = { targetId, sessionId, onGone: (listener) => void goneListeners.set(sessionId, listener) }
  const receive = awaited.get(url)
  awaited.delete(url)
  if (receive) return receive(target)
  if (openerId && onPopup({ ...target, openerId, url })) return
  // a page that a tool opened for itself
  browser.send('Runtime.runIfWaitingForDebugger', {}, sessionId).catch(() => {})
}
