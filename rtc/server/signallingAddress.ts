import type { DispatchAnswer } from '../types/protocol'

const inBrackets = (host: string) => (host.includes(':') && !host.startsWith('[') ? `[${host}]` : host)

function place(scheme: 'ws' | 'wss', host?: string, port?: string | number) {
  if (!host || !port) throw new Error('the dispatcher named no signalling server')
  return `${scheme}://${inBrackets(host)}:${port}`
}

/** Where the dispatcher of a server sends the client to; whoever was asked by IPv6 names an address of that kind. */
export function signallingAddress(server: string, { host, port, metadata }: DispatchAnswer, ssl: boolean) {
  if (!metadata) return place('wss', host, port)
  const isV6 = server.replace(/https?:\/\//, '').split(':').length > 2
  if (ssl) return place('wss', isV6 ? metadata.sslHostV6 : metadata.sslHost, metadata.sslPort)
  return place('ws', isV6 ? metadata.hostV6 : metadata.host, metadata.port)
}
