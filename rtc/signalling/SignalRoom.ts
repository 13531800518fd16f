import type { RtcError } from '../errors'
import type { Logger } from '../log/Logger'
import { type MediaKind, ResultCode, type ResultCallback, type SimulcastLayer } from '../types/media'
import { type LoginParams, type ParticipantInfo, type Permission, type RoomInfo, UserType } from '../types/protocol'
import type { Reply } from './answers'
import { type ChannelState, JsonRpcClient } from './JsonRpcClient'
import { emptyRecords, type Notice, type Records, takeNotification, takeSnapshot } from './records'
import type { RecoveryOffer, SignalExchange, SignalLink } from './SignalExchange'
import { type PublishParams, SignalPublication } from './SignalPublication'
import { SignalSubscription, type SubscribeParams } from './SignalSubscription'
import type { AddressOptions } from './socketAddress'
import { RoomState, roomState } from './states'
import { Wish } from './Wish'

/** Limit of the login and of the logout. */
const ANSWER_LIMIT = 10_000
/** Who is there already is told a little after the entry, when the page has had time to listen. */
const FIRST_NOTICES_DELAY = 300

/** New offers by the old ids of what the server has dropped. */
export interface RecoveryOffers {
  publications: Map<string, RecoveryOffer>
  subscriptions: Map<string, RecoveryOffer>
}

export interface RoomCallbacks {
  onNotice: (notice: Notice) => void
  /** The server has confirmed the local user's own mute. */
  onMuteLocal: (kind: MediaKind, muted: boolean, streamId: string) => void
  /** Logged in again. Asked for new offers when the server has dropped the session's connections. */
  connectionRecoveryCb: (roomUniqueId: string, isDropped: boolean) => Promise<RecoveryOffers>
  onWsStateChange: (prevState: ChannelState, state: ChannelState) => void
  onError: (error: RtcError) => void
  /** No way back into the room: every retry failed, or the server refuses to let the user in again. */
  onWsReconnectFailed: () => void
}

export interface RoomOptions extends AddressOptions {
  serverUrl: string
  /** Asked when that server stays away. */
  findServerUrl: () => Promise<string>
  /** How many servers there are to be tried for the entry. */
  serverCount: number
  login: Omit<LoginParams, 'appId' | 'userId' | 'roomId' | 'protocol' | 'previousRoomId' | 'type'>
}

export interface EnterResult {
  code: ResultCode
  message: string
  room?: { roomId: string; roomUniqueId: string; participants: ParticipantInfo[] }
}

export interface ExitResult {
  code: ResultCode
  message: string
}

const afterLimit = <Result>(result: Result) => {
  let timer: ReturnType<typeof setTimeout>
  const promise = new Promise<Result>((resolve) => {
    timer = setTimeout(() => resolve(result), ANSWER_LIMIT)
  })
  return { promise, cancel: () => clearTimeout(timer) }
}

/** The signalling side of one stay in a room, from the entry to the exit; it isn't entered twice. */
export class SignalRoom {
  private state
  private channel: JsonRpcClient
  private records: Records
  private publications = new Map<string, SignalPublication>()
  private subscriptions = new Map<string, SignalSubscription>()
  private permission: Wish<Permission>
  private logins = 0
  /** Logged in, and recovered after the last loss. */
  private isReady = false
  private finishEntry: (result: EnterResult) => void = () => {}
  /** What the client hears when the delay after the entry is over. */
  private delayed?: Notice[]
  private noticesTimer?: ReturnType<typeof setTimeout>
  private link: SignalLink

  constructor(
    private options: RoomOptions,
    private callbacks: RoomCallbacks,
    private logger: Logger,
  ) {
    const { roomId, userId, login } = options
    this.state = roomState(logger)
    this.records = emptyRecords(userId)
    this.channel = new JsonRpcClient(
      {
        ...options,
        firstAttempts: options.serverCount,
        onUnreachable: () => this.failEntry('WebSocket connect failed'),
        onConnect: () => void this.logIn(),
        onNotification: (method, params) => this.takeNotification(method, params),
        onWsStateChange: (prevState, state) => {
          if (state === 'DISCONNECTED') this.isReady = false
          callbacks.onWsStateChange(prevState, state)
        },
        onWsReconnectFailed: callbacks.onWsReconnectFailed,
        onError: callbacks.onError,
      },
      logger,
    )
    this.link = {
      roomId,
      userId,
      logger,
      isReady: () => this.isReady,
      request: (method, params) => this.channel.sendRequest(method, params),
    }
    this.permission = new Wish({
      known: login.permission,
      isReady: this.link.isReady,
      send: (permission) => this.channel.sendRequest('switchPermission', { permission }),
    })
  }

