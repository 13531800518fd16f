/*
 * Plays an answer's film as a live stream. A plan is made from the answer, the service starts the
 * person and names a room, and an RTC client joins it. Once the stream is subscribed, the person
 * is told what to say, while a timer waits for picture data before the video is shown. The abort
 * signal of closing is the state shared by it all: requests hang on it, and late callbacks check
 * it before they act. Trouble ends the film with a message, or sets the phase to unreachable if
 * the room can't be had.
 */
import { encode } from 'js-base64'
import { createStore } from 'zustand/vanilla'
import { type ChatAnswerRecord, firstText, getVmsScene } from '../../conversation'
import type { VmsGoingResult, VmsStartResult } from '../../../shared/service/films'
import { parseWithoutNulls } from '../../../shared/nulls'
import type { RemoteStream, RtcClient } from '../../../rtc'
import { failureText } from '../../shell/api'
import { configuration } from '../../shell/configuration'
import { onPush } from '../../shell/host'
import { popups } from '../../shell/popups'
import { getVmsAuth, goingVms, saveVmsNext, startVms } from '../filmsApi'
import { type FilmPlan, planFilm, readStreamAddress } from './planFilm'
import { keepReplay, withReplay, writeReplay } from './replay'

const FAILED = '虚拟人开小差了，试试重新提问'
const LOOK_MS = 100

export type FilmPhase = 'loading' | 'playing' | 'unreachable'

/**
 * The person in an answer's film: enters a room of the media server with them, shows them, lets them speak. Whatever
 * waits when the film is closed does nothing more.
 */
export class LiveFilm {
  readonly phase = createStore<FilmPhase>(() => 'loading')
  private readonly closing = new AbortController()
  private client: RtcClient | undefined
  private timers = new Set<ReturnType<typeof setInterval>>()

  constructor(
    private readonly answer: ChatAnswerRecord,
    private readonly place: HTMLElement,
    private readonly onEnd: () => void,
  ) {}

  async play(): Promise<void> {
    const { signal } = this.closing
    // a person who is live can't wait until the others have finished
    signal.addEventListener(
      'abort',
      onPush('speech:stop', () => this.end()),
    )
    try {
      const plan = planFilm(withReplay(this.answer))
      if (!plan) throw new Error('The film can not be read')
      // fetched while the service prepares the person
      const library = import('../../../rtc')
      // With a scene wanted, an empty result is sent as null. Otherwise the field is left out
      // altogether.
      const scene = plan.needsScene ? { scene: (await getVmsScene(encode(plan.going.content))) || null } : {}
      // The scene request takes no signal, so a close during it is noticed only here. The throw
      // lands in fail, which stays silent once closed.
      signal.throwIfAborted()
      const [started, userSig = '', { TELVO, RTC_ERROR_CODES }] = await Promise.all([
        startVms({ ...plan.start, ...scene }, signal),
        getVmsAuth(signal),
        library,
      ])
      // The import can't be aborted. Without this check a client could be created after close had
      // already run and found none to leave.
      signal.throwIfAborted()
      const start = parseWithoutNulls(started ?? '') as VmsStartResult
      const room = readStreamAddress(start.header.stream_url)
      // Unlike the errors thrown here, this keeps the dialog open, with the phase at unreachable.
      if (!room) return this.giveUp('The service named no room')
      const { applicationId: sdkAppId, userId, ssl } = configuration.films
      this.client = TELVO.createClient({ wsUrl: room.server, mode: 'live', sdkAppId, userId, userSig, ssl })
      this.client.on('error', ({ code, message }) => {
        // of other troubles the client recovers by itself
        if (code === RTC_ERROR_CODES.SIGNAL_CHANNEL_RECONNECTION_FAILED) this.giveUp('The room was lost: ', message)
      })
      await this.enter(this.client, room.roomId, plan, start)
    } catch (error) {
      this.fail(error)
    }
  }

  /** Leaves, however far it has come. */
  close(): void {
    // Aborting comes first, so that whatever leaving sets off, such as a removed stream, finds the
    // film closed and doesn't call onEnd.
    this.closing.abort()
    for (const timer of this.timers) clearInterval(timer)
    this.leave()
  }

