import type { Readable, Writable } from 'node:stream'
import type { Answer, Command, Parameters } from './protocol'
import { withoutUploads } from './withoutUploads'

export type EventListener = (name: string, details: unknown) => void

interface Message {
  id?: number
  method: string
  params: unknown
  sessionId?: string
  result?: unknown
  error?: { message: string }
}

interface Waiting {
  command: Command
  resolve: (answer: never) => void
  reject: (error: Error) => void
}

/** The one conversation with Chromium, over a pipe. Each page has a session of its own in it. */
export class Connection {
  private lastId = 0
  private closed = false
  private readonly waiting = new Map<number, Waiting>()
  private readonly listeners = new Map<string, EventListener>()

  constructor(
    private readonly output: Writable,
    input: Readable,
  ) {
    // Chromium may end while a command is being written; `close` tells those who wait
    output.on('error', () => {})
    readMessages(input, (bytes) => this.receive(JSON.parse(String(withoutUploads(bytes))) as Message))
  }

  send<C extends Command>(command: C, parameters?: Parameters<C>, sessionId?: string): Promise<Answer<C>> {
    if (this.closed) return Promise.reject(new Error(`${command}: Chromium has ended`))
    const id = ++this.lastId
    this.output.write(`${JSON.stringify({ id, method: command, params: parameters ?? {}, sessionId })}\0`)
    return new Promise((resolve, reject) => this.waiting.set(id, { command, resolve, reject }))
  }

  /** Hears all events of one session; the empty name is the browser itself. */
  listen(sessionId: string, listener: EventListener): void {
    this.listeners.set(sessionId, listener)
  }

  forget(sessionId: string): void {
    this.listeners.delete(sessionId)
  }

  close(): void {
    this.closed = true
    for (const { command, reject } of this.waiting.values()) reject(new Error(`${command}: Chromium has ended`))
    this.waiting.clear()
  }

  private receive(message: Message): void {
    if (message.id === undefined) {
      this.listeners.get(message.sessionId ?? '')?.(message.method, message.params)
      return
    }
    const waiting = this.waiting.get(message.id)
    this.waiting.delete(message.id)
    if (message.error) waiting?.reject(new Error(`${waiting.command}: ${message.error.message}`))
    else waiting?.resolve(message.result as never)
  }
}

/** Messages are separated by a zero byte and may arrive in pieces. */
function readMessages(input: Readable, onMessage: (bytes: Buffer) => void): void {
  let pieces: Buffer[] = []
  input.on('data', (data: Buffer) => {
    let rest = data
    for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
      pieces.push(rest.subarray(0, end))
      const message = Buffer.concat(pieces)
      pieces = []
      rest = rest.subarray(end + 1)
      onMessage(message)
    }
    if (rest.length > 0) pieces.push(rest)
  })
}
