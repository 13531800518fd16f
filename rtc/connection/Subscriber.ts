/*
 * Receives one audio or video track over a connection of its own. The base class drives the order:
 * `prepare` and `rewriteOffer` run while the offer is made, `rewriteAnswer` just before the answer
 * is applied. Applying the answer raises the track, which goes to the owner through `onTrack`
 * along with what the answer said about its alpha channels.
 */
import { RTC_ERROR_CODES, RtcError } from '../errors'
import type { MediaKind } from '../types/media'
import { ALPHA_MARK } from '../types/protocol'
import { PeerLink, type PeerLinkOptions } from './PeerLink'
import { askReferenceTimes, offersCodec } from './sdp'
import { readReceiverStats } from './statistics'

interface Options extends PeerLinkOptions {
  kind: MediaKind
  /** `isAlphaChannels`: the frames carry the picture above its mask. */
  onTrack: (track: MediaStreamTrack, isAlphaChannels: boolean) => void
}

/** Receives one track. */
export class Subscriber extends PeerLink {
  isAlphaChannels = false

  constructor(private options: Options) {
    super('subscribe', options)
  }

  get kind() {
    return this.options.kind
  }

  protected prepare(connection: RTCPeerConnection) {
    connection.addTransceiver(this.kind, { direction: 'recvonly' })
    // The flag is read when the track arrives, not here, where the answer isn't known yet.
    connection.ontrack = ({ track }) => this.options.onTrack(track, this.isAlphaChannels)
  }

  protected rewriteOffer(sdp: string) {
    // The base class passes an `RtcError` on unchanged, so the caller sees this code and not the
    // general one for failed offers.
    if (this.kind === 'video' && !offersCodec(sdp, 'h264'))
      throw new RtcError({
        code: RTC_ERROR_CODES.H264_NOT_SUPPORTED,
        message: 'subscribe stream failed h264 not supported',
      })
    return askReferenceTimes(sdp)
  }

  protected rewriteAnswer(sdp: string) {
    // before the answer is applied: that raises the track
    this.isAlphaChannels = sdp.includes(ALPHA_MARK)
    return sdp
  }

  /** Undefined as long as nothing can be measured. */
  async getStats() {
    const report = await this.report(this.kind)
    return report && readReceiverStats(report, this.kind)
  }
}
