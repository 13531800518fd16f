/**
 * What the library and its signalling server say to each other: JSON-RPC 2.0, one text a frame, on one socket a room.
 * The local media server shares these types.
 */

export enum UserType {
  Normal,
  Shadow,
}

/** A layer as `publishControl` sends it and the server tells it; `publish` adds the number that the client knows it by. */
export interface WireLayer {
  rid: string
  maxWidth: number
  maxHeight: number
  type?: number
}

export interface WireAudio {
  source: string
  muted: boolean
  floor: boolean
}

export interface WireVideo extends WireAudio {
  simulcast?: WireLayer[]
}

export interface WireMedia {
  audio?: WireAudio
  video?: WireVideo
}

export interface ParticipantInfo {
  userId: string
  previousRoomId: string
  userData?: unknown
}

/** What a member may do in a room. */
export interface Permission {
  publish: { audio: boolean; video: boolean }
  subscribe: boolean
  control: boolean
}

export interface WireStream {
  userId: string
  streamId: string
  type: string
  info?: WireMedia
}

export interface RoomInfo {
  roomId: string
  roomUniqueId: string
  participants: ParticipantInfo[]
  streams: WireStream[]
  /** After a relogin: the server has dropped every publication and subscription. */
  sessionTimeout?: boolean
}

export interface LoginUserAgent {
  sdk: { type: string; version: string }
  device: { osName: string; osVersion: string; netType: string }
  capabilities: { isp: string; location: string; trikleIce: boolean; secure: boolean }
}

export interface LoginParams {
  appId: string
  userId: string
  type: UserType
  roomId: string
  previousRoomId: string
  permission: Permission
  userAgent: LoginUserAgent
  userData: unknown
  protocol: '1.0'
}

export interface PublishRequest {
  streamId: string
  type: string
  media: WireMedia
  sdp: string
}

export interface SubscribeRequest {
  userId: string
  subscriptionId: string
  media: {
    audio: { has: boolean; streamId?: string }
    video: { has: boolean; streamId?: string; rid?: string }
  }
  sdp: string
}

export type ControlType = 'mute' | 'unmute' | 'vmute' | 'unvmute'

/** Every request of the client: what is sent, and what is read of the answer. */
export interface SignalRequests {
  login: { params: LoginParams; result: { room: Partial<RoomInfo> & { roomId: string } } }
  logout: { params: undefined; result: unknown }
  publish: { params: PublishRequest; result: { streamId: string; sdp: string } }
  unpublish: { params: { id: string }; result: unknown }
  publishControl: { params: { type: 'simulcast'; streamId: string; simulcast: WireLayer[] }; result: unknown }
  controlCommand: {
    params: { type: ControlType; streamId: string; member: string; userData?: unknown }
    result: unknown
  }
  subscribe: { params: SubscribeRequest; result: { subscriptionId: string; sdp: string } }
  subscribeControl: { params: { subscriptionId: string; type: 'simulcast'; rid: string }; result: unknown }
  unsubscribe: { params: { id: string }; result: unknown }
  switchPermission: { params: { permission: Permission }; result: unknown }
}

export type SignalMethod = keyof SignalRequests

export interface LiveStatus {
  audio?: { muted: boolean; floor?: boolean }
  video?: { muted: boolean; floor?: boolean }
}

export type ParticipantNotification =
  | ({ type: 'join' } & ParticipantInfo)
  | { type: 'leave'; userId: string; reason?: unknown }

export type StreamNotification =
  | { type: 'add'; userId: string; streamId: string; data: { type: string; media?: { info?: WireMedia } } }
  | { type: 'remove'; userId: string; streamId: string }
  | {
      type: 'update'
      userId: string
      streamId: string
      data: { liveStatus?: LiveStatus; simulcast?: WireLayer[] }
      userData?: unknown
    }

/** What the server tells without being asked. */
export interface SignalNotifications {
  participant: ParticipantNotification
  stream: StreamNotification
  drop: { cause: string }
  permission: { userId: string } & Permission
}

/** Stands in the answer to a subscription whose frames carry the colour picture above its mask. */
export const ALPHA_MARK = 'a=telvo-alpha'

/** Data of the dispatcher's answer: where the signalling socket is. */
export interface DispatchAnswer {
  host?: string
  port?: number | string
  metadata?: {
    host?: string
    port?: number | string
    sslHost?: string
    sslPort?: number | string
    hostV6?: string
    sslHostV6?: string
  }
}

/** Data of the application's configuration. */
export interface AppConfigAnswer {
  /** The server's time in milliseconds. */
  serverTs?: number
  enableLog?: boolean
  enableEvent?: boolean
  logPeriod?: number
  eventPeriod?: number
  metricCollectPeriod?: number
}

export interface LogUploadBatch {
  type: 'normal' | 'point' | 'media'
  app?: string
  rid?: string
  ruid?: string
  uid?: string
  pf: 'web'
  list: unknown[]
}
