/** Whether the network carries the full picture or one of half its size. */

export interface NetworkSample {
  /** Milliseconds. */
  rtt: number
  packetsSent: number
  retransmittedPacketsSent: number
}

const MAX_RTT = 150
const MAX_RETRANSMISSION = 30

const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** By how much the picture is scaled down; the first sample only tells where counting begins. */
export function chooseScale(samples: NetworkSample[]): 1 | 2 {
  const retransmissions = samples.slice(1).map((sample, index) => {
    const before = samples[index]!
    const repeated = sample.retransmittedPacketsSent - before.retransmittedPacketsSent
    return repeated > 0 ? Math.floor((100 * repeated) / (sample.packetsSent - before.packetsSent)) : 0
  })
  const rtt = average(samples.slice(1).map((sample) => sample.rtt))
  return rtt < MAX_RTT && average(retransmissions) < MAX_RETRANSMISSION ? 1 : 2
}
