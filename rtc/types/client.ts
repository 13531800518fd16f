/** What a page gives to a client and hears from it. */
import type { RtcError } from '../errors'
import type { SignFunction } from '../server/signing'
import type { ChannelState } from '../signalling/JsonRpcClient'
import type { DropCause } from '../signalling/records'
import type { LocalStream } from '../streams/LocalStream'
import type { RemoteStream } from '../streams/RemoteStream'
import type { MediaKind } from './media'
import type { ParticipantInfo } from './protocol'

export type Role = 'anchor' | 'audience'

export interface RtcClientConfig {
  /** A signalling socket's address, or the address or bare host of a server that knows it; `join` refuses without. */
  wsUrl?: string
  /** Tried in turn when an address doesn't answer. */
  backupWsUrlList?: string[]
  userId: string
  userName?: string
  /** "live" makes roles count. */
  mode?: string
  sdkAppId: string
  userSig?: string
  /** Takes the place of the signature: its pairs go into requests and the socket's address. It has 10 s to answer. */
  onCustomSignParam?: SignFunction
  extendInfo?: { location?: string; [name: string]: unknown }
  /** False reaches bare hosts without TLS. */
  ssl?: boolean
  iceType?: 'auto' | 'tcp' | 'udp'
}

export interface JoinOptions {
  /** Letters, digits, "_" and "-". */
  roomId: string
  role?: Role
  privateKey?: string
  /** Told to the others in the room. */
  extra?: unknown
}

export enum ClientState {
  New = 'New',
  Joining = 'Joining',
  Joined = 'Joined',
  Leaving = 'Leaving',
  Leaved = 'Leaved',
}

export interface RemoteMutedState {
  hasAudio: boolean
  hasVideo: boolean
  audioMuted: boolean
  videoMuted: boolean
  hasSmall: boolean
  hasMiddle: boolean
}

/** 0 not measured, 1 best to 5 worst, 6 without a connection to the signalling server. */
export interface NetworkQualityReport {
  uplinkNetworkQuality: number
  downlinkNetworkQuality: number
  downlinkNetworkQualityList: { userId: string; downlinkNetworkQuality: number }[]
}

export interface VolumeEntry {
  userId: string
  /** 0 to 100. */
  audioVolume: number
  stream: LocalStream | RemoteStream
}

interface DeviceChange {
  deviceId: string
  state: 'ADD' | 'REMOVE'
}

/** `userId` is that of a stream: "share_" stands before it when it's a screen. */
type OfUser = [event: { userId: string }]
type OfStream = [event: { stream: RemoteStream }]

export interface ClientEvents {
  members: [participants: ParticipantInfo[]]
  'peer-join': [participant: ParticipantInfo]
  'peer-leave': OfUser
  'stream-added': OfStream
  'stream-updated': OfStream
  'stream-removed': OfStream
  'stream-subscribed': OfStream
  'mute-audio': OfUser
  'unmute-audio': OfUser
  'mute-video': OfUser
  'unmute-video': OfUser
  'client-banned': [event: { cause: DropCause }]
  'connection-state-changed': [event: { state: ChannelState; prevState: ChannelState }]
  'network-quality': [report: NetworkQualityReport]
  'audio-volume': [event: { result: VolumeEntry[] }]
  'mic-volume': [event: { volumes: number }]
  'recording-device-changed': [event: DeviceChange]
  'camera-changed': [event: DeviceChange]
  'playback-device-changed': [event: DeviceChange]
  'auto-switch-device': [event: { type: MediaKind; deviceId?: string }]
  'page-visibility-state': [event: { state: 'visible' | 'hidden' }]
  error: [error: RtcError]
}
