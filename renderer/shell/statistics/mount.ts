import { onPush } from '../host'
import { currentContext, forgetSession, refreshDesktopStatisticsContext } from './context'
import { forgetResponseHandles } from './responseHandles'

/** A consent that was withdrawn or given reaches the page within this time. */
const REFRESH_MS = 5_000
const BETWEEN_INTERACTIONS_MS = 1_000

/** Keeps the context fresh and reports that the user is active. The returned function ends it. */
export function mountDesktopStatistics(): () => void {
  const stopped = new AbortController()
  const { signal } = stopped
  const refresh = () => void refreshDesktopStatisticsContext()

  const endPush = onPush('statistics:session-changed', () => {
    forgetSession()
    forgetResponseHandles()
    refresh()
  })
  const timer = setInterval(refresh, REFRESH_MS)
  window.addEventListener('focus', refresh, { signal })
  window.addEventListener('hashchange', refresh, { signal })

  let reportedAt = -BETWEEN_INTERACTIONS_MS
  function reportInteraction(event: Event): void {
    const context = currentContext()
    if (!event.isTrusted || !context?.canCollect || event.timeStamp - reportedAt < BETWEEN_INTERACTIONS_MS) return
    reportedAt = event.timeStamp
    window.rerovuZuzutopStatistics?.interaction(context.generation).catch(() => {})
  }
  for (const name of ['pointerdown', 'keydown', 'wheel']) {
    document.addEventListener(name, reportInteraction, { passive: true, signal })
  }

  refresh()
  return () => {
    endPush()
    clearInterval(timer)
    stopped.abort()
  }
}
