import { getSpeakers } from '../browser/devices'
import { type Deferred, deferred } from '../deferred'
import { errorText, RTC_ERROR_CODES, type RtcError } from '../errors'
import { BURIED_EVENT_CODES } from '../log/eventCodes'
import type { Logger } from '../log/Logger'
import { AudioPlayer } from '../players/AudioPlayer'
import { VideoPlayer } from '../players/VideoPlayer'
import { isVirtualBackground, type VirtualBackground } from '../players/virtualBackground'
import {
  SCREEN_STREAM,
  VideoSource,
  type MediaKind,
  type PlayOptions,
  type StreamConfig,
  type WaterMarkOptions,
} from '../types/media'
import { StreamMedia } from './StreamMedia'
import { WaterMark } from './WaterMark'

const { INVALID_PARAMETER } = RTC_ERROR_CODES

/** What local and remote streams have in common: how they get into the page, and how they are muted. */
export class RtcStream extends StreamMedia {
  isPlaying = false
  objectFit = 'cover'
  /** Of the sound's element. */
  muted = false
  mirror: boolean
  audioVolume = 1
  audioOutputDeviceId = ''
  audioOutputGroupId = ''
  backgroundColor = '#000000'
  isEleLisenter = true
  /** The player box. */
  div?: HTMLElement
  /** Since the last connection that came about. */
  pcFailedCount = 0

  isAlphaChannels = false
  virtualBackground?: VirtualBackground
  virtualBackgroundMix = false
  /** While there is one, players show a marked copy. */
  waterMarkImage?: CanvasImageSource
  waterMarkoptions?: WaterMarkOptions
  private waterMark?: WaterMark

  protected audioPlayer?: AudioPlayer
  protected videoPlayer?: VideoPlayer
  /** What `play` waits for when the picture was there before the sound. */
  protected awaitedSound?: Deferred<void>

  constructor(streamConfig: StreamConfig, logger: Logger) {
    super(streamConfig, logger)
    this.mirror = streamConfig.mirror ?? false
    this.setAudioOutput('default')
  }

  setPlayBackground(color: string) {
    this.backgroundColor = color
  }

  /**
   * Plays into an element of the page, or into the one with this id. Rejects with PLAY_NOT_ALLOWED when the browser
   * wants a gesture first; `resume` after one goes on.
   */
  async play(target: HTMLElement | string, options: PlayOptions = {}): Promise<void> {
    if (this.isPlaying) {
      this.logger.warn('duplicated play() call observed, please stop() firstly')
      return
    }
    this.div = this.findBox(target)
    this.isPlaying = true
    this.logger.info(`stream start to play with options: ${JSON.stringify(options)}`)
    if (!this.isRemote) this.muted = true
    else if (this.info?.video?.source === VideoSource.ScreenShare) this.objectFit = 'contain'
    this.muted = options.muted ?? this.muted
    this.objectFit = options.objectFit ?? this.objectFit
    this.isEleLisenter = options.isEleLisenter ?? this.isEleLisenter

    const hasAudio = this.hasAudio()
    const hasVideo = this.hasVideo()
    if (hasVideo) this.bury('PLAY', 'video')
    if (hasAudio) this.bury('PLAY', 'audio')
    if (hasVideo && hasAudio) this.startQuietly('video')
    else if (hasVideo) await this.playVideo()
    if (!hasAudio) return
    if (this.getAudioTrack() || !this.isSoundComing()) return this.playAudio()
    this.awaitedSound = deferred()
    await this.awaitedSound.promise
  }

  /** Asked for, but not there yet. */
  protected isSoundComing() {
    return false
  }

  private findBox(target: HTMLElement | string): HTMLElement {
    const id = `player_${this.userId}`
    const existing = document.getElementById(id)
    if (existing) return existing
    const container = typeof target === 'string' ? document.getElementById(target) : target
    if (!container) throw this.refuse(INVALID_PARAMETER, 'there is no such element to play in')
    const box = document.createElement('div')
    box.id = id
    box.style.cssText = `width: 100%; height: 100%; position: relative; background-color:${this.backgroundColor}; overflow: hidden;`
    container.append(box)
    return box
  }

