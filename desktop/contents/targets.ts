import { browser } from '../chromium/browser'
import type { Protocol } from '../chromium/protocol'

export interface Target {
  targetId: string
  sessionId: string
  onGone: (listener: () => void) => void
}

export interface Popup extends Target {
  openerId: string
  url: string
  /** What Chromium has told of it until somebody listens. */
  events: [name: string, details: unknown][]
}

const awaited: { address: string; receive: (target: Target) => void }[] = []
const goneListeners = new Map<string, () => void>()

/** The page with this first address, once Chromium has made it. Of several it may be any: they are alike. */
export const awaitTarget = (address: string): Promise<Target> =>
  new Promise((receive) => void awaited.push({ address, receive }))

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
  const index = openerId ? -1 : awaited.findIndex(({ address }) => address === url)
  const [wanted] = index < 0 ? [] : awaited.splice(index, 1)
  if (wanted) return wanted.receive(target)
  if (!openerId && url === '') return refuse(target)
  if (openerId && onPopup({ ...target, openerId, url, events: [] })) return
  // a page that a tool opened for itself
  browser.send('Runtime.runIfWaitingForDebugger', {}, sessionId).catch(() => {})
}

/**
 * Chromium's own page for a followed link or a dropped file. It asks for its address at once, before any hook is there, and
 * closing takes so long that a file's scripts would run.
 */
function refuse({ sessionId, targetId }: Target): void {
  browser.send('Page.stopLoading', {}, sessionId).catch(() => {})
  browser.send('Target.closeTarget', { targetId }).catch(() => {})
}
