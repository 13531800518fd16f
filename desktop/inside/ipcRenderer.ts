/*
 * Gives a bridge script its channels to and from the host. What goes out passes through `Host`:
 * one way, with a promise for the answer, or standing still until it comes. What comes in reaches
 * `emit` through the subscription made in the constructor, and goes to the channel's listeners in
 * the order they were added.
 */
import type { Host } from './host'

type Listener = (event: object, ...values: unknown[]) => void

/** What a bridge script gets as `ipcRenderer`. */
export class IpcRenderer {
  private readonly listeners = new Map<string, { listener: Listener; once: boolean }[]>()

  constructor(private readonly host: Host) {
    host.on('message', ({ channel, values }) => this.emit(channel, { sender: this, senderId: 0, ports: [] }, ...values))
  }

  send(channel: string, ...values: unknown[]): void {
    this.host.tell({ type: 'send', channel, values })
  }

  sendSync(channel: string, ...values: unknown[]): unknown {
    // Blocks the page meanwhile, and throws if no answer comes within the limit that `askNow`
    // sets.
    return this.host.askNow((id) => ({ type: 'sync', id, channel, values }))
  }

  async invoke(channel: string, ...values: unknown[]): Promise<unknown> {
    const answer = await this.host.ask((id) => ({ type: 'invoke', id, channel, values }))
    if (answer.type === 'answer') return answer.value
    throw new Error(`Error invoking remote method '${channel}': ${answer.error}`)
  }

  on(channel: string, listener: Listener, once = false): this {
    // A new array instead of a push: an `emit` under way keeps the list it began with, so a
    // listener added meanwhile hears only the next message. One added twice is called twice.
    this.listeners.set(channel, [...this.of(channel), { listener, once }])
    return this
  }

  addListener(channel: string, listener: Listener): this {
    return this.on(channel, listener)
  }

  once(channel: string, listener: Listener): this {
    return this.on(channel, listener, true)
  }

  off(channel: string, listener: Listener): this {
    const listeners = this.of(channel)
    // Of equal entries the latest goes: taking a from [a, b, a] leaves [a, b].
    const index = listeners.findLastIndex((entry) => entry.listener === listener)
    if (index >= 0) this.listeners.set(channel, listeners.toSpliced(index, 1))
    return this
  }

  removeListener(channel: string, listener: Listener): this {
    return this.off(channel, listener)
  }

  removeAllListeners(channel?: string): this {
    if (channel === undefined) this.listeners.clear()
    else this.listeners.delete(channel)
    return this
  }

  listenerCount(channel: string): number {
    return this.of(channel).length
  }

  emit(channel: string, event: object, ...values: unknown[]): boolean {
    const listeners = this.of(channel)
    for (const { listener, once } of listeners) {
      if (once) this.off(channel, listener)
      try {
        listener(event, ...values)
      } catch (error) {
        // the other listeners still hear it, and the page's console shows the error
        reportError(error)
      }
    }
    // True if anyone was listening, even if every listener threw.
    return listeners.length > 0
  }

  private of(channel: string): { listener: Listener; once: boolean }[] {
    // For an unknown channel this is a fresh list that isn't stored, so changing it would have no
    // effect.
    return this.listeners.get(channel) ?? []
  }
}
