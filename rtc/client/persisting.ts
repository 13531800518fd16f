import { RTC_ERROR_CODES, type RtcError } from '../errors'
import type { RtcClient } from './RtcClient'

/** Milliseconds before each new attempt. */
const PAUSES = [1_000, 2_000, 5_000, 10_000]

/**
 * Tries until it works, as long as it's wanted and the stay lasts: for what the page believes to be running. Its "error"
 * event tells when that is given up. An attempt fails with an RtcError.
 */
export async function persist(client: RtcClient, isWanted: () => boolean, attempt: () => Promise<unknown>) {
  const { stay, logger, emitter } = client
  for (let failures = 0; !stay.isOver && isWanted(); failures++)
    try {
      await stay.during(attempt())
      return
    } catch (error) {
      const { code, message } = error as RtcError
      const pause = PAUSES[failures]
      if (stay.isOver) return
      // no attempt will bring a codec, and the page knows already
      if (code === RTC_ERROR_CODES.H264_NOT_SUPPORTED) return
      if (pause === undefined) {
        if (isWanted()) emitter.emit('error', error as RtcError)
        return
      }
      logger.warn(`the next attempt follows in ${pause} ms`, message)
      await stay.pause(pause).catch(() => {}) // the loop sees that the stay is over
    }
}
