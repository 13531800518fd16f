// The package ships these types without exporting them.
import type { Protocol } from '../../node_modules/playwright-core/types/protocol'

export type { Protocol }
export type Command = keyof Protocol.CommandParameters
export type Parameters<C extends Command> = Protocol.CommandParameters[C]
export type Answer<C extends Command> = Protocol.CommandReturnValues[C]
type EventName = keyof Protocol.Events
export type EventHandlers = { [E in EventName]?: (details: Protocol.Events[E]) => unknown }

/** Calls the handler that the table has for an event, if it has one. */
export function handleEvent(handlers: EventHandlers, name: string, details: unknown): unknown {
  const handler = handlers[name as EventName] as ((details: unknown) => unknown) | undefined
  return handler?.(details)
}
