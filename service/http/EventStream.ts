import type { Call } from './Call'

/** Server-sent events as the answer to a call, cut where a fault says so. */
export class EventStream {
  private frames = 0
  private bytes = 0
  private isCut = false

  constructor(private readonly call: Call) {
    const { response } = call
    response.writeHead(200, { 'Content-Type': 'text/event-stream; charset=utf-8', 'Cache-Control': 'no-store' })
    response.flushHeaders()
    if (call.fault?.cutAfterFrames === 0 || call.fault?.cutAfterBytes === 0) this.cut()
  }

  get open(): boolean {
    return !this.isCut && !this.call.response.writableEnded && !this.call.response.destroyed
  }

  send(event: string, data: unknown) {
    this.write(`event: ${event}\ndata: ${JSON.stringify(data)}\n\n`)
  }

  /** An event without a name. */
  sendText(text: string) {
    this.write(`data: ${text}\n\n`)
  }

  onClose(listener: () => void) {
    this.call.response.on('close', listener)
  }

  end() {
    if (this.open) this.call.response.end()
  }

  private write(text: string) {
    if (!this.open) return
    const { fault, response } = this.call
    const frame = Buffer.from(text)
    const room = (fault?.cutAfterBytes ?? Infinity) - this.bytes
    response.write(frame.length > room ? frame.subarray(0, room) : frame)
    this.frames++
    this.bytes += frame.length
    if (frame.length >= room || this.frames === fault?.cutAfterFrames) this.cut()
  }

  private cut() {
    const { fault, response } = this.call
    this.isCut = true
    if (fault?.endCleanly) response.end()
    // what was written has to leave before the connection breaks
    else setTimeout(() => response.destroy(), 20)
  }
}
