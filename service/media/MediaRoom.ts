/*
 * Tracks who is in a room and what each member sends and receives, and tells the others of
 * changes. A publisher's offer goes to receive together with a pair of sources, and subscribe
 * hands those same sources to forward for whoever watches. A request changes the maps of its own
 * member, while whatever concerns others goes through the room: notifications by tellOthers, ended
 * streams by endStream. A member enters by login, outlives a broken socket for a while, and goes
 * by leave, which ends the streams before it clears the maps.
 */
import type {
  ParticipantInfo,
  Permission,
  SignalNotifications,
  SignalRequests,
  WireMedia,
  WireStream,
} from '../../rtc/types/protocol'
import { ALPHA_MARK } from '../../rtc/types/protocol'
import { type Forwarding, forward, type Media, receive, Source } from './relay'

/** How long a member whose socket broke keeps its connections. */
const SESSION_KEPT = 8_000

type Params<Method extends keyof SignalRequests> = SignalRequests[Method]['params']
export type Notify = <Method extends keyof SignalNotifications>(
  method: Method,
  params: SignalNotifications[Method],
) => void

interface Publication {
  stream: WireStream & { info: WireMedia }
  /**
   * The same pair stays when a stream is published again, so subscriptions made earlier still
   * refer to the sources in use.
   */
  sources: { audio: Source; video: Source }
  media: Media
}

/**
 * A request that cannot be met. MediaServer answers any error with its message, but logs only
 * those that are not of this class.
 */
export class Refused extends Error {}

/** One who is in a room, with everything that is open for them. */
export class Member {
  readonly publications = new Map<string, Publication>()
  /**
   * The streamIds are those wished for sound and picture, undefined where none was named;
   * endStream finds by them what it has to close.
   */
  readonly subscriptions = new Map<string, Forwarding & { streamIds: (string | undefined)[] }>()
  /** Where notifications go; undefined while the socket is broken. */
  notify?: Notify
  private ending?: NodeJS.Timeout

  constructor(
    readonly room: MediaRoom,
    readonly participant: ParticipantInfo,
    public permission: Permission,
  ) {}

  get userId() {
    return this.participant.userId
  }

  /** This member's camera pictures stand above their own mask. */
  get isPacked() {
    const { extra } = (this.participant.userData ?? {}) as { extra?: { packed?: boolean } }
    return extra?.packed === true
  }

  lostSocket() {
    // Without notify, tellOthers passes this member over, and login takes them for one who returns
    // instead of dropping them.
    this.notify = undefined
    this.ending = setTimeout(() => this.room.leave(this), SESSION_KEPT)
  }

  foundSocket(notify: Notify) {
    clearTimeout(this.ending)
    this.notify = notify
  }

  close() {
    clearTimeout(this.ending)
    this.breakMedia()
    this.publications.clear()
    this.subscriptions.clear()
  }

  async publish({ streamId, type, media, sdp }: Params<'publish'>) {
    const { audio, video } = this.permission.publish
    // Only the kinds that are sent need a permission: sound alone passes without the one for
    // video.
    if ((media.audio && !audio) || (media.video && !video)) throw new Refused('no permission to publish')
    const earlier = this.publications.get(streamId)
    const sources = earlier?.sources ?? { audio: new Source(), video: new Source() }
    // The earlier connection closes only once the new one stands, so a failed attempt leaves the
    // earlier publication in the map.
    const received = await this.connect(receive(sdp, sources))
    earlier?.media.close()
    const stream = { userId: this.userId, streamId, type, info: media }
    this.publications.set(streamId, { stream, sources, media: received })
    // The others know a republished stream already and keep their subscriptions, so only a new one
    // is announced.
    if (!earlier) this.announce(stream)
    return { streamId, sdp: received.sdp }
  }

