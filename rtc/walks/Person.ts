/*
 * Plays one participant who drives the client library with randomly drawn calls and notes whatever
 * contradicts what the page asked for. `act` draws one weighted action, and `call` runs it, logs
 * it and keeps a refusal from spreading. Client events keep `others` and `watched` up to date,
 * while `asked` holds the page's last wishes for its own streams; `judgeUse` and the checks after
 * a call compare these with the tracks that are really there. Contradictions end in `faults`,
 * errors that the library reports by event in `errors`. Listeners may call `act` again in the
 * middle of an event, so state has to be right before an event can fire.
 */
import { RtcClient } from '../client/RtcClient'
import { errorText } from '../errors'
import { Logger } from '../log/Logger'
import { LocalStream } from '../streams/LocalStream'
import type { SignFunction } from '../server/signing'
import type { RemoteStream } from '../streams/RemoteStream'
import type { RtcStream } from '../streams/RtcStream'
import type { MediaKind } from '../types/media'
import { page, Stream, Track } from './devices'

export const KINDS = ['audio', 'video'] as const

/**
 * Undefined for an empty list, so callers add `!` only where the list can't be empty. With two
 * entries a draw of 0.7 gives floor(1.4), the second one.
 */
export const pick = <T>(list: readonly T[]): T | undefined => list[Math.floor(Math.random() * list.length)]
export const maybe = (share: number) => Math.random() < share

export const asTrack = (track: unknown) => track as Track | undefined
export const trackOf = (stream: RtcStream, kind: MediaKind) =>
  asTrack(kind === 'audio' ? stream.getAudioTrack() : stream.getVideoTrack())

/**
 * The label `drawn` matters: `change` accepts it where it would otherwise expect the name of the
 * chosen device.
 */
const drawn = (kinds: readonly MediaKind[]) =>
  new Stream(kinds.map((kind) => new Track(kind, 'drawn'))) as unknown as MediaStream

const place = page.createElement() as unknown as HTMLElement

/** Events in which a page may go on at once. */
const HURRIED = {
  client: ['stream-added', 'stream-subscribed', 'stream-removed', 'peer-leave', 'client-banned', 'error'],
  stream: ['stream-add-track', 'stream-remove-track', 'stream-switch-device'],
} as const

/** What the page has asked of a stream last, as far as it wasn't refused. */
interface Asked {
  muted: Record<MediaKind, boolean>
  /**
   * A kind is absent until the page has switched its device for the first time.
   */
  device: Partial<Record<MediaKind, string>>
  /** The picture is the page's own. */
  isDrawn: boolean
}

/** What the page wants of somebody else's stream. */
interface Watched {
  kinds: Set<MediaKind>
  isSmall: boolean
  /** Silenced or hidden on this page alone. */
  muted: Set<MediaKind>
}

/** Somebody's page: it uses the library as its README tells, and does so at random. */
export class Person {
  readonly client: RtcClient
  readonly camera: LocalStream
  /** Some send their sound apart from their picture. */
  readonly microphone?: LocalStream
  /** Some send a second sound and picture, in which others see them, too. */
  readonly second?: LocalStream
  readonly screen: LocalStream
  readonly asked = new Map<LocalStream, Asked>()
  /** Streams of others, as the client's events have told. */
  readonly others = new Map<string, RemoteStream>()
  /** Those that the page wants to receive. */
  readonly watched = new Map<RemoteStream, Watched>()
  /** Calls that haven't settled. */
  readonly calls = new Set<string>()
  /** Seen while the page was in use. */
  readonly faults: string[] = []
  /**
   * Reported by `error` events of the client and of the page's own streams. A call that is merely
   * refused is logged, but not kept here.
   */
  readonly errors: string[] = []
  /** Goes on in the middle of what the library does. */
  hurries = true
  /**
   * Set as soon as leaving begins, not when it is done, and cleared as soon as joining begins. A
   * stream announced in between counts as a fault.
   */
  private hasLeft = false

