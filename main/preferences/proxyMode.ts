import { app, session, type Session } from 'electron'
import type { DesktopPreferences } from '../../shared/channels/preferences'

type ProxyMode = DesktopPreferences['proxyMode']

const sessions = new Set<Session>()

/** Gives the mode to the default session, and the mode of that moment to every session that is made later. */
export async function initProxyMode(getMode: () => ProxyMode): Promise<void> {
  app.on('session-created', (created) => {
    sessions.add(created)
    created.setProxy({ mode: getMode() }).catch(() => {}) // it then follows the system, as it does by itself
  })
  sessions.add(session.defaultSession)
  await session.defaultSession.setProxy({ mode: getMode() })
}

/** Stops at the first session that fails; the caller then restores the mode before. */
export async function changeProxyMode(mode: ProxyMode): Promise<void> {
  for (const each of sessions) {
    await each.setProxy({ mode })
    await each.closeAllConnections()
  }
}

export async function restoreProxyMode(mode: ProxyMode): Promise<void> {
  await Promise.allSettled([...sessions].map((each) => each.setProxy({ mode })))
}
