/*
 * Applies notices from signalling to the client's remote streams and muted states, and tells the
 * page by events. A user has up to two entries in both maps: one under the plain id, one for the
 * screen under the prefixed id. Sound and picture of one entry may come under different stream
 * ids, so offers, removals and updates are settled kind by kind. An offer for a known entry is
 * merged into it; a removal first looks for another stream to go back to and closes the entry only
 * when neither kind is left.
 */
import type { Notice } from '../signalling/records'
import { RemoteStream } from '../streams/RemoteStream'
import type { RemoteMutedState } from '../types/client'
import {
  AudioSource,
  MAIN_STREAM,
  type MediaInfo,
  type MediaKind,
  SCREEN_STREAM,
  SHARE_PREFIX,
  type SimulcastLayer,
  SimulcastType,
  type StreamInfo,
  VideoSource,
} from '../types/media'
import { takeBan } from './leaving'
import type { RtcClient } from './RtcClient'
import { bury, buryOf } from './shared'
import { dropReceived, setRemoteVideoStreamType, subscribeWanted } from './subscribing'

type NoticeOf<Type extends Notice['type']> = Extract<Notice, { type: Type }>

const KINDS = ['audio', 'video'] as const

/** Turns what signalling has heard of the room into streams and events. */
export function takeNotice(client: RtcClient, notice: Notice) {
  switch (notice.type) {
    case 'join': {
      const { userId, previousRoomId, userData } = notice.participant
      client.updateRemoteMutedState(userId)
      bury(client, 'ON_PEER_JOIN', `uid:${userId}`)
      client.emitter.emit('peer-join', { userId, previousRoomId, userData })
      return
    }
    case 'leave':
      return takeLeave(client, notice.userId)
    case 'add':
      return takeStream(client, notice.stream)
    case 'remove':
      return takeRemoval(client, notice)
    case 'update':
      return takeUpdate(client, notice)
    case 'drop':
      return takeBan(client, notice.cause)
  }
}

function takeLeave(client: RtcClient, userId: string) {
  // Both entries go before "peer-leave" is emitted, so the page hears "stream-removed" for the
  // user's streams first.
  for (const key of [userId, SHARE_PREFIX + userId]) {
    const stream = client.remoteStreams.get(key)
    if (stream) removeStream(client, stream)
    client.mutedStates.delete(key)
  }
  bury(client, 'ON_PEER_LEVAE', `uid:${userId}`)
  client.emitter.emit('peer-leave', { userId })
}

/**
 * Sound decides when there is any; the picture is looked at only without it. Empty info counts as
 * the main stream.
 */
const isScreen = ({ audio, video }: MediaInfo) =>
  audio ? audio.source === AudioSource.ScreenShare : video?.source === VideoSource.ScreenShare

const keyOf = (userId: string, info: MediaInfo) => (isScreen(info) ? SHARE_PREFIX + userId : userId)

/** One stream a person and one for their screen: sound and picture may come under one id or under two. */
function takeStream(client: RtcClient, { userId, streamId, info = {} }: StreamInfo) {
  if (userId === client.userId) return
  const key = keyOf(userId, info)
  const known = client.remoteStreams.get(key)
  if (known) {
    takeOffer(client, known, streamId, info)
    client.emitter.emit('stream-updated', { stream: known })
    subscribeWanted(client, known)
    return
  }
  const type = isScreen(info) ? SCREEN_STREAM : MAIN_STREAM
  // Starts with empty info, because takeOffer below fills it in, along with the stream id per kind
  // and the muted states, just as it does for a known stream.
  const stream = new RemoteStream({ userId: key, streamId, type, info: {} }, client.logger)
  if (type === SCREEN_STREAM) stream.setLocalUserId(client.userId)
  client.remoteStreams.set(key, stream)
  takeOffer(client, stream, streamId, info)
  buryOf(client, stream, 'ON_STREAM_ADDED', stream.addUid())
  client.emitter.emit('stream-added', { stream })
}

/**
 * No list of layers counts as an empty one, so a picture offered without simulcast resets both
 * flags to false.
 */
const layerFlags = (layers: SimulcastLayer[] = []) => ({
  hasSmall: layers.some(({ type }) => type === SimulcastType.SmallStream),
  hasMiddle: layers.some(({ type }) => type === SimulcastType.MiddleStream),
})

const mutedFlag = (kind: MediaKind, muted: boolean): Partial<RemoteMutedState> =>
  kind === 'audio' ? { audioMuted: muted } : { videoMuted: muted }

function takeOffer(client: RtcClient, stream: RemoteStream, streamId: string, info: MediaInfo) {
  // Merging keeps the kind this offer doesn't mention. With sound under "a" and then a picture
  // under "b", the info holds both, and only the picture's id becomes "b".
  stream.setInfo({ ...stream.info, ...info })
  for (const kind of KINDS) {
    const part = info[kind]
    if (!part) continue
    // sent anew: what comes under the earlier id has ended
    if (stream.streamIdOf(kind) && stream.streamIdOf(kind) !== streamId) dropReceived(client, stream, kind)
    stream.offer(kind, streamId)
    stream.setMutedState(kind, part.muted)
  }
  const { audio, video } = info
  if (audio) client.updateRemoteMutedState(stream.userId, { hasAudio: true, audioMuted: audio.muted })
  if (video)
    client.updateRemoteMutedState(stream.userId, {
      hasVideo: true,
      videoMuted: video.muted,
      ...layerFlags(video.simulcast),
    })
}

/**
 * Finds nothing when neither kind is under this id any longer. A late notice about a replaced
 * stream therefore doesn't touch its successor.
 */
