/** What offers and answers have to say beyond what browsers write. */

/** Some servers end their lines with a bare line feed. */
const linesOf = (sdp: string) => sdp.split(/\r?\n/)
const textOf = (lines: string[]) => lines.join('\r\n')

const insert = (lines: string[], place: number, ...more: string[]) => [
  ...lines.slice(0, place),
  ...more,
  ...lines.slice(place),
]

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
    const last = lines.map((line) => line.startsWith('a=rtcp-fb:')).lastIndexOf(true)
    // without any feedback line, behind the last line of the section
    const place = last === -1 ? lines.length - 1 : last + 1
    return textOf(insert(lines, place, ...payloads.map((payload) => `a=rtcp-fb:${payload} rrtr`)))
  })
  return session + asked.join('')
}

export type IceType = 'auto' | 'tcp' | 'udp'

/** Takes the other transport's candidates out of an answer, when it offers both; undefined when there is no choice. */
export function preferTransport(sdp: string, iceType: IceType) {
  const lines = linesOf(sdp)
  if (iceType === 'auto') return textOf(lines)
  const transports = lines.map((line) => /^a=candidate:\S+ \d+ (udp|tcp) /i.exec(line)?.[1]?.toLowerCase())
  if (!transports.includes('udp') || !transports.includes('tcp')) return undefined
  return textOf(lines.filter((_line, index) => (transports[index] ?? iceType) === iceType))
}

/** What a publication's answer lacks for the sender: short packets of sound, a lowest bitrate. */
export function completeAnswer(sdp: string, minBitrate: number) {
  const lines = linesOf(sdp)
  const place = lines.findIndex((line) => line.includes('a=fmtp'))
  const timed = sdp.includes('a=ptime') || place === -1 ? lines : insert(lines, place, 'a=ptime:10')
  return textOf(withMinBitrate(timed, minBitrate))
}
