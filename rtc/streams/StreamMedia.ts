/*
 * Keeps the identity, description and media of one stream, and turns them into the answers, counts
 * and errors that code built on it needs. Tracks are read afresh from the current MediaStream on
 * each request, while the enabled, muted and has-track flags live beside it and are set
 * separately. Muting therefore combines two sources: what was announced, and what was switched off
 * on this side. Failures go to the logger, and some also go out through the emitter to handlers
 * added with on().
 */
import { Emitter } from '../Emitter'
import { RtcError } from '../errors'
import { BURIED_EVENT_CODES } from '../log/eventCodes'
import { reportError, type Logger } from '../log/Logger'
import type { PlayerStateEvent } from '../players/TrackPlayer'
import {
  MAIN_STREAM,
  SCREEN_STREAM,
  SHARE_PREFIX,
  type MediaInfo,
  type MediaKind,
  type ReplaceTrackEvent,
  type SimulcastLayer,
  type StreamConfig,
  type TrackEvent,
} from '../types/media'

export interface PlayedStateEvent extends Omit<PlayerStateEvent, 'type'> {
  type: MediaKind
}

export interface StreamEvents {
  'player-state-changed': [event: PlayedStateEvent]
  /** The same, when the track changed and not the element. */
  'track-state-changed': [event: PlayedStateEvent]
  error: [error: RtcError]
  'screen-sharing-stopped': []
  'stream-add-track': [event: TrackEvent]
  'stream-remove-track': [event: TrackEvent]
  'stream-replace-track': [event: ReplaceTrackEvent]
  'stream-switch-device': [event: ReplaceTrackEvent]
}

/** Whose stream it is, what it carries, and its tracks: at most one of each kind. */
export class StreamMedia {
  readonly emitter: Emitter<StreamEvents>
  userId: string
  streamId?: string
  mediaStream?: MediaStream
  type?: string
  info?: MediaInfo
  readonly mixedInfo?: unknown
  isRemote = false
  /** The local user's id, which remote screens know. */
  localId = 'default'

  hasAudioTrack = false
  hasVideoTrack = false
  /** The server's ids of the two publications. */
  audioStreamId = ''
  videoStreamId = ''
  /** False while muted on this side. */
  audioTrackEnabled = true
  videoTrackEnabled = true
  /** As it was announced. */
  audioMuted = true
  videoMuted = true

  constructor(
    readonly streamConfig: StreamConfig,
    readonly logger: Logger,
  ) {
    this.emitter = new Emitter(logger)
    const { userId = '', streamId, mediaStream, type, info, mixedInfo, screen } = streamConfig
    // A screen's id carries the prefix from here on: screen with userId "42" is stored as
    // "share_42", which keeps it apart from the same person's camera.
    this.userId = screen ? SHARE_PREFIX + userId : userId
    this.streamId = streamId
    this.mediaStream = mediaStream
    // An explicit type wins over the screen flag. Without either it stays undefined, which
    // getType() reads as the main stream.
    this.type = type ?? (screen ? SCREEN_STREAM : undefined)
    this.info = info
    this.mixedInfo = mixedInfo
  }

  on<Event extends keyof StreamEvents>(event: Event, handler: (...payload: StreamEvents[Event]) => void) {
    this.emitter.on(event, handler)
  }

  getId() {
    return this.streamId ?? ''
  }

  getType() {
    return this.type ?? MAIN_STREAM
  }

  getUserId() {
    // The bare id of the person: "share_42" of type "share" gives "42". An explicit main type
    // returns the id untouched.
    return this.type === MAIN_STREAM ? this.userId : this.userId.replace(SHARE_PREFIX, '')
  }

  setUserId(userId: string) {
    // Expects the id without prefix, since a screen gets it added here; passing "share_42" would
    // store "share_share_42".
    this.userId = this.streamConfig.screen ? SHARE_PREFIX + userId : userId
  }

  setLocalUserId(id: string) {
    this.localId = id
  }

  setAudioStreamId(id: string) {
    this.audioStreamId = id
  }

  setVideoStreamId(id: string) {
    this.videoStreamId = id
  }

  setInfo(info: MediaInfo | undefined) {
    this.info = info
  }

