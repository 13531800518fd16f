import type { EventListener } from './connection'
import type { ChromiumOptions } from './flags'
import { endChromium, startChromium, type RunningChromium } from './program'
import { handleEvent, type Answer, type Command, type EventHandlers, type Parameters } from './protocol'

/** The one Chromium behind the application. Commands given before its start wait for it. */
class Browser {
  private running: RunningChromium | undefined
  private resolveStart!: (running: RunningChromium) => void
  private readonly started = new Promise<RunningChromium>((resolve) => {
    this.resolveStart = resolve
  })
  private readonly handlers: EventHandlers[] = []
  private ending = false

  async start(options: ChromiumOptions, onLost: () => void): Promise<void> {
    const running = await startChromium(options)
    this.running = running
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
  }

  forget(sessionId: string): void {
    this.running?.connection.forget(sessionId)
  }

  async end(): Promise<void> {
    this.ending = true
    if (this.running) await endChromium(this.running)
  }
}

export const browser = new Browser()
