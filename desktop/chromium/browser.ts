import { setTimeout as delay } from 'node:timers/promises'
import type { EventListener } from './connection'
import type { ChromiumOptions } from './flags'
import { endChromium, startChromium, type RunningChromium } from './program'
import { handleEvent, type Answer, type Command, type EventHandlers, type Parameters } from './protocol'

/** A page that hangs doesn't answer, and is closed all the same after this many milliseconds. */
const PATIENCE = 300

/** The one Chromium behind the application. Commands given before its start wait for it. */
class Browser {
  private running: RunningChromium | undefined
  private resolveStart!: (running: RunningChromium) => void
  private readonly started = new Promise<RunningChromium>((resolve) => {
    this.resolveStart = resolve
  })
  private readonly handlers: EventHandlers[] = []
  /** The sessions of all pages that Chromium still has. */
  private readonly pages = new Set<string>()
  private ending = false

  async start(options: ChromiumOptions, onLost: () => void): Promise<void> {
    const running = await startChromium(options)
    this.running = running
    this.on({ 'Target.detachedFromTarget': ({ sessionId }) => void this.pages.delete(sessionId) })
    running.connection.listen('', (name, details) => {
      for (const handlers of this.handlers) handleEvent(handlers, name, details)
    })
    running.process.once('exit', () => {
      if (!this.ending) onLost()
    })
    this.resolveStart(running)
  }

  /** Where tools can connect; empty without a debugging port. */
  get debuggingAddress(): string {
    return this.running?.debuggingAddress ?? ''
  }

  async send<C extends Command>(command: C, parameters?: Parameters<C>, sessionId?: string): Promise<Answer<C>> {
    const { connection } = this.running ?? (await this.started)
    return connection.send(command, parameters, sessionId)
  }

  /** Hears events that belong to no page. */
  on(handlers: EventHandlers): void {
    this.handlers.push(handlers)
  }

  /** Hears the events of one page. */
  async listen(sessionId: string, listener: EventListener): Promise<void> {
    const { connection } = this.running ?? (await this.started)
    connection.listen(sessionId, listener)
    this.pages.add(sessionId)
  }

  forget(sessionId: string): void {
    this.running?.connection.forget(sessionId)
  }

  /** The end of a frame's session is told to its page, and never arrives here. */
  forgetFrame(sessionId: string): void {
    this.forget(sessionId)
    this.pages.delete(sessionId)
  }

  /** Chromium sends `pagehide` to each page that it closes. The real shell doesn't, so the page must not hear it. */
  async stopScripts(sessionId: string): Promise<void> {
    const stopped = this.send('Emulation.setScriptExecutionDisabled', { value: true }, sessionId)
    await Promise.race([stopped.catch(() => {}), delay(PATIENCE)]) // the page may be gone already
  }

  async end(): Promise<void> {
    this.ending = true
    await Promise.all([...this.pages].map((sessionId) => this.stopScripts(sessionId)))
    if (this.running) await endChromium(this.running)
  }
}

export const browser = new Browser()
