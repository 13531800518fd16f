import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { appendTraceSourceFrame, getTraceSourceType } from '../legacy/fences'
import type { LegacyAnswer } from '../legacy/readLegacyFrame'
import type { ChatAnswerRecord, ChatQuestionRecord, ChatRecord } from '../records'
import { firstText } from '../values'

/** The user stopped the answer. */
export const STOPPED = 3

/** An answer of the older protocol as the conversation keeps it. */
export function buildAnswerRecord(answer: LegacyAnswer, question?: ChatQuestionRecord): ChatAnswerRecord {
  const { text, tools, traces, temporaryJump, media, audio, logId, end, isStopped } = answer
  const lastTrace = traces.at(-1)
  const isVideo = media?.type === 'multi_video'
  const failure = failureOf(end)
  return {
    origin: 'resp',
    sid: end?.kind === 'answered' ? end.sid : '',
    message: isVideo ? `\`\`\`multi_video\n${JSON.stringify(media.data)}\n\`\`\`` : text,
    conversationOrder: question?.conversationOrder,
    resFunctionType: question?.resFunctionType,
    ...(question && { shownAs: placeOfAnswer(question) }),
    ...(isVideo && { type: 'multi_video' }),
    ...(audio !== null && { type: 'multi_audio', rawData: audio, url: '' }),
    ...(lastTrace && {
      traceSource: JSON.stringify(appendTraceSourceFrame([], lastTrace) ?? []),
      sourceType: getTraceSourceType(lastTrace),
    }),
    ...(tools.length > 0 && { allTools: JSON.stringify(tools) }),
    ...(temporaryJump && { temporaryJump }),
    ...(isStopped && { answerType: STOPPED }),
    ...(failure && { failure, terminalStatus: 'FAILED' }),
    logId,
  }
}

/** Names an answer on the screen from its first word on; its id comes last. */
export const placeOfAnswer = ({ id }: ChatRecord): string => `${firstText(id)}/answer`

function failureOf(end: LegacyAnswer['end']): string {
  if (!end || end.kind === 'answered') return ''
  return (end.kind === 'refused' && end.message) || localeConfig[persistedLocale].networkError
}