  constructor(
    readonly name: string,
    private readonly log: (line: string) => void,
    /** The page's own way to its signature. */
    sign: SignFunction,
  ) {
    const logger = new Logger()
    logger.setLogLevel(logger.LogLevel.NONE)
    // it belongs to the page, and lasts as long
    logger.disableUploadLog()
    const signature = maybe(0.5) ? { userSig: 'x' } : { onCustomSignParam: sign }
    // some ask a server where the socket is
    const wsUrl = maybe(0.5) ? 'ws://made.up' : 'made.up'
    this.client = new RtcClient({ wsUrl, userId: name, sdkAppId: 'walk', mode: 'live', ...signature }, logger)
    this.client.setIsEnableSmallStream(maybe(0.5))
    // At most one of `microphone` and `second` exists: 0.3 of the pages send their sound apart,
    // 0.7 × 0.4 = 0.28 have a second stream, and the remaining 0.42 have camera and screen alone.
    const isApart = maybe(0.3)
    this.camera = new LocalStream({ userId: name, audio: !isApart, video: true }, logger)
    if (isApart) this.microphone = new LocalStream({ userId: name, audio: true }, logger)
    else if (maybe(0.4)) this.second = new LocalStream({ userId: name, audio: true, video: true }, logger)
    this.screen = new LocalStream({ userId: name, screen: true, screenAudio: maybe(0.5) }, logger)
    for (const stream of this.streams) {
      // Each own stream gets its entry here, before anything can act on it; the `!` after later
      // lookups relies on that.
      this.asked.set(stream, { muted: { audio: false, video: false }, device: {}, isDrawn: false })
      stream.on('error', ({ message }) => this.tell(`stream error: ${message}`))
      stream.on('stream-add-track', () => {
        this.asked.get(stream)!.isDrawn = true
      })
    }
    this.screen.on('screen-sharing-stopped', () => {
      // `call` runs its function at once up to the first wait, so unpublishing has begun before
      // the screen is closed below.
      void this.call('end the screen', () => this.client.unpublish(this.screen))
      this.screen.close()
    })
    this.client.on('stream-added', ({ stream }) => {
      if (this.hasLeft) this.faults.push(`${name} hears of ${stream.userId} after leaving`)
      // Known by user, so a later stream of the same person takes the place of the earlier one,
      // whereas `watched` tells the streams themselves apart.
      this.others.set(stream.userId, stream)
      this.watch(stream)
    })
    this.client.on('stream-removed', ({ stream }) => {
      this.others.delete(stream.userId)
      this.watched.delete(stream)
    })
    this.client.on('stream-subscribed', ({ stream }) => void this.call('play', () => stream.play(place)))
    this.client.on('error', ({ message }) => this.tell(`error: ${message}`))
    const hurry = () => {
      if (this.hurries && maybe(0.3)) this.act()
    }
    for (const event of HURRIED.client) this.client.on(event, hurry)
    for (const stream of this.streams) for (const event of HURRIED.stream) stream.on(event, hurry)
  }

  get streams() {
    return [this.camera, this.microphone, this.second, this.screen].filter((stream) => stream !== undefined)
  }

  /**
   * With a microphone of its own, the camera is left with `video` and the microphone with `audio`;
   * the screen keeps both. Without one, each stream may have both.
   */
  private kindsOf = (stream: LocalStream) =>
    KINDS.filter(
      (kind) => !this.microphone || stream === this.screen || (kind === 'audio') === (stream === this.microphone),
    )

  /** What has failed for good is told, and the page's to mend. */
  wasTold = (what: string) => this.errors.some((error) => error.includes(what))

  private tell(error: string) {
    this.errors.push(error)
    this.log(`${this.name}: ${error}`)
  }

  /** Resolves with what the call has come to; a refusal is undefined. */
  async call<Result>(what: string, act: () => Promise<Result> | Result): Promise<Result | undefined> {
    // The number tells how many calls were pending at the start: `join 2` began beside two others.
    const call = `${what} ${this.calls.size}`
    this.log(`${this.name}: ${call}`)
    this.calls.add(call)
    try {
      // The `await` has to stay: without it a rejection would pass by the `catch`, and the call
      // would be struck off before it had settled.
      return await act()
    } catch (error) {
      const text = errorText(error)
      this.log(`${this.name}: ${call} refused: ${text}`)
      // Refusals are part of a random walk, but one with these words counts as a fault.
      if (text.includes('makes no sense')) this.faults.push(`${call}: ${text}`)
      return undefined
    } finally {
      this.calls.delete(call)
    }
  }

  private watch(stream: RemoteStream, kinds: readonly MediaKind[] = maybe(0.7) ? KINDS : [pick(KINDS)!]) {
    const known = this.watched.get(stream)
    // The size is drawn anew only when the picture is part of the wish; adding sound to a small
    // picture leaves it small.
    const isSmall = kinds.includes('video') ? maybe(0.3) : (known?.isSmall ?? false)
    // Written before the subscription settles, since it holds what is wanted. Kinds add up over
    // several calls, and what was muted stays so.
    this.watched.set(stream, {
      kinds: new Set([...(known?.kinds ?? []), ...kinds]),
      isSmall,
      muted: known?.muted ?? new Set(),
    })
    void this.call(`subscribe ${stream.userId} ${kinds.join()} ${isSmall}`, async () => {
      try {
        const wish = { audio: kinds.includes('audio'), video: kinds.includes('video'), small: isSmall }
        await this.client.subscribe(stream, wish)
      } catch (error) {
        // one kind may have come all the same
        if (this.watched.delete(stream)) await this.client.unsubscribe(stream)
        // Thrown on so that `call` logs the refusal.
        throw error
      }
    })
  }

