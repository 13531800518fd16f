import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import {
  type Bitrate,
  type MediaKind,
  type SimulcastLayer,
  SimulcastType,
  type SmallStreamConfig,
} from '../types/media'
import { PeerLink, type PeerLinkOptions } from './PeerLink'
import { chooseScale, type NetworkSample } from './resolution'
import { askMinBitrate, completeAnswer, keepCodec, offersCodec } from './sdp'
import { readSenderStats } from './statistics'

const SAMPLE_PERIOD = 1_000
/** The network is judged after so many samples. */
const SAMPLES = 4
/** Measurements without a byte sent after which the track is attached anew, and how often that is tried. */
const SILENT_MEASUREMENTS = 4
const MAX_REATTACHMENTS = 6
/** Of smaller pictures, in points, browsers send the full layer only. */
const LEAST_FOR_LAYERS = 480 * 270

interface Options extends PeerLinkOptions {
  track: MediaStreamTrack
  mediaStream: MediaStream
  bitrate: Bitrate
  /** Of the video profile, in kbit/s; 0 when it has none. */
  minBitrate: number
  maxBitrate: number
  /** A small picture goes out beside the full one. */
  smallStream?: SmallStreamConfig
}

/** The lowest bitrate to ask for, in kbit/s; two layers need more than one. */
export const lowestBitrate = (profileMinimum: number, bitrate: number, hasLayers: boolean) =>
  profileMinimum || Math.min(bitrate, hasLayers ? 600 : 200)

/** Sends one track. */
export class Publisher extends PeerLink {
  private track: MediaStreamTrack
  private silentMeasurements = 0
  private reattachments = 0
  private samples: NetworkSample[] = []
  private scale: 1 | 2 = 1
  private networkTimer?: ReturnType<typeof setInterval>

  constructor(private options: Options) {
    super('publish', options)
    this.track = options.track
  }

  get kind() {
    return this.track.kind as MediaKind
  }

  private minBitrate() {
    const { minBitrate, bitrate, smallStream } = this.options
    return lowestBitrate(minBitrate, bitrate.video, smallStream !== undefined)
  }

  isMuted() {
    return !this.track.enabled
  }

  private captureSize() {
    const { width = 0, height = 0 } = this.track.getSettings()
    return { width, height }
  }

  /** The layers that go out, as others are told of them. */
  layers(): SimulcastLayer[] {
    const { smallStream } = this.options
    const { width, height } = this.captureSize()
    if (!smallStream || !width || !height) return []
    const full = { type: SimulcastType.BigStream, maxWidth: width, maxHeight: height }
    if (width * height < LEAST_FOR_LAYERS) return [full]
    return [full, { type: SimulcastType.SmallStream, maxWidth: smallStream.width, maxHeight: smallStream.height }]
  }

  private encodings(): RTCRtpEncodingParameters[] {
    const { smallStream } = this.options
    const scale = this.smallScale()
    if (!smallStream || !scale) return []
    return [
      { rid: 'h', active: true, scaleResolutionDownBy: 1 },
      { rid: 'l', active: true, scaleResolutionDownBy: scale, maxBitrate: smallStream.bitrate * 1000 },
    ]
  }

  /** Undefined as long as the size of the picture isn't known. */
  private smallScale() {
    const { height } = this.captureSize()
    // a layer can't be larger than the picture
    return height ? Math.max(1, height / (this.options.smallStream?.height || height)) : undefined
  }

  protected prepare(connection: RTCPeerConnection) {
    const { mediaStream } = this.options
    const sendEncodings = this.kind === 'video' ? this.encodings() : []
    connection.addTransceiver(this.track, { direction: 'sendonly', streams: [mediaStream], sendEncodings })
  }

  protected rewriteOffer(sdp: string) {
    const codec = this.kind === 'video' ? 'h264' : 'opus'
    if (!offersCodec(sdp, codec)) {
      this.base.logger.warn(sdp)
      throw this.kind === 'video'
        ? new RtcError({
            code: RTC_ERROR_CODES.H264_NOT_SUPPORTED,
            message: 'publish stream failed h264 not supported',
          })
        : new RtcError({ code: RTC_ERROR_CODES.PUBLISH_STREAM_FAILED, message: 'opus not supported' })
    }
    const kept = keepCodec(sdp, codec)
    return this.kind === 'video' ? askMinBitrate(kept, this.minBitrate()) : kept
  }

