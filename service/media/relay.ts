/** The media half: receives tracks and forwards their packets to whoever subscribed, without decoding them. */
import {
  RTCPeerConnection,
  RTCRtpCodecParameters,
  type RTCRtpTransceiver,
  type RtpPacket,
  useSdesMid as midExtension,
  useSdesRTPStreamId as layerExtension,
} from 'werift'

type Kind = 'audio' | 'video'

const OPUS = new RTCRtpCodecParameters({ mimeType: 'audio/opus', clockRate: 48_000, channels: 2 })
/** What telephones speak: 8,000 samples a second, a byte each. */
export const PCMU = new RTCRtpCodecParameters({ mimeType: 'audio/PCMU', clockRate: 8_000, channels: 1, payloadType: 0 })
const H264 = new RTCRtpCodecParameters({ mimeType: 'video/H264', clockRate: 90_000 })
const headerExtensions = { audio: [midExtension()], video: [midExtension(), layerExtension()] }

/** A connection by its answer: every candidate is in it. */
export interface Media {
  sdp: string
  close: () => void
}

const open = new Set<RTCPeerConnection>()

export const openConnections = () => open.size

async function answer(offer: string, direction: 'recvonly' | 'sendonly', sound = OPUS) {
  // browsers on machines without a network know no other address
  const iceAdditionalHostAddresses = ['127.0.0.1']
  const codecs = { audio: [sound], video: [H264] }
  const connection = new RTCPeerConnection({ codecs, headerExtensions, iceAdditionalHostAddresses })
  await connection.setRemoteDescription({ type: 'offer', sdp: offer })
  const transceivers = connection.getTransceivers()
  for (const transceiver of transceivers) transceiver.setDirection(direction)
  await connection.setLocalDescription(await connection.createAnswer())
  open.add(connection)
  const close = () => {
    open.delete(connection)
    void connection.close()
  }
  return { connection, transceivers, sdp: connection.localDescription!.sdp, close }
}

/** One who receives a source: which layer, and how a packet gets there. */
interface Output {
  rid: string
  send: (packet: RtpPacket) => void
}

/** The sound or the picture of a stream. It outlives the connection that it comes by, and so do its outputs. */
export class Source {
  private outputs = new Set<Output>()
  /** Makes the sender begin a new picture: nothing can be shown before one. */
  askKeyFrame = () => {}

  constructor(readonly sound = OPUS) {}

  add(output: Output) {
    this.outputs.add(output)
    this.askKeyFrame()
  }

  remove(output: Output) {
    this.outputs.delete(output)
  }

  take(packet: RtpPacket, rid = 'h') {
    for (const output of this.outputs) if (output.rid === rid) output.send(packet)
  }
}

/** Feeds the sources with the tracks of an offer. */
export async function receive(offer: string, sources: Record<Kind, Source>): Promise<Media> {
  const { transceivers, sdp, close } = await answer(offer, 'recvonly')
  for (const { kind, receiver } of transceivers) {
    const source = sources[kind as Kind]
    const senders = new Set<number>()
    for (const track of receiver.tracks)
      track.onReceiveRtp.subscribe((packet) => {
        senders.add(packet.header.ssrc)
        source.take(packet, track.rid)
      })
    source.askKeyFrame = () => senders.forEach((ssrc) => void receiver.sendRtcpPLI(ssrc).catch(() => {}))
  }
  return { sdp, close }
}

function outputOf({ sender }: RTCRtpTransceiver, rid: string): Output {
  let from: number | undefined
  return {
    rid,
    send(packet) {
      const copy = packet.clone()
      // another layer or another connection counts on its own: go on where the last one ended
      if (from !== undefined && from !== copy.header.ssrc) sender.replaceRTP(copy.header, true)
      from = copy.header.ssrc
      sender.sendRtp(copy).catch(() => {})
    },
  }
}

/** Sends what the sources get on to the one who offers to receive. */
export async function forward(offer: string, sources: Partial<Record<Kind, Source>>, rid: string) {
  const { connection, transceivers, sdp, close } = await answer(offer, 'sendonly', sources.audio?.sound)
  const links = transceivers.flatMap((transceiver) => {
    const source = sources[transceiver.kind as Kind]
    if (!source) return []
    // sound has no layers
    const output = outputOf(transceiver, transceiver.kind === 'video' ? rid : 'h')
    transceiver.sender.onPictureLossIndication.subscribe(() => source.askKeyFrame())
    return [{ kind: transceiver.kind, source, output }]
  })
  connection.connectionStateChange.subscribe((state) => {
    if (state === 'connected') for (const { source, output } of links) source.add(output)
  })
  return {
    sdp,
    switchLayer(next: string) {
      for (const { kind, source, output } of links)
        if (kind === 'video') {
          output.rid = next
          source.askKeyFrame()
        }
    },
    close() {
      for (const { source, output } of links) source.remove(output)
      close()
    },
  }
}

export type Forwarding = Awaited<ReturnType<typeof forward>>
