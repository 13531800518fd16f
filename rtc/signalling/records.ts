/**
 * Who is in a room and what they send, as the server has told it so far. Each function takes in something new and
 * answers what the client has to hear of it.
 */
import type { SimulcastLayer, StreamInfo } from '../types/media'
import type { LiveStatus, ParticipantInfo, RoomInfo, SignalNotifications, StreamNotification } from '../types/protocol'
import { readAddedStream, readLayers, readStream } from './wire'

/**
 * The values are positions in DROP_CAUSES, so both must keep the same order.
 */
export enum DropCause {
  Unknown,
  Kicked,
  RepeatLogin,
  RoomDissolved,
}

export type Notice =
  | { type: 'join'; participant: ParticipantInfo }
  | { type: 'leave'; userId: string }
  | { type: 'add'; stream: StreamInfo }
  | { type: 'remove'; userId: string; streamId: string }
  | { type: 'update'; userId: string; streamId: string; liveStatus?: LiveStatus; simulcast?: SimulcastLayer[] }
  | { type: 'drop'; cause: DropCause }

/**
 * Neither map holds the local user or their streams, and a stream is kept only while its owner is
 * in users. An 'add' notice carries the very object that is stored here, so a later mute shows in
 * it as well.
 */
export interface Records {
  localUserId: string
  users: Map<string, ParticipantInfo>
  streams: Map<string, StreamInfo>
}

export const emptyRecords = (localUserId: string): Records => ({
  localUserId,
  users: new Map(),
  streams: new Map(),
})

/**
 * The one 'leave' stands for the user's streams, too: they are deleted without a 'remove' of their
 * own. It is answered even if the user wasn't known, so a caller that minds has to check first.
 */
function forgetUser({ users, streams }: Records, userId: string): Notice {
  users.delete(userId)
  for (const [streamId, stream] of streams) if (stream.userId === userId) streams.delete(streamId)
  return { type: 'leave', userId }
}

/**
 * Somebody already known keeps the first record and isn't announced again, which lets snapshots
 * and notifications repeat each other.
 */
function addUser({ users }: Records, participant: ParticipantInfo): Notice[] {
  if (users.has(participant.userId)) return []
  users.set(participant.userId, participant)
  return [{ type: 'join', participant }]
}

/** What a known stream's new description changes. */
function updateStream(known: StreamInfo, told: StreamInfo): Notice[] {
  const { userId, streamId } = known
  const notices: Notice[] = []
  for (const kind of ['audio', 'video'] as const) {
    const [before, now] = [known.info?.[kind], told.info?.[kind]]
    // A kind that either description lacks is passed over, and only a changed mute gives a notice.
    // With audio known as unmuted and now told as muted, the record is changed and one 'update'
    // for audio goes out.
    if (!before || !now || before.muted === now.muted) continue
    before.muted = now.muted
    notices.push({ type: 'update', userId, streamId, liveStatus: { [kind]: { muted: now.muted, floor: now.floor } } })
  }
  const [video, layers] = [known.info?.video, told.info?.video?.simulcast]
  // Layers are compared by their number, with none counting as 0: going from 2 to 3 is told, while
  // an empty list for a stream without layers is not.
  if (video && layers && layers.length !== (video.simulcast?.length ?? 0)) {
    video.simulcast = layers
    notices.push({ type: 'update', userId, streamId, simulcast: layers })
  }
  return notices
}

