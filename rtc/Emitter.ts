import type { Logger } from './log/Logger'

type Handler = (...payload: never[]) => unknown

/**
 * Tells handlers, which belong to the page, of events. The library does so in the middle of its own steps: a handler
 * that fails is reported, and everything goes on.
 */
export class Emitter<Events extends { [Event in keyof Events]: unknown[] }> {
  private readonly handlers = new Map<keyof Events, Handler[]>()

  constructor(private readonly logger: Pick<Logger, 'error'>) {}

  private of(event: keyof Events) {
    return this.handlers.get(event) ?? []
  }

  on<Event extends keyof Events>(event: Event, handler: (...payload: Events[Event]) => unknown) {
    this.handlers.set(event, [...this.of(event), handler as Handler])
  }

  once<Event extends keyof Events>(event: Event, handler: (...payload: Events[Event]) => unknown) {
    const handleFirst = (...payload: Events[Event]) => {
      this.off(event, handleFirst)
      handler(...payload)
    }
    this.on(event, handleFirst)
  }

  off<Event extends keyof Events>(event: Event, handler: (...payload: Events[Event]) => unknown) {
    const left = this.of(event).filter((known) => known !== handler)
    this.handlers.set(event, left)
  }

  emit<Event extends keyof Events>(event: Event, ...payload: Events[Event]) {
    for (const handler of this.of(event) as ((...payload: Events[Event]) => unknown)[])
      try {
        handler(...payload)
      } catch (error) {
        this.logger.error(`a handler of "${String(event)}" failed`, error)
      }
  }
}
