/*
 * Reads the counters of the client's connections for two readers. The getters answer the page with
 * entries by user or with the state of the transport. The samplers walk the same publications and
 * subscriptions, write a media log line for each track they can measure and store the measurement
 * in `last`. The next sampled rate starts from there, and the transport getters take their packet
 * loss from it, so a loss is known only after a sampling round. The page's audio bitrate has a
 * mark of its own, lastAsked.
 */
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import { type MediaKind, SimulcastType } from '../types/media'
import { type Measured, measureReceived, measureSent, rateSince } from './measure'
import type { RtcClient } from './RtcClient'
import { invalidOperation, type Publication, withoutShare } from './shared'

const { INVALID_TRANSPORT_STATA } = RTC_ERROR_CODES

/** "share" in front for a screen, like the keys of remote streams. */
const keyOf = ({ stream }: Publication) => stream.userId

/** What is read of every track of a kind, by user; tracks that can't be measured yet are left out. */
async function readAll<Entry extends { kind: MediaKind }, Values>(
  entries: Iterable<Entry>,
  kind: MediaKind,
  read: (entry: Entry) => Promise<[userId: string, values: Values] | undefined>,
): Promise<Map<string, Values>> {
  // The reads run side by side. One that rejects fails the whole call, one that gives undefined is
  // dropped by the next line. If a user has two entries of the kind, the later one wins, since a
  // Map keeps the last value of a key.
  const found = await Promise.all([...entries].filter((entry) => entry.kind === kind).map(read))
  return new Map(found.filter((pair) => pair !== undefined))
}

/**
 * The work is already running when it is handed in. A rejection is reported with the given code
 * and thrown again as an RtcError that keeps the text of the cause.
 */
async function orFail<Result>(client: RtcClient, code: number, what: string, work: Promise<Result>) {
  try {
    return await work
  } catch (error) {
    reportError(client.logger, code, `${what} Stats Failed, ${errorText(error)}`)
    throw new RtcError({ code, message: errorText(error) })
  }
}

/** Bytes and packets by local user; `bitrate` in kbit/s since the last call. */
export async function getLocalAudioStats(client: RtcClient) {
  return readLocal(client, 'audio', (publication) =>
    publication.publisher.getStats().then((stats) => {
      if (!stats) return undefined
      const { bytesSent, packetsSent } = stats.audio
      // Measured from lastAsked and not from `last`, which sampleSenders moves on: sampling
      // between two calls of the page does not shorten the time that the bitrate covers.
      const now = measureSent(publication.lastAsked, stats.audio, stats.timestamp)
      const bitrate = Math.round(rateSince(publication.lastAsked, now))
      publication.lastAsked = now
      return [keyOf(publication), { bytesSent, packetsSent, bitrate }]
    }),
  )
}

/**
 * Gives counters and no rate, so unlike the audio call it stores nothing on the publication and
 * has no effect on a later call.
 */
export async function getLocalVideoStats(client: RtcClient) {
  return readLocal(client, 'video', (publication) =>
    publication.publisher.getStats().then((stats) => {
      if (!stats) return undefined
      const { bytesSent, packetsSent, framesEncoded, frameWidth, frameHeight, framesSent } = stats.video
      return [keyOf(publication), { bytesSent, packetsSent, framesEncoded, frameWidth, frameHeight, framesSent }]
    }),
  )
}

async function readLocal<Values>(
  client: RtcClient,
  kind: MediaKind,
  read: (publication: Publication) => Promise<[string, Values] | undefined>,
) {
  // One published stream with the kind is enough to go on; after that, publications whose stream
  // is not marked as published are read too. The refusal is thrown outside orFail, so it keeps its
  // own code and is not reported as a failure of the statistics.
  const publications = [...client.publications.values()]
  if (!publications.some((publication) => publication.kind === kind && publication.stream.published))
    throw invalidOperation('local stream is not published')
  const code = RTC_ERROR_CODES[kind === 'audio' ? 'LOCAL_AUDIO_STATA_ERROR' : 'LOCAL_VIDEO_STATA_ERROR']
  return orFail(client, code, `Get Local ${kind}`, readAll(publications, kind, read))
}

