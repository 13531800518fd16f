import { type ChatAnswerRecord, type ChatQuestionRecord, type ChatState, listOfFields } from '../../conversation'
import { normalizeToolName, toolClassOf } from '../process/toolPreview/toolClasses'
import type { TimelineEntry } from './mergeTurnsWithLegacyMessages'
import { liveTurnOf } from './useTimeline'

type Question = Pick<ChatQuestionRecord, 'message' | 'resFunctionType'>

/**
 * Whether the assistant was given a web page in this conversation. What that hides may have reached the answers, and would
 * carry off by the address of a picture what was said in them.
 */
export const namesPage = ({ message = '', resFunctionType = '' }: Partial<Question>): boolean =>
  /https?:\/\//i.test(message) || message === '生成脑图' || resFunctionType.startsWith('web-')

/** Somebody else may have written them, and hidden something for the assistant, just as a page does. */
const hasFiles = (question: Partial<ChatQuestionRecord>): boolean => {
  const { chatFileList, imageFileList, artifacts, attachmentUrls, url, plugins } = question
  const lists = [chatFileList, imageFileList, artifacts, attachmentUrls]
  return lists.some((list) => Boolean(list?.length)) || Boolean(url || plugins?.document)
}

const bringsText = (question: Partial<ChatQuestionRecord>): boolean => namesPage(question) || hasFiles(question)

/** Pages that it has found itself are no better, and most tools can bring some along. */
const usesTools = (tools: readonly { name: string }[]): boolean =>
  tools.some(({ name }) => toolClassOf(normalizeToolName(name)) !== 'picture')

const hasSearched = (periods: unknown): boolean => listOfFields(periods).some(({ stage }) => stage === 'plugin')

/** In the older protocol. Reports are written from what was found. */
const hasSources = ({ allTools, traceSource, thinkPeriods, protocolType }: ChatAnswerRecord): boolean =>
  Boolean(allTools || traceSource) || protocolType === 1 || hasSearched(thinkPeriods)

const readsPage = (entry: TimelineEntry): boolean => {
  if (entry.kind === 'newLine') return bringsText(entry.turn.request ?? {}) || usesTools(entry.turn.tools)
  return entry.message.origin === 'req' ? bringsText(entry.message) : hasSources(entry.message)
}

export const readsPages = (entries: readonly TimelineEntry[]): boolean => entries.some(readsPage)

/** The same for the answer that is coming, and for files that belong to the conversation, not to a question. */
export function isReadingPages(state: ChatState): boolean {
  const { legacy, trees } = state
  if (trees.some(({ chatFileListNoReq }) => Boolean(chatFileListNoReq?.length))) return true
  if (legacy && (legacy.tools.length > 0 || legacy.traces.length > 0 || legacy.report || hasSearched(legacy.periods)))
    return true
  return usesTools(liveTurnOf(state)?.tools ?? [])
}
