import { getCameras, getDevices, getMicrophones } from '../browser/devices'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { BURIED_EVENT_CODES } from '../log/eventCodes'
import { reportError, type Logger } from '../log/Logger'
import {
  SCREEN_STREAM,
  StreamPubState,
  type AudioProfile,
  type Bitrate,
  type LocalStreamConfig,
  type MediaKind,
  type StreamFollower,
  type VideoProfile,
} from '../types/media'
import { initAvStream, initShareStream, stopTracks, type CaptureOptions } from './capture'
import { deviceBehind, deviceOf, deviceWithId, type DevicesInUse, originalOf } from './devicesInUse'
import { AUDIO_PROFILES, findProfile, SCREEN_PROFILES, VIDEO_PROFILES } from './profiles'
import { RtcStream } from './RtcStream'

/** Automatic recaptures in the life of a stream. */
const MAX_RECAPTURES = 11
const { INVALID_OPERATION, INVALID_PARAMETER, ADD_TRACK_FAILED, REMOVE_TRACK_FAILED, REPLACE_TRACK_FAILED } =
  RTC_ERROR_CODES
const NOT_INITIALIZED = 'the local stream is not initialized yet'

const supportPC = () => 'getSenders' in RTCPeerConnection.prototype
const isReplaceTrackAvailable = () => 'replaceTrack' in RTCRtpSender.prototype

interface UpdateRequest {
  audio?: boolean
  video?: boolean
  cameraId?: string
  microphoneId?: string
}

const KINDS = ['audio', 'video'] as const

/** What this page sends: camera and microphone, the screen, or tracks of its own. */
export class LocalStream extends RtcStream {
  /** From the beginning of `publish` until the stream is unpublished. */
  follower?: StreamFollower
  /** By somebody else in the room, which holds until the page mutes or unmutes. */
  override audioMuted = false
  override videoMuted = false
  readonly screen: boolean
  private audioProfile: AudioProfile = AUDIO_PROFILES.standard
  private videoProfile: VideoProfile = VIDEO_PROFILES['480p']
  private screenProfile: VideoProfile = SCREEN_PROFILES['1080p']
  private readonly bitrate: Bitrate
  private devices: DevicesInUse
  private recaptures = 0
  /** Ended, and not by the page. */
  private readonly lost = new WeakSet<MediaStreamTrack>()
  /** Size of the first picture, which later tracks should keep. */
  private videoSetting?: MediaTrackSettings
  /** Another one after each `close`, so that what the browser grants later ends at once; `last` is the latest capture. */
  private life = { last: Promise.resolve() as Promise<unknown> }

  constructor(
    private readonly config: LocalStreamConfig,
    logger: Logger,
  ) {
    super(config, logger)
    this.screen = config.screen ?? false
    const { bitrate } = this.screen ? this.screenProfile : this.videoProfile
    this.bitrate = { audio: this.audioProfile.bitrate, video: bitrate }
    this.devices = { camera: deviceWithId(config.cameraId), microphone: deviceWithId(config.microphoneId) }
  }

  setAudioProfile(profile: string | AudioProfile) {
    if (this.refusesProfile('audio')) return
    this.audioProfile = findProfile(AUDIO_PROFILES, profile, AUDIO_PROFILES.standard)
    this.bitrate.audio = this.audioProfile.bitrate
    this.tellProfile('Audio', this.audioProfile)
  }

  async setVideoProfile(profile: string | VideoProfile): Promise<void> {
    if (this.refusesProfile('video')) return
    this.videoProfile = findProfile(VIDEO_PROFILES, profile, VIDEO_PROFILES['480p'])
    this.bitrate.video = this.videoProfile.bitrate
    this.tellProfile('Video', this.videoProfile)
  }

  setScreenProfile(profile: string | VideoProfile) {
    if (this.refusesProfile('screen')) return
    this.screenProfile = findProfile(SCREEN_PROFILES, profile, SCREEN_PROFILES['1080p_2'])
    this.bitrate.video = this.screenProfile.bitrate
    this.tellProfile('Screen', this.screenProfile)
  }

  private refusesProfile(what: string): boolean {
    if (this.mediaStream) this.logger.warn(`Please set ${what} profile before initialize!`)
    return this.mediaStream !== undefined
  }

