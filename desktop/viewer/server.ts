import { randomBytes } from 'node:crypto'
import { createReadStream, createWriteStream, existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import pageScript from 'text:./page/viewerPage.ts'
import pageStyles from 'text:./page/viewer.css'
import type { PersonMessage, ViewerMessage } from './messages'
import { addressOf, placeFile, readPlace } from './place'

/** One open viewer: it draws what it is sent, and `receive` hears the person. */
export interface Connection {
  send: (message: ViewerMessage) => void
  /** Resolves when what was sent has left: a slow viewer must not collect pictures. */
  drained: () => Promise<void>
  /** Lets the viewer's browser save a file; answers the address for that. */
  offer: (path: string) => string
}

export interface ViewerSession {
  /** Resolves when it has taken effect; the viewer sends the next messages then. */
  receive: (message: PersonMessage) => void | Promise<void>
  end: () => void
}

/** Serves the viewer; answers its address. */
export async function serveViewer(
  dataFolder: string,
  open: (connection: Connection) => ViewerSession,
): Promise<string> {
  const sessions = new Map<string, ViewerSession>()
  const uploads = mkdtempSync(join(tmpdir(), 'viewer-files-'))
  process.on('exit', () => rmSync(uploads, { recursive: true, force: true }))
  const offered = new Map<string, string>()
  const { port, key } = readPlace(dataFolder)

  const server = createServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://viewer')
    const viewer = searchParams.get('viewer') ?? ''
    const answer = {
      [`GET /${key}`]: () => sendPage(response),
      [`GET /${key}/messages`]: () =>
        sendMessages(response, viewer, sessions, (connection) =>
          open({
            ...connection,
            offer: (path) => {
              const id = randomBytes(16).toString('hex')
              offered.set(id, path)
              return `/${key}/files?id=${id}`
            },
          }),
        ),
      [`GET /${key}/files`]: () => sendFile(response, offered.get(searchParams.get('id') ?? '')),
      [`POST /${key}/messages`]: () => receiveMessages(request, response, sessions.get(viewer)),
      [`PUT /${key}/files`]: () => receiveFile(request, response, uploads, searchParams.get('name') ?? ''),
    }[`${request.method} ${pathname}`]
    if (!answer) response.writeHead(404).end()
    else void Promise.resolve(answer()).catch((error: unknown) => response.writeHead(500).end(String(error)))
  })
  const address = await listen(server, port)
  server.unref()
  const place = { port: address.port, key }
  writeFileSync(placeFile(dataFolder), JSON.stringify(place), { mode: 0o600 })
  return addressOf(place)
}

/** Takes another port when the wanted one is in use. */
function listen(server: Server, port: number): Promise<AddressInfo> {
  return new Promise((resolve, reject) => {
    server.once('error', (error) => {
      if (port === 0) reject(error)
      else listen(server, 0).then(resolve, reject)
    })
    server.listen(port, '127.0.0.1', () => resolve(server.address() as AddressInfo))
  })
}

const page = `<!doctype html>
<html lang="zh">
<meta charset="utf-8">
<title>Desktop</title>
<link rel="icon" href="data:,">
<style>${pageStyles}</style>
<body>
<script>${pageScript.replaceAll('</script', '<\\/script')}</script>
`

function sendPage(response: ServerResponse): void {
  response.writeHead(200, { 'content-type': 'text/html', 'cache-control': 'no-store' }).end(page)
}

/** Messages go out as server-sent events and come back by POST, both in order. */
function sendMessages(
  response: ServerResponse,
  viewer: string,
  sessions: Map<string, ViewerSession>,
  open: (connection: Omit<Connection, 'offer'>) => ViewerSession,
): void {
  response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
  const session = open({
    send: (message) => void response.write(`data: ${JSON.stringify(message)}\n\n`),
    drained: () =>
      new Promise((resolve) => {
        if (response.writableNeedDrain) response.once('drain', resolve)
        else resolve()
      }),
  })
  sessions.set(viewer, session)
  response.on('close', () => {
    session.end()
    if (sessions.get(viewer) === session) sessions.delete(viewer)
  })
}

async function receiveMessages(
  request: IncomingMessage,
  response: ServerResponse,
  session: ViewerSession | undefined,
): Promise<void> {
  const messages = JSON.parse(await text(request)) as PersonMessage[]
  for (const message of messages) await session?.receive(message)
  response.writeHead(session ? 204 : 410).end()
}

/** To be saved, never to be shown: as a page of this address it could work the desktop. */
async function sendFile(response: ServerResponse, path: string | undefined): Promise<void> {
  if (!path || !existsSync(path)) return void response.writeHead(404).end()
  response.writeHead(200, {
    'content-type': 'application/octet-stream',
    'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent(basename(path))}`,
    'x-content-type-options': 'nosniff',
  })
  await pipeline(createReadStream(path), response)
}

/** Keeps a file that the person chose, and answers its path. */
async function receiveFile(
  request: IncomingMessage,
  response: ServerResponse,
  folder: string,
  name: string,
): Promise<void> {
  const path = join(mkdtempSync(join(folder, 'file-')), basename(name) || 'file')
  await pipeline(request, createWriteStream(path))
  response.end(path)
}
