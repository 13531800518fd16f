import { Publisher } from '../connection/Publisher'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import type { LocalStream } from '../streams/LocalStream'
import {
  AudioSource,
  type MediaInfo,
  type MediaKind,
  ResultCode,
  type SimulcastLayer,
  StreamPubState,
  type StreamFollower,
  StreamType,
  VideoSource,
} from '../types/media'
import { layerType } from '../signalling/wire'
import { deferred } from '../deferred'
import { lookForChanges } from './deviceChanges'
import { newId } from './ids'
import { NOT_MEASURED } from './measure'
import { persist } from './persisting'
import type { RtcClient } from './RtcClient'
import { asked, asRtcError, buryOf, duringStay, invalidOperation, type Publication, roomOf } from './shared'

const { PUBLISH_STREAM_FAILED, UNPUBLISH_STREAM_FAILED, LOCAL_SWITCH_SIMULCAST, H264_NOT_SUPPORTED } = RTC_ERROR_CODES

const publicationsOf = (client: RtcClient, stream: LocalStream) =>
  [...client.publications.values()].filter((publication) => publication.stream === stream)

const publicationOf = (client: RtcClient, stream: LocalStream, kind: MediaKind) =>
  publicationsOf(client, stream).find((publication) => publication.kind === kind)

const trackOf = (stream: LocalStream, kind: MediaKind) =>
  kind === 'audio' ? stream.getAudioTrack() : stream.getVideoTrack()

/** Resolves with the stream once for each of its tracks; when one is refused, none of them goes out. */
export async function publish(client: RtcClient, stream: LocalStream): Promise<LocalStream[]> {
  client.logger.info('publish stream', client.config.iceType ?? 'auto')
  if (!stream) throw invalidOperation('stream is undefined or null')
  const isElsewhere = stream.follower && !client.localStreams.has(stream)
  if (isElsewhere || (stream.isSent('audio') && stream.isSent('video')))
    throw invalidOperation('duplicate publishing, please unpublish and then re-publish')
  if (client.config.mode === 'live' && client.role === 'audience')
    throw invalidOperation(
      'no permission to publish() under live/audience, please call swithRole("anchor") firstly before publish()',
    )
  if (!stream.mediaStream) throw invalidOperation('stream not initialized!')
  roomOf(client)
  buryOf(client, stream, 'PUBLISH_STREAM')
  const isFirst = !stream.follower
  const follower = follow(client, stream)
  const begun: Publication[] = []
  const tracks = stream.mediaStream.getTracks().map(async (track) => {
    if (stream.isSent(track.kind as MediaKind)) client.logger.warn(`${track.kind} is publishing or published`)
    else {
      const publication = begin(client, stream, track)
      begun.push(publication)
      await send(client, publication)
    }
    return stream
  })
  try {
    return await duringStay(client, Promise.all(tracks))
  } catch (error) {
    for (const publication of begun) void withdraw(client, publication)
    // the page may publish it anew already
    if (isFirst && stream.follower === follower) withdrawAll(client, stream)
    // the rest of it is on the air: what was lost is still tried again
    else for (const { kind } of begun) void replace(client, stream, kind)
    throw error
  }
}

/** Sends a track over a connection of its own; resolves when the server has taken it. */
async function send(client: RtcClient, publication: Publication) {
  const { kind, stream, done } = publication
  void ask(client, publication)
  try {
    await done.promise
  } catch (error) {
    buryOf(client, stream, 'PUBLISH_STREAM_FAILED', kind)
    throw failure(client, error)
  }
  buryOf(client, stream, 'PUBLISH_STREAM_SUCCESS', kind)
}

async function ask(client: RtcClient, publication: Publication) {
  try {
    const sdp = await publication.publisher.offer()
    await endOfEarlier(client, publication)
    if (client.publications.get(publication.id) !== publication) return
    publication.isAsked = true
    roomOf(client).publishStream(publication.id, {
      streamType: StreamType.ForwardStream,
      offerSdp: sdp,
      info: describe(publication),
      onAnswer: (code, message, answer) => void takeAnswer(client, publication, code, message, answer?.sdp),
    })
  } catch (error) {
    loseTrack(client, publication, error)
  }
}

function begin(client: RtcClient, stream: LocalStream, track: MediaStreamTrack): Publication {
  const kind = track.kind as MediaKind
  const { minBitrate = 0, maxBitrate = 0 } = stream.getVideoProfile()
  const publication: Publication = {
    id: newId(),
    kind,
    stream,
    publisher: new Publisher({
      track,
      mediaStream: new MediaStream([track]),
      bitrate: stream.getBitrate(),
      minBitrate,
      maxBitrate,
      smallStream:
        client.isEnableSmallStream && kind === 'video' && !stream.screen ? client.smallStreamConfig : undefined,
      iceType: client.config.iceType ?? 'auto',
      logger: client.logger,
      onState: (state) => onConnectionState(client, publication, state),
    }),
    done: deferred(),
    isPublished: false,
    isAsked: false,
    last: NOT_MEASURED,
    lastSmall: NOT_MEASURED,
    lastAsked: NOT_MEASURED,
  }
  client.publications.set(publication.id, publication)
  return publication
}

