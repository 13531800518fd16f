import { type MediaKind, RemoteSubscribeState, SimulcastType } from '../types/media'
import { RtcStream } from './RtcStream'

export interface SubscribeOptions {
  audio?: boolean
  video?: boolean
  /** The small picture, when the publisher sends one. */
  small?: boolean
}

/** What another member of the room sends: their camera and microphone, or their screen. */
export class RemoteStream extends RtcStream {
  override isRemote = true
  /** The first track has arrived. */
  subscribed = false
  /** What the publisher offers. */
  audio = false
  video = false
  simulcastType?: SimulcastType
  /** What the page has asked for, also for the kind that the publisher adds later. */
  wanted: { audio?: boolean; video?: boolean; layer?: SimulcastType } = {}
  private states = { audio: RemoteSubscribeState.Create, video: RemoteSubscribeState.Create }

  /** A later wish adds to the earlier ones. */
  want({ audio, video, small }: SubscribeOptions) {
    const { wanted } = this
    const layer = small ? SimulcastType.SmallStream : undefined
    this.wanted = {
      audio: audio || wanted.audio,
      video: video || wanted.video,
      layer: video ? layer : wanted.layer,
    }
  }

  /** The key of this stream: the user's id, with "share_" in front for a screen. */
  getUserSeq() {
    return this.userId
  }

  getSimulcastType() {
    return this.simulcastType
  }

  setSubState(kind: MediaKind, state: RemoteSubscribeState) {
    this.states[kind] = state
    if (kind === 'audio' && !this.isSubscribing('audio')) this.awaitedSound?.resolve()
  }

  protected override isSoundComing() {
    return this.isSubscribing('audio')
  }

  getSubState(kind: MediaKind) {
    return this.states[kind]
  }

  isSubscribing(kind: MediaKind) {
    return [RemoteSubscribeState.Subscribing, RemoteSubscribeState.Subscribed].includes(this.states[kind])
  }

  streamIdOf(kind: MediaKind) {
    return kind === 'audio' ? this.audioStreamId : this.videoStreamId
  }

  /** The publisher offers a kind under this id, or no longer. */
  offer(kind: MediaKind, streamId: string) {
    const isOffered = streamId !== ''
    if (kind === 'audio') {
      this.audio = isOffered
      this.setAudioStreamId(streamId)
      this.setHasAudio(isOffered)
    } else {
      this.video = isOffered
      this.setVideoStreamId(streamId)
      this.setHasVideo(isOffered)
    }
    if (!isOffered) this.setMutedState(kind, true)
  }

  /** A kind is no longer received. */
  lose(kind: MediaKind) {
    const [track] = this.tracksOf(kind)
    if (track) this.mediaStream?.removeTrack(track)
    if (kind === 'audio') this.stopAudio()
    else this.stopVideo()
    if (this.mediaStream?.getTracks().length !== 0) return
    this.mediaStream = undefined
    this.subscribed = false
  }
}
