/** Rates and losses between two measurements of one track. */
import type { ReceiverStats, SenderStats } from '../connection/statistics'

interface Counters {
  bytes: number
  /** Sent or received. */
  packets: number
  /** Packets sent again, or asked for again. */
  repeated: number
  lost: number
  /** Milliseconds; 0 before the first measurement. */
  timestamp: number
}

export interface Measured extends Counters {
  /** 0 to 1. */
  lossRate: number
}

export const NOT_MEASURED: Measured = { bytes: 0, packets: 0, repeated: 0, lost: 0, timestamp: 0, lossRate: 0 }

const round = (value: number, decimals: number) => Number(value.toFixed(decimals))

/** In kbit/s. */
export function rateSince(before: Counters, now: Counters) {
  const bytes = now.bytes - before.bytes
  const seconds = (now.timestamp - before.timestamp) / 1000
  // A counter that stood still or began again lower gives 0, and so does a clock that hasn't moved
  // on, which also avoids dividing by zero. 256,000 bytes in 2,000 ms give 8 * 256,000 / 2 / 1,024
  // = 1,000.
  return bytes > 0 && seconds > 0 ? round((8 * bytes) / seconds / 1024, 2) : 0
}

function sendingLoss(before: Counters, now: Counters) {
  const repeated = now.repeated - before.repeated
  const sent = now.packets - before.packets
  // Packets sent again stand in for lost ones. 5 repeated of 200 sent give 0.025, and the cap
  // holds the rate at 1 when repeats outnumber what was sent.
  return repeated > 0 && sent > 0 ? round(Math.min(repeated / sent, 1), 6) : 0
}

export function receivingLoss(before: Counters, now: Counters) {
  const received = now.packets - before.packets
  const repeated = now.repeated - before.repeated
  const lost = now.lost - before.lost
  if (repeated <= 0 || received <= 0) return 0
  if (repeated > received) return 1
  // The total of lost packets can shrink when late ones arrive, so a negative difference is left
  // out. Otherwise 90 received, 10 lost and 5 repeated give 15 / 100 = 0.15. Repeated is at most
  // received here, so the result can't exceed 1.
  return round(lost < 0 ? repeated / received : (lost + repeated) / (lost + received), 6)
}

type Sent = SenderStats['audio'] | SenderStats['video']

export function measureSent(before: Measured, stats: Sent, timestamp: number): Measured {
  const now = {
    bytes: stats.bytesSent,
    packets: stats.packetsSent,
    repeated: stats.retransmittedPacketsSent,
    lost: 0,
    timestamp,
  }
  return { ...now, lossRate: sendingLoss(before, now) }
}

type Received = ReceiverStats['audio'] | ReceiverStats['video']

export function measureReceived(before: Measured, stats: Received, timestamp: number): Measured {
  const now = {
    bytes: stats.bytesReceived,
    packets: stats.packetsReceived,
    repeated: stats.nackCount,
    lost: stats.packetsLost,
    timestamp,
  }
  return { ...now, lossRate: receivingLoss(before, now) }
}

/** 1 best to 5 worst, 0 when nothing was measured, which is -1. The loss is a rate, the round trip in milliseconds. */
export function networkLevel(lossRate: number, rtt: number) {
  const loss = lossRate * 100
  if (loss > 50 || rtt > 500) return 5
  if (loss > 30 || rtt > 350) return 4
  if (loss > 20 || rtt > 200) return 3
  if (loss > 10 || rtt > 100) return 2
  // One measured value is enough for a grade; only -1 for both ends at 0. The limits are
  // exclusive: a loss of 0.1 with 100 ms is still 1, while 0.25 with 80 ms is 3.
  return loss >= 0 || rtt >= 0 ? 1 : 0
}
