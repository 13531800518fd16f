import { RTC_ERROR_CODES, RtcError } from '../errors'
import { type Logger, reportError } from '../log/Logger'
import type { SignalMethod, SignalRequests } from '../types/protocol'
import { type AddressOptions, socketAddress } from './socketAddress'

const PING_PERIOD = 2_000
/** Without any frame for so long after a ping, the connection counts as lost. */
const PONG_WAIT = 10_000
const SILENCE_LIMIT = 60_000
/** Longer than a dead connection takes to show: what it swallowed is asked again, and doesn't count as refused. */
const ANSWER_WAIT = 15_000
const MAX_RETRIES = 30

export type ChannelState = 'DISCONNECTED' | 'CONNECTING' | 'CONNECTED' | 'RECONNECTING' | 'RECOVERY'

/** The server's answer or refusal; "lost" when the connection broke before either came. */
export type Reply<Method extends SignalMethod> =
  | { result: SignalRequests[Method]['result'] }
  | { error: string }
  | 'lost'

export interface ChannelOptions extends AddressOptions {
  /** Addresses with their scheme: each attempt takes the next one. */
  wsUrl: string[]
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
  private waiting = new Map<string, (reply: { result: unknown } | { error: string } | 'lost') => void>()
  private counter = 1
  private attempts = 0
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
  ) {}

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
      const { wsUrl } = this.options
      const address = await socketAddress(wsUrl[this.attempts++ % wsUrl.length]!, this.options)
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

  private opened(isRetry: boolean) {
    this.heard()
    this.pingTimer = setInterval(() => this.ping(), PING_PERIOD)
    this.retries = 0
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
      const timer = setTimeout(() => answer({ error: `${method} timeout` }), ANSWER_WAIT)
      const answer = (reply: { result: unknown } | { error: string } | 'lost') => {
        clearTimeout(timer)
        this.waiting.delete(id)
        resolve(reply as Reply<Method>)
      }
      this.waiting.set(id, answer)
      this.send(request)
    })
  }

  private received(frame: string) {
    this.heard()
    const message = readFrame(frame)
    if (!message || message.method === 'pong') return
    this.logger.debug('格式化消息: ', `\n${JSON.stringify(message, null, 4)}`)
    const answer = this.waiting.get(String(message.id))
    if (message.jsonrpc === '2.0' && answer && 'result' in message) answer({ result: message.result })
    else if (message.jsonrpc === '2.0' && answer && message.error) {
      this.logger.error('信令返回错误: ', `\n${JSON.stringify(message, null, 4)}`)
      answer({ error: message.error.message ?? '' })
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

  private lost(reason: string) {
    this.logger.info(reason)
    this.detach()
    for (const answer of this.waiting.values()) answer('lost')
    this.change('DISCONNECTED')
    // whoever heard of the loss may have closed the channel
    if (!this.isClosed) this.reconnect()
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
    for (const answer of this.waiting.values()) answer('lost')
    this.logger.info('close websocket')
  }
}

interface Frame {
  jsonrpc?: string
  id?: unknown
  method?: string
  params?: unknown
  result?: unknown
  error?: { message?: string }
}

function readFrame(text: string): Frame | undefined {
  try {
    const message: unknown = JSON.parse(text)
    return message !== null && typeof message === 'object' ? message : undefined
  } catch {
    return undefined
  }
}