  setSimulcasts(layers: SimulcastLayer[]) {
    // Layers are dropped silently when no video is described. Otherwise they are written into the
    // info object that was handed in, so its other holders see them too.
    if (this.info?.video) this.info.video.simulcast = layers
  }

  getSimulcasts(): SimulcastLayer[] {
    return this.info?.video?.simulcast ?? []
  }

  setMediaStream(mediaStream: MediaStream) {
    this.mediaStream = mediaStream
  }

  checkMediaStream() {
    return Boolean(this.mediaStream)
  }

  setHasAudio(hasAudio: boolean) {
    this.hasAudioTrack = hasAudio
  }

  setHasVideo(hasVideo: boolean) {
    this.hasVideoTrack = hasVideo
  }

  hasAudio() {
    // The flag alone isn't enough: until a MediaStream is set the answer is false, whatever was
    // announced.
    return this.checkMediaStream() && this.hasAudioTrack
  }

  hasVideo() {
    return this.checkMediaStream() && this.hasVideoTrack
  }

  getAudioTrack(): MediaStreamTrack | undefined {
    return this.tracksOf('audio')[0]
  }

  getVideoTrack(): MediaStreamTrack | undefined {
    return this.tracksOf('video')[0]
  }

  /** Answers whether there was a track to change. */
  doEnableTrack(kind: MediaKind, enabled: boolean): boolean {
    const tracks = this.tracksOf(kind)
    for (const track of tracks) track.enabled = enabled
    // The flag is stored even when there is no track and the answer is false, so the wish outlasts
    // the missing track.
    this.setEnableTrackFlag(kind, enabled)
    return tracks.length > 0
  }

  protected isEnabled(kind: MediaKind) {
    return kind === 'audio' ? this.audioTrackEnabled : this.videoTrackEnabled
  }

  setEnableTrackFlag(kind: MediaKind, enabled: boolean) {
    if (kind === 'audio') this.audioTrackEnabled = enabled
    else this.videoTrackEnabled = enabled
  }

  getAudioMuted() {
    // Switching off on this side counts only while a track exists; the announced state counts
    // regardless. With no track, audioTrackEnabled false and audioMuted false, the result is
    // false; with a track it is true.
    return (this.getAudioTrack() !== undefined && !this.audioTrackEnabled) || this.audioMuted
  }

  getVideoMuted() {
    return (this.getVideoTrack() !== undefined && !this.videoTrackEnabled) || this.videoMuted
  }

  setMutedState(kind: MediaKind, muted: boolean) {
    if (kind === 'audio') this.audioMuted = muted
    else this.videoMuted = muted
  }

  /** What counted events say of a remote stream. */
  addUid() {
    return this.isRemote ? `uid:${this.getUserId()}` : undefined
  }

  protected tracksOf(kind: MediaKind): MediaStreamTrack[] {
    const tracks = kind === 'audio' ? this.mediaStream?.getAudioTracks() : this.mediaStream?.getVideoTracks()
    return tracks ?? []
  }

  /** Counts an operation under the code for this side, kind and sort of stream. */
  protected bury(operation: 'PLAY' | 'STOP' | 'RESUME' | 'MUTE' | 'UNMUTE', kind: MediaKind) {
    const side = this.isRemote ? 'REMOTE' : 'LOCAL'
    const medium = kind === 'audio' ? 'AUDIO' : 'VIDEO'
    // The key is put together from its parts: muting a remote screen's picture looks up
    // "MUTE_REMOTE_VIDEO_SCREEN".
    const code = BURIED_EVENT_CODES[`${operation}_${side}_${medium}${this.screenSuffix()}`]
    this.logger.buriedLog({ c: code, v: this.addUid() })
  }

  protected screenSuffix() {
    return this.getType() === MAIN_STREAM ? '' : '_SCREEN'
  }

  /** Reports what the caller is refused. */
  protected refuse(code: number, message: string): RtcError {
    reportError(this.logger, code)
    // Returned, not thrown, and no "error" event goes out: the caller decides how to pass it on.
    return new RtcError({ code, message })
  }

  /** Reports a failure that the "error" event tells too. */
  protected fail(code: number, message: string): RtcError {
    reportError(this.logger, code)
    const error = new RtcError({ code, message })
    // Listeners get the same object that the caller receives, and it is emitted before the caller
    // can throw it.
    this.emitter.emit('error', error)
    return error
  }
}
