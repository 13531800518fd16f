/** Records of the browser's statistics reports. Bytes and packets are counted from a connection's begin. */
import type { MediaKind } from '../types/media'

/**
 * These four records are both the defaults and the list of what is read: `take` copies only keys
 * that exist here, so a new statistic needs its key added with a starting value.
 */
const audioSent = { bytesSent: 0, packetsSent: 0, retransmittedPacketsSent: 0, audioLevel: 0 }
const videoSent = {
  bytesSent: 0,
  packetsSent: 0,
  framesEncoded: 0,
  frameWidth: 0,
  frameHeight: 0,
  framesSent: 0,
  retransmittedPacketsSent: 0,
  framesPerSecond: 0,
  rid: 'h',
}
const audioReceived = { bytesReceived: 0, packetsReceived: 0, packetsLost: 0, nackCount: 0, audioLevel: 0 }
const videoReceived = {
  bytesReceived: 0,
  packetsReceived: 0,
  packetsLost: 0,
  framesDecoded: 0,
  frameWidth: 0,
  frameHeight: 0,
  framesPerSecond: 0,
  nackCount: 0,
}

export interface SenderStats {
  audio: typeof audioSent
  video: typeof videoSent
  /**
   * Keeps its zeros unless an entry with the rid 'l' has sent something.
   */
  smallVideo: typeof videoSent
  /** Milliseconds. */
  rtt: number
  /**
   * Taken from the RTP entries and not from the clock; it stays 0 when the report has none.
   */
  timestamp: number
}

export interface ReceiverStats {
  audio: typeof audioReceived
  video: typeof videoReceived
  rtt: number
  timestamp: number
}

type Entry = Record<string, unknown> & { type: string }
/** `RTCStatsReport`, or plain entries in a test. */
type Report = { forEach: (take: (entry: Entry) => void) => void }

/** Takes those of an entry's values that the record knows. */
function take<Record extends object>(record: Record, entry: Entry) {
  // Walks the record's keys and not the entry's, so other fields are left out and a value the
  // browser doesn't give keeps its default.
  for (const key of Object.keys(record) as (keyof Record & string)[])
    if (entry[key] !== undefined) record[key] = entry[key] as Record[typeof key]
}

/**
 * Turns seconds into milliseconds, 0.02 into 20. Any other entry hands back the value found so
 * far, so the last pair with a time wins.
 */
const roundTrip = (entry: Entry, before: number) =>
  entry.type === 'candidate-pair' && typeof entry.currentRoundTripTime === 'number'
    ? entry.currentRoundTripTime * 1000
    : before

export function readSenderStats(report: Report, kind: MediaKind): SenderStats {
  // Copies, because `take` writes into the records and the shared defaults must stay at zero.
  const stats: SenderStats = {
    audio: { ...audioSent },
    video: { ...videoSent },
    smallVideo: { ...videoSent, rid: 'l' },
    rtt: 0,
    timestamp: 0,
  }
  report.forEach((entry) => {
    stats.rtt = roundTrip(entry, stats.rtt)
    if (entry.type === 'outbound-rtp') {
      stats.timestamp = Number(entry.timestamp)
      // Sound is taken even when no byte was sent, as there is no picture size to protect. Video
      // without a rid counts as the full picture and keeps the default 'h'.
      if (kind === 'audio') take(stats.audio, entry)
      // a layer that sends nothing would hide the size of the picture
      else if (entry.bytesSent !== 0) take(entry.rid === 'l' ? stats.smallVideo : stats.video, entry)
    } else if (entry.type === 'media-source') {
      // The level and the frame rate can also come from the source entry; of two entries that give
      // the same value, the later one in the report stays.
      if (kind === 'audio') stats.audio.audioLevel = Number(entry.audioLevel ?? 0)
      else stats.video.framesPerSecond = Number(entry.framesPerSecond ?? stats.video.framesPerSecond)
    }
  })
  return stats
}

export function readReceiverStats(report: Report, kind: MediaKind): ReceiverStats {
  const stats: ReceiverStats = { audio: { ...audioReceived }, video: { ...videoReceived }, rtt: 0, timestamp: 0 }
  report.forEach((entry) => {
    stats.rtt = roundTrip(entry, stats.rtt)
    // Round trips are read above this line, since they come from entries of another type.
    if (entry.type !== 'inbound-rtp') return
    stats.timestamp = Number(entry.timestamp)
    if (kind === 'audio') take(stats.audio, entry)
    else if (entry.bytesReceived !== 0) take(stats.video, entry)
  })
  return stats
}
