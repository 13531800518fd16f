import { detectBrowser } from '../browser/detectBrowser'
import { TexturesPlayer } from './TexturesPlayer'
import { TrackPlayer, type TrackPlayerOptions } from './TrackPlayer'
import type { VirtualBackground } from './virtualBackground'

interface VideoPlayerOptions extends TrackPlayerOptions {
  objectFit: string
  mirror: boolean
  /** The frames carry a mask below the picture. */
  isAlphaChannels: boolean
  virtualBackground?: VirtualBackground
  virtualBackgroundMix: boolean
  isEleLisenter: boolean
}

export class VideoPlayer extends TrackPlayer<HTMLVideoElement> {
  private readonly texturesPlayer?: TexturesPlayer

  constructor(options: VideoPlayerOptions) {
    const { div, objectFit, mirror } = options
    const element = document.createElement('video')
    element.muted = true // the sound has an element of its own
    element.style.cssText = `width: 100%; height: 100%; object-fit: ${objectFit};${mirror ? ' transform: rotateY(180deg);' : ''}`
    div.style.lineHeight = '0'
    super('video', element, options)
    if (options.isAlphaChannels) {
      Object.assign(element.style, { position: 'absolute', width: '0', height: '0', zIndex: '-1' })
      this.texturesPlayer = new TexturesPlayer({ ...options, log: this.log })
    }
  }

  async play(): Promise<void> {
    await this.element.play()
    // there it shows its first picture only after a pause, from which it goes on by itself
    if (detectBrowser().browser === 'Safari') this.element.pause()
  }

  override stop() {
    super.stop()
    this.texturesPlayer?.stop()
  }

  mute() {
    this.texturesPlayer?.mute()
  }

  unmute() {
    this.texturesPlayer?.unmute()
  }

  resize() {
    this.texturesPlayer?.resize()
  }

  setVideoTrack(track: MediaStreamTrack) {
    this.log.info('setVideoTrack', track.id)
    this.setTrack(track)
    this.texturesPlayer?.setTrack(track)
  }

  /** Shows other pictures than the track's own; states still follow the track. */
  show(pictures: MediaStream) {
    this.element.srcObject = pictures
    this.resumeQuietly()
  }

  /** The picture of this moment as a PNG data URL; a cut-out person keeps the transparency. */
  getVideoFrame(): string {
    const { element, texturesPlayer } = this
    const canvas = document.createElement('canvas')
    canvas.width = element.videoWidth
    canvas.height = texturesPlayer ? element.videoHeight / 2 : element.videoHeight
    canvas.getContext('2d')?.drawImage(texturesPlayer?.canvas ?? element, 0, 0, canvas.width, canvas.height)
    return canvas.toDataURL('image/png')
  }

  getVideoElement() {
    return this.element
  }
}
