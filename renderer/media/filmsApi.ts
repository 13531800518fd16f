/*
 * Binds the endpoints of the film service to typed functions, each a single call without state.
 * Where a signal is taken, aborting it gives the request up, which LiveFilm uses when it is
 * closed.
 */
import {
  films,
  type VideoAnswerPost,
  type VideoShareRequest,
  type VmsGoingProps,
  type VmsStartProps,
} from '../../shared/service/films'
import type { BodyOf } from '../../shared/service/endpoint'
import { withGaps } from '../../shared/nulls'
import { call } from '../shell/api/call'

/** Answers a `VmsStartResult` as JSON text. */
export const startVms = (body: VmsStartProps, signal: AbortSignal) => call(films.start, { body, signal })

/** Answers a `VmsGoingResult` as JSON text. */
export const goingVms = (body: VmsGoingProps, signal: AbortSignal) => call(films.going, { body, signal })

export const getVmsAuth = (signal: AbortSignal) => call(films.signature, { signal })

export const saveVmsNext = (body: BodyOf<typeof films.keep>) => call(films.keep, { body })

export const getVmsShareUrl = (body: VideoShareRequest) => call(films.share, { body })

export const postVmsToBot = (body: VideoAnswerPost) => call(films.post, { body })

export const getVmsConfigList = () => call(films.choices)

/**
 * An undefined entry becomes an empty list instead of being dropped, so the positions of the other
 * lists don't shift.
 */
export const getAllBackgroundList = async (contentList: string[]) =>
  withGaps(await call(films.backgrounds, { body: { contentList } })).map((backgrounds = []) => backgrounds)