/** The whole room, told at every login: `gone` must be heard before `come`. */
export function takeSnapshot(records: Records, room: Partial<RoomInfo>): { gone: Notice[]; come: Notice[] } {
  const { localUserId, users, streams } = records
  const participants = (room.participants ?? []).filter(({ userId }) => userId !== localUserId)
  const told = (room.streams ?? []).filter(({ userId }) => userId !== localUserId).map(readStream)

  const present = new Set(participants.map(({ userId }) => userId))
  // People go before streams are compared. forgetUser takes their streams along, so the loop below
  // finds only ended streams of those who stayed.
  const gone = [...users.keys()].filter((userId) => !present.has(userId)).map((userId) => forgetUser(records, userId))
  const sent = new Set(told.map(({ streamId }) => streamId))
  for (const { userId, streamId } of streams.values())
    if (!sent.has(streamId)) {
      streams.delete(streamId)
      gone.push({ type: 'remove', userId, streamId })
    }

  // Has to come before the streams, as a stream is taken in only if its owner is known by then. It
  // also puts each 'join' ahead of that person's 'add'.
  const come = participants.flatMap((participant) => addUser(records, participant))
  for (const stream of told) {
    const known = streams.get(stream.streamId)
    if (known) come.push(...updateStream(known, stream))
    else if (users.has(stream.userId)) {
      streams.set(stream.streamId, stream)
      come.push({ type: 'add', stream })
    }
  }
  return { gone, come }
}

function takeStreamNotification({ users, streams }: Records, told: StreamNotification): Notice[] {
  const { userId, streamId } = told
  const known = streams.get(streamId)
  if (told.type === 'add') {
    // A stream that a snapshot has told already isn't added twice, and one whose owner isn't in
    // users, such as the local user's own, is left out.
    if (known || !users.has(userId)) return []
    const stream = readAddedStream(told)
    streams.set(streamId, stream)
    return [{ type: 'add', stream }]
  }
  // Map.delete answers whether there was an entry, so a second 'remove' for the same stream stays
  // silent.
  if (told.type === 'remove') return streams.delete(streamId) ? [{ type: 'remove', userId, streamId }] : []
  if (told.type !== 'update') return []
  const { liveStatus } = told.data
  const simulcast = told.data.simulcast && readLayers(told.data.simulcast)
  for (const kind of ['audio', 'video'] as const) {
    const [part, status] = [known?.info?.[kind], liveStatus?.[kind]]
    if (part && status) part.muted = status.muted
  }
  if (known?.info?.video && simulcast) known.info.video.simulcast = simulcast
  // Goes out even when the stream isn't in the records; only the changes above depend on that. A
  // part that the server didn't mention stays undefined.
  return [{ type: 'update', userId, streamId, liveStatus, simulcast }]
}

/** Whoever may no longer send counts as gone, whoever now may as come. */
function takePermission(records: Records, { userId, publish }: SignalNotifications['permission']): Notice[] {
  if (userId === records.localUserId) return []
  // One kind is enough: somebody who loses video but keeps audio still counts as present.
  const maySend = publish.audio || publish.video
  if (maySend) return addUser(records, { userId, previousRoomId: '', userData: { userId, userName: '' } })
  // Without this check, a user who was never announced would be told as having left.
  return records.users.has(userId) ? [forgetUser(records, userId)] : []
}

const DROP_CAUSES = ['', 'kicked', 'repeatlogin', 'disbanded']

/** One notification of the server. Methods and types that nobody knows change nothing. */
export function takeNotification(records: Records, method: string, params: unknown): Notice[] {
  if (method === 'participant') {
    const told = params as SignalNotifications['participant']
    if (told.type === 'leave') return [forgetUser(records, told.userId)]
    if (told.type !== 'join' || told.userId === records.localUserId) return []
    const { userId, previousRoomId, userData } = told
    return addUser(records, { userId, previousRoomId, userData })
  }
  if (method === 'stream') return takeStreamNotification(records, params as StreamNotification)
  if (method === 'permission') return takePermission(records, params as SignalNotifications['permission'])
  if (method === 'drop') {
    const { cause } = params as SignalNotifications['drop']
    // indexOf gives -1 for a cause that isn't listed, which is raised to 0, DropCause.Unknown;
    // 'disbanded' gives 3, RoomDissolved. The records stay as they are.
    return [{ type: 'drop', cause: Math.max(0, DROP_CAUSES.indexOf(cause)) }]
  }
  return []
}