  /** Leaves one codec where browsers can be told so; no offer of this library needs it, as its text is cut down. */
  filterCodecs(track: MediaStreamTrack) {
    const name = track.kind === 'audio' ? 'opus' : 'H264'
    const codecs = RTCRtpSender.getCapabilities?.(track.kind)?.codecs.filter(({ mimeType }) => mimeType.includes(name))
    if (codecs) this.connection?.getTransceivers()[0]?.setCodecPreferences?.(codecs)
  }

  protected rewriteAnswer(sdp: string) {
    return completeAnswer(sdp, this.kind === 'video' ? this.minBitrate() : 0)
  }

  override async offer() {
    const sdp = await super.offer()
    if (sdp.includes('a=candidate')) return sdp
    throw new RtcError({ code: RTC_ERROR_CODES.CANDIDATE_COLLECT_FAILED, message: 'candidate is null' })
  }

  override async setRemoteDescription(answer: string) {
    await super.setRemoteDescription(answer)
    // the track may have ended meanwhile
    if (!this.connection) return
    const { bitrate, maxBitrate, smallStream } = this.options
    if (this.kind === 'video' && smallStream)
      this.networkTimer ??= setInterval(() => void this.followNetwork(), SAMPLE_PERIOD)
    const limit = this.kind === 'video' ? maxBitrate || bitrate.video : bitrate.audio
    await this.changeEncoding({ maxBitrate: limit * 1000 })
  }

  /** Changes the first encoding: the full picture, or the only one; the second is the small picture. */
  private async changeEncoding(change: RTCRtpEncodingParameters, position = 0) {
    const sender = this.connection?.getSenders()[0]
    const parameters = sender?.getParameters()
    const encoding = parameters?.encodings[position]
    if (!sender || !parameters || !encoding) return
    Object.assign(encoding, change)
    try {
      await sender.setParameters(parameters)
      this.base.logger.info(`${this.kind} set encoding`, JSON.stringify(change))
    } catch (error) {
      this.base.logger.warn(`${this.kind} set encoding error`, errorText(error))
    }
  }

  /** Halves the picture while the network is poor, so that the small layer keeps its share. */
  private async followNetwork() {
    const stats = await this.getStats()
    const { packetsSent = 0, retransmittedPacketsSent = 0 } = stats?.video ?? {}
    this.samples.push({ rtt: stats?.rtt ?? 0, packetsSent, retransmittedPacketsSent })
    if (this.samples.length <= SAMPLES) return
    const scale = chooseScale(this.samples)
    this.samples = this.samples.slice(-1)
    if (scale === this.scale) return
    this.scale = scale
    await this.changeEncoding({ scaleResolutionDownBy: scale })
  }

  /** Sends another track in the place of the one before. */
  async replaceTrack(track: MediaStreamTrack) {
    this.track = track
    await this.attach()
    const scale = this.smallScale()
    if (scale) await this.changeEncoding({ scaleResolutionDownBy: scale }, 1)
  }

  private async attach() {
    await this.connection?.getSenders()[0]?.replaceTrack(this.track)
  }

  /** Some captures only start when they are attached again. */
  private async reattach() {
    try {
      await this.attach()
    } catch (error) {
      this.base.logger.warn(`${this.kind} was not attached again`, errorText(error))
    }
  }

  protected override connected() {
    void this.reattach()
  }

  /** Undefined as long as nothing can be measured. */
  async getStats() {
    const report = await this.report(this.kind)
    return report && readSenderStats(report, this.kind)
  }

  /** Told of each measurement that saw no byte sent. */
  sentNothing() {
    if (this.connection?.connectionState !== 'connected') return
    this.silentMeasurements += 1
    if (this.silentMeasurements < SILENT_MEASUREMENTS || this.reattachments >= MAX_REATTACHMENTS) return
    this.silentMeasurements = 0
    this.reattachments += 1
    const count = this.reattachments
    this.base.logger.info(`replace the track because the ${this.kind} bytes sent is 0,recover count:${count}`)
    void this.reattach()
  }

  override close() {
    clearInterval(this.networkTimer)
    this.networkTimer = undefined
    this.samples = []
    this.scale = 1
    this.silentMeasurements = this.reattachments = 0
    super.close()
  }
}
