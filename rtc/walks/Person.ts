import { RtcClient } from '../client/RtcClient'
import { errorText } from '../errors'
import { Logger } from '../log/Logger'
import { LocalStream } from '../streams/LocalStream'
import type { RemoteStream } from '../streams/RemoteStream'
import type { MediaKind } from '../types/media'
import { page, Track } from './devices'

export const KINDS = ['audio', 'video'] as const

export const pick = <T>(list: readonly T[]): T | undefined => list[Math.floor(Math.random() * list.length)]
export const maybe = (share: number) => Math.random() < share

const place = page.createElement() as unknown as HTMLElement

/** What the page has asked of a stream last, as far as it wasn't refused. */
interface Asked {
  muted: Record<MediaKind, boolean>
  device: Partial<Record<MediaKind, string>>
}

/** Somebody's page: it uses the library as its README tells, and does so at random. */
export class Person {
  readonly client: RtcClient
  readonly camera: LocalStream
  readonly screen: LocalStream
  readonly asked = new Map<LocalStream, Asked>()
  /** Streams of others, as the client's events have told. */
  readonly others = new Map<string, RemoteStream>()
  /** Those that the page wants to receive. */
  readonly watched = new Set<RemoteStream>()
  /** Calls that haven't settled. */
  readonly calls = new Set<string>()
  /** Seen while the page was in use. */
  readonly faults: string[] = []
  readonly errors: string[] = []

  constructor(
    readonly name: string,
    private readonly log: (line: string) => void,
  ) {
    const logger = new Logger()
    logger.setLogLevel(logger.LogLevel.NONE)
    this.client = new RtcClient({ wsUrl: 'ws://made.up', userId: name, sdkAppId: 'walk', userSig: 'x' }, logger)
    this.camera = new LocalStream({ userId: name, audio: true, video: true }, logger)
    this.screen = new LocalStream({ userId: name, screen: true, video: true }, logger)
    for (const stream of this.streams) {
      this.asked.set(stream, { muted: { audio: false, video: false }, device: {} })
      stream.on('error', ({ message }) => this.tell(`stream error: ${message}`))
    }
    this.screen.on('screen-sharing-stopped', () => {
      void this.call('end the screen', () => this.client.unpublish(this.screen))
      this.screen.close()
    })
    this.client.on('stream-added', ({ stream }) => {
      this.others.set(stream.userId, stream)
      this.watch(stream)
    })
    this.client.on('stream-removed', ({ stream }) => {
      this.others.delete(stream.userId)
      this.watched.delete(stream)
    })
    this.client.on('stream-subscribed', ({ stream }) => void this.call('play', () => stream.play(place)))
    this.client.on('error', ({ message }) => this.tell(`error: ${message}`))
  }

  get streams() {
    return [this.camera, this.screen]
  }

  /** What has failed for good is told, and the page's to mend. */
  wasTold = (what: string) => this.errors.some((error) => error.includes(what))

  private tell(error: string) {
    this.errors.push(error)
    this.log(`${this.name}: ${error}`)
  }

  /** Resolves with what the call has come to; a refusal is undefined. */
  async call<Result>(what: string, act: () => Promise<Result> | Result): Promise<Result | undefined> {
    const call = `${what} ${this.calls.size}`
    this.log(`${this.name}: ${call}`)
    this.calls.add(call)
    try {
      return await act()
    } catch (error) {
      const text = errorText(error)
      this.log(`${this.name}: ${call} refused: ${text}`)
      if (text.includes('makes no sense')) this.faults.push(`${call}: ${text}`)
      return undefined
    } finally {
      this.calls.delete(call)
    }
  }

  private watch(stream: RemoteStream) {
    this.watched.add(stream)
    void this.call(`subscribe ${stream.userId}`, async () => {
      try {
        await this.client.subscribe(stream, { audio: true, video: true })
      } catch (error) {
        // one kind may have come all the same
        if (this.watched.delete(stream)) await this.client.unsubscribe(stream)
        throw error
      }
    })
  }

