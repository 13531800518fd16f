/*
 * Connects the client to the state of its signalling connection and brings its tracks back after
 * an interruption. State changes and errors are passed on as events, and a reconnection that
 * finally fails makes the client leave. After a successful one, either the failed connections
 * alone are replaced, or, when the server has dropped them, new offers are gathered for signalling
 * to send. An entry takes its new id only when signalling calls back through onTaken.
 */
import { ConnectionClosed } from '../connection/PeerLink'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import type { RecoveryOffer } from '../signalling/SignalExchange'
import type { RecoveryOffers, RoomCallbacks } from '../signalling/SignalRoom'
import { newId } from './ids'
import { leave } from './leaving'
import { loseTrack as losePublished, republish } from './publishing'
import type { RtcClient } from './RtcClient'
import { bury, type Publication, type Subscription } from './shared'
import { loseTrack as loseSubscribed, resubscribe } from './subscribing'

/** How the client hears of its connection to the signalling server. */
export const connectionCallbacks = (
  client: RtcClient,
): Pick<RoomCallbacks, 'onWsStateChange' | 'onError' | 'onWsReconnectFailed' | 'connectionRecoveryCb'> => ({
  onWsStateChange(prevState, state) {
    client.logger.info(`Ws state from ${prevState} to ${state}`)
    if (state === 'DISCONNECTED') bury(client, 'CONNECTIONLOST_CB')
    client.emitter.emit('connection-state-changed', { state, prevState })
  },
  onError(error) {
    bury(client, 'ON_ERROR', error.message)
    client.emitter.emit('error', error)
  },
  onWsReconnectFailed() {
    const code = RTC_ERROR_CODES.SIGNAL_CHANNEL_RECONNECTION_FAILED
    client.logger.warn(`room: ${client.roomId} reconnection failed`)
    reportError(client.logger, code)
    const message = 'signal channel reconnection failed, please check your network'
    const error = new RtcError({ code, message })
    // The page hears of the error before leaving begins, and leave gets the same error as its
    // cause.
    client.emitter.emit('error', error)
    void leave(client, error)
  },
  connectionRecoveryCb: (roomUniqueId, isDropped) => recover(client, roomUniqueId, isDropped),
})

/** Back in the room. When the server has dropped the session's connections, each track gets a new one. */
async function recover(client: RtcClient, roomUniqueId: string, isDropped: boolean): Promise<RecoveryOffers> {
  client.logger.info(`room: ${client.roomId} connection recovery`, isDropped)
  bury(client, 'CONNECTION_RECOVERY_CB')
  // Copies, because republishing deletes a publication from the client's map and adds another
  // while the loop below is still running.
  const [publications, subscriptions] = [[...client.publications.values()], [...client.subscriptions.values()]]
  if (!isDropped) {
    // they failed while nobody could be asked for others
    for (const publication of publications)
      if (hasFailed(publication.publisher.getPeerConnection())) republish(client, publication)
    for (const subscription of subscriptions)
      if (hasFailed(subscription.subscriber.getPeerConnection())) resubscribe(client, subscription)
    // The server still has the connections, so there is nothing for signalling to offer again.
    return { publications: new Map(), subscriptions: new Map() }
  }
  client.setRoomUniqueId(roomUniqueId)
  const [published, subscribed] = await Promise.all([
    offerAll(
      client.publications,
      ({ publisher }) => publisher.offer(),
      (entry, error) => losePublished(client, entry, error),
    ),
    offerAll(
      client.subscriptions,
      ({ subscriber }) => subscriber.offer(),
      (entry, error) => loseSubscribed(client, entry, error),
    ),
  ])
  return { publications: published, subscriptions: subscribed }
}

/**
 * A missing connection doesn't count as failed, so its entry is left alone.
 */
const hasFailed = (connection?: RTCPeerConnection) => connection?.connectionState === 'failed'

async function offerAll<Entry extends Publication | Subscription>(
  entries: Map<string, Entry>,
  offer: (entry: Entry) => Promise<string>,
  fail: (entry: Entry, error: Error) => void,
) {
  // Keyed by the old id, under which the entry is still known, with the new id inside the offer.
  const offers = new Map<string, RecoveryOffer>()
  const renew = async (entry: Entry) => {
    const [oldId, id] = [entry.id, newId()]
    // Key and id have to change together. Publishing looks an entry up by its own id and takes it
    // for dropped if the map holds something else there, so an answer would be ignored.
    const onTaken = () => {
      entries.delete(oldId)
      entry.id = id
      entries.set(id, entry)
    }
    try {
      // The offer is awaited before anything is stored, so one that fails leaves no trace in the
      // result. As the error is caught here, the remaining entries still get their offers.
      offers.set(oldId, { id, sdp: await offer(entry), onTaken })
    } catch (error) {
      // whoever has closed it looks after it
      if (!(error instanceof ConnectionClosed)) fail(entry, new Error(errorText(error)))
    }
  }
  // what signalling doesn't have yet is still on its way
  await Promise.all([...entries.values()].filter(({ isAsked }) => isAsked).map(renew))
  return offers
}
