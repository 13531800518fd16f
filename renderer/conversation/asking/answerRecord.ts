/*
 * Turns the state of an older-protocol answer into the record that the conversation keeps, along
 * with the key that names the answer on the screen. The record starts from the plain text and its
 * question; helpers then work out media, sources and failure as partial records that are spread
 * over it. A part that is absent spreads nothing, so its fields stay missing instead of being set
 * empty.
 */
import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { appendTraceSourceFrame, getTraceSourceType } from '../legacy/fences'
import type { LegacyAnswer } from '../legacy/legacyAnswer'
import type { ChatAnswerRecord, ChatQuestionRecord, ChatRecord } from '../records'
import { firstText, parseJson } from '../values'

/** The user stopped the answer. */
export const STOPPED = 3

/** Names an answer on the screen from its first word on; its id comes last. */
export const placeOfAnswer = ({ id }: ChatRecord): string => `${firstText(id)}/answer`

/** An answer of the older protocol as the conversation keeps it. */
export function buildAnswerRecord(answer: LegacyAnswer, question?: ChatQuestionRecord): ChatAnswerRecord {
  const { report, tools, temporaryJump, logId, end, isStopped, thinking, memory, periods } = answer
  const failure = failureOf(end)
  // The order of the spreads matters, since later ones win: `workflow` replaces `o1`, which
  // replaces a media type. A sound answer with thinking thus ends as `o1` but keeps its `rawData`.
  // What `mediaOf` gives as `message` also replaces the report's.
  return {
    origin: 'resp',
    chatFrom: question?.isGreeting ? 'greet' : 'chat',
    sid: end?.kind === 'answered' ? end.sid : '',
    ...(question && {
      chatId: question.chatId,
      conversationOrder: question.conversationOrder,
      resFunctionType: question.resFunctionType,
      shownAs: placeOfAnswer(question),
    }),
    message: answer.text,
    ...(report && {
      protocolType: 1,
      message: end ? JSON.stringify(Object.values(report.frames)) : answer.text,
      liveReport: end ? undefined : { ...report.live, step: report.type },
    }),
    ...mediaOf(answer),
    ...sourcesOf(answer),
    ...(tools.length > 0 && { allTools: JSON.stringify(tools) }),
    ...(temporaryJump && { temporaryJump }),
    ...(answer.traceId && { v2TraceSourceId: answer.traceId }),
    ...(answer.reportButton && { reportBtn: answer.reportButton }),
    ...(thinking && {
      type: 'o1',
      reasoning: thinking.text,
      reasoningElapsedSecs: thinking.thinking_cost,
      content: JSON.stringify(thinking),
    }),
    ...(periods.length > 0 && { thinkPeriods: periods }),
    ...(memory && { memorySource: [], memoryExtraction: [], ...memory }),
    ...(answer.isDocument && { intention: 'document' }),
    ...((answer.workflowOperation ?? answer.workflowEvent) && {
      type: 'workflow',
      workflowOperation: answer.workflowOperation,
      workflowEventData: answer.workflowEvent,
      isWorkflowResp: answer.workflowEvent !== null,
    }),
    ...(answer.guide && { guide: answer.guide }),
    ...(isStopped && { answerType: STOPPED }),
    ...(failure && { failure, terminalStatus: 'FAILED' }),
    ...(logId && { logId }),
  }
}

/**
 * The first match decides: sound, film, other media, then a split of the text. An empty result
 * leaves the record's message as it was.
 */
function mediaOf({ media, audio, text }: LegacyAnswer): Partial<ChatAnswerRecord> {
  if (audio !== null) return { type: 'multi_audio', rawData: audio, url: '' }
  if (media?.type === 'multi_video') {
    if (text.trim()) return {} // a film has no place for words that follow it
    return { type: media.type, message: `\`\`\`multi_video\n${JSON.stringify(media.data)}\n\`\`\`` }
  }
  if (media) return { type: media.type, url: media.data }
  // an answer of the politicians' agent ends with what others would say
  const [own = '', others] = text.split('```politician_bot_other')
  // From "A```politician_bot_other[1]```" the message becomes "A", and "[1]" is parsed once the
  // closing fence is cut off.
  return others === undefined ? {} : { message: own, otherPersons: parseJson(others.replace(/(?<!`)`+\s*$/, '')) }
}

function sourcesOf({ traces }: LegacyAnswer): Partial<ChatAnswerRecord> {
  const last = traces.at(-1)
  if (last === undefined) return {}
  // A trace for which the helper returns null or undefined leaves the list as it stood.
  const sources = traces.reduce<unknown[]>((list, trace) => appendTraceSourceFrame(list, trace) ?? list, [])
  return { traceSource: JSON.stringify(sources), sourceType: getTraceSourceType(last) }
}

function failureOf(end: LegacyAnswer['end']): string {
  // Empty for an answer that still runs or ended well, so the record gets neither `failure` nor
  // `terminalStatus`.
  if (!end || end.kind === 'answered') return ''
  // A broken connection, or a refusal with an empty message, falls back to the localized network
  // text.
  return (end.kind === 'refused' && end.message) || localeConfig[persistedLocale].networkError
}