  private leave(): void {
    this.client?.leave().catch((error: unknown) => console.warn('leaving room failed: ', error))
  }

  /**
   * The handlers are in place before join, so a stream announced while joining isn't missed.
   */
  private async enter(client: RtcClient, roomId: string, plan: FilmPlan, start: VmsStartResult): Promise<void> {
    client.on('stream-added', ({ stream }) => {
      client
        .subscribe(stream, { audio: true, video: true })
        .catch(
          (error: unknown) => this.closing.signal.aborted || console.warn('failed to subscribe remoteStream', error),
        )
    })
    client.on('stream-subscribed', ({ stream }) => {
      this.showOnceReceived(client, stream)
      void this.letSpeak(plan, start, roomId)
    })
    client.on('stream-removed', () => this.end())
    // then no stream is told of any more
    client.on('client-banned', () => this.end())
    try {
      await client.join({ roomId, role: 'anchor' })
    } catch (error) {
      this.giveUp('Join room failed: ', error)
    }
    // closed before the room was entered
    if (this.closing.signal.aborted) this.leave()
  }

  private showOnceReceived(client: RtcClient, stream: RemoteStream): void {
    const look = async (): Promise<void> => {
      const [video] = (await client.getRemoteVideoStats().catch(() => new Map())).values()
      // A look starts every 100 ms, even if the last one hasn't answered, so several may see the
      // first bytes. Deleting the timer succeeds for just one of them, and that one plays the
      // stream. Failed statistics count as no video, and the next look tries again.
      if (!video?.bytesReceived || !this.timers.delete(timer)) return
      clearInterval(timer)
      await stream.play(this.place)
      // The state is a plain string, so it is replaced whole and not merged.
      this.phase.setState('playing', true)
    }
    const timer = setInterval(() => {
      look().catch((error: unknown) => console.warn('The film was not played', error))
    }, LOOK_MS)
    this.timers.add(timer)
  }

  /**
   * Runs only after the stream is subscribed, so that the first words aren't spoken before anybody
   * can receive them. The session from the start result ties the words to the person.
   */
  private async letSpeak(plan: FilmPlan, { header, payload }: VmsStartResult, roomId: string): Promise<void> {
    try {
      const answered = await goingVms({ ...plan.going, session: header.session }, this.closing.signal)
      if (plan.isReplay) return
      // Parsing happens inside the callback, so an unreadable result is caught by keep and only
      // costs the replay. Outside it, the error would reach fail and end a film that is already
      // playing.
      await this.keep(() => {
        const going = parseWithoutNulls(answered ?? '') as VmsGoingResult
        return JSON.stringify(writeReplay(payload, going.payload, roomId))
      })
    } catch (error) {
      this.fail(error)
    }
  }

  /** The next time it plays the same. What can't be kept doesn't end the film. */
  private async keep(write: () => string): Promise<void> {
    const { treeId, chatId, sid } = this.answer
    try {
      const vmsJson = write()
      await saveVmsNext({ chatId: firstText(treeId, chatId), sid: firstText(sid), vmsJson })
      // Comes after saving, so a record the service refused isn't used in this page either.
      keepReplay(this.answer, vmsJson)
    } catch (error) {
      console.warn('How the film was played was not stored', error)
    }
  }

  private end(): void {
    // Several events can report the end of one film. The first aborts the signal through close, so
    // onEnd is called at most once, and not at all after a close from outside.
    if (this.closing.signal.aborted) return
    this.close()
    this.onEnd()
  }

  private fail(error: unknown): void {
    if (this.closing.signal.aborted) return
    console.warn('A film failed', error)
    void popups.message.info(failureText(error, FAILED) ?? FAILED)
    this.end()
  }

  /** There is no way to the person: the dialog says so until it is closed. */
  private giveUp(reason: string, error?: unknown): void {
    if (this.closing.signal.aborted) return
    console.warn(reason, error)
    this.phase.setState('unreachable', true)
  }
}
