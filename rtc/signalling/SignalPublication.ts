/*
 * Keeps one outgoing stream in step with the server: the wanted mutes and simulcast layers live in
 * wishes, while opening, closing and recovering are inherited. A publish request carries the
 * wishes as they stand and confirms them once it is answered; changes made while the stream is
 * open travel as separate commands. Requests read the stream's id at the moment of sending,
 * because a recovery may replace it.
 */
import type { MediaInfo, MediaKind, ResultCallback, SimulcastLayer, StreamType } from '../types/media'
import type { ControlType } from '../types/protocol'
import { type ExchangeAnswer, SignalExchange, type SignalLink } from './SignalExchange'
import { Wish } from './Wish'
import { streamTypeText, writeLayers, writeMedia } from './wire'

export interface PublishParams {
  streamType: StreamType
  offerSdp: string
  info: MediaInfo
  onAnswer: ResultCallback<ExchangeAnswer>
}

const COMMANDS: Record<MediaKind, [unmute: ControlType, mute: ControlType]> = {
  audio: ['unmute', 'mute'],
  video: ['unvmute', 'vmute'],
}

/** One stream that the local user sends. */
export class SignalPublication extends SignalExchange {
  private muted: Record<MediaKind, Wish<boolean>>
  private layers: Wish<SimulcastLayer[]>
  protected wishes

  constructor(
    link: SignalLink,
    streamId: string,
    private params: PublishParams,
    /** The server has confirmed a mute of the local user's own. */
    private onMuted: (kind: MediaKind, muted: boolean, streamId: string) => void,
  ) {
    super(link, 'PublicationState', streamId, params.offerSdp, params.onAnswer)
    const { audio, video } = params.info
    this.muted = {
      audio: this.muteWish('audio', audio?.muted ?? false),
      video: this.muteWish('video', video?.muted ?? false),
    }
    this.layers = new Wish({
      known: video?.simulcast ?? [],
      isReady: this.isOpen,
      send: (layers) =>
        link.request('publishControl', { type: 'simulcast', streamId: this.id, simulcast: writeLayers(layers) }),
    })
    // The base class delivers these once the stream is open and ends them when it closes; a wish
    // missing from the list would be passed over in both.
    this.wishes = [this.muted.audio, this.muted.video, this.layers]
  }

  private muteWish(kind: MediaKind, known: boolean) {
    return new Wish({
      known,
      isReady: this.isOpen,
      isLasting: true,
      send: async (muted: boolean) => {
        // The pair is ordered unmute, mute: video with muted true takes index 1, which is vmute.
        const type = COMMANDS[kind][muted ? 1 : 0]
        const member = this.link.userId
        const reply = await this.link.request('controlCommand', { type, streamId: this.id, member })
        // A lost or refused command reports no mute; the wish gets the reply in either case.
        if (reply !== 'lost' && 'result' in reply) this.onMuted(kind, muted, this.id)
        return reply
      },
    })
  }

  protected async requestOpen() {
    const { audio, video } = this.params.info
    // Built anew for each offer, since params.info keeps the mutes of the start: a stream muted
    // during a loss is published again with muted true.
    const info: MediaInfo = {}
    if (audio) info.audio = { ...audio, muted: this.muted.audio.wanted }
    if (video) info.video = { ...video, muted: this.muted.video.wanted, simulcast: this.layers.wanted }
    const reply = await this.link.request('publish', {
      streamId: this.id,
      type: streamTypeText(this.params.streamType),
      media: writeMedia(info),
      sdp: this.offerSdp,
    })
    if (reply === 'lost' || 'error' in reply) return reply
    // the request has told these; what has changed since then follows as a command
    if (info.audio) this.muted.audio.confirm(info.audio.muted)
    // Confirms what was sent, not what is wanted by now: if false was sent and the user muted
    // during the wait, false is confirmed while true stays wanted.
    if (info.video) this.muted.video.confirm(info.video.muted)
    this.layers.confirm(info.video?.simulcast ?? [])
    return { answer: reply.result.sdp }
  }

  protected requestClose() {
    return this.link.request('unpublish', { id: this.id })
  }

  mute(kind: MediaKind, muted: boolean, callback: ResultCallback) {
    this.muted[kind].set(muted, callback)
  }

  updateSimulcast(layers: SimulcastLayer[], callback: ResultCallback) {
    this.layers.set(layers, callback)
  }
}
