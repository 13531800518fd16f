/*
 * Asks the server for a publisher's audio, video or both, and tells it which simulcast layer is
 * wanted. The opening request carries the offer together with the layer, so no second request is
 * needed for the first one. Later changes go through a Wish, which holds them back until they can
 * be sent.
 */
import { type ResultCallback, SimulcastType } from '../types/media'
import { type ExchangeAnswer, SignalExchange, type SignalLink } from './SignalExchange'
import { Wish } from './Wish'
import { layerId } from './wire'

export interface SubscribeParams {
  publisherUserId: string
  streamId: string
  hasAudio: boolean
  hasVideo: boolean
  /** The layer to begin with; false for a picture of one size. */
  type: SimulcastType | false
  offerSdp: string
  onAnswer: ResultCallback<ExchangeAnswer>
}

/** One stream, or one kind of it, that the local user receives. */
export class SignalSubscription extends SignalExchange {
  private layer: Wish<string>
  protected wishes

  constructor(
    link: SignalLink,
    subscriptionId: string,
    readonly params: SubscribeParams,
  ) {
    super(link, 'SubscriptionState', subscriptionId, params.offerSdp, params.onAnswer)
    this.layer = new Wish({
      known: layerId(params.type),
      isReady: this.isOpen,
      // Reads the id at the time of sending, as a recovery may have given the subscription a new
      // one.
      send: (rid) => link.request('subscribeControl', { subscriptionId: this.id, type: 'simulcast', rid }),
    })
    this.wishes = [this.layer]
  }

  protected async requestOpen() {
    const { publisherUserId, streamId, hasAudio, hasVideo } = this.params
    // Kept from before the request, because the layer may be switched while the answer is awaited.
    // Confirming this value, not the newer one, leaves the two different, so the next delivery
    // still sends the switch.
    const rid = this.layer.wanted
    const reply = await this.link.request('subscribe', {
      userId: publisherUserId,
      subscriptionId: this.id,
      media: {
        audio: hasAudio ? { has: true, streamId } : { has: false },
        video: hasVideo ? { has: true, streamId, ...(rid && { rid }) } : { has: false },
      },
      sdp: this.offerSdp,
    })
    if (reply === 'lost' || 'error' in reply) return reply
    this.layer.confirm(rid)
    return { answer: reply.result.sdp }
  }

  protected requestClose() {
    return this.link.request('unsubscribe', { id: this.id })
  }

  switchSimulcast(type: SimulcastType, callback: ResultCallback) {
    this.layer.set(layerId(type), callback)
  }
}
