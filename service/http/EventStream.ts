/*
 * Writes server-sent events to the response of one call and spoils them where the call's fault
 * asks for it. The head goes out on construction; after that send() and sendText() build frames
 * and write() counts them, then passes, loses or shortens them. Once the stream is cut, closed or
 * silent, further frames are dropped without an error.
 */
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
    // write() compares only after counting a frame, so a limit of 0 frames would never match
    // there.
    if (call.fault?.cutAfterFrames === 0 || call.fault?.cutAfterBytes === 0) this.cut()
  }

  get open(): boolean {
    return !this.isCut && !this.call.response.writableEnded && !this.call.response.destroyed
  }

  send(event: string, data: Record<string, unknown>) {
    this.write(`event: ${event}\ndata: ${JSON.stringify(data)}\n\n`)
    if (this.frames === this.call.fault?.foreignAfterFrames)
      this.write(`event: message\ndata: ${JSON.stringify({ ...data, ...FOREIGN })}\n\n`)
  }

  /** An event without a name. */
  sendText(text: string, id = '') {
    this.write(`${id && `id: ${id}\n`}data: ${text}\n\n`)
  }

  onClose(listener: () => void) {
    this.call.response.on('close', listener)
  }

  /**
   * A silent stream is not ended either: the caller is left with an open connection that says
   * nothing.
   */
  end() {
    if (this.open && !this.isSilent) this.call.response.end()
  }

  private get isSilent(): boolean {
    return this.frames >= (this.call.fault?.silentAfterFrames ?? Infinity)
  }

  private write(text: string) {
    if (!this.open || this.isSilent) return
    const { fault, response } = this.call
    this.frames++
    if (!fault?.loseFrames?.includes(this.frames)) {
      const frame = Buffer.from(text)
      // With cutAfterBytes 100 and 80 bytes sent, a frame of 50 leaves as its first 20 bytes. The
      // return below keeps cut() from running twice when both limits meet.
      const room = (fault?.cutAfterBytes ?? Infinity) - this.bytes
      response.write(frame.length > room ? frame.subarray(0, room) : frame)
      this.bytes += frame.length
      if (frame.length >= room) return this.cut()
    }
    if (this.frames === fault?.cutAfterFrames) this.cut()
  }

  private cut() {
    const { fault, response } = this.call
    this.isCut = true
    for (const data of fault?.lastFrames ?? []) response.write(`data: ${data}\n\n`)
    if (fault?.endCleanly) response.end()
    // what was written has to leave before the connection breaks
    else setTimeout(() => response.destroy(), 20)
  }
}

/** What an event that strayed in from another question looks like. */
const FOREIGN = {
  reqId: 'of-another-question',
  requestId: 'of-another-question',
  role: 'assistant',
  message: { role: 'assistant', content: '这句话属于另一个问题。' },
}
