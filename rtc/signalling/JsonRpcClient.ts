import { parseWithoutNulls } from '../../shared/nulls'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { type Logger, reportError } from '../log/Logger'
import type { SignalMethod, SignalRequests } from '../types/protocol'
import { readReply, type Refusal, type Reply } from './answers'
import { type AddressOptions, socketAddress } from './socketAddress'

const PING_PERIOD = 2_000
/** Without any frame for so long after a ping, the connection counts as lost. */
const PONG_WAIT = 10_000
const SILENCE_LIMIT = 60_000
/** A request that waits for longer has got lost, and the connection with it: what was asked is asked again. */
const ANSWER_WAIT = 20_000
const MAX_RETRIES = 30

export type ChannelState = 'DISCONNECTED' | 'CONNECTING' | 'CONNECTED' | 'RECONNECTING' | 'RECOVERY'

export interface ChannelOptions extends AddressOptions {
  /** With its scheme. */
  serverUrl: string
  /** Where another server is, should the first one stay away. */
  findServerUrl: () => Promise<string>
  /** The first connection is tried so many times. */
  firstAttempts: number
  /** There was no first connection. */
  onUnreachable: () => void
  /** The socket is open: again after each loss. */
  onConnect: () => void
  onNotification: (method: string, params: unknown) => void
  onWsStateChange: (prevState: ChannelState, state: ChannelState) => void
  onWsReconnectFailed: () => void
  onError: (error: RtcError) => void
}

/** The first retries come quickly, the later ones seldom. */
const reconnectDelay = (retries: number) => (Math.round(retries / 2) + 1 > 6 ? 13_000 : 3_000)

/** The signalling socket of one room: requests and answers, notifications, heartbeat, reconnection. */
export class JsonRpcClient {
  private socket?: WebSocket
  private waiting = new Map<string, { method: SignalMethod; answer: (reply: Reply<SignalMethod>) => void }>()
  /** Methods whose last request got no answer in time. */
  private unanswered = new Set<SignalMethod>()
  private serverUrl: string
  private wasOpen = false
  private counter = 1
  private retries = 0
  private isClosed = false
  private retryTimer?: ReturnType<typeof setTimeout>
  private pingTimer?: ReturnType<typeof setInterval>
  private pongTimer?: ReturnType<typeof setTimeout>
  private silenceTimer?: ReturnType<typeof setTimeout>
  private isSilenceReported = false
  private state: ChannelState = 'DISCONNECTED'
  private prevState: ChannelState = 'DISCONNECTED'

  constructor(
    private options: ChannelOptions,
    private logger: Logger,
  ) {
    this.serverUrl = options.serverUrl
  }

  getWsState() {
    return { state: this.state, prevState: this.prevState }
  }

  private change(state: ChannelState) {
    this.prevState = this.state
    this.state = state
    if (this.prevState !== state) this.options.onWsStateChange(this.prevState, state)
  }

  async connect() {
    const isRetry = this.state === 'RECONNECTING'
    this.change('CONNECTING')
    try {
      const address = await socketAddress(await this.nextServer(), this.options)
      if (this.isClosed) return
      const socket = new WebSocket(address)
      this.socket = socket
      this.pongTimer = setTimeout(() => this.failed(), PONG_WAIT)
      socket.onopen = () => this.opened(isRetry)
      socket.onmessage = ({ data }) => this.received(String(data))
      socket.onclose = ({ code }) => this.lost(`socket closed with code ${code}`)
      socket.onerror = () => this.failed()
    } catch {
      // an address that the browser refuses, or a signing function that failed: both may carry secrets in their text
      if (!this.isClosed) this.failed()
    }
  }

  /** The first retry goes where the session is kept. */
  private async nextServer() {
    if (this.retries <= (this.wasOpen ? 1 : 0)) return this.serverUrl
    try {
      this.serverUrl = await this.options.findServerUrl()
    } catch (error) {
      this.logger.warn('no other server was found', errorText(error))
    }
    return this.serverUrl
  }

  private opened(isRetry: boolean) {
    this.wasOpen = true
    this.heard()
    this.pingTimer = setInterval(() => this.ping(), PING_PERIOD)
    this.change(isRetry ? 'RECOVERY' : 'CONNECTED')
    this.options.onConnect()
  }

  private ping() {
    this.send({ jsonrpc: '2.0', id: 0, method: 'ping', params: {} })
    this.pongTimer ??= setTimeout(() => {
      this.logger.warn('not received pong, close the websocket')
      this.failed()
    }, PONG_WAIT)
  }

  private send(message: object) {
    this.socket?.send(JSON.stringify(message))
    if (this.isSilenceReported) return
    this.silenceTimer ??= setTimeout(() => {
      this.isSilenceReported = true
      reportError(this.logger, RTC_ERROR_CODES.SERVER_TIMEOUT, 'websocket connection timeout!')
      this.options.onError(new RtcError({ code: RTC_ERROR_CODES.SERVER_TIMEOUT, message: 'server timeout' }))
    }, SILENCE_LIMIT)
  }

