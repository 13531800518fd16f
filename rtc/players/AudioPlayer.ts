/*
 * Plays a track's sound through its own audio element, adding output device, volume and a level
 * reading to what TrackPlayer does. Starting waits until the element has data, and stopping ends
 * that wait. The meter is built when a level is first asked for and dropped on stop or track
 * change, so it reads the current track.
 */
import { SoundMeter } from '../browser/SoundMeter'
import { errorText } from '../errors'
import { TrackPlayer, type TrackPlayerOptions } from './TrackPlayer'

interface AudioPlayerOptions extends TrackPlayerOptions {
  /** The speaker. */
  deviceId: string
  /** 0 to 1. */
  volume: number
}

export class AudioPlayer extends TrackPlayer<HTMLAudioElement> {
  private outputDeviceId = ''
  private soundMeter?: SoundMeter
  private endWaiting?: () => void

  constructor(options: AudioPlayerOptions) {
    const element = document.createElement('audio')
    element.muted = options.muted
    super('audio', element, options)
    this.setVolume(options.volume)
    this.setSinkId(options.deviceId)
  }

  async play(): Promise<void> {
    await new Promise<void>((resolve) => {
      // Kept so that stop() can end a wait whose canplay may never come; resolving twice does
      // nothing.
      this.endWaiting = resolve
      if (this.element.readyState >= HTMLMediaElement.HAVE_FUTURE_DATA) resolve()
      else this.element.addEventListener('canplay', () => resolve(), { once: true })
    })
    this.log.info('audio canplay')
    // After stop() srcObject is null, so a play() released from its wait ends here without
    // starting the element.
    if (this.element.srcObject) await this.element.play()
  }

  override async resume(): Promise<void> {
    this.soundMeter?.resume()
    await super.resume()
  }

  override stop() {
    super.stop()
    this.endWaiting?.()
    this.dropMeter()
  }

  setSinkId(deviceId: string) {
    if (deviceId === this.outputDeviceId) return
    this.outputDeviceId = deviceId
    this.element.setSinkId?.(deviceId).catch((error: unknown) => {
      this.log.warn(`audio output ${deviceId} refused`, errorText(error))
    })
  }

  setVolume(volume: number) {
    this.log.info(`stream - audioElement setVolume to : ${volume}`)
    this.element.volume = volume
  }

  getAudioLevel(): number {
    if (!this.soundMeter) {
      this.soundMeter = new SoundMeter()
      this.soundMeter.connectToSource(this.track)
    }
    return this.soundMeter.getVolume()
  }

  getAudioElement() {
    return this.element
  }

  setAudioTrack(track: MediaStreamTrack) {
    // The old meter is bound to the old track; the next getAudioLevel() connects a new one.
    this.dropMeter()
    this.log.info('setAudioTrack', track.id)
    this.setTrack(track)
  }

  private dropMeter() {
    this.soundMeter?.stop()
    this.soundMeter = undefined
  }
}
