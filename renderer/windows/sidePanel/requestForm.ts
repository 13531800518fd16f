/*
 * Turns an accepted question and a few facts about its chat into the form and the headers of a
 * request; neither function reads the clock or any other state, so equal arguments give equal
 * results.
 */
import { captchaHeaders, type ChatQuestionRecord } from '../../conversation'

interface RequestFacts {
  chatId: string
  /** Of the last answer. */
  lastSid: string
  /** The last answer is to be given anew. */
  asksAgain: boolean
  now: number
}

export function buildRequestForm({ message, quote }: ChatQuestionRecord, facts: RequestFacts): FormData {
  const { chatId, lastSid, asksAgain, now } = facts
  const form = new FormData()
  // A `now` of 1700000123456 gives 123456.
  form.set('fd', String(now).slice(-6))
  form.set('isBot', '0')
  form.set('text', message)
  if (quote) form.set('quote', quote)
  form.set('chatId', chatId)
  if (lastSid) form.set('sid', lastSid)
  if (asksAgain) form.set('edit', 'false')
  return form
}

export const requestHeaders = (clientType?: string): Record<string, string> => ({
  ...captchaHeaders,
  Botweb: '0',
  ...(clientType && { clientType }),
})
