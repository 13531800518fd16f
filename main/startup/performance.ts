import { logger } from '../log/logger'

type Mark = 'appReady' | 'windowCreated' | 'initialTabCreated' | 'windowShown' | 'pageLoaded' | 'networkMonitorStarted'

const appStart = Date.now()

/** Logs how long after the start a milestone was reached. */
export function markStartupPerformance(mark: Mark): void {
  logger.info(`[启动性能] ${mark}: ${Date.now() - appStart}ms (总耗时)`)
}