  /** Who has left or lost the socket while a connection was made hears no answer: after a loss they ask again. */
  private async connect<Made extends Pick<Media, 'close'>>(making: Promise<Made>): Promise<Made> {
    // Each login of MediaServer brings a new function, so comparing it also notices a socket that
    // was lost and found again during the wait.
    const { notify } = this
    const made = await making
    if (this.room.members.get(this.userId) === this && this.notify === notify) return made
    made.close()
    throw new Refused('the socket has closed meanwhile')
  }

  /** Sends what this process makes by itself. */
  show(sources: Publication['sources']) {
    const seen = { source: 'camera', muted: false, floor: true } as const
    const info: WireMedia = { audio: { ...seen, source: 'mic' }, video: seen }
    const stream = { userId: this.userId, streamId: crypto.randomUUID(), type: 'forward', info } as const
    // There is no connection behind these sources; the empty close lets breakMedia, unpublish and
    // republishing treat them like any other publication.
    this.publications.set(stream.streamId, { stream, sources, media: { sdp: '', close: () => {} } })
    this.announce(stream)
  }

  private announce({ streamId, type, info }: Publication['stream']) {
    const data = { type, media: { info } }
    this.room.tellOthers(this, 'stream', { type: 'add', userId: this.userId, streamId, data })
  }

  /** Ends every connection without a word, as a network may. */
  breakMedia() {
    for (const { media } of this.publications.values()) media.close()
    for (const subscription of this.subscriptions.values()) subscription.close()
  }

  unpublish(streamId: string) {
    const publication = this.publications.get(streamId)
    if (!publication) throw new Refused(`no publication ${streamId}`)
    publication.media.close()
    this.publications.delete(streamId)
    // The publication must be out of the map by now: a subscribe that is still connecting looks
    // there again and gives up.
    this.room.endStream(this, streamId)
  }

  private infoOf(streamId: string) {
    const publication = this.publications.get(streamId)
    if (!publication) throw new Refused(`no publication ${streamId}`)
    return publication.stream.info
  }

  changeLayers({ streamId, simulcast }: Params<'publishControl'>) {
    // This is the very object that snapshot hands out, so whoever enters later sees the change
    // too. The same holds for mute.
    const { video } = this.infoOf(streamId)
    if (video) video.simulcast = simulcast
    this.room.tellOthers(this, 'stream', { type: 'update', userId: this.userId, streamId, data: { simulcast } })
  }

  mute({ type, streamId, userData }: Params<'controlCommand'>) {
    // "vmute" gives video and muted, "unvmute" video and not muted; whatever does not end in
    // "vmute" concerns the sound.
    const kind = type.endsWith('vmute') ? 'video' : 'audio'
    const muted = !type.startsWith('un')
    const info = this.infoOf(streamId)[kind]
    if (info) info.muted = muted
    const data = { liveStatus: { [kind]: { muted } } }
    this.room.tellOthers(this, 'stream', { type: 'update', userId: this.userId, streamId, data, userData })
  }

  async subscribe({ userId, subscriptionId, media: { audio, video }, sdp }: Params<'subscribe'>) {
    const publisher = this.room.members.get(userId)
    const sourceOf = (kind: 'audio' | 'video', wish: typeof audio) => {
      if (!wish.has) return undefined
      const publication = publisher?.publications.get(wish.streamId ?? '')
      if (!publication) throw new Refused(`no stream ${wish.streamId}`)
      return publication.sources[kind]
    }
    const findSources = () => ({ audio: sourceOf('audio', audio), video: sourceOf('video', video) })
    const subscription = await this.connect(forward(sdp, findSources(), video.rid ?? 'h'))
    // While the connection was made, endStream could not close it, since it was not in the map
    // yet. Looking for the sources again catches a stream that ended in that time.
    try {
      findSources()
    } catch (error) {
      // the stream has ended meanwhile
      subscription.close()
      throw error
    }
    // An id that is used again replaces its subscription, and the old one closes only after the
    // new one is ready.
    this.subscriptions.get(subscriptionId)?.close()
    this.subscriptions.set(subscriptionId, { ...subscription, streamIds: [audio.streamId, video.streamId] })
    const isScreen = publisher?.publications.get(video.streamId ?? '')?.stream.info.video?.source === 'screen'
    // The mark follows the answer's SDP only where a picture is wanted and comes from a packed
    // camera; screens never carry a mask.
    const mark = video.has && publisher?.isPacked && !isScreen ? `${ALPHA_MARK}\r\n` : ''
    return { subscriptionId, sdp: subscription.sdp + mark }
  }

