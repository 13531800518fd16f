/**
 * Media connections without a network: an offer names the connection that made it, and the server's half links the two
 * ends. Nothing is sent; what somebody would hear or see can be asked of their connection.
 */
import type { MediaKind } from '../types/media'
import { takeTime, Track } from './devices'

/** Of both ends, by the text that an offer names them with. */
const connections = new Map<string, Connection>()
const openEnds = new Set<Connection>()

export const openConnections = () => openEnds.size
export const connectionsOfPages = () =>
  [...connections.values()].filter(({ connectionState }) => connectionState !== 'closed')

export function forgetConnections() {
  connections.clear()
  openEnds.clear()
}

const CODECS = { audio: '111 opus/48000/2', video: '102 H264/90000' }

export class Sender {
  track?: Track
  private last = Promise.resolve()
  getStats = async () => new Map()
  getParameters = () => ({ encodings: [{}] })
  setParameters = () => takeTime(5)

  async replaceTrack(track: Track) {
    Track.handleUse(track)
    this.last = this.last.then(() => takeTime(5))
    await this.last
    this.track = track
  }
}

export class Connection extends EventTarget {
  connectionState: RTCPeerConnectionState = 'new'
  iceGatheringState: RTCIceGatheringState = 'new'
  localDescription?: { sdp: string }
  onconnectionstatechange: (() => void) | null = null
  ontrack: ((event: { track: Track }) => void) | null = null
  /** What the server forwards to this connection. */
  source?: Source
  layer = ''
  private readonly name = `made-up:${connections.size}.`
  private kind: MediaKind = 'video'
  private readonly sender = new Sender()
  private readonly received = new Map<MediaKind, Track>()

  constructor() {
    super()
    connections.set(this.name, this)
  }

  addTransceiver(what: Track | MediaKind) {
    this.kind = typeof what === 'string' ? what : what.kind
    if (typeof what === 'string') return
    Track.handleUse(what)
    this.sender.track = what
  }

  async createOffer() {
    await takeTime(20)
    return { sdp: [`m=${this.kind}`, `a=rtpmap:${CODECS[this.kind]}`, `a=${this.name}`, ''].join('\r\n') }
  }

  async setLocalDescription({ sdp }: { sdp: string }) {
    await takeTime(5)
    this.localDescription = { sdp: `${sdp}a=candidate:1 1 udp 1 127.0.0.1 1 typ host\r\n` }
    void takeTime(30).then(() => {
      this.iceGatheringState = 'complete'
      this.dispatchEvent(new Event('icegatheringstatechange'))
    })
  }

  async setRemoteDescription() {
    await takeTime(5)
    if (this.connectionState === 'closed') throw new DOMException('closed', 'InvalidStateError')
    if (!this.sender.track) {
      const track = new Track(this.kind, 'received')
      this.received.set(this.kind, track)
      this.ontrack?.({ track })
    }
    await takeTime(5)
    void takeTime(100).then(() => this.change(openEnds.has(this) ? 'connected' : 'disconnected'))
  }

  private change(state: RTCPeerConnectionState) {
    if (this.connectionState === 'closed') return
    this.connectionState = state
    this.onconnectionstatechange?.()
    // browsers wait that long before they give up
    if (state === 'disconnected') setTimeout(() => this.change('failed'), 15_000)
  }

  /** The server has closed its end. */
  lose() {
    void takeTime(100).then(() => this.connectionState === 'connected' && this.change('disconnected'))
  }

  getSenders() {
    return [this.sender]
  }
  getReceivers = () => [...this.received.values()].map((track) => ({ track, getStats: async () => new Map() }))
  getStats = async () => new Map()

  close() {
    this.connectionState = 'closed'
    // the server hears nothing of it any more
    openEnds.delete(this)
  }

  /** The track that goes out by this connection, if any does. */
  outgoing() {
    return openEnds.has(this) && this.connectionState === 'connected' ? this.sender.track : undefined
  }

  /** The other person's track, when this connection brings the one that is shown here. */
  incoming(shown: unknown) {
    const isShown = openEnds.has(this) && this.connectionState === 'connected' && this.received.get(this.kind) === shown
    return isShown ? this.source?.sender?.outgoing() : undefined
  }
}

/** The sound or the picture of a stream, as the server knows it. */
export class Source {
  sender?: Connection
}

async function answer(offer: string) {
  await takeTime(30)
  const connection = connections.get(/made-up:\d+\./.exec(offer)![0])!
  if (connection.connectionState !== 'closed') openEnds.add(connection)
  const close = () => {
    openEnds.delete(connection)
    connection.lose()
  }
  return { connection, sdp: 'answer', close }
}

type Sources = Partial<Record<MediaKind, Source>>

export async function receive(offer: string, sources: Sources) {
  const { connection, sdp, close } = await answer(offer)
  for (const source of Object.values(sources)) source.sender = connection
  return { sdp, close }
}

export async function forward(offer: string, { audio, video }: Sources, rid: string) {
  const { connection, sdp, close } = await answer(offer)
  connection.source = audio ?? video
  connection.layer = rid
  return { sdp, close, switchLayer: (next: string) => void (connection.layer = next) }
}
