/** `window.BrantCollector`: the way by which events reach the statistics whose sender doesn't know this module. */
import { type PropertyType, STATISTICS_EVENT_WHITELIST, type StatisticsEvent } from '../../../shared/statistics/events'
import { sanitizeStatisticsProperties } from '../../../shared/statistics/sanitizeStatisticsProperties'
import { trackDesktopEvent } from './track'

/** The page program reports these itself; relayed ones would count twice. */
const reportedByPages: ReadonlySet<string> = new Set([
  'GENERAL_CHAT_SEND_ACCEPTED',
  'GENERAL_CHAT_RESPONSE_SUCCESS',
  'GENERAL_CHAT_RESPONSE_ERROR',
  'GENERAL_CHAT_ROUTE_RESULT',
  'GENERAL_CHAT_FEEDBACK_SUCCESS',
  'GENERAL_CHAT_PAGE_VIEW',
  'work_chat_send',
  'work_chat_response_complete',
  'desktop_chat_response_complete',
  'stop_answer_button_click',
] satisfies StatisticsEvent[])

/** What may be reported of an event from elsewhere; undefined when it isn't reported at all. */
function collectedProperties(name: string, properties: unknown): Record<string, unknown> | undefined {
  if (reportedByPages.has(name) || !Object.hasOwn(STATISTICS_EVENT_WHITELIST, name)) return undefined
  const types: Record<string, PropertyType> = STATISTICS_EVENT_WHITELIST[name as StatisticsEvent]
  const given = Object.entries(properties instanceof Object ? properties : {})
  const declared = given.filter(([key, value]) => Object.hasOwn(types, key) && typeof value === types[key])
  return sanitizeStatisticsProperties(name, Object.fromEntries(declared))
}

const nothing = (): void => {}

export const BrantCollector = Object.freeze({
  init: nothing,
  bindUser: nothing,
  unbindUser: nothing,
  setDuid: nothing,
  setAppVersion: nothing,
  updateCustomConfig: nothing,
  onEvent(name: string, properties?: unknown): void {
    const collected = collectedProperties(name, properties)
    if (collected) void trackDesktopEvent(name as StatisticsEvent, collected)
  },
})

declare global {
  interface Window {
    BrantCollector?: typeof BrantCollector
  }
}

export function installCollector(): void {
  window.BrantCollector = BrantCollector
}