  private subscription(id: string) {
    const subscription = this.subscriptions.get(id)
    if (!subscription) throw new Refused(`no subscription ${id}`)
    return subscription
  }

  unsubscribe(id: string) {
    this.subscription(id).close()
    this.subscriptions.delete(id)
  }

  switchLayer({ subscriptionId, rid }: Params<'subscribeControl'>) {
    this.subscription(subscriptionId).switchLayer(rid)
  }

  switchPermission(permission: Permission) {
    this.permission = permission
    this.room.tellOthers(this, 'permission', { userId: this.userId, ...permission })
  }
}

export class MediaRoom {
  readonly members = new Map<string, Member>()
  /** Another one for each time that the room fills again. */
  private uniqueId = crypto.randomUUID()

  constructor(readonly roomId: string) {}

  tellOthers: (
    from: Member,
    ...told: { [M in keyof SignalNotifications]: [M, SignalNotifications[M]] }[keyof SignalNotifications]
  ) => void = (from, ...[method, params]) => {
    // Members whose socket is broken miss this for good; the snapshot from their next login makes
    // up for it.
    for (const member of this.members.values()) if (member !== from) member.notify?.(method, params)
  }

  /** Lets a member in, or in again: then what was open is kept. */
  login(
    { userId, previousRoomId, userData, permission }: ParticipantInfo & Pick<Params<'login'>, 'permission'>,
    notify: Notify,
  ) {
    const present = this.members.get(userId)
    if (present?.notify) {
      present.notify('drop', { cause: 'repeatlogin' })
      this.leave(present)
    }
    // Asked again because leave has just removed a member whose socket was still working. What is
    // found now has a broken socket and is resumed with its publications and subscriptions.
    const earlier = this.members.get(userId)
    const member = earlier ?? new Member(this, { userId, previousRoomId, userData }, permission)
    member.foundSocket(notify)
    if (!earlier) {
      this.members.set(userId, member)
      this.tellOthers(member, 'participant', { type: 'join', ...member.participant })
    }
    // The snapshot includes the one who enters. sessionTimeout is false only for a resumed member,
    // whose streams are still there.
    return { member, room: { ...this.snapshot(), sessionTimeout: !earlier } }
  }

  private snapshot() {
    const members = [...this.members.values()]
    return {
      roomId: this.roomId,
      roomUniqueId: this.uniqueId,
      participants: members.map(({ participant }) => participant),
      streams: members.flatMap(({ publications }) => [...publications.values()].map(({ stream }) => stream)),
    }
  }

  /** Nobody receives a stream that has ended. */
  endStream(sender: Member, streamId: string) {
    for (const { subscriptions } of this.members.values())
      for (const [id, subscription] of subscriptions)
        if (subscription.streamIds.includes(streamId)) {
          // A subscription whose sound and picture come from two streams ends as a whole when
          // either of them does.
          subscription.close()
          subscriptions.delete(id)
        }
    this.tellOthers(sender, 'stream', { type: 'remove', userId: sender.userId, streamId })
  }

  leave(member: Member) {
    // A member who has left already, or whose place a newer one with the same id has taken, must
    // not remove that one.
    if (this.members.get(member.userId) !== member) return
    this.members.delete(member.userId)
    // This has to come before close, which empties the publications that are walked through here.
    for (const streamId of member.publications.keys()) this.endStream(member, streamId)
    member.close()
    this.tellOthers(member, 'participant', { type: 'leave', userId: member.userId, reason: 'normal' })
  }
}
