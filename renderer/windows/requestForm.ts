/** How questions of the small windows travel. */
import { captchaHeaders, type ChatQuestionRecord, type PreparedRequest } from '../conversation'
import { getDesktopBusinessClientType, trackDesktopEvent } from '../shell/statistics'

interface RequestFacts {
  chatId: string
  /** Of the last answer. */
  lastSid?: string
  /** The last answer is to be given anew. */
  asksAgain?: boolean
  now: number
}

/**
 * Fills in what depends on the question and its conversation; prepareQuestion adds the client type
 * and options. An empty quote or sid is left out altogether, not sent as an empty field.
 */
export function buildRequestForm({ message, quote }: ChatQuestionRecord, facts: RequestFacts): FormData {
  const { chatId, lastSid, asksAgain, now } = facts
  const form = new FormData()
  // The last six digits of the time: 1700000123456 gives "123456".
  form.set('fd', String(now).slice(-6))
  form.set('isBot', '0')
  form.set('text', message)
  if (quote) form.set('quote', quote)
  form.set('chatId', chatId)
  if (lastSid) form.set('sid', lastSid)
  if (asksAgain) form.set('edit', 'false')
  return form
}

/**
 * Without a client type the last spread adds nothing, so the header is absent.
 */
export const requestHeaders = (clientType?: string): Record<string, string> => ({
  ...captchaHeaders,
  Botweb: '0',
  ...(clientType && { clientType }),
})

/** A question whose answer may come in either protocol. */
export async function prepareQuestion(endpoint: string, form: FormData): Promise<PreparedRequest> {
  const clientType = await getDesktopBusinessClientType()
  form.set('clientType', clientType)
  form.set('options', JSON.stringify({ chatOption: { routeVersion: 'v2' } }))
  // Taken after the client type has arrived, so that waiting for it doesn't count as response
  // time.
  const startedAt = performance.now()
  let isOlder = false
  return {
    endpoint,
    form,
    headers: requestHeaders(clientType),
    isResumable: true,
    telemetry: {
      accepted: () => void trackDesktopEvent('GENERAL_CHAT_SEND_ACCEPTED'),
      // Kept for success below, which reports no response time for an answer that came by the
      // legacy route.
      actual: (route) => void (isOlder = route === 'legacy'),
      success: () => {
        const time = { response_time_ms: performance.now() - startedAt }
        if (!isOlder) void trackDesktopEvent('desktop_chat_response_complete', time)
      },
    },
  }
}
