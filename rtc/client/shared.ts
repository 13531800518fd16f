/** What the tasks of a client share. */
import type { Publisher } from '../connection/Publisher'
import type { Subscriber } from '../connection/Subscriber'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { BURIED_EVENT_CODES } from '../log/eventCodes'
import type { SignalRoom } from '../signalling/SignalRoom'
import type { LocalStream } from '../streams/LocalStream'
import type { RemoteStream } from '../streams/RemoteStream'
import { MAIN_STREAM, type MediaKind, type ResultCallback, ResultCode, SHARE_PREFIX } from '../types/media'
import type { Deferred } from '../deferred'
import type { Measured } from './measure'
import type { RtcClient } from './RtcClient'

/** One track that goes out. */
export interface Publication {
  id: string
  kind: MediaKind
  stream: LocalStream
  publisher: Publisher
  /** Settles with the server's first answer. */
  done: Deferred<void>
  /** That answer has come. */
  isPublished: boolean
  /** Signalling has the offer, and repeats it after a loss. */
  isAsked: boolean
  last: Measured
  lastSmall: Measured
  /** When the page last asked for its statistics. */
  lastAsked: Measured
}

/** One track that comes in. */
export interface Subscription {
  id: string
  kind: MediaKind
  stream: RemoteStream
  subscriber: Subscriber
  /** Settles with the first track. */
  done: Deferred<void>
  isAsked: boolean
  last: Measured
}

export const invalidOperation = (message: string) => new RtcError({ code: RTC_ERROR_CODES.INVALID_OPERATION, message })

export const asRtcError = (error: unknown, code: number) =>
  error instanceof RtcError ? error : new RtcError({ code, message: errorText(error) })

/** The room that the client is in; without one the call is refused. */
export function roomOf(client: RtcClient): SignalRoom {
  if (!client.room || client.state !== 'Joined') throw invalidOperation('not in a room')
  return client.room
}

/** Runs when the stay in the room ends, in whatever way. */
export const whenStayEnds = ({ stay }: RtcClient, end: () => void) => void stay.whenOver(end)

/** Whatever is asked in a room settles when the stay ends, at the latest. */
export const duringStay = <Result>({ stay }: RtcClient, work: Promise<Result>) => stay.during(work)

/** A signalling operation as a promise: undefined on success, else the failure's text. */
export const asked = (ask: (callback: ResultCallback) => void) =>
  new Promise<string | undefined>((resolve) => {
    ask((code, message) => resolve(code === ResultCode.Success ? undefined : (message ?? 'unknown failure')))
  })

type EventName = keyof typeof BURIED_EVENT_CODES

export const bury = ({ logger }: RtcClient, name: EventName, value?: string | number, force?: boolean) =>
  logger.buriedLog({ c: BURIED_EVENT_CODES[name], v: value }, force)

/** Counts an event of a stream; screens are counted apart. */
export function buryOf(client: RtcClient, stream: { getType: () => string }, name: EventName, value?: string) {
  const ofScreen = name.replace(/^((?:UN)?(?:PUBLISH|SUBSCRIBE)_STREAM|ON_STREAM_[A-Z]+)/, '$1_SCREEN') as EventName
  bury(client, stream.getType() === MAIN_STREAM ? name : ofScreen, value)
}

export const withoutShare = (userId: string) => userId.replace(SHARE_PREFIX, '')