function describe({ kind, publisher, stream: { screen } }: Publication): MediaInfo {
  const state = { muted: publisher.isMuted(), floor: true }
  if (kind === 'audio')
    return { audio: { source: screen ? AudioSource.ScreenShare : AudioSource.Microphone, ...state } }
  const source = screen ? VideoSource.ScreenShare : VideoSource.Camera
  return { video: { source, ...state, simulcast: publisher.layers() } }
}

/** The first answer, or one after a recovery with a new offer. */
async function takeAnswer(
  client: RtcClient,
  publication: Publication,
  code: ResultCode,
  message: string | null,
  sdp = '',
) {
  const { id, stream, publisher, done } = publication
  if (client.publications.get(id) !== publication) return
  try {
    if (code !== ResultCode.Success) throw new Error(message ?? '')
    await publisher.setRemoteDescription(sdp)
  } catch (error) {
    loseTrack(client, publication, error)
    return
  }
  stream.streamId = id
  publication.isPublished = true
  done.resolve()
}

/** Ends a publication that failed. For one that was there before, another takes its place. */
export function loseTrack(client: RtcClient, publication: Publication, error: unknown) {
  const { kind, stream, isPublished } = publication
  if (!dropPublication(client, publication, error)) return
  void endAtServer(client, publication)
  if (!isPublished) return
  client.logger.warn(`${kind} is no longer sent`, errorText(error))
  void replace(client, stream, kind)
}

function failure(client: RtcClient, error: unknown) {
  const { code, message } = asRtcError(error, PUBLISH_STREAM_FAILED)
  reportError(client.logger, code, message)
  const failed = new RtcError({ code, message })
  if (code === H264_NOT_SUPPORTED) client.emitter.emit('error', failed)
  return failed
}

/** Forgets a publication and closes its connection. Answers false when that was done before. */
export function dropPublication(client: RtcClient, publication: Publication, reason: unknown): boolean {
  const { id, publisher, done } = publication
  publisher.close()
  done.reject(reason)
  if (client.publications.get(id) !== publication) return false
  return client.publications.delete(id)
}

/** Resolves with the server's refusal, if any. */
async function endAtServer(client: RtcClient, publication: Publication) {
  const { room, endings } = client
  if (!publication.isAsked || !room) return undefined
  const end = asked((callback) => room.unpublishStream(publication.id, callback))
  endings.set(publication, end)
  // a stay that ends leaves nothing to wait for
  const forget = client.stay.whenOver(() => endings.delete(publication))
  const refusal = await end
  endings.delete(publication)
  forget()
  return refusal
}

/** Others know one sound and one picture of a stream: the end of an earlier one would take the later one from them. */
function endOfEarlier({ endings, stay }: RtcClient, { stream, kind }: Publication) {
  const earlier = [...endings].filter(([publication]) => publication.stream === stream && publication.kind === kind)
  return stay.during(Promise.all(earlier.map(([, end]) => end)))
}

export async function unpublish(client: RtcClient, stream: LocalStream): Promise<void> {
  client.logger.info('unpublish stream')
  if (!stream) throw invalidOperation('stream is undefined or null')
  buryOf(client, stream, 'UNPUBLISH_STREAM')
  withdrawAll(client, stream)
}

function withdrawAll(client: RtcClient, stream: LocalStream) {
  for (const publication of publicationsOf(client, stream)) void uncover(client, publication)
  forget(client, stream)
}

/**
 * Ends a publication as `withdraw` does. Of all sounds or pictures of a user others get the one that was sent last: when
 * that one ends, the one before it is sent anew.
 */
function uncover(client: RtcClient, publication: Publication) {
  const { kind, stream, isPublished } = publication
  const alike = [...client.publications.values()].filter(
    (other) => other.kind === kind && other.stream.screen === stream.screen,
  )
  const ending = withdraw(client, publication)
  const before = alike.at(-2)
  if (isPublished && publication === alike.at(-1) && before?.isPublished) {
    void withdraw(client, before)
    void replace(client, before.stream, kind)
  }
  return ending
}

/** From here on the stream is the page's alone. */
export function forget(client: RtcClient, stream: LocalStream) {
  if (client.localStreams.delete(stream)) stream.follower = undefined
}

