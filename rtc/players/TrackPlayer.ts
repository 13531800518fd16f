/*
 * Ties a media element to a track and turns the events of both into one playback state. The
 * handlers log what happened and go through change(), which stores the state before emitting it.
 * Element listeners last until stop(), track listeners only until the track is replaced, so each
 * set has its own AbortController. Subclasses create the element and decide how play() starts it.
 * After stop() the element's listeners aren't added again.
 */
import { Emitter } from '../Emitter'
import { errorText } from '../errors'
import type { Logger } from '../log/Logger'
import type { MediaKind } from '../types/media'

export type PlayerState = 'NONE' | 'PLAYING' | 'PAUSED' | 'STOPPED'

export interface PlayerStateEvent {
  state: PlayerState
  reason: 'playing' | 'pause' | 'ended' | 'mute' | 'unmute'
  /** Given when the track changed, not the element. */
  type?: 'track'
}

/** What a player reads of the stream that it plays. */
export interface PlayedStream {
  userId: string
  streamId?: string
  logger: Logger
}

export interface TrackPlayerOptions {
  stream: PlayedStream
  track: MediaStreamTrack
  /** The player box. */
  div: HTMLElement
  muted: boolean
}

/** How often a player goes on by itself when the browser pauses it. */
const PAUSE_RETRIES = 5

/** Plays one track in an element of the player box and tells how it goes. */
export abstract class TrackPlayer<Element extends HTMLMediaElement> {
  readonly emitter: Emitter<{ 'player-state-changed': [event: PlayerStateEvent] }>
  protected track: MediaStreamTrack
  protected readonly log: Logger
  private state: PlayerState = 'NONE'
  /**
   * Counts for the player's whole life: each retry takes one and nothing refills it. Starting from
   * 5, five pauses in a connected box are answered with a resume; the sixth leaves the element
   * paused.
   */
  private pausedRetryCount = PAUSE_RETRIES
  private readonly elementListeners = new AbortController()
  private trackListeners = new AbortController()

  protected constructor(
    private readonly kind: MediaKind,
    protected readonly element: Element,
    protected readonly options: TrackPlayerOptions,
  ) {
    const { stream, track, div } = options
    this.log = stream.logger
    this.emitter = new Emitter(this.log)
    this.track = track
    element.srcObject = new MediaStream([track])
    // Without a streamId the middle stays empty, as in audio__1700000000000.
    element.id = `${kind}_${stream.streamId ?? ''}_${Date.now()}`
    element.setAttribute('autoplay', 'autoplay')
    element.setAttribute('playsinline', 'playsinline')
    div.append(element)
    this.followElement()
    this.followTrack()
  }

  /** Resolves when the element plays; rejects with the browser's error when it refuses. */
  abstract play(): Promise<void>

  async resume(): Promise<void> {
    await this.element.play()
  }

  stop() {
    // Listeners go first: removing a playing element makes the browser pause it, and handlePause()
    // would report that and try to resume.
    this.elementListeners.abort()
    this.trackListeners.abort()
    this.element.remove()
    this.element.srcObject = null
  }

  protected setTrack(track: MediaStreamTrack) {
    // Aborted before the swap, so the old track's ending or muting can no longer change the state.
    this.trackListeners.abort()
    this.track = track
    this.followTrack()
    this.element.srcObject = new MediaStream([track])
    this.resumeQuietly()
  }

  private followElement() {
    const { signal } = this.elementListeners
    this.element.addEventListener('playing', () => this.handlePlaying(), { signal })
    this.element.addEventListener('pause', () => this.handlePause(), { signal })
    this.element.addEventListener('ended', () => this.handleEnded('player is ended'), { signal })
  }

  private followTrack() {
    // An aborted signal stays aborted and listeners added with it are ignored, so each track needs
    // a fresh controller.
    this.trackListeners = new AbortController()
    const { signal } = this.trackListeners
    this.track.addEventListener('ended', () => this.handleEnded('player track is ended', 'track'), { signal })
    this.track.addEventListener('mute', () => this.handleTrackMute(), { signal })
    this.track.addEventListener('unmute', () => this.handleTrackUnmute(), { signal })
  }

  private handlePlaying() {
    this.tell('player is starting playing')
    this.change({ state: 'PLAYING', reason: 'playing' })
  }

  private handlePause() {
    this.tell('player is paused')
    this.change({ state: 'PAUSED', reason: 'pause' })
    // With the box outside the document the pause is still reported, but no retry is used up.
    if (!this.options.div.isConnected) {
      this.log.warn(`${this.kind} container is not in DOM`)
      return
    }
    if (this.pausedRetryCount === 0) return
    this.log.info(`${this.kind} resume when ${this.kind} paused count:`, this.pausedRetryCount)
    this.pausedRetryCount -= 1
    this.resumeQuietly()
  }

  private handleEnded(what: string, type?: 'track') {
    this.tell(what)
    // Element and track can both end; the second finds STOPPED and emits nothing.
    if (this.state !== 'STOPPED') this.change({ state: 'STOPPED', reason: 'ended', type })
  }

  private handleTrackMute() {
    this.tell('track is muted')
    if (this.state !== 'PAUSED') this.change({ state: 'PAUSED', reason: 'mute', type: 'track' })
  }

  private handleTrackUnmute() {
    this.tell('track is unmuted')
    // Only PAUSED turns back to PLAYING: after STOPPED, an unmute changes nothing.
    if (this.state === 'PAUSED') this.change({ state: 'PLAYING', reason: 'unmute', type: 'track' })
  }

  private tell(what: string) {
    this.log.info(`stream ${this.options.stream.userId} - ${this.kind} ${what}`)
  }

  private change(event: PlayerStateEvent) {
    this.state = event.state
    this.emitter.emit('player-state-changed', event)
  }

  /** Nobody waits for these; a refusal ends in the next pause, or with the next gesture. */
  protected resumeQuietly() {
    // Runs a subclass's override too, so a retry in AudioPlayer also resumes its meter.
    this.resume().catch((error: unknown) => this.log.debug(`${this.kind} resume refused`, errorText(error)))
  }
}