  stop() {
    this.logger.info(`is playing:${this.isPlaying}`)
    if (!this.isPlaying) return
    this.logger.info('Stop playing audio and video')
    if (this.audioPlayer) this.bury('STOP', 'audio')
    if (this.videoPlayer) this.bury('STOP', 'video')
    this.isPlaying = false
    this.stopAudio()
    this.stopVideo()
    // another stream of the same user may play there by now
    if (!this.div?.querySelector('audio, video')) this.div?.remove()
  }

  async resume(): Promise<void> {
    this.logger.info(`is playing:${this.isPlaying}`)
    if (!this.isPlaying) return
    this.logger.info('stream - resume')
    for (const [kind, player] of [
      ['audio', this.audioPlayer],
      ['video', this.videoPlayer],
    ] as const) {
      if (!player) continue
      this.bury('RESUME', kind)
      player.resume().catch((error: unknown) => this.logger.warn(`<${kind}> resume error:`, errorText(error)))
    }
  }

  /** Ends the tracks too: the stream has no media from here on. */
  close() {
    this.stop()
    this.closeWaterMark()
    for (const track of this.mediaStream?.getTracks() ?? []) track.stop()
    this.mediaStream = undefined
  }

  async playAudio(): Promise<void> {
    const track = this.getAudioTrack()
    if (this.audioPlayer || !track || !this.div) return
    this.logger.info('stream - create AudioPlayer and play')
    this.audioPlayer = new AudioPlayer({
      stream: this,
      track,
      div: this.div,
      muted: this.muted,
      volume: this.audioVolume,
      deviceId: this.audioOutputDeviceId,
    })
    await this.start('audio', this.audioPlayer)
  }

  async playVideo(): Promise<void> {
    const track = this.getVideoTrack()
    if (this.videoPlayer || !track || !this.div) return
    this.logger.info('stream - create VideoPlayer and play')
    this.videoPlayer = new VideoPlayer({
      stream: this,
      track,
      div: this.div,
      muted: this.muted,
      objectFit: this.objectFit,
      mirror: this.mirror,
      isAlphaChannels: this.isAlphaChannels,
      virtualBackground: this.virtualBackground,
      virtualBackgroundMix: this.virtualBackgroundMix,
      isEleLisenter: this.isEleLisenter,
    })
    if (!this.isEnabled('video')) this.videoPlayer.mute()
    this.mark(track)
    await this.start('video', this.videoPlayer)
  }

  private async start(kind: MediaKind, player: AudioPlayer | VideoPlayer): Promise<void> {
    player.emitter.on('player-state-changed', ({ state, reason, type }) => {
      const event = { type: kind, state, reason }
      this.emitter.emit('player-state-changed', event)
      if (type === 'track') this.emitter.emit('track-state-changed', event)
    })
    try {
      await player.play()
    } catch (error) {
      this.logger.warn(`<${kind}> play() error:`, errorText(error))
      if (!(error instanceof DOMException) || error.name !== 'NotAllowedError') return
      const code = RTC_ERROR_CODES.PLAY_NOT_ALLOWED
      this.logger.buriedLog({ c: BURIED_EVENT_CODES.ON_STREAM_ERROR, v: `code:${code}` })
      throw this.fail(code, error.message)
    }
  }

  /** For players that nobody waits for; a refusal comes as the "error" event. */
  private startQuietly(kind: MediaKind) {
    const playing = kind === 'audio' ? this.playAudio() : this.playVideo()
    playing.catch(() => {})
    if (kind === 'audio') this.awaitedSound?.resolve(playing)
  }

  stopAudio() {
    this.awaitedSound?.resolve()
    if (!this.audioPlayer) return
    this.logger.info('stream - stop AudioPlayer')
    this.audioPlayer.stop()
    this.audioPlayer = undefined
  }

