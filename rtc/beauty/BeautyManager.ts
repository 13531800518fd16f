import { isBeautyStreamSupported } from '../browser/systemRequirements'
import type { Logger } from '../log/Logger'
import type { LocalStream } from '../streams/LocalStream'
import { BeautyFilter } from './BeautyFilter'
import type { BeautyParams } from './BeautyPicture'

const NOT_SUPPORTED = 'The current browser does not support beauty'
/** Stronger smoothing looks like wax: above the middle it grows more slowly. */
const soften = (beauty: number) => (beauty > 0.5 ? Math.round((0.6 * (beauty - 0.5) + 0.5) * 100) / 100 : beauty)

/** Smooths, brightens and tints the camera of a local stream. Where the browser can't, streams stay as they are. */
export class BeautyManager {
  private readonly filter?: BeautyFilter

  constructor(private readonly logger: Logger) {
    if (isBeautyStreamSupported()) this.filter = new BeautyFilter({ beauty: 0.5, brightness: 0.5, ruddy: 0.5 })
  }

  /** Answers the same stream. Throws when it has no video track. */
  generateBeautyStream(stream: LocalStream): LocalStream {
    this.logger.info(`generate beauty stream ,streamId ${stream.getId()}`)
    return this.filter?.generateStream(stream) ?? stream
  }

  /** Each value from 0 to 1; all zero gives back the camera's own track. */
  setBeautyParam({ beauty, brightness, ruddy }: BeautyParams) {
    if (!this.filter) return this.logger.warn(NOT_SUPPORTED)
    if (!this.filter.stream?.getVideoTrack()?.enabled)
      return this.logger.warn('cannot set beauty param when video track is muted')
    if (![beauty, brightness, ruddy].every((value) => value >= 0 && value <= 1)) return
    this.logger.info(`set beauty param beauty:${beauty},brightness:${brightness},ruddy:${ruddy}`)
    this.filter.setParams({ beauty: soften(beauty), brightness, ruddy })
  }

  /** For a stream whose camera has changed since the last time. */
  updateBeautyStream(stream: LocalStream) {
    if (!this.filter) return this.logger.warn(NOT_SUPPORTED)
    this.logger.info('update beauty stream')
    if (stream.getVideoTrack()) this.filter.generateStream(stream)
    else this.filter.reset()
  }

  /** Ends the camera too. */
  destroy() {
    this.logger.info('destroy beauty')
    this.filter?.reset()
  }
}
