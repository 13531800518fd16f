/** What offers and answers have to say beyond what browsers write. */

const linesOf = (sdp: string) => sdp.split('\r\n')
const textOf = (lines: string[]) => lines.join('\r\n')

const MIN_BITRATE = 'x-google-min-bitrate'

const withMinBitrate = (lines: string[], bitrate: number) =>
  bitrate > 0 && !lines.some((line) => line.includes(MIN_BITRATE))
    ? lines.map((line) => (line.startsWith('a=fmtp:') ? `${line};${MIN_BITRATE}=${bitrate}` : line))
    : lines

export const offersCodec = (sdp: string, codec: 'h264' | 'opus') => sdp.toLowerCase().includes(codec)

/** Leaves one codec in the offer of one track, without retransmission and error correction of their own. */
export function keepCodec(sdp: string, codec: 'h264' | 'opus') {
  const lines = linesOf(sdp)
  const others = new Set(
    lines.flatMap((line) => {
      const [, payload] = /^a=rtpmap:(\d+) /.exec(line) ?? []
      return payload && !offersCodec(line, codec) ? [payload] : []
    }),
  )
  return textOf(lines.filter((line) => !others.has(/^a=(?:rtpmap|fmtp|rtcp-fb):(\d+) /.exec(line)?.[1] ?? '')))
}

/** The offer of a picture asks for a bitrate that it never falls below, in kbit/s. */
export const askMinBitrate = (sdp: string, bitrate: number) => textOf(withMinBitrate(linesOf(sdp), bitrate))

/** Asks for the receiver's reference times, by which the server measures the way to it. */
export function askReferenceTimes(sdp: string) {
  const [session = '', ...sections] = sdp.split(/(?=^m=)/m)
  const asked = sections.map((section) => {
    const lines = linesOf(section)
    const payloads = lines[0]!.split(' ').slice(3)
    const last = lines.findLastIndex((line) => line.startsWith('a=rtcp-fb:'))
    // without any feedback line, behind the last line of the section
    const place = last === -1 ? lines.length - 1 : last + 1
    return textOf(lines.toSpliced(place, 0, ...payloads.map((payload) => `a=rtcp-fb:${payload} rrtr`)))
  })
  return session + asked.join('')
}

export type IceType = 'auto' | 'tcp' | 'udp'

/** Takes the other transport's first candidate out of an answer, when it offers both. */
export function preferTransport(sdp: string, iceType: IceType) {
  if (iceType === 'auto') return sdp
  const lines = linesOf(sdp)
  const find = (transport: string) =>
    lines.findIndex((line) => line.includes('a=candidate') && line.toLowerCase().includes(transport))
  const [udp, tcp] = [find('udp'), find('tcp')]
  if (udp === -1 || tcp === -1) return undefined
  return textOf(lines.toSpliced(iceType === 'tcp' ? udp : tcp, 1))
}

/** What a publication's answer lacks for the sender: short packets of sound, a lowest bitrate. */
export function completeAnswer(sdp: string, minBitrate: number) {
  const lines = linesOf(sdp)
  const place = lines.findIndex((line) => line.includes('a=fmtp'))
  const timed = sdp.includes('a=ptime') || place === -1 ? lines : lines.toSpliced(place, 0, 'a=ptime:10')
  return textOf(withMinBitrate(timed, minBitrate))
}
