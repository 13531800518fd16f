import type { ChatRouteDecision } from '../../../shared/channels/statistics'
import { type CapabilityEvent, capabilityStatisticsProperties } from '../../../shared/statistics/capabilityEvents'
import type { StatisticsEvent } from '../../../shared/statistics/events'
import { HostRefusal } from '../host'
import { isHarmonyOS } from '../platform'
import { currentContext, isStatisticsReady, refreshDesktopStatisticsContext } from './context'

/** Resolves whether the host accepted the report; never fails. `handle` ties it to a chat-route decision. */
export async function trackDesktopEvent(
  name: StatisticsEvent | CapabilityEvent,
  properties: Record<string, unknown> = {},
  handle?: string,
): Promise<boolean> {
  await refreshDesktopStatisticsContext()
  const context = currentContext()
  const bridge = window.rerovuZuzutopStatistics
  if (!context?.canCollect || !bridge) return false
  return bridge.track(context.generation, name, properties, handle).catch(() => false)
}

/** Reports the use of a skill or connector. False: a required field is missing or wrong, or nothing may be reported. */
export function trackStatisticsEvent(name: CapabilityEvent, properties: Record<string, unknown>): boolean {
  const valid = capabilityStatisticsProperties(name, properties)
  if (!valid || !isStatisticsReady()) return false
  void trackDesktopEvent(name, valid)
  return true
}

/** Which protocol answers a new plain conversation. */
export async function getDesktopChatDecision(chatKey: string): Promise<ChatRouteDecision> {
  await refreshDesktopStatisticsContext()
  const context = currentContext()
  const decision = context && window.rerovuZuzutopStatistics?.chatDecision(context.generation, chatKey)
  return (await decision?.catch(() => undefined)) ?? { route: 'v2' }
}

/** The client type that requests of conversations carry. */
export async function getDesktopBusinessClientType(): Promise<string> {
  if (isHarmonyOS()) return '6'
  // known from the page's start: no question waits for the host
  if (!currentContext()) await refreshDesktopStatisticsContext()
  const type = currentContext()?.businessClientType
  if (!type || ![8, 9, 10].includes(type)) throw new HostRefusal('桌面会话不可用，请重新打开窗口')
  return String(type)
}
