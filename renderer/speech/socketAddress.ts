/*
 * Builds a socket address on the configured service from a path and query values.
 */
import { configuration } from '../shell/configuration'

export function socketAddress(path: string, query: Record<string, string> = {}): string {
  const address = new URL(path, `${configuration.serviceOrigin}/`)
  // Only the first http is replaced, so https becomes wss.
  address.protocol = address.protocol.replace('http', 'ws')
  address.search = new URLSearchParams(query).toString()
  return address.href
}