  stopVideo() {
    if (!this.videoPlayer) return
    this.logger.info('stream - stop VideoPlayer')
    this.videoPlayer.stop()
    this.videoPlayer = undefined
  }

  /**
   * The one way for a track into a stream: it takes the place of the one of its kind, which isn't stopped, and is muted,
   * played and marked as that one was.
   */
  take(kind: MediaKind, track: MediaStreamTrack) {
    // first of all: nobody hears or sees a moment of what is muted
    track.enabled = this.isEnabled(kind)
    this.mediaStream ??= new MediaStream()
    for (const other of this.tracksOf(kind)) if (other !== track) this.mediaStream.removeTrack(other)
    this.mediaStream.addTrack(track)
    if (!this.isPlaying) return
    if (kind === 'audio' && this.audioPlayer) this.audioPlayer.setAudioTrack(track)
    else if (kind === 'video' && this.videoPlayer) {
      this.videoPlayer.setVideoTrack(track)
      this.mark(track)
    } else this.startQuietly(kind)
  }

  muteAudio() {
    return this.setEnabled('audio', false)
  }

  muteVideo() {
    return this.setEnabled('video', false)
  }

  unmuteAudio() {
    return this.setEnabled('audio', true)
  }

  unmuteVideo() {
    return this.setEnabled('video', true)
  }

  /** Answers whether there was a track to change; one that comes later is muted as it arrives. */
  protected setEnabled(kind: MediaKind, enabled: boolean): boolean {
    if (this.isEnabled(kind) === enabled) return false
    const action = enabled ? 'unmute' : 'mute'
    this.logger.info(`${action} ${kind}`)
    this.bury(enabled ? 'UNMUTE' : 'MUTE', kind)
    if (kind === 'video') this.videoPlayer?.[action]()
    return this.doEnableTrack(kind, enabled)
  }

  setAudioOutput(deviceId: string) {
    this.audioOutputDeviceId = deviceId
    this.logger.info('setAudioOutput deviceId', this.userId, deviceId)
    this.logger.buriedLog({ c: BURIED_EVENT_CODES.SET_AUDIO_OUTPUT, v: `deviceId:${deviceId},uid:${this.userId}` })
    this.audioPlayer?.setSinkId(deviceId)
    void this.findOutputGroup()
  }

  private async findOutputGroup() {
    try {
      const speakers = await getSpeakers(this.logger)
      const speaker = speakers.find(({ deviceId }) => deviceId === this.audioOutputDeviceId)
      if (speaker) this.audioOutputGroupId = speaker.groupId ?? ''
    } catch {
      // plain http pages have no devices; streams play all the same
    }
  }

  getInuseSpeaker() {
    const { audioOutputDeviceId: deviceId, audioOutputGroupId: groupId } = this
    this.logger.buriedLog({ c: BURIED_EVENT_CODES.GET_DEVICES_INFO_IN_USE, v: `speaker:${deviceId}` })
    return { speaker: { deviceId, groupId } }
  }

  /** 0 to 1. */
  setAudioVolume(volume: number) {
    if (!(volume >= 0 && volume <= 1)) throw this.refuse(INVALID_PARAMETER, `the volume ${volume} is not from 0 to 1`)
    this.audioVolume = volume
    this.logger.info(`setAudioVolume to ${volume}`)
    const side = this.isRemote ? 'REMOTE' : 'LOCAL'
    const code = BURIED_EVENT_CODES[`SET_${side}_AUDIO_VOLUME${this.screenSuffix()}`]
    this.logger.buriedLog({ c: code, v: `volume:${volume}` })
    this.audioPlayer?.setVolume(volume)
  }

  /** 0 to 1; only a stream that plays has a level. */
  getAudioLevel(): number {
    return this.audioPlayer?.getAudioLevel() ?? 0
  }

  getAudioElement() {
    return this.audioPlayer?.getAudioElement()
  }

  getVideoElement() {
    return this.videoPlayer?.getVideoElement()
  }

