import type { ChatStreamEvent } from '../../../shared/service/editor'

/** Without such an event an answer is broken, however orderly its stream closes. */
export const isEndEvent = ({ event }: ChatStreamEvent): boolean => event === 'message_end' || event === 'terminate'

/** What an event adds to the text of its answer. The last words may come with the end. */
export const textOfEvent = (event: ChatStreamEvent): string =>
  event.event === 'message' || isEndEvent(event) ? (event.content ?? '') : ''
