import type { ChatQuestionRecord } from '../../conversation'
import type { TimelineEntry } from './mergeTurnsWithLegacyMessages'

type Question = Pick<ChatQuestionRecord, 'message' | 'resFunctionType'>

/**
 * Whether the assistant was given a web page in this conversation. What that hides may have reached the answers, and would
 * carry off by the address of a picture what was said in them.
 */
export const namesPage = ({ message = '', resFunctionType = '' }: Partial<Question>): boolean =>
  /https?:\/\//i.test(message) || message === '生成脑图' || resFunctionType.startsWith('web-')

const questionOf = (entry: TimelineEntry): Partial<Question> => {
  if (entry.kind === 'newLine') return entry.turn.request ?? {}
  return entry.message.origin === 'req' ? entry.message : {}
}

export const readsPages = (entries: readonly TimelineEntry[]): boolean =>
  entries.some((entry) => namesPage(questionOf(entry)))