/** By remote user; empty while no sound is subscribed. */
export async function getRemoteAudioStats(client: RtcClient) {
  const stats = readAll(client.subscriptions.values(), 'audio', async ({ stream, subscriber }) => {
    const read = await subscriber.getStats()
    return read && [stream.userId, read.audio]
  })
  return orFail(client, RTC_ERROR_CODES.REMOTE_AUDIO_STATA_ERROR, 'Get Remote Audio', stats)
}

/** By remote user; empty while no picture is subscribed. */
export async function getRemoteVideoStats(client: RtcClient) {
  const stats = readAll(client.subscriptions.values(), 'video', async ({ stream, subscriber }) => {
    const read = await subscriber.getStats()
    if (!read) return undefined
    // Picked by name, so framesPerSecond, which sampleReceivers takes from the same object, does
    // not reach the page. The audio getter hands its counters on whole.
    const { bytesReceived, packetsReceived, packetsLost, framesDecoded, frameWidth, frameHeight } = read.video
    return [
      stream.userId,
      { bytesReceived, packetsReceived, packetsLost, framesDecoded, frameWidth, frameHeight },
    ] as const
  })
  return orFail(client, RTC_ERROR_CODES.REMOTE_VIDEO_STATA_ERROR, 'Get Remote Video', stats)
}

/** The loss that stands for a user: that of the picture, or else of the sound, once it was measured. */
function lossOf(entries: { kind: MediaKind; last: Measured }[]) {
  // A track that was not sampled yet is passed over instead of counting as free of loss. With an
  // unsampled picture and a sound whose lossRate is 3, the user's loss is 3; with neither sampled
  // it is undefined, and the caller chooses what to show.
  const measured = (wanted: MediaKind) => entries.find(({ kind, last }) => kind === wanted && last.timestamp > 0)?.last
  return (measured('video') ?? measured('audio'))?.lossRate
}

/** The state of the way out. */
export async function getTransportStats(client: RtcClient) {
  const publications = [...client.publications.values()]
  const [first] = publications
  if (!first) throw invalidOperation('local stream is not published')
  try {
    // The first publication's connection speaks for the way out, whatever its kind; only the loss
    // looks at the others.
    const stats = await first.publisher.getStats()
    if (!stats) throw new Error('there is no connection')
    // Screens do not count for the loss. If nothing but a screen goes out, or nothing was sampled
    // yet, the page gets 0.
    const own = publications.filter(({ stream }) => !stream.screen)
    return { ...stats, packetLossRate: lossOf(own) ?? 0 }
  } catch (error) {
    reportError(client.logger, INVALID_TRANSPORT_STATA, `Get transport stats error, ${errorText(error)}`)
    throw new RtcError({ code: INVALID_TRANSPORT_STATA, message: errorText(error) })
  }
}

/**
 * A user's row in the list of getRemoteTransportStats; there is one for a userId, however many of
 * its tracks are received.
 */
export interface RemoteTransport {
  userId: string
  /** -1 where nothing was measured. */
  packetLossRate: number
  /**
   * Whenever this is -1, packetLossRate is -1 as well.
   */
  rtt: number
}

/**
 * An empty list gives -1 and not the NaN of 0 / 0; [40, 60] gives 50.
 */
const mean = (values: number[]) =>
  values.length === 0 ? -1 : values.reduce((sum, value) => sum + value, 0) / values.length

