import { getCameras, getDevices, getMicrophones } from '../browser/devices'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { BURIED_EVENT_CODES } from '../log/eventCodes'
import { reportError, type Logger } from '../log/Logger'
import {
  ResultCode,
  SCREEN_STREAM,
  StreamPubState,
  type AudioProfile,
  type Bitrate,
  type LocalStreamConfig,
  type MediaKind,
  type VideoProfile,
} from '../types/media'
import { initAvStream, initShareStream, stopTracks, type CaptureOptions } from './capture'
import { deviceBehind, deviceWithId, type DevicesInUse } from './devicesInUse'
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

/**
 * What this page sends: camera and microphone, the screen, or tracks of its own. Once it is published, the client
 * follows its "stream-..." events.
 */
export class LocalStream extends RtcStream {
  published = false
  audioPubState = StreamPubState.Create
  videoPubState = StreamPubState.Create
  readonly screen: boolean
  private audioProfile: AudioProfile = AUDIO_PROFILES.standard
  private videoProfile: VideoProfile = VIDEO_PROFILES['480p']
  private screenProfile: VideoProfile = SCREEN_PROFILES['1080p']
  private readonly bitrate: Bitrate
  private devices: DevicesInUse
  private recaptures = 0
  /** Size of the first picture, which later tracks should keep. */
  private videoSetting?: MediaTrackSettings
  /** Changes when the stream is closed, so that a capture granted later ends at once. */
  private life = {}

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
    if (this.isSent('audio') || this.isSent('video'))
      throw this.refuse(INVALID_OPERATION, 'the stream is published, please unpublish it before initialize()')
    try {
      const stream = customStream ?? (await this.capture({ audio, video, screenAudio }))
      this.take(stream)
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

  private take(stream: MediaStream) {
    const tracks = stream.getTracks()
    for (const track of this.mediaStream?.getTracks() ?? []) if (!tracks.includes(track)) track.stop()
    this.mediaStream = stream
    for (const track of tracks) this.followTrack(track)
    this.setHasAudio(stream.getAudioTracks().length > 0)
    this.setHasVideo(stream.getVideoTracks().length > 0)
    this.setMutedState('audio', !this.hasAudioTrack)
    this.setMutedState('video', !this.hasVideoTrack)
    this.updateDeviceIdInUse()
    const picture = this.getVideoTrack()
    if (!this.screen) this.videoSetting = picture?.getSettings()
    else if (picture) {
      this.listenForScreenSharingStopped(picture)
      this.setVideoContentHint('detail')
    }
  }

  /** A capture that the browser grants after the stream was closed leaves no device on. */
  private async capture(request: Partial<CaptureOptions>): Promise<MediaStream> {
    const { life } = this
    const start = this.screen ? initShareStream : initAvStream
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
    throw new DOMException('The stream was closed', 'AbortError')
  }

  private async logDevices() {
    try {
      this.logger.info('mediaDevices', JSON.stringify(await getDevices(this.logger), null, 4))
    } catch (error) {
      this.logger.warn('mediaDevices', errorText(error))
    }
  }

  override close() {
    this.life = {}
    super.close()
    // whoever waits for the client's answer won't get it any more
    this.emitter.emit('stream-track-update-result', { code: ResultCode.Failed, message: 'The stream was closed' })
  }

  listenForScreenSharingStopped(track: MediaStreamTrack) {
    const handleEnded = () => {
      this.logger.info('screen sharing was stopped because the video track is ended')
      this.logger.buriedLog({ c: BURIED_EVENT_CODES.ON_SCREEN_SHARING_STOPPED })
      this.emitter.emit('screen-sharing-stopped')
    }
    track.addEventListener('ended', handleEnded, { once: true })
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

  setPubState(kind: MediaKind, state: StreamPubState) {
    if (kind === 'audio') this.audioPubState = state
    else this.videoPubState = state
  }

  getPubState(kind: MediaKind) {
    return kind === 'audio' ? this.audioPubState : this.videoPubState
  }

  /** Published, or on the way there. */
  isSent(kind: MediaKind) {
    return [StreamPubState.Publishing, StreamPubState.Published].includes(this.getPubState(kind))
  }

  override updateTrack(kind: MediaKind, track: MediaStreamTrack) {
    super.updateTrack(kind, track)
    this.followTrack(track)
  }

  /** The same listener each time: a track that comes back is followed once. */
  private followTrack(track: MediaStreamTrack) {
    track.addEventListener('ended', this.handleTrackEnded)
  }

  private readonly handleTrackEnded = ({ target }: Event) => {
    const track = target as MediaStreamTrack
    if (this.mediaStream?.getTracks().includes(track)) void this.recapture(track.kind as MediaKind)
  }

  /** Adds a track of a kind that the stream doesn't have; published streams send it. Throws refusals at once. */
  addTrack(track: MediaStreamTrack): Promise<true> {
    const kind = track.kind as MediaKind
    if (!this.mediaStream) throw this.refuse(ADD_TRACK_FAILED, NOT_INITIALIZED)
    if (this.tracksOf(kind).length > 0)
      throw this.refuse(ADD_TRACK_FAILED, 'A Stream has at most one audio track and one video track')
    this.compareSize(track)
    this.useDeviceOf(track)
    this.setEnableTrackFlag(kind, track.enabled)
    this.setMutedState(kind, false)
    const medium = kind === 'audio' ? 'AUDIO' : 'VIDEO'
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`ADD_${medium}_TRACK${this.shareSuffix()}`] })
    if (this.published) return this.askClient('stream-add-track', track, ADD_TRACK_FAILED, 'add track')
    this.put(track)
    return Promise.resolve(true)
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
    if (this.published) return this.askClient('stream-remove-track', track, REMOVE_TRACK_FAILED, 'remove track')
    this.mediaStream.removeTrack(track)
    this.setHasVideo(false)
    this.stopVideo()
    return Promise.resolve(true)
  }

  /** The client changes the stream and its publications, then answers. */
  private askClient(
    event: 'stream-add-track' | 'stream-remove-track',
    track: MediaStreamTrack,
    failure: number,
    what: string,
  ): Promise<true> {
    return new Promise((resolve, reject) => {
      this.emitter.once('stream-track-update-result', ({ code, message }) => {
        this.logger.info(`${what} response`, code)
        if (code === ResultCode.Success) resolve(true)
        else reject(this.refuse(failure, message || `${what} failed`))
      })
      this.emitter.emit(event, { track, streamId: this.getId() })
    })
  }

  /** Sends and plays this track in the place of the one of its kind, which isn't stopped. */
  replaceTrack(track: MediaStreamTrack) {
    if (!this.mediaStream) throw new RtcError({ code: INVALID_OPERATION, message: NOT_INITIALIZED })
    const type = track.kind as MediaKind
    if (this.published && this.tracksOf(type).length === 0)
      throw this.refuse(REPLACE_TRACK_FAILED, `the published stream has no ${type} to replace, please use addTrack()`)
    this.compareSize(track)
    this.put(track)
    if (!isReplaceTrackAvailable() || !supportPC()) {
      const message = 'replaceTrack is not supported in this browser, please use switchDevice or addTrack instead'
      throw new RtcError({ code: INVALID_OPERATION, message })
    }
    const medium = type === 'audio' ? 'AUDIO' : 'VIDEO'
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`REPLACE_${medium}_TRACK${this.shareSuffix()}`] })
    this.emitter.emit('stream-replace-track', { streamId: this.getId(), type, track })
  }

  /** Changes the stream itself: its media, whether it is heard or seen, and what plays. */
  private put(track: MediaStreamTrack) {
    const kind = track.kind as MediaKind
    this.updateTrack(kind, track)
    if (kind === 'audio') {
      track.enabled = this.audioTrackEnabled
      this.setHasAudio(true)
      this.restartAudio()
    } else {
      track.enabled = this.videoTrackEnabled
      this.setHasVideo(true)
      this.restartVideo()
    }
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
    const device = kind === 'audio' ? 'microphone' : 'camera'
    if (deviceId === this.devices[device].deviceId) {
      const refusal = 'switch device is not supported same device'
      this.logger.warn(refusal)
      return Promise.reject(refusal)
    }
    const { microphone, camera } = this.devices
    this.logger.info(
      `switchDevice ${kind} to: ${deviceId} current_microphoneId:${microphone.deviceId} current_cameraId:${camera.deviceId}`,
    )
    const previous = this.devices
    this.devices = { ...previous, [device]: deviceWithId(deviceId) }
    const [old] = this.tracksOf(kind)
    if (!old) return
    // some systems don't open a second device beside the first
    old.stop()
    const medium = kind === 'audio' ? 'AUDIO' : 'VIDEO'
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`SWITCH_DEVICE_${medium}`], v: `deviceId:${deviceId}` })
    const { life } = this
    try {
      await this.takeDevice(kind)
    } catch (error) {
      this.logger.warn('switchDevice failed', errorText(error))
      this.devices = previous
      if (life === this.life) await this.takeDeviceAgain(kind)
      throw this.refuse(RTC_ERROR_CODES.SWITCH_DEVICE_FAILED, 'init audio or video stream failed')
    }
  }

  /** Captures from the device that is set for this kind, and goes on with it. */
  private async takeDevice(kind: MediaKind) {
    const track = trackOf(await this.capture({ audio: kind === 'audio', video: kind === 'video' }), kind)
    this.put(track)
    this.emitter.emit('stream-switch-device', { streamId: this.getId(), type: kind, track })
    this.updateDeviceIdInUse(kind)
  }

  private async takeDeviceAgain(kind: MediaKind) {
    try {
      await this.takeDevice(kind)
    } catch (error) {
      const message = `the ${kind} device in use before can't be opened again, ${errorText(error)}`
      this.fail(RTC_ERROR_CODES.DEVICE_AUTO_RECOVER_FAILED, message)
    }
  }

  /** Captures again; without an id from the device that the browser prefers. What plays and is sent goes on with it. */
  async updateStream({ audio, video, cameraId = '', microphoneId = '' }: UpdateRequest): Promise<void> {
    if (!this.mediaStream || this.screen || this.hasOwnSources()) return Promise.reject()
    let stream: MediaStream
    try {
      stream = await this.capture({ audio, video, cameraId, microphoneId })
    } catch (error) {
      const { name, message } = error instanceof Error ? error : { name: '', message: errorText(error) }
      this.logger.warn(name === 'NotReadableError' ? 'getUserMedia NotReadableError observed' : name, message)
      throw this.fail(RTC_ERROR_CODES.DEVICE_AUTO_RECOVER_FAILED, `${name} ${message}`)
    }
    for (const track of stream.getTracks()) this.recover(track)
  }

  private recover(track: MediaStreamTrack) {
    const kind = track.kind as MediaKind
    this.logger.info(`updateStream ${kind}`)
    this.tracksOf(kind)[0]?.stop()
    this.updateTrack(kind, track)
    if (kind === 'audio') this.setHasAudio(true)
    else this.setHasVideo(true)
    this.emitter.emit('stream-switch-device', { streamId: this.getId(), type: kind, track })
    this.updateDeviceIdInUse(kind)
    if (kind === 'audio') this.setAudioTrack(track)
    else this.setVideoTrack(track)
  }

  private hasOwnSources() {
    return Boolean(this.config.audioSource || this.config.videoSource)
  }

  /** A track may end though its device is still there: then it is captured again. */
  private async recapture(kind: MediaKind): Promise<void> {
    this.logger.info(`${kind} track has ended`, this.recaptures)
    if (this.screen || this.recaptures >= MAX_RECAPTURES) return
    try {
      const list = kind === 'audio' ? getMicrophones : getCameras
      const { deviceId } = this.devices[kind === 'audio' ? 'microphone' : 'camera']
      const present = await list(this.logger)
      if (!this.mediaStream || !deviceId || !present.some((device) => device.deviceId === deviceId)) return
      this.logger.info(`stat-local-${kind}-ended`)
      this.recaptures += 1
      await this.updateStream({ [kind]: true, [kind === 'audio' ? 'microphoneId' : 'cameraId']: deviceId })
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

  private useDeviceOf(track: MediaStreamTrack) {
    const device = track.kind === 'audio' ? 'microphone' : 'camera'
    this.devices[device] = deviceBehind([track], this.devices[device])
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

function trackOf(stream: MediaStream, kind: MediaKind): MediaStreamTrack {
  const [track] = kind === 'audio' ? stream.getAudioTracks() : stream.getVideoTracks()
  if (!track) throw new Error(`The capture has no ${kind}`)
  return track
}
