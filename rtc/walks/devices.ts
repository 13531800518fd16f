/** Cameras, microphones and players that exist in the page's mind only. Whatever takes time takes a random one. */
import type { MediaKind } from '../types/media'

/** Milliseconds; now and then far more. */
export const takeTime = (limit: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, Math.random() * limit * (Math.random() < 0.2 ? 30 : 1)))

export class Track extends EventTarget {
  /** Told of each track that something begins to play or to send. */
  static handleUse: (track: Track) => void = () => {}

  enabled = true
  readyState: 'live' | 'ended' = 'live'
  contentHint = ''
  readonly id = ''

  constructor(
    readonly kind: MediaKind,
    readonly label: string,
    private readonly deviceId?: string,
    private readonly groupId?: string,
  ) {
    super()
  }

  getSettings = () => ({ deviceId: this.deviceId ?? 'made', groupId: this.groupId, width: 640, height: 480 })
  isOf = (deviceId: string) => this.deviceId === deviceId

  stop() {
    this.readyState = 'ended'
  }

  /** Not by the page: the device is gone, or the system has taken it. */
  end() {
    if (this.readyState === 'ended') return
    this.stop()
    this.dispatchEvent(new Event('ended'))
  }
}

export class Stream {
  constructor(private tracks: Track[] = []) {
    this.tracks = [...tracks]
  }

  private of = (kind: MediaKind) => this.tracks.filter((track) => track.kind === kind)
  getTracks = () => [...this.tracks]
  getAudioTracks = () => this.of('audio')
  getVideoTracks = () => this.of('video')

  addTrack(track: Track) {
    if (!this.tracks.includes(track)) this.tracks.push(track)
  }

  removeTrack(track: Track) {
    this.tracks = this.tracks.filter((known) => known !== track)
  }
}

type Wish = { deviceId?: { exact: string } } | boolean | undefined

export class Devices extends EventTarget {
  /** Everything that was ever captured. */
  readonly captured: Track[] = []
  /** Captures are refused now and then. */
  areFaulty = false
  private readonly known = ['microphone 1', 'microphone 2', 'camera 1', 'camera 2', 'speaker 1'].map((deviceId) => {
    const kind = { m: 'audioinput', c: 'videoinput', s: 'audiooutput' }[deviceId[0]!] as MediaDeviceKind
    return { deviceId, kind, label: deviceId, groupId: '' }
  })
  private readonly missing = new Set<string>()
  /** Not every browser tells which devices belong together. */
  private readonly groupId = Math.random() < 0.5 ? 'group' : undefined

  private present = () => this.known.filter(({ deviceId }) => !this.missing.has(deviceId))

  async enumerateDevices() {
    await takeTime(20)
    const devices = this.list()
    await takeTime(20)
    return devices
  }

  private list() {
    if (this.captured.length > 0) return this.present()
    // nobody has allowed anything yet
    const kinds = new Set(this.present().map(({ kind }) => kind))
    return [...kinds].map((kind) => ({ deviceId: '', kind, label: '', groupId: '' }))
  }

  private capture(kind: MediaKind, wish: Wish) {
    if (!wish) return []
    const input = kind === 'audio' ? 'audioinput' : 'videoinput'
    const id = typeof wish === 'object' ? wish.deviceId?.exact : undefined
    const device = this.present().find(({ deviceId, kind: is }) => is === input && (!id || deviceId === id))
    if (!device) throw new DOMException('There is no such device', 'NotFoundError')
    return [new Track(kind, device.label, device.deviceId, this.groupId)]
  }

  async getUserMedia({ audio, video }: { audio?: Wish; video?: Wish }) {
    await takeTime(300)
    if (this.areFaulty && Math.random() < 0.3) throw new DOMException('In use', 'NotReadableError')
    const tracks = [...this.capture('audio', audio), ...this.capture('video', video)]
    this.captured.push(...tracks)
    return new Stream(tracks)
  }

  async getDisplayMedia({ audio }: { audio?: Wish }) {
    await takeTime(300)
    const tracks = [new Track('video', 'screen')]
    // the user may leave the sound out
    if (audio && Math.random() < 0.7) tracks.push(new Track('audio', 'system'))
    this.captured.push(...tracks)
    return new Stream(tracks)
  }

  /** Plugs a device out or in. */
  plug(deviceId: string, isPresent: boolean) {
    if (this.missing.has(deviceId) !== isPresent) return
    if (isPresent) this.missing.delete(deviceId)
    else this.missing.add(deviceId)
    if (!isPresent)
      for (const track of this.captured) if (track.isOf(deviceId)) void takeTime(20).then(() => track.end())
    void takeTime(20).then(() => this.dispatchEvent(new Event('devicechange')))
  }

  plugAllIn() {
    for (const deviceId of this.missing) this.plug(deviceId, true)
  }
}

/** An element of the page, as far as players use one. */
class Player extends EventTarget {
  private source?: Stream
  readonly readyState = 4
  readonly isConnected = true
  readonly style = {}
  readonly append = () => {}
  readonly remove = () => {}
  readonly querySelector = () => null
  readonly setAttribute = () => {}
  readonly play = () => takeTime(50)

  get srcObject() {
    return this.source
  }

  set srcObject(source) {
    this.source = source
    for (const track of source?.getTracks() ?? []) Track.handleUse(track)
  }
}

export const page = {
  visibilityState: 'visible',
  addEventListener: () => {},
  removeEventListener: () => {},
  getElementById: () => null,
  createElement: () => new Player(),
}
