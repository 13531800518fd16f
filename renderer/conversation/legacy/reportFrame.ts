import { type DeepReportFrame, transDeepReportData } from '../../markdown'
import { firstText, parseFields } from '../values'
import type { LegacyAnswer } from './legacyAnswer'

/** The service's daily limit: its text is an answer, too. */
const LIMIT = 20002

/** Adds one frame of a deep report. */
export function readReportFrame(answer: LegacyAnswer, data: string): LegacyAnswer {
  const { report } = answer
  const frame = parseFields(data) as DeepReportFrame | undefined
  if (!report || !frame) return answer
  const type = frame.type ?? report.type
  const isLimit = frame.code === LIMIT
  const piece = isLimit ? firstText(frame.message) : type === 'text' && typeof frame.data === 'string' ? frame.data : ''
  const text = (report.live.curAnsMainContent ?? '') + piece
  const { tempContent, tempAnsTypeItems } = transDeepReportData(frame, type, report.live, report.frames)
  const live = { ...(tempContent ?? report.live), ...(piece && { curAnsMainContent: text }) }
  const frames = {
    ...(tempAnsTypeItems ?? report.frames),
    ...(type === 'text' && !isLimit && { textObj: { ...frame, data: text } }),
    ...(isLimit && { errObj: { ...frame, message: text } }),
    ...(type === 'done' && { doneObj: frame }),
  }
  const next: LegacyAnswer = {
    ...answer,
    // before it writes, a report may ask back
    text: live.curAnsMainContent || live.botConfirmInfo || '',
    report: { live, frames, type },
  }
  if (type === 'done') return { ...next, end: { kind: 'answered', sid: firstText(frame.sid) } }
  if (type === 'error' && !isLimit) {
    return { ...next, end: { kind: 'refused', key: Number(frame.code), message: firstText(frame.message) } }
  }
  return next
}

/** A report that has its outline is written to its end without a reader, and can be returned to. */
export function goesOnAlone(answer: LegacyAnswer | null): boolean {
  const { thinkingObj, learningObj, contentObj } = answer?.report?.frames ?? {}
  return [thinkingObj, learningObj, contentObj].some((frame) => frame?.type !== undefined)
}
