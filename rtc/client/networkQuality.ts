/*
 * Reports the quality of a client's connections on a timer until its stay ends. A tick logs and
 * emits the report at hand, while the grading it starts fills in the report for a later tick. When
 * the room has lost its signalling connection, a report of lost grades takes its place at once.
 * With events enabled in the app's configuration, a tick also samples senders and receivers.
 */
import { errorText } from '../errors'
import type { NetworkQualityReport } from '../types/client'
import { networkLevel } from './measure'
import type { RtcClient } from './RtcClient'
import { whenStayEnds } from './shared'
import { getRemoteTransportStats, getTransportStats, sampleReceivers, sampleSenders } from './statistics'

const PERIOD = 2_000
const LOST = 6
/** Grades from here on are worth a line in the log. */
const POOR = 3

/** Grades the ways out and in every 2 s, as long as the client is in a room. */
export function watchNetworkQuality(client: RtcClient) {
  // Zeros mean "not graded yet": the first tick emits them if the room is connected, as its
  // grading resolves only afterwards.
  let report: NetworkQualityReport = {
    uplinkNetworkQuality: 0,
    downlinkNetworkQuality: 0,
    downlinkNetworkQualityList: [],
  }
  const timer = setInterval(() => {
    if (client.room && !client.room.isConnected()) report = lostReport(client)
    // the grades come with the next report: nobody waits for the statistics
    else void grade(client).then((next) => (report = next))
    const { uplinkNetworkQuality, downlinkNetworkQuality } = report
    if (Math.max(uplinkNetworkQuality, downlinkNetworkQuality) >= POOR)
      client.logger.warn('network-quality', JSON.stringify(report, null, 4))
    client.emitter.emit('network-quality', report)
    if (client.appConfig?.enableEvent) void sample(client)
  }, PERIOD)
  whenStayEnds(client, () => clearInterval(timer))
}

/**
 * The list comes from the muted states rather than from the streams, so a user who sends nothing
 * is graded as lost too.
 */
const lostReport = ({ mutedStates }: RtcClient): NetworkQualityReport => ({
  uplinkNetworkQuality: LOST,
  downlinkNetworkQuality: LOST,
  downlinkNetworkQualityList: [...mutedStates.keys()].map((userId) => ({ userId, downlinkNetworkQuality: LOST })),
})

async function grade(client: RtcClient): Promise<NetworkQualityReport> {
  const hasPublication = client.publications.size > 0
  // Without a publication there is no way out to measure, so the uplink stays 0. A failure to read
  // its statistics also ends in 0 and leaves the downlink grades intact.
  const [uplink, downlink] = await Promise.all([
    hasPublication ? getTransportStats(client).catch(() => undefined) : undefined,
    getRemoteTransportStats(client),
  ])
  return {
    uplinkNetworkQuality: uplink ? networkLevel(uplink.packetLossRate, uplink.rtt) : 0,
    downlinkNetworkQuality: networkLevel(downlink.packetLossRate, downlink.rtt),
    downlinkNetworkQualityList: downlink.list.map(({ userId, packetLossRate, rtt }) => ({
      userId,
      downlinkNetworkQuality: networkLevel(packetLossRate, rtt),
    })),
  }
}

/**
 * Catches its own failures, since the timer doesn't wait for it and a rejection would go
 * unhandled.
 */
async function sample(client: RtcClient) {
  try {
    await Promise.all([sampleSenders(client), sampleReceivers(client)])
  } catch (error) {
    client.logger.warn('statistics', errorText(error))
  }
}