/** The state of the ways in, and their mean. */
export async function getRemoteTransportStats(client: RtcClient) {
  const subscriptions = [...client.subscriptions.values()]
  // A failed read becomes an undefined rtt, so one broken connection does not cost the page the
  // state of the others.
  const read = await Promise.all(
    subscriptions.map(async ({ stream, subscriber }) => ({
      userId: stream.userId,
      rtt: await subscriber.getStats().then(
        (stats) => stats?.rtt,
        () => undefined,
      ),
    })),
  )
  const list = new Map<string, RemoteTransport>()
  const losses: number[] = []
  // The default of -1 holds in this loop alone. `read` keeps its undefined, so trips of 40,
  // undefined and 60 have a mean of 50 further down.
  for (const { userId, rtt = -1 } of read) {
    const loss = lossOf(subscriptions.filter(({ stream }) => stream.userId === userId))
    // Counted by subscription, not by user: one with sound and picture weighs twice, one without a
    // measurement adds 0. Losses of 3 for a user with two tracks and 0 for a user with one make (3
    // + 3 + 0) / 3 = 2.
    losses.push(loss ?? 0)
    if (loss !== undefined && !list.has(userId))
      list.set(userId, { userId, rtt, packetLossRate: rtt === -1 ? -1 : loss })
  }
  // Users known by their mute state still get a row when none of their tracks was measured.
  for (const userId of client.mutedStates.keys())
    if (!list.has(userId)) list.set(userId, { userId, packetLossRate: -1, rtt: -1 })
  const trips = read.flatMap(({ rtt }) => (rtt === undefined ? [] : [rtt]))
  return { packetLossRate: mean(losses), rtt: mean(trips), list: [...list.values()] }
}

const medium = (kind: MediaKind, isScreen: boolean) => (kind === 'audio' ? 'mic' : isScreen ? 'screen' : 'camera')

/** Measures each track that goes out, for the log server and for the next grade of the network. */
export async function sampleSenders(client: RtcClient) {
  // The tracks are read one after another from the live map: a publication deleted during a wait
  // is no longer visited, one added is.
  for (const publication of client.publications.values()) {
    const { id, kind, stream, publisher, last, lastSmall } = publication
    if (kind === 'audio' && stream.screen) continue
    const stats = await publisher.getStats()
    if (!stats) continue
    const { rtt, timestamp } = stats
    const now = measureSent(last, stats[kind], timestamp)
    publication.last = now
    const entry = (before: Measured, after: Measured) => ({ rate: rateSince(before, after), lost: after.lossRate, rtt })
    const layer = ({ framesPerSecond: fps, rid, frameWidth: width, frameHeight: height }: typeof stats.video) => ({
      fps,
      rid,
      width,
      height,
    })
    const streams: object[] = [kind === 'audio' ? entry(last, now) : { ...entry(last, now), ...layer(stats.video) }]
    if (kind === 'video' && client.isEnableSmallStream && !stream.screen) {
      // The local lastSmall still holds the previous measurement after the field is overwritten,
      // so the next line takes the rate between the two.
      publication.lastSmall = measureSent(lastSmall, stats.smallVideo, timestamp)
      streams.push({ ...entry(lastSmall, publication.lastSmall), ...layer(stats.smallVideo) })
    }
    client.logger.mediaLog({
      med_type: medium(kind, stream.screen),
      pub: true,
      ruid: client.roomUniqueId,
      uid: client.userId,
      ...(kind === 'video' && { sess_id: id }),
      streams,
    })
    // Zero bytes say something about the publisher only while signalling is connected.
    if (now.bytes === 0 && client.room?.isConnected()) publisher.sentNothing()
  }
}

export async function sampleReceivers(client: RtcClient) {
  for (const subscription of client.subscriptions.values()) {
    const { kind, stream, subscriber, last } = subscription
    // withoutShare changes an id only if it bears the share prefix, so a difference marks a
    // screen.
    const isScreen = stream.userId !== withoutShare(stream.userId)
    if (kind === 'audio' && isScreen) continue
    const stats = await subscriber.getStats()
    if (!stats) continue
    const now = measureReceived(last, stats[kind], stats.timestamp)
    subscription.last = now
    const { framesPerSecond: fps, frameWidth: width, frameHeight: height } = stats.video
    // Anything but the small layer is logged as "h", also while the layer is still undefined.
    const rid = stream.simulcastType === SimulcastType.SmallStream ? 'l' : 'h'
    const shared = { rate: rateSince(last, now), lost: now.lossRate, rtt: stats.rtt }
    client.logger.mediaLog({
      med_type: medium(kind, isScreen),
      pub: false,
      ruid: client.roomUniqueId,
      uid: withoutShare(stream.userId),
      streams: [kind === 'audio' ? shared : { ...shared, fps, rid, width, height }],
    })
  }
}
