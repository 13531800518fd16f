import { getDevices } from '../browser/devices'
import { Emitter } from '../Emitter'
import { Ending } from '../Ending'
import { errorText } from '../errors'
import { BURIED_EVENT_CODES } from '../log/eventCodes'
import type { Logger, RtcAppConfig } from '../log/Logger'
import { RtcServerApi } from '../server/RtcServerApi'
import type { SignalRoom } from '../signalling/SignalRoom'
import type { LocalStream } from '../streams/LocalStream'
import type { RemoteStream, SubscribeOptions } from '../streams/RemoteStream'
import {
  type ClientEvents,
  ClientState,
  type JoinOptions,
  type RemoteMutedState,
  type Role,
  type RtcClientConfig,
} from '../types/client'
import { type DeviceEntry, SHARE_PREFIX, type SmallStreamConfig, type WaterMarkOptions } from '../types/media'
import type { AppConfigAnswer } from '../types/protocol'
import { isJoinRoomSupported, join } from './joining'
import { leave } from './leaving'
import { networkLevel } from './measure'
import { publish, unpublish, updateSimulcast } from './publishing'
import { switchRole } from './role'
import { introduce, writeLog } from './sharedLog'
import type { Publication, Subscription } from './shared'
import {
  getLocalAudioStats,
  getLocalVideoStats,
  getRemoteAudioStats,
  getRemoteTransportStats,
  getRemoteVideoStats,
  getTransportStats,
} from './statistics'
import { setRemoteVideoStreamType, subscribe, unsubscribe } from './subscribing'
import {
  disableSmallStream,
  enableAudioVolumeEvaluation,
  enableMicVolume,
  enableSmallStream,
  setSmallStreamProfile,
} from './volume'
import { closeWaterMark, startWaterMark } from './waterMark'

const UNKNOWN_STATE: RemoteMutedState = {
  hasAudio: false,
  hasVideo: false,
  audioMuted: true,
  videoMuted: true,
  hasSmall: false,
  hasMiddle: false,
}

/**
 * One participant, in one room at a time. The fields are what the client's tasks share, each of which is a module beside
 * this one; a page uses the methods.
 */
export class RtcClient {
  readonly emitter: Emitter<ClientEvents>
  readonly api: RtcServerApi
  readonly ssl: boolean
  /** In the order of the next search: it goes round. */
  readonly wsUrlList: string[]

  state = ClientState.New
  role: Role = 'anchor'
  roomId?: string
  roomUniqueId?: string
  appConfig: RtcAppConfig | null = null
  /** The last server that was asked for a configuration: it takes the log, too. */
  serverUrl: string | null = null
  room?: SignalRoom
  /** Lasts from a join to the end of that stay; whatever runs for the stay ends with it. */
  stay = new Ending()

  readonly publications = new Map<string, Publication>()
  /** Publications that the server is still ending, each with its answer. */
  readonly endings = new Map<Publication, Promise<string | undefined>>()
  readonly subscriptions = new Map<string, Subscription>()
  /** Published, or on the way there: the client follows them. */
  readonly localStreams = new Set<LocalStream>()
  /** By user id, with "share_" in front for screens. */
  readonly remoteStreams = new Map<string, RemoteStream>()
  readonly mutedStates = new Map<string, RemoteMutedState>()

  devices: DeviceEntry[] = []
  /** How often the list has been read to be compared with the one before. */
  deviceComparisons = 0
  isEnableSmallStream = false
  smallStreamConfig: SmallStreamConfig = { width: 160, height: 120, bitrate: 100, framerate: 15 }
  volumeTimer?: ReturnType<typeof setInterval>
  micMeter?: { stop: () => void }
  waterMark?: { options: WaterMarkOptions; image: CanvasImageSource }

  constructor(
    readonly config: RtcClientConfig,
    readonly logger: Logger,
  ) {
    this.emitter = new Emitter(logger)
    const { wsUrl = '', backupWsUrlList = [], userId, sdkAppId, userSig, onCustomSignParam, extendInfo } = config
    this.ssl = config.ssl !== false && !wsUrl.includes('http://')
    // paths are put behind them
    const addresses = [wsUrl, ...backupWsUrlList].map((address) => address.replace(/([^/:])\/+$/, '$1'))
    this.wsUrlList = [...new Set(addresses)]
    this.api = new RtcServerApi({ sdkAppId, userId, userSig, onCustomSignParam, extendInfo, ssl: this.ssl })
    introduce(this)
    logger.info('userAgent:', navigator.userAgent)
    void this.lookForDevices()
  }

  /** What later changes are compared with. Before the page may use any device, browsers hide which there are. */
  async lookForDevices() {
    if (!this.ssl || !navigator.mediaDevices) return
    const { deviceComparisons } = this
    try {
      const devices = await getDevices(this.logger)
      // a comparison that has begun meanwhile needs the list from before
      if (this.devices.length === 0 || deviceComparisons === this.deviceComparisons) this.devices = devices
      this.logger.info('mediaDevices', JSON.stringify(this.devices, null, 4))
    } catch (error) {
      this.logger.warn('mediaDevices', errorText(error))
    }
  }