  private initialize(stream: LocalStream, media?: MediaStream) {
    void this.call(`initialize ${stream.userId}${media ? ' drawn' : ''}`, async () => {
      await stream.initialize(media)
      // Reached only when the stream has been initialized; a refusal leaves the old value.
      this.asked.get(stream)!.isDrawn = media !== undefined
    })
  }

  /** Sends a second stream beside the first, and goes on with one of them. */
  private double() {
    const { client, camera, second } = this
    // `second` is there, because `act` gives this action no weight without it.
    const streams = [camera, second!]
    void this.call('send two, and end one', async () => {
      for (const stream of streams) {
        if (!stream.mediaStream) {
          await stream.initialize()
          this.asked.get(stream)!.isDrawn = false
        }
        // A stream with a `follower` is taken as published already. If either publication fails,
        // the call ends here and neither stream is withdrawn.
        if (!stream.follower) await client.publish(stream)
      }
      await client.unpublish(pick(streams)!)
    })
  }

  private mute(stream: LocalStream, kind: MediaKind, muted: boolean) {
    void this.call(`${muted ? 'mute' : 'unmute'} ${stream.userId} ${kind}`, () => {
      const name = `${muted ? 'mute' : 'unmute'}${kind === 'audio' ? 'Audio' : 'Video'}` as const
      // Looked up before the call, so that it tells what the call found.
      const hadTrack = trackOf(stream, kind) !== undefined
      if (stream[name]() && !hadTrack)
        this.faults.push(`${name} of ${stream.userId} has changed a track that isn't there`)
      this.asked.get(stream)!.muted[kind] = muted
    })
  }

  /** Somebody hears or sees a track from here on. */
  judgeUse(track: Track) {
    const { kind } = track
    // A muted track should be disabled by the time it is used. If the page has muted the camera's
    // sound and a new, enabled microphone track of that stream begins to play, that is a fault; a
    // track that the stream doesn't hold is passed over.
    const own = this.streams.filter((stream) => this.asked.get(stream)!.muted[kind])
    const watched = [...this.watched].filter(([, { muted }]) => muted.has(kind)).map(([stream]) => stream)
    for (const stream of [...own, ...watched])
      if (track.enabled && trackOf(stream, kind) === track)
        this.faults.push(`${this.name} has muted ${stream.userId}, whose ${kind} begins aloud`)
  }

  private change(stream: LocalStream) {
    const { userId } = stream
    const picture = stream.getVideoTrack()
    // Hides the function of the same name above: this one makes a single picture track, not a
    // stream.
    const drawn = () => new Track('video', 'drawn') as unknown as MediaStreamTrack
    if (maybe(0.4)) {
      const [kind, device] = pick([
        ['audio', 'microphone'],
        ['video', 'camera'],
      ] as const)!
      const id = `${device} ${pick([1, 2])}`
      const asked = this.asked.get(stream)!
      // Noted before the switch is done, so that calls overtaking each other can be told apart. If
      // `camera 2` is chosen while the switch to `camera 1` is pending, the first call finds
      // another id here and skips its check.
      asked.device[kind] = id
      void this.call(`switch ${userId} to ${id}`, async () => {
        await stream.switchDevice(kind, id)
        if (kind === 'video') asked.isDrawn = false
        const track = trackOf(stream, kind)
        if (asked.device[kind] === id && track && ![id, 'drawn'].includes(track.label))
          this.faults.push(`${userId} has ${track.label}, though ${id} was chosen last`)
      })
    } else if (stream === this.microphone) return
    else if (!picture) void this.call(`add a picture to ${userId}`, () => stream.addTrack(drawn()))
    else if (maybe(0.5))
      void this.call(`remove the picture of ${userId}`, async () => {
        try {
          await stream.removeTrack(picture)
        } finally {
          // Runs after a refusal, too. The track is stopped only once the stream has let go of it,
          // or the stream would be left with a dead picture.
          if (stream.getVideoTrack() !== picture) picture.stop()
        }
      })
    else
      void this.call(`replace the picture of ${userId}`, () => {
        // If this throws, the old picture is neither stopped nor forgotten.
        stream.replaceTrack(drawn())
        this.asked.get(stream)!.isDrawn = true
        picture.stop()
      })
  }

