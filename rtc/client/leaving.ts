import { RTC_ERROR_CODES } from '../errors'
import { reportError } from '../log/Logger'
import type { DropCause } from '../signalling/records'
import { ClientState } from '../types/client'
import { ResultCode } from '../types/media'
import { dropPublication, forget } from './publishing'
import type { RtcClient } from './RtcClient'
import { bury, invalidOperation } from './shared'
import { leaveLog } from './sharedLog'
import { dropSubscription } from './subscribing'

/** Closes what is sent and received, and fails whatever still waits. */
function endMedia(client: RtcClient, reason: Error = invalidOperation('the client has left the room')) {
  client.stay.end(reason)
  for (const publication of client.publications.values()) dropPublication(client, publication, reason)
  for (const subscription of client.subscriptions.values()) dropSubscription(client, subscription, reason)
  for (const stream of client.localStreams) {
    forget(client, stream)
    stream.close()
  }
  for (const stream of client.remoteStreams.values()) stream.close()
}

/** Forgets the room. What the page has set before it joined stays, so that it can try again. */
export function endStay(client: RtcClient) {
  endMedia(client)
  client.room?.close()
  client.room = undefined
  client.remoteStreams.clear()
  client.mutedStates.clear()
  client.serverUrl = client.appConfig = null
  leaveLog(client)
}

/** The client is as new, whatever was set for its stay. */
function endVisit(client: RtcClient) {
  client.state = ClientState.Leaved
  client.closeWaterMark()
  clearInterval(client.volumeTimer)
  endStay(client)
}

/** Leaves in any state; `reason` is what pending calls fail with. */
export async function leave(client: RtcClient, reason?: Error): Promise<true | undefined> {
  if ([ClientState.Leaving, ClientState.Leaved].includes(client.state)) return undefined
  bury(client, 'LEAVE')
  client.state = ClientState.Leaving
  const { stay } = client
  endMedia(client, reason)
  const { code, message } = (await client.room?.exit()) ?? { code: ResultCode.Success, message: '' }
  if (code === ResultCode.Success) client.logger.info('leave room success')
  else reportError(client.logger, RTC_ERROR_CODES.LEAVE_ROOM_FAILED, `leave room failed:, ${message}`, true)
  bury(client, 'LEAVE_SUCCESS', undefined, true)
  // thrown out meanwhile, and perhaps in another room already
  if (client.stay !== stay || client.state !== ClientState.Leaving) return true
  endVisit(client)
  return true
}

/** The server has thrown the user out. */
export function takeBan(client: RtcClient, cause: DropCause) {
  bury(client, 'ON_CLIENT_BANNED', `cause:${cause}`, true)
  endVisit(client)
  client.emitter.emit('client-banned', { cause })
}