const findStream = (client: RtcClient, userId: string, streamId: string) =>
  [userId, SHARE_PREFIX + userId]
    .map((key) => client.remoteStreams.get(key))
    .find((stream) => stream && KINDS.some((kind) => stream.streamIdOf(kind) === streamId))

/** Others get the last sound and picture of a user who sends several: when that one ends, they go back to another. */
function goBack(client: RtcClient, stream: RemoteStream, kind: MediaKind): boolean {
  // The filter compares the prefixed key too, so a camera picture never gives way to a screen.
  // This relies on the room's list no longer holding the ended stream, which could otherwise be
  // picked again.
  const other = client.room
    ?.streamsOf(stream.getUserId())
    .filter(({ userId, info = {} }) => info[kind] && keyOf(userId, info) === stream.userId)
    .at(-1)
  // Hands on this kind alone: the other one may come under a different id and must not be switched
  // along with it.
  if (other) takeOffer(client, stream, other.streamId, { [kind]: other.info![kind] })
  return other !== undefined
}

function takeRemoval(client: RtcClient, { userId, streamId }: NoticeOf<'remove'>) {
  const stream = findStream(client, userId, streamId)
  if (!stream) return
  // This filter also acts: goBack moves the stream to another id where it can, and just the kinds
  // without a replacement remain. If "a" carried the sound and "b" carries the picture, removing
  // "a" leaves ["audio"] at most.
  const ended = KINDS.filter((kind) => stream.streamIdOf(kind) === streamId && !goBack(client, stream, kind))
  // A kind without a stream id counts as gone, so a stream that had only sound is removed as a
  // whole when that ends.
  if (KINDS.every((kind) => ended.includes(kind) || !stream.streamIdOf(kind))) {
    removeStream(client, stream)
    client.updateRemoteMutedState(stream.userId)
    return
  }
  // Reached when something is still being received. If goBack has replaced what ended, the list is
  // empty and only the update and the new subscription below follow.
  for (const kind of ended) {
    dropReceived(client, stream, kind)
    stream.lose(kind)
    stream.offer(kind, '')
    if (kind === 'audio') client.updateRemoteMutedState(stream.userId, { hasAudio: false, audioMuted: true })
    else {
      stream.setSimulcasts([])
      const noPicture = { hasVideo: false, videoMuted: true, hasSmall: false, hasMiddle: false }
      client.updateRemoteMutedState(stream.userId, noPicture)
    }
    client.emitter.emit(`mute-${kind}`, { userId: stream.userId })
  }
  client.emitter.emit('stream-updated', { stream })
  subscribeWanted(client, stream)
}

function removeStream(client: RtcClient, stream: RemoteStream) {
  // Leaves the map first, so that listeners of "stream-removed" no longer find it there. Closing
  // comes last, after they have been given the stream.
  client.remoteStreams.delete(stream.userId)
  dropReceived(client, stream)
  buryOf(client, stream, 'ON_STREAM_REMOVED', stream.addUid())
  client.emitter.emit('stream-removed', { stream })
  stream.close()
}

function takeUpdate(client: RtcClient, { userId, streamId, liveStatus, simulcast }: NoticeOf<'update'>) {
  // The notice may be about a stream of this client or of somebody else. An own one just takes
  // over the muted state; events and the muted states of the room are for remote ones.
  const own = client.publications.get(streamId)?.stream
  const remote = findStream(client, userId, streamId)
  for (const kind of KINDS) {
    const status = liveStatus?.[kind]
    if (!status) continue
    const { muted } = status
    own?.setMutedState(kind, muted)
    // what has ended meanwhile says nothing of the other streams of its user
    if (!remote) continue
    bury(client, `ON_${muted ? 'MUTE' : 'UNMUTE'}_${kind === 'audio' ? 'AUDIO' : 'VIDEO'}`, `uid:${userId}`)
    client.emitter.emit(`${muted ? 'mute' : 'unmute'}-${kind}`, { userId: remote.userId })
    remote.setMutedState(kind, muted)
    client.updateRemoteMutedState(remote.userId, mutedFlag(kind, muted))
  }
  // An empty list of layers is passed over like a missing one, so the flags and the received layer
  // stay as they are.
  if (remote && simulcast?.length) takeLayers(client, remote, simulcast)
}

/** The layer to ask for when the received one is no longer sent. */
function layerInPlaceOf(received: SimulcastType | undefined, hasSmall: boolean, hasMiddle: boolean) {
  // If small is received and just middle remains, "middle" is asked for; with neither left it's
  // "big". Someone who gets the big picture, or none yet, needs no switch.
  if (received === SimulcastType.SmallStream && !hasSmall) return hasMiddle ? 'middle' : 'big'
  if (received === SimulcastType.MiddleStream && !hasMiddle) return hasSmall ? 'small' : 'big'
  return undefined
}

function takeLayers(client: RtcClient, stream: RemoteStream, layers: SimulcastLayer[]) {
  const { hasSmall, hasMiddle } = layerFlags(layers)
  stream.setSimulcasts(layers)
  client.updateRemoteMutedState(stream.userId, { hasVideo: true, hasSmall, hasMiddle })
  const next = layerInPlaceOf(stream.simulcastType, hasSmall, hasMiddle)
  // its refusal is reported, and the picture stays as it is
  if (next) setRemoteVideoStreamType(client, stream, next).catch(() => {})
  buryOf(client, stream, 'ON_STREAM_UPDATED', stream.addUid())
  client.emitter.emit('stream-updated', { stream })
}
