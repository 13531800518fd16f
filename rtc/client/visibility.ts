import type { RtcClient } from './RtcClient'
import { whenStayEnds } from './shared'

/** Tells whether the user looks at the page, as long as they are in a room. */
export function watchVisibility(client: RtcClient) {
  const handleChange = () => {
    const state = document.visibilityState
    client.logger.warn(state === 'visible' ? 'User enter the page' : 'User leave the pag')
    client.emitter.emit('page-visibility-state', { state })
  }
  document.addEventListener('visibilitychange', handleChange)
  whenStayEnds(client, () => document.removeEventListener('visibilitychange', handleChange))
}
