import { EventEmitter } from 'node:events'
import type { MediaServer } from '../../service/media/MediaServer'
import { takeTime } from './devices'

/** What pages ask by the web, and their own way to a signature: either may be slow, or never answer. */
export class Web {
  static isSilent = false

  private static async answer<Answer>(answer: Answer): Promise<Answer> {
    await takeTime(50)
    return Web.isSilent ? new Promise<never>(() => {}) : answer
  }

  static readonly sign = () => Web.answer({ getQuery: { token: 'made-up' } })

  static readonly fetch = (_address: string, { signal }: RequestInit) => {
    const data = { enableLog: false, enableEvent: false, metadata: { sslHost: 'made.up', sslPort: 443 } }
    const aborted = new Promise<never>((_resolve, reject) => signal?.addEventListener('abort', reject))
    return Promise.race([Web.answer(Response.json({ data })), aborted])
  }
}

/** Hands on one thing after the other, each some time after it was given. */
class Way {
  private last = Promise.resolve()

  give(take: () => void) {
    this.last = this.last.then(() => takeTime(20)).then(take)
  }
}

/** The page's end of a signalling socket to a server in the same process. */
export class Socket {
  static readonly OPEN = 1
  static server: MediaServer
  /** Told of every message. */
  static log: (line: string) => void = () => {}

  readyState = 0
  onopen: (() => void) | null = null
  onmessage: ((event: { data: string }) => void) | null = null
  onclose: ((event: { code: number }) => void) | null = null
  onerror: (() => void) | null = null
  private readonly there = new Way()
  private readonly back = new Way()
  private readonly farEnd = Object.assign(new EventEmitter(), {
    send: (text: string) =>
      this.back.give(() => {
        if (!this.isOpen()) return
        // some servers write it where they have nothing
        const data = Math.random() < 0.5 ? text : text.replaceAll(/\[\]|\{\}|""/g, 'null')
        Socket.log(`< ${data}`)
        this.onmessage?.({ data })
      }),
    close: () => this.break(),
    terminate: () => this.break(),
  })

  constructor(address: string) {
    this.back.give(() => {
      if (this.readyState !== 0) return
      this.readyState = Socket.OPEN
      Socket.server.greet(this.farEnd, new URL(address).searchParams)
      this.onopen?.()
    })
  }

  private isOpen = () => this.readyState === Socket.OPEN

  send(text: string) {
    Socket.log(`> ${text}`)
    this.there.give(() => void this.farEnd.emit('message', Buffer.from(text)))
  }

  close() {
    if (this.isOpen()) this.there.give(() => void this.farEnd.emit('close'))
    this.readyState = 3
  }

  private break() {
    if (!this.isOpen()) return
    this.readyState = 3
    this.there.give(() => void this.farEnd.emit('close'))
    this.back.give(() => this.onclose?.({ code: 1006 }))
  }
}
