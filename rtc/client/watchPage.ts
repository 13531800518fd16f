import type { RtcClient } from './RtcClient'
import { whenStayEnds } from './shared'

/** As long as the user is in a room: tells whether they look at the page, and takes them out when it's closed. */
export function watchPage(client: RtcClient) {
  const handleChange = () => {
    const state = document.visibilityState
    client.logger.warn(state === 'visible' ? 'User enter the page' : 'User leave the pag')
    client.emitter.emit('page-visibility-state', { state })
  }
  document.addEventListener('visibilitychange', handleChange)
  const handleEnd = () => client.room?.exitAtOnce()
  addEventListener('pagehide', handleEnd)
  whenStayEnds(client, () => {
    document.removeEventListener('visibilitychange', handleChange)
    removeEventListener('pagehide', handleEnd)
  })
}
