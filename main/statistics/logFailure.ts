import { logger } from '../log/logger'

/** Nobody waits for a report, but whoever plugs in a module must see that it fails. */
export const logFailure = (error: unknown): void => logger.warn('[统计] 上报失败:', error)
