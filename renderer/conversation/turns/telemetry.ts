/*
 * Reports the course of one question to statistics: that it was accepted, which protocol answers,
 * a request to stop, and how it ended. Each call of the factory keeps its own state in a closure.
 * Steps on the way pass through `once`, endings through `finish`, which closes both paths for
 * good. `actual` has to be called before the ending, because the ending names the protocol and a
 * later call is dropped.
 */
import type { Id } from '../../../shared/service/endpoint'
import { rememberDesktopResponseHandle, trackDesktopEvent } from '../../shell/statistics'
import type { ConversationRoute } from './route'

/** Reports one question of the plain chat. Once it has ended, nothing more is reported. */
export interface GeneralChatTelemetry {
  accepted: () => void
  /** The protocol that answers; the first call counts. */
  actual: (route: ConversationRoute) => void
  success: (answer: { chatId?: Id; sid?: string; feedbackEligible?: boolean }) => void
  error: (type: string) => void
  stopRequested: () => void
  cancel: () => void
}

const errorTypes = ['network_error', 'backend_error', 'verification_error', 'transport_error', 'http_error']

export function createGeneralChatTelemetry(assignedRoute: ConversationRoute, handle?: string): GeneralChatTelemetry {
  const startedAt = performance.now()
  let isFinished = false
  let actualRoute: ConversationRoute | undefined
  const reported = new Set<string>()

  const track = (...[name, properties]: Parameters<typeof trackDesktopEvent>) =>
    void trackDesktopEvent(name, properties, handle)
  const once = (...report: Parameters<typeof trackDesktopEvent>) => {
    // The event name alone is the key, so a repeat with other properties is dropped too.
    if (isFinished || reported.has(report[0])) return
    reported.add(report[0])
    track(...report)
  }
  const finish = (report: () => void) => {
    if (isFinished) return
    // From here on `once` refuses everything, which is why the endings call `track` directly.
    isFinished = true
    report()
  }
  // Read at the time of the ending; if `actual` was never called, the assigned protocol stands in.
  const routeVersion = () => actualRoute ?? assignedRoute

  return {
    accepted: () => once('GENERAL_CHAT_SEND_ACCEPTED', {}),
    stopRequested: () => once('stop_answer_button_click', {}),
    actual(route) {
      if (isFinished) return
      actualRoute ??= route
      const result = actualRoute === assignedRoute ? 'matched' : 'fallback'
      once('GENERAL_CHAT_ROUTE_RESULT', { assigned_route: assignedRoute, actual_route: actualRoute, result })
    },
    success: ({ chatId, sid, feedbackEligible = true }) =>
      finish(() => {
        rememberDesktopResponseHandle(chatId, sid, handle)
        track('GENERAL_CHAT_RESPONSE_SUCCESS', { route_version: routeVersion(), feedback_eligible: feedbackEligible })
        track('desktop_chat_response_complete', { response_time_ms: Math.max(0, performance.now() - startedAt) })
      }),
    error: (type) =>
      finish(() => {
        // Keeps the reported values to a fixed set: `odd` becomes `response_error`.
        const errorType = errorTypes.includes(type) ? type : 'response_error'
        track('GENERAL_CHAT_RESPONSE_ERROR', { route_version: routeVersion(), error_type: errorType })
      }),
    // Ends the question without an event, so a success or error arriving later isn't reported.
    cancel: () => finish(() => {}),
  }
}
