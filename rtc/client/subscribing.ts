/*
 * Receives remote streams, with a connection and a Subscription for each kind. subscribe records
 * what the page wants and begins the kinds on offer; subscribeWanted begins them later from that
 * record, for example after a loss. subscribeKind registers the subscription, sends its offer
 * through signalling and waits for `done`, which takeTrack resolves and dropSubscription rejects.
 * The map client.subscriptions tells which subscriptions are alive: takeAnswer and takeTrack
 * ignore one that is no longer in it, since it can be dropped during any wait.
 */
import { Subscriber } from '../connection/Subscriber'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import type { RemoteStream, SubscribeOptions } from '../streams/RemoteStream'
import { type MediaKind, RemoteSubscribeState, ResultCode, SCREEN_STREAM, SimulcastType } from '../types/media'
import { deferred } from '../deferred'
import { newId } from './ids'
import { NOT_MEASURED } from './measure'
import { persist } from './persisting'
import type { RtcClient } from './RtcClient'
import { asked, asRtcError, bury, buryOf, duringStay, invalidOperation, roomOf, type Subscription } from './shared'
import { markScreen } from './waterMark'

const { SUBSCRIBE_FAILED, UNSUBSCRIBE_FAILED, REMOTE_SWITCH_SIMULCAST, H264_NOT_SUPPORTED } = RTC_ERROR_CODES

const KINDS = ['audio', 'video'] as const

const subscriptionsOf = (client: RtcClient, stream: RemoteStream) =>
  [...client.subscriptions.values()].filter((subscription) => subscription.stream === stream)

/** Resolves with true for each kind that has begun to arrive. */
export async function subscribe(
  client: RtcClient,
  stream: RemoteStream,
  options: SubscribeOptions = { audio: true, video: true, small: false },
): Promise<true[]> {
  // Logs the refusal and returns the error; the caller throws it, so TypeScript knows in the lines
  // after a check that the value is there.
  const refuse = (message: string) => {
    client.logger.error(message)
    return invalidOperation(message)
  }
  if (!stream) throw refuse('stream is undefined or null')
  if (!stream.isRemote) throw refuse('try to subscribe a local stream')
  // Refused only when both kinds are under way. With one of them running, the call goes on and can
  // start the other.
  if (KINDS.every((kind) => stream.isSubscribing(kind))) throw refuse('Stream already subscribing or subscribed')
  roomOf(client)
  // From here on the client's own object for the user is worked with, which need not be the one
  // passed in.
  const known = client.remoteStreams.get(stream.getUserSeq())
  if (!known) throw refuse('the stream has left the room')
  client.logger.info('subscribe with options:', JSON.stringify(options, null, 4))
  // before anything is waited for: the other kind may be announced at any moment
  known.want(options)
  // A kind that is wanted but not offered is skipped without an error. If both are wanted and only
  // sound is on offer, the call resolves with [true] once the sound arrives; with nothing to start
  // it resolves with an empty array.
  const started = KINDS.filter((kind) => {
    if (known.isSubscribing(kind)) client.logger.warn(`${kind} is subscribing or subscribed`)
    return options[kind] && known.streamIdOf(kind) && !known.isSubscribing(kind)
  }).map((kind) => subscribeKind(client, known, kind))
  // If one kind fails the call rejects at once, but the other is not stopped by that.
  return duringStay(client, Promise.all(started))
}

/** Subscribes what the page has asked for and the publisher offers. */
export function subscribeWanted(client: RtcClient, stream: RemoteStream) {
  // The condition reads the present state whenever it is called: the stream must still be the
  // client's object for this user, and the kind wanted, on offer and not under way. A user who
  // left and came back as a new stream is thus not subscribed through the old one.
  for (const kind of KINDS)
    void persist(
      client,
      () =>
        client.remoteStreams.get(stream.userId) === stream &&
        stream.wanted[kind] === true &&
        stream.streamIdOf(kind) !== '' &&
        !stream.isSubscribing(kind),
      () => subscribeKind(client, stream, kind),
    )
}

/**
 * The wanted layer if it is announced, else the first announced one, or false if there is none.
 * With "small" wanted and only the big layer announced, it warns and gives the big one.
 */
function firstLayer(client: RtcClient, stream: RemoteStream): SimulcastType | false {
  const layers = stream.getSimulcasts().map(({ type }) => type)
  const { layer } = stream.wanted
  if (layer && layers.includes(layer)) return layer
  if (layer === SimulcastType.SmallStream) client.logger.warn('does not publish small stream')
  return layers[0] ?? false
}