  private tellProfile(what: 'Audio' | 'Video' | 'Screen', profile: object) {
    const text = JSON.stringify(profile)
    this.logger.info(`set${what}Profile: ${text}`)
    const name = what.toUpperCase() as Uppercase<typeof what>
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`SET_${name}_PROFILE`], v: text })
  }

  /** The live record, in kbit/s. */
  getBitrate(): Bitrate {
    return this.bitrate
  }

  getVideoProfile(): VideoProfile {
    return this.screen ? this.screenProfile : this.videoProfile
  }

  /** Captures what the configuration asks for, or takes the given media. Rejects with INIT_STREAM_FAILED. */
  async initialize(customStream?: MediaStream): Promise<MediaStream> {
    const { audio, video, screenAudio } = this.config
    this.logger.info(`initialize stream audio: ${audio} video: ${video}`)
    this.requireUnpublished()
    try {
      const stream = await this.inTurn(async () => {
        const media =
          customStream ??
          (await this.capture({ audio, video, screenAudio }, this.screen ? initShareStream : initAvStream))
        if (this.follower && !customStream) stopTracks(media)
        this.requireUnpublished()
        // browsers and other streams may change the page's own
        this.adopt(customStream ? new MediaStream(customStream.getTracks()) : media)
        return media
      })
      this.logger.info(this.screen ? 'init share stream success' : 'init local stream success')
      return stream
    } catch (error) {
      const { name = '', message = '' } = error instanceof Error ? error : {}
      const code = RTC_ERROR_CODES.INIT_STREAM_FAILED
      reportError(this.logger, code, `init ${this.screen ? 'share stream' : 'localstream'} failed,${name}:${message}`)
      throw new RtcError({ code, message, name })
    } finally {
      if (!this.screen) void this.logDevices()
    }
  }

  private requireUnpublished() {
    if (this.follower)
      throw this.refuse(INVALID_OPERATION, 'the stream is published, please unpublish it before initialize()')
  }

  /** Takes the place of all media that the stream has. */
  private adopt(stream: MediaStream) {
    const tracks = stream.getTracks()
    for (const track of this.mediaStream?.getTracks() ?? []) if (!tracks.includes(track)) track.stop()
    this.mediaStream = stream
    for (const kind of KINDS) {
      const [track] = this.tracksOf(kind)
      // a page may hand over a track that it has silenced itself
      if (track?.enabled === false) this.setEnableTrackFlag(kind, false)
      if (track) this.take(kind, track)
      else if (kind === 'audio') this.stopAudio()
      else this.stopVideo()
    }
    this.updateDeviceIdInUse()
    if (!this.screen) this.videoSetting = this.getVideoTrack()?.getSettings()
  }

  /** Captures follow one another, so that the last one that was asked for holds. */
  private inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const { life } = this
    const result = life.last.then(() => {
      if (life !== this.life) throw closedMeanwhile()
      return work()
    })
    life.last = result.catch(() => {}) // its caller hears of it
    return result
  }

  /** A capture that the browser grants after the stream was closed leaves no device on. */
  private async capture(request: Partial<CaptureOptions>, start = initAvStream): Promise<MediaStream> {
    const { life } = this
    const options = {
      facingMode: this.config.facingMode,
      cameraId: this.devices.camera.deviceId,
      microphoneId: this.devices.microphone.deviceId,
      audioProfile: this.audioProfile,
      videoProfile: this.getVideoProfile(),
      ...request,
    }
    const stream = await start(options, this.logger)
    if (life === this.life) return stream
    stopTracks(stream)
    throw closedMeanwhile()
  }

  private async logDevices() {
    try {
      this.logger.info('mediaDevices', JSON.stringify(await getDevices(this.logger), null, 4))
    } catch (error) {
      this.logger.warn('mediaDevices', errorText(error))
    }
  }

  override close() {
    this.life = { last: Promise.resolve() }
    super.close()
    this.follower?.closed()
  }

  listenForScreenSharingStopped(track: MediaStreamTrack) {
    track.addEventListener('ended', this.handleScreenEnded)
  }

  private readonly handleScreenEnded = ({ target }: Event) => {
    // another screen may be shared by now
    if (target !== this.getVideoTrack()) return
    this.logger.info('screen sharing was stopped because the video track is ended')
    this.logger.buriedLog({ c: BURIED_EVENT_CODES.ON_SCREEN_SHARING_STOPPED })
    this.emitter.emit('screen-sharing-stopped')
  }

  setVideoContentHint(hint: string) {
    const track = this.getVideoTrack()
    if (!track || !('contentHint' in track)) return
    this.logger.info(`set video track contentHint to: ${hint}`)
    track.contentHint = hint
    if (track.contentHint !== hint) this.logger.warn(`Invalid video track contentHint: ${hint}`)
    this.logger.buriedLog({ c: BURIED_EVENT_CODES.SET_VIDEO_CONTENT_HINT, v: `hint${hint}` })
  }

  getAudioTracks() {
    return this.tracksOf('audio')
  }

  getVideoTracks() {
    return this.tracksOf('video')
  }

  getPubState(kind: MediaKind): StreamPubState {
    return this.follower?.stateOf(kind) ?? StreamPubState.Create
  }

  /** Published, or on the way there. */
  isSent(kind: MediaKind) {
    return this.getPubState(kind) !== StreamPubState.Create
  }

  get published() {
    return KINDS.some((kind) => this.getPubState(kind) === StreamPubState.Published)
  }

  override hasAudio() {
    return this.getAudioTrack() !== undefined
  }

  override hasVideo() {
    return this.getVideoTrack() !== undefined
  }

  override getAudioMuted() {
    return !this.hasAudio() || super.getAudioMuted()
  }

  override getVideoMuted() {
    return !this.hasVideo() || super.getVideoMuted()
  }

  protected override setEnabled(kind: MediaKind, enabled: boolean) {
    const isChanged = super.setEnabled(kind, enabled)
    this.setMutedState(kind, false)
    this.follower?.muted(kind)
    return isChanged
  }

  override take(kind: MediaKind, track: MediaStreamTrack) {
    super.take(kind, track)
    // the same listener each time: a track that comes back is followed once
    track.addEventListener('ended', this.handleTrackEnded)
    if (this.screen && kind === 'video') {
      this.listenForScreenSharingStopped(track)
      this.setVideoContentHint('detail')
    }
    this.updateDeviceIdInUse(kind)
    this.follower?.replaced(kind)
  }

  private readonly handleTrackEnded = ({ target }: Event) => {
    const track = target as MediaStreamTrack
    this.lost.add(track)
    // clients follow devices for cameras and their sound, not for the microphone beside a screen
    void this.recapture(track, !this.follower || this.screen)
  }

  /** For the client that follows the devices: it may hear too late of some. The kinds that it `switches` are left to it. */
  replaceLostDevices(switches: MediaKind[] = []) {
    const tracks = (this.mediaStream?.getTracks() ?? []).map(originalOf)
    for (const track of tracks)
      if (this.lost.has(track) && !switches.includes(track.kind as MediaKind)) void this.recapture(track, true)
  }

  /** Otherwise the page has made the track itself, or there is none. */
  hasDevice(kind: MediaKind) {
    return this.tracksOf(kind).some(deviceOf)
  }

  /** Adds a track of a kind that the stream doesn't have; published streams send it. Throws refusals at once. */
  addTrack(track: MediaStreamTrack): Promise<true> {
    const kind = track.kind as MediaKind
    if (!this.mediaStream) throw this.refuse(ADD_TRACK_FAILED, NOT_INITIALIZED)
    if (this.tracksOf(kind).length > 0)
      throw this.refuse(ADD_TRACK_FAILED, 'A Stream has at most one audio track and one video track')
    this.compareSize(track)
    if (!track.enabled) this.setEnableTrackFlag(kind, false)
    const medium = kind === 'audio' ? 'AUDIO' : 'VIDEO'
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`ADD_${medium}_TRACK${this.shareSuffix()}`] })
    this.take(kind, track)
    // before the page hears of it, which may publish the stream then
    const change = this.follower?.added(kind)
    this.emitter.emit('stream-add-track', { track, streamId: this.getId() })
    return this.followed(change, ADD_TRACK_FAILED, 'add track').catch((error: unknown) => {
      this.takeBack(track)
      throw error
    })
  }

  /** Takes the video track away. Throws refusals at once. */
  removeTrack(track: MediaStreamTrack): Promise<true> {
    if (track?.kind === 'audio') throw this.refuse(INVALID_PARAMETER, 'remove audio track is not supported')
    if (!this.mediaStream) throw new RtcError({ code: INVALID_OPERATION, message: NOT_INITIALIZED })
    if (!this.mediaStream.getTracks().includes(track))
      throw this.refuse(INVALID_PARAMETER, 'the track to be removed is not being publishing')
    if (!supportPC())
      throw new RtcError({ code: INVALID_OPERATION, message: 'removeTrack is not supported in this browser' })
    this.logger.info('remove video track from current published stream')
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`REMOVE_TRACK${this.shareSuffix()}`] })
    this.drop(track)
    const change = this.follower?.removed('video')
    this.emitter.emit('stream-remove-track', { track, streamId: this.getId() })
    return this.followed(change, REMOVE_TRACK_FAILED, 'remove track')
  }

  /** Nobody gets a track of this kind: the page has none either, unless it publishes the stream anew. */
  private takeBack(track: MediaStreamTrack) {
    const kind = track.kind as MediaKind
    const [current] = this.tracksOf(kind)
    if (!current || this.isSent(kind)) return
    this.drop(current)
    // another device has taken its place meanwhile
    if (current !== track) current.stop()
  }

  /** The track is the page's again, and goes on. */
  private drop(track: MediaStreamTrack) {
    if (!this.mediaStream?.getTracks().includes(track)) return
    this.mediaStream.removeTrack(track)
    if (track.kind === 'audio') this.stopAudio()
    else this.stopVideo()
  }

  /** Others get the change, too; without a client nobody else is concerned. */
  private async followed(change: Promise<void> | undefined, failure: number, what: string): Promise<true> {
    try {
      await change
      return true
    } catch (error) {
      throw this.refuse(failure, errorText(error) || `${what} failed`)
    }
  }

  /** Sends and plays this track in the place of the one of its kind, which isn't stopped. */
  replaceTrack(track: MediaStreamTrack) {
    if (!this.mediaStream) throw new RtcError({ code: INVALID_OPERATION, message: NOT_INITIALIZED })
    const type = track.kind as MediaKind
    if (this.follower && this.tracksOf(type).length === 0)
      throw this.refuse(REPLACE_TRACK_FAILED, `the published stream has no ${type} to replace, please use addTrack()`)
    this.compareSize(track)
    this.take(type, track)
    if (!isReplaceTrackAvailable() || !supportPC()) {
      const message = 'replaceTrack is not supported in this browser, please use switchDevice or addTrack instead'
      throw new RtcError({ code: INVALID_OPERATION, message })
    }
    const medium = type === 'audio' ? 'AUDIO' : 'VIDEO'
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`REPLACE_${medium}_TRACK${this.shareSuffix()}`] })
    this.emitter.emit('stream-replace-track', { streamId: this.getId(), type, track })
  }

  private compareSize(track: MediaStreamTrack) {
    if (track.kind !== 'video' || !this.videoSetting) return
    const [next, previous] = [track.getSettings(), this.videoSetting]
    // a track that the page makes knows its size only after the first frame
    if (!next.width || (next.width === previous.width && next.height === previous.height)) return
    this.logger.warn(
      `video resolution of the track ${next.width} x ${next.height} shall be kept the same as the previous: ${previous.width} x ${previous.height}`,
    )
  }

  /** Changes the microphone or camera. What is refused before any capture rejects with a plain text or nothing. */
  async switchDevice(kind: MediaKind, deviceId: string): Promise<void> {
    if (this.screen)
      throw new RtcError({ code: INVALID_OPERATION, message: 'switch device is not supported in screen sharing' })
    if (!deviceId || this.hasOwnSources()) return Promise.reject()
    await this.inTurn(() => this.changeDevice(kind, deviceId))
  }

  private async changeDevice(kind: MediaKind, deviceId: string): Promise<void> {
    const device = kind === 'audio' ? 'microphone' : 'camera'
    const [old] = this.tracksOf(kind)
    const isFromDevice = old !== undefined && deviceOf(old) !== undefined
    if (deviceId === this.devices[device].deviceId && (!old || isFromDevice)) {
      const refusal = 'switch device is not supported same device'
      this.logger.warn(refusal)
      return Promise.reject(refusal)
    }
    const { microphone, camera } = this.devices
    this.logger.info(
      `switchDevice ${kind} to: ${deviceId} current_microphoneId:${microphone.deviceId} current_cameraId:${camera.deviceId}`,
    )
    const previous = this.devices[device]
    this.devices = { ...this.devices, [device]: deviceWithId(deviceId) }
    if (!old) return
    // some systems don't open a second device beside the first
    if (isFromDevice) old.stop()
    const medium = kind === 'audio' ? 'AUDIO' : 'VIDEO'
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`SWITCH_DEVICE_${medium}`], v: `deviceId:${deviceId}` })
    const { life } = this
    try {
      await this.captureAgain({ [kind]: true })
    } catch (error) {
      this.logger.warn('switchDevice failed', errorText(error))
      this.devices = { ...this.devices, [device]: previous }
      if (isFromDevice && life === this.life && this.tracksOf(kind)[0] === old) await this.takeDeviceAgain(kind)
      throw this.refuse(RTC_ERROR_CODES.SWITCH_DEVICE_FAILED, 'init audio or video stream failed')
    }
  }

  private async takeDeviceAgain(kind: MediaKind) {
    try {
      await this.captureAgain({ [kind]: true })
    } catch (error) {
      const message = `the ${kind} device in use before can't be opened again, ${errorText(error)}`
      this.fail(RTC_ERROR_CODES.DEVICE_AUTO_RECOVER_FAILED, message)
    }
  }

  /** Goes on with new tracks, except where the page has removed or replaced the old one meanwhile. */
  private async captureAgain(request: UpdateRequest) {
    const before = { audio: this.getAudioTrack(), video: this.getVideoTrack() }
    const stream = await this.capture(request)
    for (const track of stream.getTracks()) {
      const kind = track.kind as MediaKind
      const old = before[kind]
      if (this.tracksOf(kind)[0] !== old) {
        track.stop()
        continue
      }
      old?.stop()
      this.take(kind, track)
      this.emitter.emit('stream-switch-device', { streamId: this.getId(), type: kind, track })
    }
  }

  /** Captures again; without an id from the device that the browser prefers. What plays and is sent goes on with it. */
  async updateStream({ audio, video, cameraId = '', microphoneId = '' }: UpdateRequest): Promise<void> {
    if (!this.mediaStream || this.screen || this.hasOwnSources()) return Promise.reject()
    const before = { audio: this.getAudioTrack(), video: this.getVideoTrack() }
    // what the page has removed or chosen until then stays so
    const isLeft = (kind: MediaKind) => this.tracksOf(kind)[0] === before[kind]
    await this.inTurn(async () => {
      const request = { audio: audio && isLeft('audio'), video: video && isLeft('video'), cameraId, microphoneId }
      if (request.audio || request.video) await this.recover(request)
    })
  }

  private async recover(request: UpdateRequest) {
    try {
      await this.captureAgain(request)
    } catch (error) {
      const { name, message } = error instanceof Error ? error : { name: '', message: errorText(error) }
      this.logger.warn(name === 'NotReadableError' ? 'getUserMedia NotReadableError observed' : name, message)
      throw this.fail(RTC_ERROR_CODES.DEVICE_AUTO_RECOVER_FAILED, `${name} ${message}`)
    }
  }

  private hasOwnSources() {
    return Boolean(this.config.audioSource || this.config.videoSource)
  }

  /**
   * A track may end though its device is still there: then it is captured again. When it's gone, a client chooses another
   * one for what it sends; otherwise `takesAnother` lets the browser choose.
   */
  private async recapture(ended: MediaStreamTrack, takesAnother: boolean): Promise<void> {
    const kind = ended.kind as MediaKind
    this.logger.info(`${kind} track has ended`, this.recaptures)
    try {
      await this.inTurn(async () => {
        const device = deviceOf(ended)
        if (!device || this.recaptures >= MAX_RECAPTURES) return
        const list = kind === 'audio' ? getMicrophones : getCameras
        const present = await list(this.logger)
        // read behind the wait: the page may have closed the stream or taken another track during it
        const [current] = this.tracksOf(kind)
        if (!current || originalOf(current) !== ended) return
        const isThere = present.some(({ deviceId }) => deviceId === device.deviceId)
        if (!isThere && !(takesAnother && present.length > 0)) return
        this.logger.info(`stat-local-${kind}-ended`)
        this.recaptures += 1
        const deviceId = isThere ? device.deviceId : ''
        await this.recover({ [kind]: true, [kind === 'audio' ? 'microphoneId' : 'cameraId']: deviceId })
      })
    } catch (error) {
      // the "error" event has told it
      this.logger.warn(`stat-local-${kind}-ended`, errorText(error))
    }
  }

  updateDeviceIdInUse(kind?: MediaKind) {
    const { camera, microphone } = this.devices
    this.devices = {
      microphone: kind === 'video' ? microphone : deviceBehind(this.tracksOf('audio'), microphone),
      camera: kind === 'audio' || this.screen ? camera : deviceBehind(this.tracksOf('video'), camera),
    }
    this.logger.info('update device in use', JSON.stringify(this.devices))
  }

  getDevicesInfoInUse(): DevicesInUse {
    const { microphone, camera } = this.devices
    const v = `microphone:${microphone.deviceId},camera:${camera.deviceId}`
    this.logger.buriedLog({ c: BURIED_EVENT_CODES.GET_DEVICES_INFO_IN_USE, v })
    return { microphone: { ...microphone }, camera: { ...camera } }
  }

  private shareSuffix() {
    return this.type === SCREEN_STREAM ? '_SCREEN' : ''
  }
}

const closedMeanwhile = () => new DOMException('The stream was closed', 'AbortError')