/** Ends a publication at once, and answers with the server's refusal, if any. */
export async function withdraw(client: RtcClient, publication: Publication): Promise<string | undefined> {
  const { kind, stream } = publication
  if (!dropPublication(client, publication, new Error('unpublished'))) return undefined
  const refusal = await endAtServer(client, publication)
  if (refusal === undefined) buryOf(client, stream, 'UNPUBLISH_STREAM_SUCCESS', kind)
  else {
    buryOf(client, stream, 'UNPUBLISH_STREAM_FAILED', kind)
    reportError(client.logger, UNPUBLISH_STREAM_FAILED, `unpublish stream with response:, ${refusal}`)
  }
  return refusal
}

function onConnectionState(client: RtcClient, publication: Publication, state: 'connected' | 'failed') {
  // without signalling nothing can be replaced: the recovery looks after it
  if (state === 'failed' && !client.room?.isConnected()) return
  const error = publication.stream.updatePeerConnectionFailed(state)
  if (!error) return
  client.emitter.emit('error', error)
  republish(client, publication)
}

/** Sends the same track anew in the place of a failed connection. */
export function republish(client: RtcClient, publication: Publication) {
  client.logger.warn(`publish peerConnection failed try to republish streamId:${publication.id}`)
  void withdraw(client, publication)
  void replace(client, publication.stream, publication.kind)
}

/** Sends a kind again that the page believes to be sent. */
const replace = (client: RtcClient, stream: LocalStream, kind: MediaKind) =>
  persist(
    client,
    () => client.localStreams.has(stream) && !stream.isSent(kind) && trackOf(stream, kind) !== undefined,
    () => send(client, begin(client, stream, trackOf(stream, kind)!)),
  )

/** Goes along with what the page does to a stream, from the beginning of its publication. */
function follow(client: RtcClient, stream: LocalStream) {
  if (client.localStreams.has(stream)) return stream.follower
  client.localStreams.add(stream)
  stream.follower = followerOf(client, stream)
  stream.replaceLostDevices()
  // browsers may have named them only since the page may use them
  lookForChanges(client)
  return stream.follower
}

function followerOf(client: RtcClient, stream: LocalStream): StreamFollower {
  const find = (kind: MediaKind) => publicationOf(client, stream, kind)
  const muted = (kind: MediaKind) => {
    const publication = find(kind)
    if (!publication?.isAsked) return
    const isMuted = publication.publisher.isMuted()
    client.room?.mute(kind, isMuted, publication.id, (code, message) => {
      if (code !== ResultCode.Success) client.logger.warn(`${isMuted ? 'mute' : 'unmute'} ${kind} refused`, message)
    })
  }
  return {
    stateOf(kind) {
      const publication = find(kind)
      if (!publication) return StreamPubState.Create
      return publication.isPublished ? StreamPubState.Published : StreamPubState.Publishing
    },
    added: (kind) => duringStay(client, send(client, begin(client, stream, trackOf(stream, kind)!))),
    async removed(kind) {
      const publication = find(kind)
      if (!publication) return
      // whoever publishes the stream gets what is left of it
      publication.done.resolve()
      const refusal = await duringStay(client, uncover(client, publication))
      if (refusal !== undefined) throw new Error(refusal)
    },
    replaced(kind) {
      const publication = find(kind)
      if (!publication) return
      const { id, isAsked, publisher } = publication
      publisher
        .replaceTrack(trackOf(stream, kind)!)
        .catch((error: unknown) => client.logger.warn('replace track failed', errorText(error)))
      muted(kind)
      // the new picture may be too small for a second one
      const layers = publisher.layers()
      if (isAsked && layers.length > 0)
        client.room?.updateSimulcast(id, layers, (code, message) => {
          if (code !== ResultCode.Success) client.logger.warn('layers refused', message)
        })
    },
    muted,
    closed: () => withdrawAll(client, stream),
  }
}

/** Tells which layers go out; "h", "m" and "l" name them. */
export async function updateSimulcast(
  client: RtcClient,
  stream: LocalStream,
  layers: { rid: string; maxWidth: number; maxHeight: number }[],
): Promise<true> {
  const publication = publicationsOf(client, stream).find(({ kind }) => kind === 'video')
  if (!publication) throw invalidOperation('stream is invalid')
  const wanted: SimulcastLayer[] = layers.map(({ rid, ...size }) => ({ type: layerType(rid), ...size }))
  const text = JSON.stringify(layers)
  if (JSON.stringify(wanted) === JSON.stringify(stream.getSimulcasts())) {
    client.logger.warn(`simulcast  ${text} is same`)
    return true
  }
  client.logger.info(`Update Simulcast ${text}`)
  const room = roomOf(client)
  const refusal = await duringStay(
    client,
    asked((callback) => room.updateSimulcast(publication.id, wanted, callback)),
  )
  if (refusal !== undefined) {
    reportError(client.logger, LOCAL_SWITCH_SIMULCAST)
    throw new RtcError({ code: LOCAL_SWITCH_SIMULCAST, message: refusal })
  }
  client.logger.info(`Update Simulcast ${text} Success`)
  return true
}