/** Receives one kind over a connection of its own; resolves when its track is there. */
async function subscribeKind(client: RtcClient, stream: RemoteStream, kind: MediaKind): Promise<true> {
  // Runs before the first wait, so a second call made right after this one already finds the kind
  // in the state Subscribing.
  const subscription = begin(client, stream, kind)
  const value = `uid:${stream.getUserId()},${kind}`
  buryOf(client, stream, 'SUBSCRIBE_STREAM', value)
  try {
    const sdp = await subscription.subscriber.offer()
    // The subscription may have been dropped while the offer was made. Then nothing is asked of
    // the server, and the wait below throws, because the drop has rejected `done`.
    if (client.subscriptions.get(subscription.id) === subscription) {
      // From now on endAtServer has something to withdraw.
      subscription.isAsked = true
      const type = kind === 'video' && firstLayer(client, stream)
      roomOf(client).subscribeStream(subscription.id, {
        publisherUserId: stream.getUserId(),
        streamId: stream.streamIdOf(kind),
        hasAudio: kind === 'audio',
        hasVideo: kind === 'video',
        type,
        offerSdp: sdp,
        onAnswer: (code, message, answer) => void takeAnswer(client, subscription, code, message, answer?.sdp),
      })
      if (type) stream.simulcastType = type
    }
    // Waits for the track: a successful answer alone does not resolve this, while a refused one
    // rejects it by way of loseTrack.
    await subscription.done.promise
  } catch (error) {
    // Has little left to do when the drop itself caused the error, as after unsubscribe:
    // dropSubscription then answers false, and the server is not told twice.
    loseTrack(client, subscription, error)
    buryOf(client, stream, 'SUBSCRIBE_STREAM_FAILED', value)
    throw failure(client, error)
  }
  buryOf(client, stream, 'SUBSCRIBE_STREAM_SUCCESS', value)
  return true
}

function begin(client: RtcClient, stream: RemoteStream, kind: MediaKind): Subscription {
  const subscription: Subscription = {
    id: newId(),
    kind,
    stream,
    subscriber: new Subscriber({
      kind,
      iceType: client.config.iceType ?? 'auto',
      logger: client.logger,
      // The callbacks use `subscription`, which is assigned only after the Subscriber is
      // constructed, so they must not be called from within its constructor.
      onTrack: (track, isAlphaChannels) => takeTrack(client, subscription, track, isAlphaChannels),
      onState: (state) => onConnectionState(client, subscription, state),
    }),
    done: deferred(),
    isAsked: false,
    last: NOT_MEASURED,
  }
  client.subscriptions.set(subscription.id, subscription)
  stream.setSubState(kind, RemoteSubscribeState.Subscribing)
  // that of an earlier connection says nothing of this one
  if (kind === 'video') stream.simulcastType = undefined
  return subscription
}

/** The first answer, or one after a recovery with a new offer. */
async function takeAnswer(
  client: RtcClient,
  subscription: Subscription,
  code: ResultCode,
  message: string | null,
  sdp = '',
) {
  // A late answer for a dropped subscription would be applied to a closed connection.
  if (client.subscriptions.get(subscription.id) !== subscription) return
  try {
    // Thrown inside the try so that a refusal by the server and a description that can't be
    // applied end the same way.
    if (code !== ResultCode.Success) throw new Error(message ?? '')
    await subscription.subscriber.setRemoteDescription(sdp)
  } catch (error) {
    loseTrack(client, subscription, error)
  }
}

/** Ends a subscription that failed. For one that was there before, another takes its place. */
export function loseTrack(client: RtcClient, subscription: Subscription, error: unknown) {
  const { kind, stream } = subscription
  // Must be read before the drop, which sets the state back to Create.
  const wasSubscribed = stream.getSubState(kind) === RemoteSubscribeState.Subscribed
  if (!dropSubscription(client, subscription, error)) return
  void endAtServer(client, subscription)
  // Before its first track, a failure reaches the one who waits in subscribeKind through `done`. A
  // kind that had already arrived has nobody waiting, so it is renewed here.
  if (!wasSubscribed) return
  client.logger.warn(`${kind} is no longer received`, errorText(error))
  subscribeWanted(client, stream)
}

