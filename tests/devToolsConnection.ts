import type { ConnectOverCDPTransport } from 'playwright'
import { WebSocket } from 'ws'

/** Playwright's own connection packs every message, though both ends are on this machine. */
export async function connectDevTools(address: string): Promise<ConnectOverCDPTransport> {
  const { webSocketDebuggerUrl } = (await (await fetch(`${address}/json/version`)).json()) as {
    webSocketDebuggerUrl: string
  }
  const socket = new WebSocket(webSocketDebuggerUrl, {
    perMessageDeflate: false,
    allowSynchronousEvents: false,
  })
  await new Promise<void>((resolve, reject) => socket.once('open', resolve).once('error', reject))
  const connection: ConnectOverCDPTransport = {
    send: (message) => socket.send(JSON.stringify(message)),
    close: () => socket.close(),
  }
  // Playwright finishes with one message before it hears the next, or it may wait for a page for good
  socket.on('message', (data: Buffer) => {
    setImmediate(() => connection.onmessage?.(JSON.parse(data.toString()) as object))
  })
  socket.on('close', () => connection.onclose?.())
  return connection
}
