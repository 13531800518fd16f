/** The typed way from a page to the host. Pages in a plain browser have no host: requests then fail, messages vanish. */
import type { Answer, Arguments, Notices, Pushes, Requests } from '../../shared/channels'
import '../../shared/bridgeObjects'

/** The host can't do what a page asks. Its text is for the user. */
export class HostRefusal extends Error {
  override readonly name = 'HostRefusal'
}

export const hasHost = (): boolean => window.pageChannel !== undefined

export async function ask<K extends keyof Requests>(
  name: K,
  ...values: Arguments<Requests[K]>
): Promise<Answer<Requests[K]>> {
  if (!window.pageChannel) throw new Error(`No host answers "${name}"`)
  return (await window.pageChannel.invoke(name, ...values)) as Answer<Requests[K]>
}

export function tell<K extends keyof Notices>(name: K, ...values: Arguments<Notices[K]>): void {
  window.pageChannel?.send(name, ...values)
}

/** Calls back at each push; the returned function ends that. */
export function onPush<K extends keyof Pushes>(
  name: K,
  callback: (...values: Arguments<Pushes[K]>) => void,
): () => void {
  const channel = window.pageChannel
  const heard = (_event: unknown, ...values: unknown[]): void => callback(...(values as Arguments<Pushes[K]>))
  const remove = channel?.receive(name, heard)
  // as a listener it gets an event, which can't go to the bridge
  return () => (remove ? remove() : channel?.removeListener(name, heard))
}
