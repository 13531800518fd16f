import type { DispatchAnswer } from '../types/protocol'

const inBrackets = (host = '') => (host.includes(':') && !host.startsWith('[') ? `[${host}]` : host)

/** Where the dispatcher of a server sends the client to; whoever was asked by IPv6 names an address of that kind. */
export function signallingAddress(server: string, { host, port, metadata }: DispatchAnswer, ssl: boolean) {
  if (!metadata) return `wss://${host}:${port}`
  const isV6 = server.replace(/https?:\/\//, '').split(':').length > 2
  if (ssl) return `wss://${inBrackets(isV6 ? metadata.sslHostV6 : metadata.sslHost)}:${metadata.sslPort}`
  return `ws://${inBrackets(isV6 ? metadata.hostV6 : metadata.host)}:${metadata.port}`
}