  get userId() {
    return this.config.userId
  }

  setAppConfig(data: AppConfigAnswer) {
    const { serverTs, enableLog, enableEvent } = data
    const timeDiff = serverTs ? Date.now() - serverTs : 0
    this.appConfig = { ...data, timeDiff, enableLog: enableLog !== false, enableEvent: enableEvent !== false }
    writeLog(this)
    this.logger.info('get app config', JSON.stringify(this.appConfig, null, 4))
  }

  setRoomUniqueId(roomUniqueId: string) {
    this.roomUniqueId = roomUniqueId
    this.logger.setRoomUniqueId(roomUniqueId)
  }

  on<Event extends keyof ClientEvents>(event: Event, handler: (...payload: ClientEvents[Event]) => void) {
    this.emitter.on(event, handler)
  }

  off<Event extends keyof ClientEvents>(event: Event, handler: (...payload: ClientEvents[Event]) => void) {
    const name = event === 'peer-leave' ? 'OFF_PEER_LEVAE' : `OFF_${event.toUpperCase().replace(/-/g, '_')}`
    if (name in BURIED_EVENT_CODES)
      this.logger.buriedLog({ c: BURIED_EVENT_CODES[name as keyof typeof BURIED_EVENT_CODES] })
    this.emitter.off(event, handler)
  }

  getClientState() {
    return this.state
  }

  isJoinRoomSupported() {
    return isJoinRoomSupported(this)
  }

  join(options: JoinOptions) {
    return join(this, options)
  }

  leave() {
    return leave(this)
  }

  switchRole(role: Role) {
    return switchRole(this, role)
  }

  publish(stream: LocalStream) {
    return publish(this, stream)
  }

  unpublish(stream: LocalStream) {
    return unpublish(this, stream)
  }

  updateSimulcast(stream: LocalStream, layers: { rid: string; maxWidth: number; maxHeight: number }[]) {
    return updateSimulcast(this, stream, layers)
  }

  hasPublishedStream() {
    return [...this.localStreams].some(({ published }) => published)
  }

  subscribe(stream: RemoteStream, options?: SubscribeOptions) {
    return subscribe(this, stream, options)
  }

  unsubscribe(stream: RemoteStream) {
    return unsubscribe(this, stream)
  }

  setRemoteVideoStreamType(stream: RemoteStream, status: 'big' | 'middle' | 'small') {
    return setRemoteVideoStreamType(this, stream, status)
  }

  /** Sound and picture of every other person: whether they send it, and whether it's muted. */
  getRemoteMutedState() {
    this.logger.buriedLog({ c: BURIED_EVENT_CODES.GET_REMOTE_MUTED_STATE })
    return [...this.mutedStates]
      .filter(([userId]) => !userId.includes(SHARE_PREFIX))
      .map(([userId, state]) => ({ userId, ...state }))
  }

  /** Without changes the user returns to the state of who sends nothing. */
  updateRemoteMutedState(userId: string, changes: Partial<RemoteMutedState> = UNKNOWN_STATE) {
    if (userId === this.userId || this.userId === SHARE_PREFIX + userId) return
    this.mutedStates.set(userId, { ...UNKNOWN_STATE, ...this.mutedStates.get(userId), ...changes })
  }

  /** The type of the remote stream whose sound or picture has this id. */
  getType(streamId: string) {
    return [...this.remoteStreams.values()]
      .find((stream) => [stream.audioStreamId, stream.videoStreamId].includes(streamId))
      ?.getType()
  }

  getLocalAudioStats() {
    return getLocalAudioStats(this)
  }

  getLocalVideoStats() {
    return getLocalVideoStats(this)
  }

  getRemoteAudioStats() {
    return getRemoteAudioStats(this)
  }

  getRemoteVideoStats() {
    return getRemoteVideoStats(this)
  }

  getTransportStats() {
    return getTransportStats(this)
  }

  getRemoteTransportStats() {
    return getRemoteTransportStats(this)
  }

  networkLevel(packetLossRate: number, rtt: number) {
    return networkLevel(packetLossRate, rtt)
  }

  enableAudioVolumeEvaluation(interval?: number) {
    enableAudioVolumeEvaluation(this, interval)
  }

  enableMicVolume(interval?: number, deviceId?: string) {
    return enableMicVolume(this, interval, deviceId)
  }

  enableSmallStream() {
    return enableSmallStream(this)
  }

  disableSmallStream() {
    return disableSmallStream(this)
  }

  setIsEnableSmallStream(isEnabled: boolean) {
    this.isEnableSmallStream = isEnabled
  }

  setSmallStreamProfile(profile: SmallStreamConfig) {
    setSmallStreamProfile(this, profile)
  }

  startWaterMark(options?: Partial<WaterMarkOptions>) {
    startWaterMark(this, options)
  }

  closeWaterMark() {
    closeWaterMark(this)
  }
}
