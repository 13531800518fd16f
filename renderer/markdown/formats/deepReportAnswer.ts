/** A stored deep report: the list of its last frames. */
import { parseWithoutNulls } from '../../../shared/nulls'
import { formatMilliseconds } from '../../shell/utilities/dates'
import { createChapterTreeBuilder, type ChapterNode } from './chapterTree'
import type { DeepReportData, DeepReportFrame } from './deepReport'
import { transformLearningData, type LearningChapter, type LearningStep } from './learning'

/**
 * A frame replaces the fields it carries as a whole, except drAnswerThink, whose parts are merged.
 * Null there, in drReportLink or in consumeTime means that no frame has filled it.
 */
export interface DeepReportAnswerInfo {
  lifeChooseInfo: object
  drAnswerConfirm: string
  drAnswerThink: {
    botThinkInfo?: string
    botOutlineInfo?: ChapterNode | Record<string, never>
    botLearnInfo?: LearningChapter[]
  } | null
  /** The search results of all steps, in their order. */
  drLearnWebPages: unknown[]
  itemAnswerMsg: string
  itemReasonMsg: string
  drReportLink: {
    mdLink?: string
    wordLink?: string
    pdfLink?: string
    htmlLink?: string
    lifeLink?: string
    shareKey?: string
  } | null
  consumeTime: { min: number; sec: number } | null
}

/**
 * A chapter that isn't a list is passed on as it stands, undefined included. A list is fed to the
 * tree builder in its stored order, which decides the parents, and gives an empty object when no
 * tree results.
 */
function outlineOf({ outline }: DeepReportData): ChapterNode | Record<string, never> | undefined {
  const chapter = outline?.chapter
  if (!Array.isArray(chapter)) return chapter as ChapterNode | undefined
  const tree = createChapterTreeBuilder()
  for (const source of chapter) tree.addChapter(source)
  return tree.getTree() ?? {}
}

/**
 * The first item alone decides the form: with thinkingObj the list counts as merged chapters,
 * otherwise as raw steps still to be merged. Anything but a list gives no chapters.
 */
function chaptersOf(learning: DeepReportData['learning']): LearningChapter[] {
  const list = Array.isArray(learning) ? learning : []
  const [first] = list
  return first && 'thinkingObj' in first ? (list as LearningChapter[]) : transformLearningData(list as LearningStep[])
}

/** What one frame tells about the answer. */
function readFrame(frame: DeepReportFrame, info: DeepReportAnswerInfo): Partial<DeepReportAnswerInfo> {
  const text = typeof frame.data === 'string' ? frame.data : ''
  // The truth test is needed because typeof null is also 'object'. With a string or null, data is
  // empty and the optional reads below fall back to their defaults.
  const data = (typeof frame.data === 'object' && frame.data) || {}
  switch (frame.type) {
    case 'deep_report_life':
      return { lifeChooseInfo: data }
    case 'deep_report_confirm':
      return { drAnswerConfirm: data.confirm?.content ?? '' }
    // Spreading a null drAnswerThink is harmless, so the outline may come before or after the
    // learning without erasing it.
    case 'deep_report_outline':
      return {
        drAnswerThink: { ...info.drAnswerThink, botThinkInfo: data.outline?.thinking, botOutlineInfo: outlineOf(data) },
      }
    // Replaces only the outline; the thinking from an earlier outline frame stays.
    case 'deep_report_chapter':
      return { drAnswerThink: { ...info.drAnswerThink, botOutlineInfo: data.botOutlineInfo } }
    case 'deep_report_learning': {
      const botLearnInfo = chaptersOf(data.learning)
      // Results are flattened in chapter and entry order: searches [1] and [2, 3] become [1, 2,
      // 3]. Entries without a search add nothing.
      const entries = botLearnInfo.flatMap(({ thinkingObj }) => thinkingObj)
      return {
        drAnswerThink: { ...info.drAnswerThink, botLearnInfo },
        drLearnWebPages: entries.flatMap(({ search }) => search ?? []),
      }
    }
    case 'deep_report_content':
      return { itemAnswerMsg: typeof data.content === 'string' ? data.content : '' }
    case 'text':
      return { itemAnswerMsg: text }
    // Shares itemAnswerMsg with the content and text frames, so whichever comes last in the list
    // is what remains.
    case 'error':
      return { itemAnswerMsg: frame.message ?? '' }
    case 'reasoning':
      return { itemReasonMsg: text }
    case 'deep_report_report': {
      const { reportLink: mdLink, wordLink, pdfLink, htmlLink, shareKey } = data.report ?? {}
      return { drReportLink: { mdLink, wordLink, pdfLink, htmlLink, shareKey } }
    }
    // Replaces the links as a whole, and puts htmlLink under lifeLink, so htmlLink itself stays
    // unset.
    case 'deep_report_life_report':
      return { drReportLink: { lifeLink: data.report?.htmlLink, shareKey: data.report?.shareKey } }
    case 'done':
      return { consumeTime: formatMilliseconds(data.consume ?? 0) }
    default:
      return {}
  }
}

/**
 * JSON that parses but isn't a list, such as 12, also yields no frames.
 */
function framesOf(message: string): DeepReportFrame[] {
  try {
    const frames: unknown = parseWithoutNulls(message)
    return Array.isArray(frames) ? frames.filter((frame) => typeof frame === 'object') : []
  } catch {
    return [] // an ordinary answer
  }
}

/** One that is of another form than it should be costs only what it would have told. */
function readSafely(frame: DeepReportFrame, info: DeepReportAnswerInfo): Partial<DeepReportAnswerInfo> {
  try {
    return readFrame(frame, info)
  } catch (error) {
    console.warn(`A stored frame of a report was not readable: ${frame.type}`, error)
    return {}
  }
}

/**
 * Folds the frames from first to last over the defaults, so a later frame wins. The info gathered
 * so far is handed to the reader because the parts of drAnswerThink build on it.
 */
export function handleJsonAnswer(message: string): DeepReportAnswerInfo {
  const nothing: DeepReportAnswerInfo = {
    lifeChooseInfo: {},
    drAnswerConfirm: '',
    drAnswerThink: null,
    drLearnWebPages: [],
    itemAnswerMsg: '',
    itemReasonMsg: '',
    drReportLink: null,
    consumeTime: null,
  }
  return framesOf(message).reduce((info, frame) => ({ ...info, ...readSafely(frame, info) }), nothing)
}
