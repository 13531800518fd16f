export { BrantCollector, installCollector } from './collector'
export {
  getStatisticsGeneration,
  isStatisticsReady,
  refreshDesktopStatisticsContext,
  reportDesktopPage,
} from './context'
export { mountDesktopStatistics } from './mount'
export { desktopResponseHandle, rememberDesktopResponseHandle } from './responseHandles'
export { getDesktopBusinessClientType, getDesktopChatDecision, trackDesktopEvent, trackStatisticsEvent } from './track'