  /** Settles when the user is in the room or can't get in; `close` ends it, too. */
  enter(): Promise<EnterResult> {
    this.state.setState(RoomState.Entering)
    this.logger.info(`Enter Room ${this.options.roomId}`)
    return new Promise((resolve) => {
      this.finishEntry = resolve
      void this.channel.connect()
    })
  }

  private requestLogin() {
    const { roomId, userId, appId, login } = this.options
    return this.channel.sendRequest('login', {
      appId,
      userId,
      type: UserType.Normal,
      roomId,
      previousRoomId: '',
      permission: this.permission.wanted,
      userAgent: login.userAgent,
      userData: login.userData,
      protocol: '1.0',
    })
  }

  private async logIn() {
    if (this.state.is(RoomState.Entered)) return this.logInAgain()
    // an entry that lost its connection ends by its limit
    if (this.logins > 0 || !this.state.is(RoomState.Entering)) return
    this.logins += 1
    this.logger.info(`Login room: ${this.options.roomId}`)
    const limit = afterLimit('timeout' as const)
    const answer = async () => {
      const first = await this.requestLogin()
      return first === 'lost' && this.state.is(RoomState.Entering) ? limit.promise : first
    }
    const reply = await Promise.race([answer(), limit.promise])
    limit.cancel()
    if (reply === 'lost' || !this.state.is(RoomState.Entering)) return
    if (reply === 'timeout') {
      this.state.setState(RoomState.EnterTimeout)
      this.finishEntry({ code: ResultCode.Timeout, message: 'login timeout' })
    } else if ('error' in reply) this.failEntry(reply.error)
    else this.entered(reply.result.room)
  }

  private failEntry(message: string) {
    this.state.setState(RoomState.EnterFailed)
    this.finishEntry({ code: ResultCode.Failed, message })
  }

  private entered(room: Partial<RoomInfo> & { roomId: string }) {
    this.state.setState(RoomState.Entered)
    this.isReady = true
    const { roomId, roomUniqueId = roomId, participants = [] } = room
    const { come } = takeSnapshot(this.records, room)
    this.endLeftovers(room)
    this.finishEntry({ code: ResultCode.Success, message: '', room: { roomId, roomUniqueId, participants } })
    this.delayed = come
    this.noticesTimer = setTimeout(() => {
      const { delayed = [] } = this
      this.delayed = undefined
      this.tell(delayed.filter((notice) => this.isTrue(notice)))
    }, FIRST_NOTICES_DELAY)
  }

  /** Not overtaken by what has happened since. */
  private isTrue(notice: Notice) {
    const { users, streams } = this.records
    if (notice.type === 'join') return users.has(notice.participant.userId)
    return notice.type !== 'add' || streams.has(notice.stream.streamId)
  }

  private tell(notices: Notice[]) {
    // nothing overtakes what was there before
    if (this.delayed) this.delayed.push(...notices)
    else
      for (const notice of notices)
        try {
          this.callbacks.onNotice(notice)
        } catch (error) {
          // what can't be taken in keeps nobody else from being told
          this.logger.error(`failure while handling "${notice.type}"`, error)
        }
  }

  private takeNotification(method: string, params: unknown) {
    const notices = takeNotification(this.records, method, params)
    if (notices.some(({ type }) => type === 'drop')) {
      if (!this.state.setState(RoomState.Destroyed)) return
      this.close()
      this.delayed = undefined
    }
    this.tell(notices)
  }

  private async logInAgain() {
    this.logger.info(`Relogin room: ${this.options.roomId}`)
    const [told, login] = [this.permission.wanted, ++this.logins]
    const reply = await this.requestLogin()
    // the next connection logs in itself
    if (reply === 'lost' || !this.state.is(RoomState.Entered)) return
    if ('error' in reply) {
      this.logger.error('relogining failed', reply.error)
      this.callbacks.onWsReconnectFailed()
      return
    }
    this.permission.confirm(told)
    const { room } = reply.result
    const isDropped = room.sessionTimeout === true
    const { gone, come } = takeSnapshot(this.records, room)
    this.tell([...gone, ...come])
    this.endLeftovers(room)
    const offers = await this.callbacks.connectionRecoveryCb(room.roomUniqueId ?? room.roomId, isDropped)
    if (!this.state.is(RoomState.Entered)) return
    // offers count even if the connection was lost once more: the client goes by their ids now
    this.isReady = this.isConnected() && login === this.logins
    recoverAll(this.publications, isDropped, offers.publications)
    recoverAll(this.subscriptions, isDropped, offers.subscriptions)
    void this.permission.deliver()
  }

  /** Nobody looks after what an earlier page of the same user has published, or what was given up during a loss. */
  private endLeftovers({ streams = [] }: Partial<RoomInfo>) {
    for (const { userId, streamId } of streams)
      if (userId === this.options.userId && !this.publications.has(streamId))
        void this.channel.sendRequest('unpublish', { id: streamId })
  }