  /** The picture of this moment as a PNG data URL. */
  getVideoFrame(): string | undefined {
    const side = this.isRemote ? 'REMOTE' : 'LCOAL'
    this.logger.buriedLog({ c: BURIED_EVENT_CODES[`GET_${side}_VIDEO_FRAME${this.screenSuffix()}`] })
    return this.videoPlayer?.getVideoFrame()
  }

  /** Counts the failures of the stream's connection until one comes about. Answers the error that it told. */
  updatePeerConnectionFailed(state: string): RtcError | undefined {
    if (state === 'connected') this.pcFailedCount = 0
    if (state !== 'failed') return undefined
    this.pcFailedCount += 1
    const error = this.fail(
      RTC_ERROR_CODES.RTCPEERCONNECTION_SATE_FAILED,
      JSON.stringify({ count: this.pcFailedCount }),
    )
    this.logger.warn(`updatePeerConnectionFailed,count:${this.pcFailedCount}`)
    return error
  }

  /** The frames carry the picture of a person above its mask. */
  setIsAlphaChannels(isAlphaChannels: boolean) {
    this.logger.info('set isAlphaChannels', isAlphaChannels)
    this.isAlphaChannels = isAlphaChannels
  }

  hasAlphaChannels() {
    return this.isAlphaChannels
  }

  /** Once for a stream, and for the next video player. An image lies behind the canvas unless `mix` draws it in. */
  setVirtualBackground(element: HTMLElement, mix = false): boolean {
    if (this.virtualBackground) {
      this.logger.warn('The virtual background has already been set')
      return false
    }
    if (!isVirtualBackground(element)) {
      this.logger.warn('Element must be img or video')
      return false
    }
    this.logger.info(`set virtual background,element:${element.nodeName},mix:${mix}`)
    this.virtualBackground = element
    this.virtualBackgroundMix = element instanceof HTMLVideoElement || mix
    return true
  }

  /** Fits the drawing to the box; only needed when the stream was played with `isEleLisenter` false. */
  resize(): false | void {
    if (!this.isAlphaChannels) {
      this.logger.warn('Please start the stream containing alpha channel first')
      return false
    }
    if (!this.videoPlayer) {
      this.logger.warn('Please play video first')
      return false
    }
    this.videoPlayer.resize()
  }

  /** The stream's picture with this one laid over it. */
  async getWaterStreamStream(image: CanvasImageSource): Promise<MediaStream> {
    const track = this.getVideoTrack()
    if (!track) throw new Error('There is no video to mark')
    return this.markedPicture(track, image)
  }

  private markedPicture(track: MediaStreamTrack, image: CanvasImageSource): MediaStream {
    if (this.waterMark) this.waterMark.setTrack(track)
    else this.waterMark = new WaterMark(track, image)
    return this.waterMark.stream
  }

  /** Lets the player show the marked copy, when there shall be one. */
  private mark(track: MediaStreamTrack) {
    if (this.waterMarkImage) this.videoPlayer?.show(this.markedPicture(track, this.waterMarkImage))
  }

  /** For remote screens only. Rejects with a plain text. */
  async startWaterMark(options: WaterMarkOptions, image: CanvasImageSource): Promise<void> {
    this.logger.info(`${this.userId} startWaterMark`, JSON.stringify(options))
    if (this.waterMarkImage) return Promise.reject('waterMark is starting')
    if (!this.isRemote || this.type !== SCREEN_STREAM)
      return Promise.reject('waterMark is only support remoteStream and screenShare')
    this.waterMarkoptions = options
    this.waterMarkImage = image
    const track = this.getVideoTrack()
    if (track) this.mark(track)
  }

  closeWaterMark() {
    this.waterMarkImage = undefined
    this.waterMarkoptions = undefined
    if (!this.waterMark) return
    this.logger.info(`${this.userId} closeWaterMark`)
    this.waterMark.stop()
    this.waterMark = undefined
    const track = this.getVideoTrack()
    if (track) this.videoPlayer?.show(new MediaStream([track]))
  }
}