/**
 * An RtcError keeps its code, anything else gets SUBSCRIBE_FAILED. Missing H264 support is also
 * emitted as an 'error' event, beside the rejection that the caller throws.
 */
function failure(client: RtcClient, error: unknown) {
  const { code, message } = asRtcError(error, SUBSCRIBE_FAILED)
  reportError(client.logger, code, `subscribe stream error:, ${message}`)
  const failed = new RtcError({ code, message })
  if (code === H264_NOT_SUPPORTED) client.emitter.emit('error', failed)
  return failed
}

function takeTrack(client: RtcClient, subscription: Subscription, track: MediaStreamTrack, isAlphaChannels: boolean) {
  const { id, kind, stream, done } = subscription
  if (client.subscriptions.get(id) !== subscription) return
  if (kind === 'video') stream.setIsAlphaChannels(isAlphaChannels)
  stream.take(kind, track)
  stream.setSubState(kind, RemoteSubscribeState.Subscribed)
  done.resolve()
  // The first track of either kind announces the stream, later ones update it. If sound comes
  // before the picture, the page gets 'stream-subscribed' and then 'stream-updated'; a track from
  // a renewed connection also counts as an update.
  if (stream.subscribed) client.emitter.emit('stream-updated', { stream })
  else {
    stream.subscribed = true
    buryOf(client, stream, 'ON_STREAM_SUBSCRIBED', `uid:${stream.userId}`)
    client.emitter.emit('stream-subscribed', { stream })
    if (stream.getType() === SCREEN_STREAM) markScreen(client, stream)
  }
  // Told with each track that is taken, replacements included, from the flags that the stream
  // holds at that moment.
  const muted = kind === 'audio' ? stream.audioMuted : stream.videoMuted
  client.emitter.emit(`${muted ? 'mute' : 'unmute'}-${kind}`, { userId: stream.userId })
}

/** Forgets a subscription and closes its connection. Answers false when that was done before. */
export function dropSubscription(client: RtcClient, subscription: Subscription, reason: unknown): boolean {
  const { id, kind, stream, subscriber, done } = subscription
  // Closing and rejecting come before the check, so they also run on a repeated call and must bear
  // it. The steps after the check run once for a subscription.
  subscriber.close()
  done.reject(reason)
  if (client.subscriptions.get(id) !== subscription) return false
  // This is what makes later answers and tracks of the subscription go unheeded.
  client.subscriptions.delete(id)
  stream.setSubState(kind, RemoteSubscribeState.Create)
  return true
}

/** Resolves with the server's refusal, if any. */
async function endAtServer({ room }: RtcClient, { id, isAsked }: Subscription) {
  // Without a request or without a room there is nothing to end, and the undefined reads like a
  // success.
  return isAsked && room ? asked((callback) => room.unsubscribeStream(id, callback)) : undefined
}

/** Ends what is received of a stream, or one kind of it, without a word to the server, which has ended it already. */
export function dropReceived(client: RtcClient, stream: RemoteStream, kind?: MediaKind) {
  // subscriptionsOf gives an array of its own, so entries can be deleted from the map during the
  // loop.
  for (const subscription of subscriptionsOf(client, stream)) {
    if (kind && subscription.kind !== kind) continue
    dropSubscription(client, subscription, new Error('the stream has ended'))
    client.room?.forgetSubscription(subscription.id)
  }
}

export async function unsubscribe(client: RtcClient, stream: RemoteStream): Promise<void> {
  if (!stream) throw invalidOperation('stream is undefined or null')
  // If the user has left the room, the stream that was passed in is cleaned up instead.
  const known = client.remoteStreams.get(stream.getUserSeq()) ?? stream
  // Cleared before the subscriptions end, so that subscribeWanted finds no wish and does not bring
  // them back.
  known.wanted = {}
  for (const subscription of subscriptionsOf(client, known)) {
    // Not awaited, yet the local part is done when it returns: withdraw drops the subscription
    // before its first wait, so the connection is closed before the stream loses its track.
    void withdraw(client, subscription)
    known.lose(subscription.kind)
  }
  // Comes after the drops, which leave the state at Create. Both kinds end as Unsubscribed with
  // their track flag enabled, also one that was not being received.
  for (const kind of KINDS) {
    known.setEnableTrackFlag(kind, true)
    known.setSubState(kind, RemoteSubscribeState.Unsubscribed)
  }
}