  private heard() {
    clearTimeout(this.pongTimer)
    clearTimeout(this.silenceTimer)
    this.pongTimer = this.silenceTimer = undefined
    this.isSilenceReported = false
  }

  /** Sends a request on an open socket. Whoever gets "lost" asks again after the recovery. */
  sendRequest<Method extends SignalMethod>(
    method: Method,
    params: SignalRequests[Method]['params'],
  ): Promise<Reply<Method>> {
    if (this.socket?.readyState !== WebSocket.OPEN) return Promise.resolve('lost')
    const id = `${this.options.userId}_${Date.now()}_${this.counter++}`
    const request = { method, params, jsonrpc: '2.0', id }
    this.logger.info('send message: ', `\n${JSON.stringify(request, null, 4)}`)
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.missed(method, id, answer), ANSWER_WAIT)
      const answer = (reply: Reply<SignalMethod>) => {
        clearTimeout(timer)
        this.waiting.delete(id)
        resolve(reply as Reply<Method>)
      }
      this.waiting.set(id, { method, answer })
      this.send(request)
    })
  }

  /** No answer came in time. What a new connection doesn't help either has failed; a login is never given up. */
  private missed(method: SignalMethod, id: string, answer: (reply: Refusal) => void) {
    if (method === 'login' || !this.unanswered.has(method)) {
      this.unanswered.add(method)
      this.lost(`${method} was not answered`)
      return
    }
    let finish = () => {}
    const doneLate = new Promise<void>((resolve) => (finish = resolve))
    answer({ error: `${method} timeout`, doneLate })
    this.waiting.set(id, { method, answer: (reply) => reply !== 'lost' && 'result' in reply && finish() })
  }

  private received(frame: string) {
    this.heard()
    const message = readFrame(frame)
    if (!message || message.method === 'pong') return
    this.logger.debug('格式化消息: ', `\n${JSON.stringify(message, null, 4)}`)
    const id = String(message.id)
    const asked = this.waiting.get(id)
    if (asked) {
      this.waiting.delete(id)
      const reply = readReply(asked.method, message)
      if ('error' in reply) this.logger.error('信令返回错误: ', `\n${JSON.stringify(message, null, 4)}`)
      // only now is there a server again that works
      this.retries = 0
      this.unanswered.delete(asked.method)
      asked.answer(reply as Reply<SignalMethod>)
    } else if (message.id === undefined && message.method) this.options.onNotification(message.method, message.params)
  }

  private failed() {
    const isFirst = this.retries === 0
    this.lost('socket failed')
    if (!isFirst) return
    reportError(this.logger, RTC_ERROR_CODES.SIGNAL_CHANNEL_SETUP_FAILED)
    const code = RTC_ERROR_CODES.SIGNAL_CHANNEL_SETUP_FAILED
    this.options.onError(new RtcError({ code, message: 'WebSocket connect failed' }))
  }

  /** Gives the connection up, and takes the way back. */
  lost(reason: string) {
    this.logger.info(reason)
    this.detach()
    this.giveUpWaiting()
    this.change('DISCONNECTED')
    // whoever heard of the loss may have closed the channel
    if (this.isClosed) return
    if (this.wasOpen || this.retries + 1 < this.options.firstAttempts) this.reconnect()
    else this.options.onUnreachable()
  }

  private giveUpWaiting() {
    for (const { answer } of this.waiting.values()) answer('lost')
    this.waiting.clear()
  }

  private reconnect() {
    if (this.retries >= MAX_RETRIES) {
      const warning = `SDK has tried reconnect signal channel for ${MAX_RETRIES} times, but all failed. please check your network`
      this.logger.warn(warning)
      this.options.onWsReconnectFailed()
      return
    }
    this.retryTimer = setTimeout(() => {
      this.retries += 1
      this.logger.info(`${new Date().toLocaleString()} Try to reconnect, count: ${this.retries}`)
      this.change('RECONNECTING')
      void this.connect()
    }, reconnectDelay(this.retries))
  }

  private detach() {
    clearInterval(this.pingTimer)
    clearTimeout(this.pongTimer)
    this.pongTimer = undefined
    const { socket } = this
    if (!socket) return
    socket.onopen = socket.onmessage = socket.onclose = socket.onerror = null
    socket.close()
    this.socket = undefined
  }

  /** Ends the channel for good, a planned retry too. */
  close() {
    if (this.isClosed) return
    this.isClosed = true
    this.detach()
    clearTimeout(this.silenceTimer)
    clearTimeout(this.retryTimer)
    this.giveUpWaiting()
    this.logger.info('close websocket')
  }
}

interface Frame {
  id?: unknown
  method?: string
  params?: unknown
}

function readFrame(text: string): Frame | undefined {
  try {
    const message = parseWithoutNulls(text)
    return typeof message === 'object' ? (message as Frame) : undefined
  } catch {
    return undefined
  }
}