  act() {
    const { client } = this
    // The camera stands in the list twice, so at least half of the draws fall on it, and three
    // quarters when there is neither a microphone nor a second stream.
    const stream = pick([this.camera, this.camera, this.microphone ?? this.second ?? this.camera, this.screen])!
    const { userId } = stream
    // Undefined without media and false once a track has ended; both raise the weight of
    // initializing from 0.5 to 12.
    const isReady = stream.mediaStream?.getTracks().every(({ readyState }) => readyState === 'live')
    const other = pick([...this.others.values()])
    const actions: [weight: number, act: () => unknown][] = [
      [client.state === 'Joined' ? 0 : 20, () => this.join()],
      [0.5, () => this.leave('leave')],
      [isReady ? 0.5 : 12, () => this.initialize(stream)],
      [4, () => this.call(`publish ${userId}`, () => client.publish(stream))],
      [2, () => this.call(`unpublish ${userId}`, () => client.unpublish(stream))],
      [4, () => this.mute(stream, pick(KINDS)!, maybe(0.5))],
      [4, () => this.change(stream)],
      [0.5, () => this.call(`close ${userId}`, () => stream.close())],
      [0.5, () => this.reload()],
      [this.second ? 3 : 0, () => this.double()],
      [1, () => this.call(`play ${userId}`, () => stream.play(place))],
      [0.5, () => this.call(`stop ${userId}`, () => stream.stop())],
      [other ? 3 : 0, () => this.toggle(other!)],
      [
        client.role === 'audience' ? 6 : 0.4,
        () => this.call('switch the role', () => client.switchRole(pick(['anchor', 'audience'] as const)!)),
      ],
      [0.3, () => this.call('hide the page', () => client.room?.exitAtOnce())],
      [0.5, () => this.initialize(stream, drawn(this.kindsOf(stream)))],
    ]
    // Weights are shares of their sum, not percentages. Each is taken off in turn until the rest
    // falls below zero: with weights 20 and 0.5 in front, a draw of 20.3 leaves 0.3, then -0.2,
    // and the second action runs. A weight of 0 can't turn the rest negative, so its action is
    // never chosen, which is what `other!` and `double` rely on.
    let choice = Math.random() * actions.reduce((sum, [weight]) => sum + weight, 0)
    actions.find(([weight]) => (choice -= weight) < 0)![1]()
  }

  private leave(why: string) {
    this.hasLeft = true
    void this.call(why, () => this.client.leave())
  }

  /** For good: what is published ends with the stay, the rest is the page's to close. */
  end() {
    // Comes first, so that events caused by leaving and closing start nothing new.
    this.hurries = false
    // Picked before leaving begins, while `follower` still tells what is published.
    const rest = this.streams.filter(({ follower }) => !follower)
    this.leave('leave for good')
    for (const stream of rest) stream.close()
  }

  private join() {
    // Cleared before the call, as streams may be announced before joining resolves.
    this.hasLeft = false
    // those of an earlier stay ended with it
    this.others.clear()
    this.watched.clear()
    void this.call('join', () => this.client.join({ roomId: 'room', role: 'anchor' }))
  }

  /** The server hears nothing of a page that crashes or is loaded anew. */
  reload() {
    // Closed ahead of `leave`, which would otherwise start with the room still open. Unlike `end`,
    // this leaves `hurries` as it is, so the page may go on and join again.
    this.client.room?.close()
    this.leave('reload')
    for (const stream of this.streams) stream.close()
  }

  private toggle(other: RemoteStream) {
    const watched = this.watched.get(other)
    if (!watched) return this.watch(other)
    const missing = KINDS.filter((kind) => !watched.kinds.has(kind))
    // With a kind missing, 0.6 of the draws add it, 0.2 adjust and 0.2 unsubscribe; with both
    // kinds there, the last two share evenly.
    if (missing.length > 0 && maybe(0.6)) return this.watch(other, missing)
    if (maybe(0.5)) return this.adjust(other, watched)
    // Forgotten at once, so `judgeUse` no longer holds the page's mutes against this stream while
    // unsubscribing is under way.
    this.watched.delete(other)
    void this.call(`unsubscribe ${other.userId}`, () => this.client.unsubscribe(other))
  }

  private adjust(other: RemoteStream, watched: Watched) {
    const { client } = this
    if (maybe(0.5)) {
      const kind = pick(KINDS)!
      const isMuted = !watched.muted.has(kind)
      const name = `${isMuted ? 'mute' : 'unmute'}${kind === 'audio' ? 'Audio' : 'Video'}` as const
      void this.call(`${name} of ${other.userId}`, () => {
        // The set below changes only if this doesn't throw, so it holds what the library has
        // accepted.
        other[name]()
        if (isMuted) watched.muted.add(kind)
        else watched.muted.delete(kind)
      })
      return
    }
    const isSmall = !watched.isSmall
    void this.call(`receive ${other.userId} ${isSmall ? 'small' : 'big'}`, async () => {
      await client.setRemoteVideoStreamType(other, isSmall ? 'small' : 'big')
      // Noted after the switch has succeeded; a refused one is thus tried in the same direction
      // next time.
      watched.isSmall = isSmall
    })
  }
}
