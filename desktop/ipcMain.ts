/*
 * Keeps at most one handler for each channel, to be looked up by `handlerOf`; a channel takes
 * another only after `removeHandler`.
 */
import { ShellObject } from './shellObject'

export type Handler = (event: object, ...values: never[]) => unknown

export class IpcMain extends ShellObject {
  private readonly handlers = new Map<string, Handler>()

  handle(channel: string, handler: Handler): void {
    if (this.handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
    if (typeof handler !== 'function')
      throw new Error(`Expected handler to be a function, but found type '${typeof handler}'`)
    this.handlers.set(channel, handler)
  }

  handleOnce(channel: string, handler: Handler): void {
    this.handle(channel, (event, ...values) => {
      // Removed before the handler runs, so it is gone even if the handler throws, and the handler
      // may itself register the next one for this channel.
      this.removeHandler(channel)
      return handler(event, ...values)
    })
  }

  removeHandler(channel: string): void {
    this.handlers.delete(channel)
  }

  handlerOf(channel: string): Handler | undefined {
    return this.handlers.get(channel)
  }
}

export const ipcMain = new IpcMain()
