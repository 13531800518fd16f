import { Ending } from '../Ending'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import type { Logger } from '../log/Logger'
import type { MediaKind } from '../types/media'
import { type IceType, preferTransport } from './sdp'

const REPORT_PERIOD = 2_000
/** A connection that is down for so long counts as failed; browsers take twice the time to say so. */
const PATIENCE = 10_000

export interface PeerLinkOptions {
  logger: Logger
  iceType: IceType
  /** "connected" or "failed"; the owner replaces a failed connection. */
  onState: (state: 'connected' | 'failed') => void
}

/** An offer was called off: the track has ended, or another offer has taken its place. */
export class ConnectionClosed extends Error {
  override message = 'closed while connecting'
}

/** Resolves with the offer when every candidate is in it. */
const gathered = (connection: RTCPeerConnection) =>
  new Promise<string>((resolve) => {
    const finish = () => {
      if (connection.iceGatheringState === 'complete') resolve(connection.localDescription?.sdp ?? '')
    }
    connection.addEventListener('icegatheringstatechange', finish)
    finish()
  })

/** What the connections of both directions have in common: one offer, one answer, and a new connection after a loss. */
export abstract class PeerLink {
  protected connection?: RTCPeerConnection
  private closing = new Ending()
  private reportTimer?: ReturnType<typeof setInterval>
  private downTimer?: ReturnType<typeof setTimeout>

  constructor(
    private name: 'publish' | 'subscribe',
    protected base: PeerLinkOptions,
  ) {}

  /** Adds what the connection carries. */
  protected abstract prepare(connection: RTCPeerConnection): void
  protected abstract rewriteOffer(sdp: string): string
  protected abstract rewriteAnswer(sdp: string): string

  /** Opens the connection, or one in its place, and makes the offer for it. */
  async offer(): Promise<string> {
    this.close()
    this.closing = new Ending()
    const connection = new RTCPeerConnection({ bundlePolicy: 'max-bundle' })
    this.connection = connection
    connection.onconnectionstatechange = () => this.stateChanged(connection)
    // what a connection was doing when it was closed never ends
    return this.closing.during(this.makeOffer(connection))
  }

  private async makeOffer(connection: RTCPeerConnection) {
    try {
      this.prepare(connection)
      const { sdp = '' } = await connection.createOffer()
      await connection.setLocalDescription({ type: 'offer', sdp: this.rewriteOffer(sdp) })
    } catch (error) {
      // a codec that is missing has a code of its own
      if (error instanceof RtcError) throw error
      const message = `create offer error!,${errorText(error)}`
      throw new RtcError({ code: RTC_ERROR_CODES.CREATE_OFFER_FAILED, message })
    }
    return gathered(connection)
  }

  async setRemoteDescription(answer: string) {
    const { logger, iceType } = this.base
    const sdp = preferTransport(answer, iceType)
    if (sdp === undefined) logger.error(`${this.name} answer only one iceType , not support select: ${iceType}`)
    await this.connection?.setRemoteDescription({ type: 'answer', sdp: this.rewriteAnswer(sdp ?? answer) })
    if (this.connection && this.connection.connectionState !== 'connected') this.awaitConnection()
  }

  private awaitConnection() {
    clearTimeout(this.downTimer)
    this.downTimer = setTimeout(() => {
      this.base.logger.warn(`${this.name} connection is down for ${PATIENCE} ms`)
      this.base.onState('failed')
    }, PATIENCE)
  }

  private stateChanged(connection: RTCPeerConnection) {
    const { connectionState: state } = connection
    this.base.logger.info(`${this.name} connection state: ${state}`)
    clearInterval(this.reportTimer)
    if (state === 'connecting') this.reportTimer = setInterval(() => void this.reportCandidates(), REPORT_PERIOD)
    if (state === 'disconnected') this.awaitConnection()
    if (state === 'connected' || state === 'failed') clearTimeout(this.downTimer)
    if (state === 'connected') this.connected()
    if (state === 'connected' || state === 'failed') this.base.onState(state)
  }

  protected connected() {}

  /** A connection that doesn't come about tells which ways it has tried. */
  private async reportCandidates() {
    for (const entry of (await this.connection?.getStats())?.values() ?? [])
      if (entry.type === 'candidate-pair')
        this.base.logger.warn(`${this.name} RTCIceCandidatePairStats`, JSON.stringify(entry, null, 4))
  }

  getPeerConnection() {
    return this.connection
  }

  /** The report of what carries this kind; undefined without a connection. */
  protected async report(kind: MediaKind) {
    const ends = this.name === 'publish' ? this.connection?.getSenders() : this.connection?.getReceivers()
    return ends?.find(({ track }) => track?.kind === kind)?.getStats()
  }

  close() {
    this.closing.end(new ConnectionClosed())
    clearInterval(this.reportTimer)
    clearTimeout(this.downTimer)
    if (!this.connection) return
    this.connection.onconnectionstatechange = null
    this.connection.ontrack = null
    this.connection.close()
    this.connection = undefined
    this.base.logger.info(`close ${this.name} stream peerConnection`)
  }
}
