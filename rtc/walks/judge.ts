/*
 * Compares what each simulated page believes with what the server lists and what the test's
 * connections carry, and returns each difference as a sentence. `judge` goes person by person:
 * membership first, then their own streams, then what others get from them, and last the tracks
 * and connections of all together. Its checks share one list of faults, filled by `compare`.
 * `judgeEnd` belongs after everybody has left, when anything that remains is a fault. Neither
 * waits, so the caller must let the clock run until requests have settled.
 */
import type { MediaServer } from '../../service/media/MediaServer'
import type { LocalStream } from '../streams/LocalStream'
import type { RtcStream } from '../streams/RtcStream'
import { type MediaKind, StreamPubState } from '../types/media'
import type { Clock } from './Clock'
import { type Connection, connectionsOfPages, openConnections } from './connections'
import type { Devices, Track } from './devices'
import { asTrack, KINDS, type Person, trackOf } from './Person'

const isMuted = (stream: RtcStream, kind: MediaKind) =>
  kind === 'audio' ? stream.getAudioMuted() : stream.getVideoMuted()

function playedTrack(stream: RtcStream, kind: MediaKind) {
  const element = kind === 'audio' ? stream.getAudioElement() : stream.getVideoElement()
  // Without an element there is no track. An element that exists must have a `srcObject`, or this
  // throws; just its first track counts.
  return asTrack(element && (element.srcObject as MediaStream).getTracks()[0])
}

/**
 * Tracks are event targets, and a label tells more in a message than the object's string form.
 */
const show = (value: unknown) => (value instanceof EventTarget ? (value as Track).label : String(value))