async function withdraw(client: RtcClient, subscription: Subscription) {
  const { kind, stream } = subscription
  const value = `uid:${stream.getUserId()},${kind}`
  buryOf(client, stream, 'UNSUBSCRIBE_STREAM', value)
  if (!dropSubscription(client, subscription, new Error('unsubscribed'))) return
  // The local end is already complete here; a refusal is counted and reported but restores nothing
  // and is not thrown.
  const refusal = await endAtServer(client, subscription)
  if (refusal === undefined) buryOf(client, stream, 'UNSUBSCRIBE_STREAM_SUCCESS', value)
  else {
    buryOf(client, stream, 'UNSUBSCRIBE_STREAM_FAILED', value)
    reportError(client.logger, UNSUBSCRIBE_FAILED, `unsubscribe stream with response:, ${refusal}`)
  }
}

function onConnectionState(client: RtcClient, subscription: Subscription, state: 'connected' | 'failed') {
  // without signalling nothing can be replaced: the recovery looks after it
  if (state === 'failed' && !client.room?.isConnected()) return
  // Called for 'connected' as well. The stream decides whether a change of state amounts to an
  // error, and without one the connection is left alone.
  const error = subscription.stream.updatePeerConnectionFailed(state)
  if (!error) return
  client.emitter.emit('error', error)
  resubscribe(client, subscription)
}

/** Receives the same kind anew in the place of a failed connection; what plays waits for the new track. */
export function resubscribe(client: RtcClient, subscription: Subscription) {
  client.logger.warn(`subscribe peerConnection failed try to resubscribe subscriptionId:${subscription.id}`)
  // Drops the old subscription before its first wait, so the kind is free when subscribeWanted
  // checks it. Unlike unsubscribe, this leaves `wanted` as it is, and the renewal depends on that.
  void withdraw(client, subscription)
  subscribeWanted(client, subscription.stream)
}

/**
 * A word that is not listed, such as "large", finds no layer and is refused by
 * setRemoteVideoStreamType.
 */
const LAYERS: Record<string, SimulcastType> = {
  big: SimulcastType.BigStream,
  middle: SimulcastType.MiddleStream,
  small: SimulcastType.SmallStream,
}

/** Chooses the layer that is received: "big", "middle" or "small". */
export async function setRemoteVideoStreamType(client: RtcClient, stream: RemoteStream, status: string): Promise<true> {
  if (!stream || !status) throw invalidOperation('stream or status is undefined or null')
  const type = LAYERS[status]
  if (!type) throw invalidOperation(`status: ${status} is invalid`)
  const muted = client.mutedStates.get(stream.getUserSeq())
  // Only an explicit false refuses. If nothing is known of the user's layers, the decision is left
  // to the server.
  if (status === 'small' && muted?.hasSmall === false) throw invalidOperation('does not publish small stream')
  if (status === 'middle' && muted?.hasMiddle === false) throw invalidOperation('does not publish middle stream')
  const subscription = subscriptionsOf(client, stream).find(({ kind }) => kind === 'video')
  if (!subscription) throw invalidOperation('remoteStream is invalid')
  if (stream.simulcastType === type) {
    client.logger.warn(`status ${status} is same`)
    return true
  }
  const { logger } = client
  const room = roomOf(client)
  logger.info(`Set Remote Video Stream Type ${status}`)
  // Three layers share two event names: "middle" is counted with "big".
  const event = status === 'small' ? 'SET_REMOTE_VIDEO_STREAM_TYPE_SAMLL' : 'SET_REMOTE_VIDEO_STREAM_TYPE_BIG'
  bury(client, event)
  const refusal = await duringStay(
    client,
    asked((callback) => room.switchSimulcast(subscription.id, type, callback)),
  )
  if (refusal !== undefined) {
    reportError(logger, REMOTE_SWITCH_SIMULCAST, refusal)
    bury(client, `${event}_FAILED`)
    throw new RtcError({ code: REMOTE_SWITCH_SIMULCAST, message: refusal })
  }
  // another connection in the place of this one begins with it
  stream.simulcastType = stream.wanted.layer = type
  logger.info(`Set Remote Video Stream Type ${status} Success`)
  // The names are written out, not built from `event` as for the failure, because the one for the
  // big layer ends in _SUCCESSE.
  bury(
    client,
    status === 'small' ? 'SET_REMOTE_VIDEO_STREAM_TYPE_SAMLL_SUCCESS' : 'SET_REMOTE_VIDEO_STREAM_TYPE_BIG_SUCCESSE',
  )
  return true
}