  /** Ends the stay, by a logout where the server can be asked. */
  async exit(): Promise<ExitResult> {
    if (!this.state.is(RoomState.Entered)) {
      this.close()
      return { code: ResultCode.Success, message: '' }
    }
    this.state.setState(RoomState.Exiting)
    this.logger.info(`Logout room: ${this.options.roomId}`)
    const limit = afterLimit<Reply<'logout'>>({ error: 'logout timeout' })
    const reply = await Promise.race([this.channel.sendRequest('logout', undefined), limit.promise])
    limit.cancel()
    const message = reply === 'lost' ? 'connection lost' : 'error' in reply ? reply.error : ''
    if (this.state.is(RoomState.Exiting)) this.state.setState(message ? RoomState.ExitTimeout : RoomState.Exited)
    this.close()
    return { code: message ? ResultCode.Failed : ResultCode.Success, message }
  }

  /**
   * For a page that ends, which can't wait for an answer. Should the browser bring it back, the lost connection is
   * recovered, into a session that the server has dropped.
   */
  exitAtOnce() {
    // a way back that has begun already goes on by itself
    if (!this.state.is(RoomState.Entered) || !this.isConnected()) return
    void this.channel.sendRequest('logout', undefined)
    this.channel.lost('the page has ended')
  }

  /** Ends everything at once, without a word to the server. */
  close() {
    clearTimeout(this.noticesTimer)
    this.isReady = false
    if (this.state.is(RoomState.Created, RoomState.Entering, RoomState.Entered))
      this.state.setState(RoomState.Destroyed)
    this.channel.close()
    this.finishEntry({ code: ResultCode.Failed, message: 'left before the room was entered' })
  }

  getWsState() {
    return this.channel.getWsState()
  }

  isConnected() {
    return ['CONNECTED', 'RECOVERY'].includes(this.channel.getWsState().state)
  }

  /** What somebody else sends now, in the order in which it began. */
  streamsOf(userId: string) {
    return [...this.records.streams.values()].filter((stream) => stream.userId === userId)
  }

  publishStream(streamId: string, params: PublishParams) {
    const publication = new SignalPublication(this.link, streamId, params, this.callbacks.onMuteLocal)
    this.publications.set(streamId, publication)
    publication.open()
  }

  unpublishStream(streamId: string, callback: ResultCallback) {
    closeOne(this.publications, streamId, callback)
  }

  updateSimulcast(streamId: string, layers: SimulcastLayer[], callback: ResultCallback) {
    const publication = this.publications.get(streamId)
    if (publication) publication.updateSimulcast(layers, callback)
    else callback(ResultCode.Failed, 'stream is not published')
  }

  mute(kind: MediaKind, muted: boolean, streamId: string, callback: ResultCallback) {
    const publication = this.publications.get(streamId)
    if (publication) publication.mute(kind, muted, callback)
    else callback(ResultCode.Failed, 'stream is not published')
  }

  subscribeStream(subscriptionId: string, params: SubscribeParams) {
    const subscription = new SignalSubscription(this.link, subscriptionId, params)
    this.subscriptions.set(subscriptionId, subscription)
    subscription.open()
  }

  unsubscribeStream(subscriptionId: string, callback: ResultCallback) {
    closeOne(this.subscriptions, subscriptionId, callback)
  }

  /** The server has ended it already, as it does when a stream ends. */
  forgetSubscription(subscriptionId: string) {
    this.subscriptions.get(subscriptionId)?.endWishes()
    this.subscriptions.delete(subscriptionId)
  }

  switchSimulcast(subscriptionId: string, type: SimulcastLayer['type'], callback: ResultCallback) {
    const subscription = this.subscriptions.get(subscriptionId)
    if (subscription) subscription.switchSimulcast(type, callback)
    else callback(ResultCode.Failed, 'stream is not subscribed')
  }

  switchPermission(permission: Permission, callback: ResultCallback) {
    this.permission.set(permission, callback)
  }
}

function closeOne(exchanges: Map<string, SignalExchange>, id: string, callback: ResultCallback) {
  const exchange = exchanges.get(id)
  if (!exchange) {
    callback(ResultCode.Failed, 'unknown to the server')
    return
  }
  exchange.close((...result) => {
    exchanges.delete(exchange.id)
    callback(...result)
  })
}

function recoverAll(exchanges: Map<string, SignalExchange>, isDropped: boolean, offers: Map<string, RecoveryOffer>) {
  for (const [id, exchange] of Array.from(exchanges)) {
    if (exchange.isClosed) {
      exchanges.delete(id)
      continue
    }
    exchange.recover(isDropped, offers.get(id))
    exchanges.delete(id)
    exchanges.set(exchange.id, exchange)
  }
}