  private mute(stream: LocalStream, kind: MediaKind, muted: boolean) {
    void this.call(`${muted ? 'mute' : 'unmute'} ${stream.userId} ${kind}`, () => {
      const name = `${muted ? 'mute' : 'unmute'}${kind === 'audio' ? 'Audio' : 'Video'}` as const
      stream[name]()
      if (stream.mediaStream) this.asked.get(stream)!.muted[kind] = muted
    })
  }

  private change(stream: LocalStream) {
    const { userId } = stream
    const picture = stream.getVideoTrack()
    const drawn = () => new Track('video', 'drawn') as unknown as MediaStreamTrack
    if (maybe(0.4)) {
      const [kind, device] = pick([
        ['audio', 'microphone'],
        ['video', 'camera'],
      ] as const)!
      const id = `${device} ${pick([1, 2])}`
      const asked = this.asked.get(stream)!
      asked.device[kind] = id
      void this.call(`switch ${userId} to ${id}`, async () => {
        await stream.switchDevice(kind, id)
        const track = kind === 'audio' ? stream.getAudioTrack() : stream.getVideoTrack()
        if (asked.device[kind] === id && track && ![id, 'drawn'].includes(track.label))
          this.faults.push(`${userId} has ${track.label}, though ${id} was chosen last`)
      })
    } else if (!picture)
      void this.call(`add a picture to ${userId}`, () => {
        const adding = stream.addTrack(drawn())
        this.asked.get(stream)!.muted.video = false
        return adding
      })
    else if (maybe(0.5))
      void this.call(`remove the picture of ${userId}`, async () => {
        try {
          await stream.removeTrack(picture)
        } finally {
          if (stream.getVideoTrack() !== picture) picture.stop()
        }
      })
    else
      void this.call(`replace the picture of ${userId}`, () => {
        stream.replaceTrack(drawn())
        picture.stop()
      })
  }

  act() {
    const { client } = this
    const stream = maybe(0.8) ? this.camera : this.screen
    const { userId } = stream
    // devices are only followed for the others
    const isReady = stream.mediaStream?.getTracks().every(({ readyState }) => readyState === 'live')
    const other = pick([...this.others.values()])
    const actions: [weight: number, act: () => unknown][] = [
      [client.state === 'Joined' ? 0 : 6, () => this.join()],
      [1, () => this.call('leave', () => client.leave())],
      [isReady ? 1 : 6, () => this.call(`initialize ${userId}`, () => stream.initialize())],
      [isReady === false ? 0 : 4, () => this.call(`publish ${userId}`, () => client.publish(stream))],
      [2, () => this.call(`unpublish ${userId}`, () => client.unpublish(stream))],
      [4, () => this.mute(stream, pick(KINDS)!, maybe(0.5))],
      [4, () => this.change(stream)],
      [0.5, () => this.call(`close ${userId}`, () => stream.close())],
      [0.5, () => this.reload()],
      [1, () => this.call(`play ${userId}`, () => stream.play(place))],
      [0.5, () => this.call(`stop ${userId}`, () => stream.stop())],
      [other ? 1 : 0, () => this.toggle(other!)],
    ]
    let choice = Math.random() * actions.reduce((sum, [weight]) => sum + weight, 0)
    actions.find(([weight]) => (choice -= weight) < 0)![1]()
  }

  private join() {
    // those of an earlier stay ended with it
    this.others.clear()
    this.watched.clear()
    void this.call('join', () => this.client.join({ roomId: 'room' }))
  }

  /** The server hears nothing of a page that crashes or is loaded anew. */
  reload() {
    this.client.room?.close()
    void this.call('reload', () => this.client.leave())
    for (const stream of this.streams) stream.close()
  }

  private toggle(other: RemoteStream) {
    if (!this.watched.delete(other)) return this.watch(other)
    void this.call(`unsubscribe ${other.userId}`, () => this.client.unsubscribe(other))
  }
}
