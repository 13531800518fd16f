import type { EventEmitter } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { createServer as createTlsServer } from 'node:https'
import type { AddressInfo, Socket } from 'node:net'
import { WebSocketServer } from 'ws'
import type { DispatchAnswer, SignalMethod, SignalNotifications, SignalRequests } from '../../rtc/types/protocol'
import { withNulls } from '../control/nulls'
import { readBody } from '../http/body'
import { addressOf, isFromThisMachine } from '../http/crossOrigin'
import { type Member, MediaRoom, Refused } from './MediaRoom'
import { openConnections } from './relay'

/** How a request goes wrong: refused, or never answered. */
export type Fault = 'refuse' | 'silence'

/** Whether a request goes wrong, by what it says and by who has sent it. */
type IsMeant = (params: unknown, userId: string) => boolean

export interface Message {
  userId: string
  method: string
  params?: unknown
}

/** What is needed of a socket; it raises "message", "error" and "close". */
interface SignalSocket extends EventEmitter {
  send: (text: string) => void
  close: (code: number) => void
  terminate: () => void
}

interface Options {
  tls?: { key: string; cert: string }
}

type Params<Method extends SignalMethod> = SignalRequests[Method]['params']

/** Code of a socket that closes because of what it was sent. */
const UNREADABLE = 1003

const WEB_REQUESTS = {
  'app/config/get': {
    declaration: 'AppConfigAnswer',
    answer: () => ({ serverTs: Date.now(), enableLog: true, enableEvent: true }),
  },
  'dispatch/get-can-use': {
    declaration: 'DispatchAnswer',
    answer: ({ headers }: IncomingMessage): DispatchAnswer => {
      const [, host, port] = /^(.*):(\d+)$/.exec(headers.host ?? '') ?? []
      return { metadata: { host, port, sslHost: host, sslPort: port } }
    },
  },
  'logging/collect/list': { declaration: '', answer: () => null },
}
/** What is said of a method, with nulls when the service shall write them. */
const filled = (declaration: 'SignalRequests' | 'SignalNotifications', method: string, content: object) =>
  (withNulls(declaration, { [method]: content }) as Record<string, unknown>)[method]

type WebRequest = keyof typeof WEB_REQUESTS

/** In bytes, of a request or a message. */
const LARGEST = 1024 * 1024
/** Of messages and of log uploads the newest stay. */
const KEPT = 2_000

function keep<T>(list: T[], entry: T) {
  list.push(entry)
  if (list.length > KEPT) list.shift()
}

/**
 * The media library's servers in one: its web requests, its signalling socket, its media connections. Tests also ask it
 * for trouble by the methods below; the demonstration page cuts a connection by POST /control/cut with the user's id.
 */
export class MediaServer {
  private rooms = new Map<string, MediaRoom>()
  private sockets = new Map<Member, SignalSocket>()
  private faults = new Map<string, { fault: Fault; isMeant: IsMeant }>()
  private connections = new Set<Socket>()
  private listener
  /** Signalling requests in the order in which they came. */
  readonly messages: Message[] = []
  /** Bodies of the log uploads. */
  readonly uploads: string[] = []
  address = ''

  constructor(private options: Options = {}) {
    const handle = (request: IncomingMessage, response: ServerResponse) => {
      if (!isFromThisMachine(request)) return void response.writeHead(403).end()
      this.answerWeb(request, response).catch((error: Error) => response.writeHead(400).end(error.message))
    }
    this.listener = options.tls ? createTlsServer(options.tls, handle) : createServer(handle)
    this.listener.on('connection', (socket) => {
      this.connections.add(socket)
      socket.on('close', () => this.connections.delete(socket))
    })
    const verifyClient = ({ req }: { req: IncomingMessage }) => isFromThisMachine(req)
    const upgrade = new WebSocketServer({ server: this.listener, path: '/pemra', verifyClient, maxPayload: LARGEST })
    upgrade.on('connection', (socket, request) => this.greet(socket, addressOf(request)!.searchParams))
  }

  async listen(port = 0) {
    await new Promise<void>((resolve, reject) => {
      this.listener.once('error', reject)
      // only this machine: everybody may enter every room
      this.listener.listen(port, '127.0.0.1', resolve)
    })
    const { port: taken } = this.listener.address() as AddressInfo
    this.address = `${this.options.tls ? 'https' : 'http'}://127.0.0.1:${taken}`
    return this.address
  }

  close() {
    for (const room of this.rooms.values()) for (const member of room.members.values()) room.leave(member)
    for (const socket of this.connections) socket.destroy()
    return new Promise((resolve) => this.listener.close(resolve))
  }

  private async answerWeb(request: IncomingMessage, response: ServerResponse) {
    response.setHeader('Access-Control-Allow-Origin', '*')
    response.setHeader('Access-Control-Allow-Headers', request.headers['access-control-request-headers'] ?? '*')
    if (request.method === 'OPTIONS') {
      response.writeHead(204).end()
      return
    }
    const path = addressOf(request)!.pathname.replace('/api/v1/', '')
    const fault = this.faultOf(path)
    if (fault === 'silence') return
    const body = (await readBody(request, LARGEST)).toString()
    const answer = (status: number, data?: unknown) => {
      response.writeHead(status, { 'Content-Type': 'application/json' })
      response.end(JSON.stringify({ code: status === 200 ? 0 : status, data }))
    }
    if (path === '/control/cut') {
      const [userId = '', how] = JSON.parse(body) as string[]
      answer(200, this.cut(userId, how === 'lost'))
    } else if (!Object.hasOwn(WEB_REQUESTS, path)) answer(404)
    else if (fault === 'refuse') answer(401)
    else {
      if (path === 'logging/collect/list') keep(this.uploads, body)
      const { answer: make, declaration } = WEB_REQUESTS[path as WebRequest]
      answer(200, withNulls(declaration, make(request)))
    }
  }

