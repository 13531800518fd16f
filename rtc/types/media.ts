/** Streams, their tracks and what is told of them, inside the library. */

export enum ResultCode {
  Failed,
  Success,
  Timeout,
}

/** How every signalling object reports: the message is a failure's text, or null. */
export type ResultCallback<Data = unknown> = (code: ResultCode, message: string | null, data?: Data) => void

export enum StreamType {
  Invalid,
  ForwardStream,
  MixedStream,
}

export enum AudioSource {
  Unknown,
  Microphone,
  ScreenShare,
  File,
}

export enum VideoSource {
  Unknown,
  Camera,
  ScreenShare,
  File,
}

export enum SimulcastType {
  Invalid,
  BigStream,
  MiddleStream,
  SmallStream,
}

export type MediaKind = 'audio' | 'video'

export interface SimulcastLayer {
  type: SimulcastType
  maxWidth: number
  maxHeight: number
}

export interface AudioInfo {
  source: AudioSource
  muted: boolean
  floor: boolean
}

export interface VideoInfo {
  source: VideoSource
  muted: boolean
  floor: boolean
  simulcast?: SimulcastLayer[]
}

export interface MediaInfo {
  audio?: AudioInfo
  video?: VideoInfo
}

/** A published stream as signalling describes it. */
export interface StreamInfo {
  userId: string
  streamId: string
  type: StreamType
  info?: MediaInfo
}

/** A stream's `type`: the camera and microphone, or a shared screen. */
export const MAIN_STREAM = 'main'
export const SCREEN_STREAM = 'share'

/** Stands before the user id wherever a shared screen is kept apart from the same person's camera. */
export const SHARE_PREFIX = 'share_'

export enum StreamPubState {
  Create,
  Publishing,
  Published,
  Unpublished,
}

export enum RemoteSubscribeState {
  Create,
  Subscribing,
  Subscribed,
  Unsubscribed,
}

export interface AudioProfile {
  sampleRate: number
  channelCount: number
  /** kbit/s, like every bitrate here. */
  bitrate: number
}

export interface VideoProfile {
  width: number
  height: number
  frameRate: number
  bitrate: number
  minBitrate?: number
  maxBitrate?: number
}

/** What a local stream hands to publishing, in kbit/s. */
export interface Bitrate {
  audio: number
  video: number
}

export interface SmallStreamConfig {
  width: number
  height: number
  bitrate: number
  framerate: number
}

export interface DeviceEntry {
  label: string
  deviceId: string
  kind: MediaDeviceKind
  groupId?: string
}

/** What every stream reads of its configuration. */
export interface StreamConfig {
  userId?: string
  streamId?: string
  mediaStream?: MediaStream
  type?: string
  info?: MediaInfo
  mixedInfo?: unknown
  screen?: boolean
  audio?: boolean
  video?: boolean
  mirror?: boolean
}

/** The argument of `createStream`. */
export interface LocalStreamConfig extends StreamConfig {
  screenAudio?: boolean
  cameraId?: string
  microphoneId?: string
  facingMode?: string
  /** Given when the page supplies the tracks itself: such a stream never switches devices. */
  audioSource?: unknown
  videoSource?: unknown
}

export interface PlayOptions {
  muted?: boolean
  objectFit?: string
  isEleLisenter?: boolean
}

export interface WaterMarkOptions {
  fontColor: string
  fontSize: string
  fontType: string
}

/** Told of a local stream's tracks, on the stream's own emitter. */
export interface TrackEvent {
  streamId: string
  track: MediaStreamTrack
}

export interface ReplaceTrackEvent extends TrackEvent {
  type: MediaKind
}

/** The client that sends a local stream: it alone knows what is published, and goes along with what the page changes. */
export interface StreamFollower {
  stateOf: (kind: MediaKind) => StreamPubState
  /** The stream has got a track of a kind that isn't sent. Rejects when others won't get it. */
  added: (kind: MediaKind) => Promise<void>
  /** The stream has lost its track of this kind. Rejects with the server's refusal. */
  removed: (kind: MediaKind) => Promise<void>
  /** Another track is in the place of the one that is sent. */
  replaced: (kind: MediaKind) => void
  muted: (kind: MediaKind) => void
  closed: () => void
}
