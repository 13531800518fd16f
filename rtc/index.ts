import { BeautyManager } from './beauty/BeautyManager'
import { detectBrowser } from './browser/detectBrowser'
import { getCameras, getDevices, getMicrophones, getSpeakers } from './browser/devices'
import {
  checkSystemRequirements,
  isBeautyStreamSupported,
  isScreenShareSupported,
  isSmallStreamSupported,
} from './browser/systemRequirements'
import { RtcClient } from './client/RtcClient'
import { Logger } from './log/Logger'
import { VERSION } from './signalling/userAgent'
import { LocalStream } from './streams/LocalStream'
import type { RtcClientConfig } from './types/client'
import type { LocalStreamConfig } from './types/media'

export type { BeautyManager } from './beauty/BeautyManager'
export type { RtcClient } from './client/RtcClient'
export { RTC_ERROR_CODES, RtcError } from './errors'
export type { LocalStream } from './streams/LocalStream'
export type { RemoteStream, SubscribeOptions } from './streams/RemoteStream'
export type * from './types/client'

// one for the page, as everything in it tells the same servers
const logger = new Logger()
const { browser, version } = detectBrowser()
logger.info('browserDetails.browser', browser, version)

/** The media library: rooms in which people see and hear each other. */
export const TELVO = {
  VERSION,
  Logger: logger,
  checkSystemRequirements: () => checkSystemRequirements(logger),
  isScreenShareSupported,
  isSmallStreamSupported,
  isBeautyStreamSupported,
  getDevices: () => getDevices(logger),
  getCameras: () => getCameras(logger),
  getMicrophones: () => getMicrophones(logger),
  getSpeakers: () => getSpeakers(logger),

  createClient(config: RtcClientConfig) {
    const shown = { ...config, ...(config.userSig && { userSig: '***' }) }
    logger.info('create client with config', JSON.stringify(shown, null, 4))
    return new RtcClient(config, logger)
  },

  createStream(config: LocalStreamConfig) {
    logger.info('create stream with config', JSON.stringify(config, null, 4))
    return new LocalStream(config, logger)
  },

  createBeauty() {
    logger.info('create beauty')
    return new BeautyManager(logger)
  },
}