  /** Talks with whoever is at the other end: `query` is that of the socket's address. */
  greet(socket: SignalSocket, query: URLSearchParams) {
    let member: Member | undefined
    const userId = query.get('userId') ?? ''
    const say = (message: object) => socket.send(JSON.stringify(message))

    const answer = async (method: SignalMethod, params: unknown): Promise<unknown> => {
      if (method === 'login') {
        const login = params as Params<'login'>
        const { member: entered, room } = this.room(login.roomId).login(login, (told, content) =>
          say({ method: told, params: filled('SignalNotifications', told, content) }),
        )
        member = entered
        this.sockets.set(member, socket)
        return { room }
      }
      if (!member) throw new Refused('not logged in')
      switch (method) {
        case 'logout':
          member.room.leave(member)
          return {}
        case 'publish':
          return member.publish(params as Params<'publish'>)
        case 'unpublish':
          return member.unpublish((params as Params<'unpublish'>).id) ?? {}
        case 'publishControl':
          return member.changeLayers(params as Params<'publishControl'>) ?? {}
        case 'controlCommand':
          return member.mute(params as Params<'controlCommand'>) ?? {}
        case 'subscribe':
          return member.subscribe(params as Params<'subscribe'>)
        case 'subscribeControl':
          return member.switchLayer(params as Params<'subscribeControl'>) ?? {}
        case 'unsubscribe':
          return member.unsubscribe((params as Params<'unsubscribe'>).id) ?? {}
        case 'switchPermission':
          return member.switchPermission((params as Params<'switchPermission'>).permission) ?? {}
        default:
          throw new Refused(`unknown method ${method as string}`)
      }
    }

    const take = async (data: Buffer) => {
      const { id, method, params } = JSON.parse(data.toString()) as { id: unknown; method: string; params?: unknown }
      if (method === 'ping') {
        if (this.faultOf('ping') !== 'silence') say({ method: 'pong' })
        return
      }
      keep(this.messages, { userId, method, params })
      const fault = this.faultOf(method, params, userId)
      if (fault === 'silence') return
      try {
        if (fault === 'refuse') throw new Refused(`${method} refused`)
        const result = await answer(method as SignalMethod, params)
        say({ jsonrpc: '2.0', id, ...(filled('SignalRequests', method, { result }) as object) })
      } catch (error) {
        if (!(error instanceof Refused)) console.error(error)
        say({ jsonrpc: '2.0', id, error: { message: error instanceof Error ? error.message : String(error) } })
      }
    }
    socket.on('message', (data: Buffer) => take(data).catch(() => socket.close(UNREADABLE)))
    socket.on('error', (error) => console.warn('A signalling socket:', error.message))
    socket.on('close', () => {
      // a second socket of the same member may have taken over already
      if (!member || this.sockets.get(member) !== socket) return
      this.sockets.delete(member)
      member.lostSocket()
    })
  }

  room(roomId: string) {
    const room = this.rooms.get(roomId) ?? new MediaRoom(roomId)
    this.rooms.set(roomId, room)
    return room
  }

  private membersNamed(userId: string) {
    return [...this.rooms.values()].flatMap((room) => room.members.get(userId) ?? [])
  }

  /** Breaks a member's socket; with `lost` nothing of theirs is kept either. */
  cut(userId: string, lost = false) {
    for (const member of this.membersNamed(userId)) {
      const socket = this.sockets.get(member)
      if (lost) member.room.leave(member)
      socket?.terminate()
    }
  }

  /** Breaks a member's media connections; the socket stays. */
  breakMedia(userId: string) {
    for (const member of this.membersNamed(userId)) member.breakMedia()
  }

  /** Throws a member out: "kicked", "repeatlogin" or "disbanded". */
  drop(userId: string, cause: string) {
    for (const member of this.membersNamed(userId)) {
      const told: SignalNotifications['drop'] = { cause }
      member.notify?.('drop', told)
      member.room.leave(member)
    }
  }

  /** Lets a signalling method, or a web request by the end of its path, go wrong until `heal`: all, or those meant. */
  fail(request: SignalMethod | 'ping' | WebRequest | (string & {}), fault: Fault, isMeant: IsMeant = () => true) {
    this.faults.set(request, { fault, isMeant })
  }

  private faultOf(request: string, params?: unknown, userId = '') {
    const known = this.faults.get(request)
    return known?.isMeant(params, userId) ? known.fault : undefined
  }

  heal() {
    this.faults.clear()
  }

  /** The streams that a room has now. */
  streams(roomId: string) {
    const members = [...(this.rooms.get(roomId)?.members.values() ?? [])]
    return members.flatMap(({ publications }) => [...publications.values()].map(({ stream }) => stream))
  }

  members(roomId: string) {
    return [...(this.rooms.get(roomId)?.members.keys() ?? [])]
  }

  removeStream(roomId: string, streamId: string) {
    for (const member of this.rooms.get(roomId)?.members.values() ?? [])
      if (member.publications.has(streamId)) member.unpublish(streamId)
  }

  /** Media connections that are open in this process. */
  connectionCount() {
    return openConnections()
  }
}