/** Everything in which what pages believe differs from what the server has and the others get, once all is at rest. */
export function judge(people: Person[], server: MediaServer, devices: Devices): string[] {
  const faults: string[] = []
  // Goes through the keys of `believed` and compares by identity, so tracks must be the same
  // object, not merely alike. With `strays` 0 and 2 for ben it adds "ben: strays is 0 for the
  // page, but 2".
  const compare = <Facts extends object>(what: string, believed: Facts, true_: Facts) => {
    for (const name of Object.keys(believed) as (keyof Facts & string)[])
      if (believed[name] !== true_[name])
        faults.push(`${what}: ${name} is ${show(believed[name])} for the page, but ${show(true_[name])}`)
  }
  /** What the server has of a person's sounds or pictures, or of their screen's. */
  const sentAs = (name: string, kind: MediaKind, isScreen: boolean) =>
    server
      .streams('room')
      .filter(({ userId, info }) => userId === name && info[kind] && (info[kind].source === 'screen') === isScreen)

  for (const person of people) {
    const { name, client, calls } = person
    // Streams that the server still has under this name, though the client no longer knows them as
    // publications.
    const strays = server
      .streams('room')
      .filter(({ userId, streamId }) => userId === name && !client.publications.has(streamId))
    // Fixed values on the believed side are demands: no call may still be pending and no stray may
    // exist.
    compare(
      name,
      { isIn: client.state === 'Joined', waitsFor: '', strays: 0 },
      { isIn: server.members('room').includes(name), waitsFor: [...calls].join(), strays: strays.length },
    )
    for (const stream of person.streams) for (const kind of KINDS) judgeSent(person, stream, kind)
    // The roles turn round here: `other` receives and `person` sends. A receiver outside the room
    // is skipped, but a sender outside it is still checked, since nothing of theirs may linger
    // with others.
    for (const other of people)
      if (other !== person && other.client.state === 'Joined')
        for (const kind of KINDS) for (const isScreen of [false, true]) judgeReceived(other, person, kind, isScreen)
  }

  function judgeSent(person: Person, stream: LocalStream, kind: MediaKind) {
    const what = `${stream.userId} ${kind}`
    const track = trackOf(stream, kind)
    // The publication ties a server stream to this very `LocalStream`, so that a second stream of
    // the same person isn't counted as a copy.
    const sent = sentAs(person.name, kind, stream.screen).filter(
      ({ streamId }) => person.client.publications.get(streamId)?.stream === stream,
    )
    const isPublished = stream.getPubState(kind) === StreamPubState.Published
    const hasTrack = kind === 'audio' ? stream.hasAudio() : stream.hasVideo()
    // A published kind must be on the server exactly once, any other not at all. Without a track
    // the stream must call itself muted, as `!undefined` is true.
    compare(
      what,
      { hasTrack, copies: Number(isPublished), muted: isMuted(stream, kind), plays: playedTrack(stream, kind) },
      {
        hasTrack: Boolean(track),
        copies: sent.length,
        muted: !track?.enabled,
        plays: stream.isPlaying ? track : undefined,
      },
    )
    // all of a stream goes out, or nothing
    if (stream.published) compare(what, { isPublished }, { isPublished: hasTrack })
    // What the page asked for last, which must hold in the track itself. Each of the person's
    // streams needs an entry here, or the reads below throw.
    const asked = person.asked.get(stream)!
    if (track) compare(what, { wasMuted: asked.muted[kind] }, { wasMuted: !track.enabled })
    // no camera goes on in the place of the page's own picture
    if (track && kind === 'video' && asked.isDrawn)
      compare(what, { isDrawn: true }, { isDrawn: track.label === 'drawn' })
    // One copy is enough to look at, as their number was compared above.
    const [first] = sent
    if (first && track) {
      const publisher = person.client.publications.get(first.streamId)?.publisher
      const connection = publisher?.getPeerConnection() as unknown as Connection | undefined
      // a screen's sound can't be captured without its picture
      const isLive = track.readyState === 'live' || track.label === 'system' || person.wasTold('stream error')
      // The connection must carry the very track that the stream holds. One that has ended is
      // accepted once the page was told of a stream error.
      compare(
        what,
        { sends: track, saysMuted: !track.enabled, isLive: true },
        { sends: connection?.outgoing(), saysMuted: first.info[kind]!.muted, isLive },
      )
    }
  }

  function judgeReceived(
    { name, client, others, watched, wasTold }: Person,
    sender: Person,
    kind: MediaKind,
    isScreen: boolean,
  ) {
    // Camera and screen have user ids of their own, under which receivers keep streams and muted
    // states.
    const { userId: key } = isScreen ? sender.screen : sender.camera
    const what = `${key} ${kind} for ${name}`
    const stream = others.get(key)
    const state = client.mutedStates.get(key)
    const isStated = Boolean(kind === 'audio' ? state?.hasAudio : state?.hasVideo)
    const all = sentAs(sender.name, kind, isScreen)
    const isSent = all.length > 0
    // of several they get one
    const id = stream?.streamIdOf(kind) || all[0]?.streamId
    // The receiver may hold an id that the server has dropped. With s1 at the receiver and just s2
    // on the server, nothing is found, and `hasEnded` below becomes true.
    const sent = all.find(({ streamId }) => streamId === id)
    compare(
      what,
      { isSent: Boolean(stream?.streamIdOf(kind)), isStated, hasEnded: false },
      { isSent, isStated: isSent, hasEnded: isSent && !sent },
    )
    // Without a stream on both sides the comparison above has said all there is.
    if (!sent || !stream) return
    const publication = sender.client.publications.get(sent.streamId)
    const track = publication && trackOf(publication.stream, kind)
    const { muted } = sent.info[kind]!
    const stated = kind === 'audio' ? state?.audioMuted : state?.videoMuted
    const [wanted, received] = [watched.get(stream), trackOf(stream, kind)]
    // A receiver can mute a kind for themselves. If the sender is not muted but the viewer has
    // muted the sound, the stream must read as muted while the stated value stays false.
    const isHidden = received !== undefined && wanted?.muted.has(kind)
    compare(what, { muted: isMuted(stream, kind), stated }, { muted: muted || isHidden === true, stated: muted })
    // what was refused for good is the page's to try again
    if (wasTold('subscribe')) return
    const subscriptions = [...client.subscriptions.values()]
    // A kind without a subscription leaves `gets` undefined, which is right just where the page
    // doesn't want it.
    const { subscriber } = subscriptions.find((known) => known.stream === stream && known.kind === kind) ?? {}
    const connection = subscriber?.getPeerConnection() as unknown as Connection | undefined
    const gets = connection?.incoming(received)
    compare(what, { gets: wanted?.kinds.has(kind) ? track : undefined }, { gets })
    if (!gets || !wanted) return
    // Local muting must reach the received track, whatever the sender does.
    compare(what, { hushed: wanted.muted.has(kind) }, { hushed: !received?.enabled })
    if (kind === 'video' && sent.info.video!.simulcast?.length)
      compare(what, { layer: wanted.isSmall ? 'l' : 'h' }, { layer: connection!.layer })
  }

  // A live captured track that is in nobody's stream keeps a device running for no one.
  const held = people.flatMap(({ streams }) => streams.flatMap(({ mediaStream }) => mediaStream?.getTracks() ?? []))
  const forgotten = devices.captured.filter(
    (track) => track.readyState === 'live' && !held.map(asTrack).includes(track),
  )
  // Each publication and each subscription needs one connection. One of each makes 2, and both
  // counts below must then be 2.
  const connections = people.reduce((sum, { client }) => sum + client.publications.size + client.subscriptions.size, 0)
  compare(
    'all',
    { forgotten: '', connections, ends: connections },
    { forgotten: forgotten.map(show).join(), connections: connectionsOfPages().length, ends: openConnections() },
  )
  return faults
}

/** What is left when everybody has gone. */
export function judgeEnd(people: Person[], server: MediaServer, devices: Devices, clock: Clock): string[] {
  // The keys become words of the message, as in "a member is left at the end: anna"; an empty list
  // adds nothing.
  const left = {
    device: devices.captured.filter(({ readyState }) => readyState === 'live').map(show),
    call: people.flatMap(({ name, calls }) => [...calls].map((call) => `${call} of ${name}`)),
    timer: clock.left(),
    connection: connectionsOfPages().map(({ connectionState }) => connectionState),
    member: server.members('room'),
  }
  return Object.entries(left).flatMap(([kind, all]) => all.map((one) => `a ${kind} is left at the end: ${one}`))
}
