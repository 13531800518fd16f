import type { Logger } from '../log/Logger'
import { ResultCode, type ResultCallback } from '../types/media'
import type { SignalMethod, SignalRequests } from '../types/protocol'
import type { Refusal, Reply } from './answers'
import { ExchangeState, exchangeState, type StateMachine } from './states'
import type { Wish } from './Wish'

/** What publications and subscriptions see of their room. */
export interface SignalLink {
  roomId: string
  userId: string
  logger: Logger
  /** Logged in: requests go out. Otherwise they wait for the login, or for the recovery after a loss. */
  isReady: () => boolean
  request: <Method extends SignalMethod>(
    method: Method,
    params: SignalRequests[Method]['params'],
  ) => Promise<Reply<Method>>
}

/** A new offer for a server that has dropped everything, and the id under which it goes there. */
export interface RecoveryOffer {
  id: string
  sdp: string
  /** From here on signalling knows the connection by the new id alone; what has ended meanwhile keeps the old one. */
  onTaken: () => void
}

/** The server's answer to an offer. */
export interface ExchangeAnswer {
  id: string
  sdp?: string
}

/**
 * A media connection as the server knows it: opened by an offer, opened again after a loss, closed. Whatever can't be
 * asked now is asked when the room has recovered.
 */
export abstract class SignalExchange {
  protected state: StateMachine<ExchangeState>
  protected abstract wishes: Pick<Wish<unknown>, 'deliver' | 'end'>[]
  private closeCallback?: ResultCallback
  private wasAsked = false
  private isAsking = false
  /** An answer was lost: the server may have opened what it refuses to open again. */
  private isUncertain = false

  constructor(
    protected link: SignalLink,
    name: string,
    public id: string,
    protected offerSdp: string,
    /** Called for each answer: the first, and one after each recovery with a new offer. */
    private onAnswer: ResultCallback<ExchangeAnswer>,
  ) {
    this.state = exchangeState(link.logger, name)
  }

  protected abstract requestOpen(): Promise<{ answer: string } | Refusal | 'lost'>
  protected abstract requestClose(): Promise<Reply<SignalMethod>>

  protected isOpen = () => this.link.isReady() && this.state.is(ExchangeState.Open)

  open() {
    if (this.state.setState(ExchangeState.Opening)) void this.askToOpen()
  }

  private async askToOpen() {
    if (!this.link.isReady()) return
    this.wasAsked = this.isAsking = true
    const reply = await this.requestOpen()
    this.isAsking = false
    if (reply === 'lost') {
      this.isUncertain = true
      return
    }
    if ('error' in reply) {
      void reply.doneLate?.then(() => this.requestClose())
      if (this.isUncertain && !reply.doneLate) void this.requestClose()
      // nothing is left to close, or to open again after a loss
      if (this.state.is(ExchangeState.Closing)) this.closed(ResultCode.Success, null)
      else this.state.setState(ExchangeState.Closed)
      this.endWishes()
      this.onAnswer(ResultCode.Failed, reply.error, { id: this.id })
      return
    }
    if (this.state.is(ExchangeState.Closing)) return this.askToClose()
    this.state.setState(ExchangeState.Open)
    this.onAnswer(ResultCode.Success, null, { id: this.id, sdp: reply.answer })
    this.deliverWishes()
  }

  private deliverWishes() {
    for (const wish of this.wishes) void wish.deliver()
  }

  endWishes() {
    for (const wish of this.wishes) wish.end()
  }

  close(callback: ResultCallback) {
    this.endWishes()
    if (this.isClosed || !this.state.setState(ExchangeState.Closing)) {
      callback(ResultCode.Success, null)
      return
    }
    this.closeCallback = callback
    void this.askToClose()
  }

  private async askToClose() {
    if (!this.wasAsked) {
      this.closed(ResultCode.Success, null)
      return
    }
    // what is still being opened can't be closed yet: its answer comes first
    if (this.isAsking || !this.link.isReady()) return
    const reply = await this.requestClose()
    if (reply === 'lost') return
    if ('error' in reply) this.closed(ResultCode.Failed, reply.error)
    else this.closed(ResultCode.Success, null)
  }

  private closed(...result: [ResultCode, string | null]) {
    if (this.state.is(ExchangeState.Closing)) this.state.setState(ExchangeState.Closed)
    this.closeCallback?.(...result)
    this.closeCallback = undefined
  }

  /** Runs after each relogin. `isDropped`: the server has closed everything of the session. */
  recover(isDropped: boolean, offer?: RecoveryOffer) {
    if (this.state.is(ExchangeState.Closing)) {
      if (isDropped) this.closed(ResultCode.Success, null)
      else void this.askToClose()
    } else if (isDropped && offer) {
      this.id = offer.id
      this.offerSdp = offer.sdp
      this.wasAsked = this.isUncertain = false
      offer.onTaken()
      if (this.state.setState(ExchangeState.Reopening)) void this.askToOpen()
    } else if (this.state.is(ExchangeState.Opening, ExchangeState.Reopening)) void this.askToOpen()
    else if (this.state.is(ExchangeState.Open) && !isDropped) this.deliverWishes()
  }

  get isClosed() {
    return this.state.is(ExchangeState.Closed)
  }
}
