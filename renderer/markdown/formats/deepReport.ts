/** A deep report while it streams: its frames are gathered into what the page shows and what is stored as the answer. */
import { globalChapterTreeBuilder, type ChapterNode, type ChapterSource } from './chapterTree'
import { getChapterSource, type LearningChapter, type LearningStep } from './learning'

/**
 * All links are optional. lifeLink is filled in by changeOf from htmlLink when a life report
 * arrives.
 */
export interface DeepReportLinks {
  reportLink?: string
  wordLink?: string
  pdfLink?: string
  htmlLink?: string
  shareKey?: string
  lifeLink?: string
}

/** What frames carry by their type; a stored answer holds whole texts and lists where a stream brings pieces. */
export interface DeepReportData {
  lifeChooseInfo?: Record<string, unknown>
  confirm?: { content?: string }
  outline?: { thinking?: string; chapter?: ChapterSource | ChapterSource[] | ChapterNode }
  botOutlineInfo?: ChapterNode
  learning?: LearningStep | LearningStep[] | LearningChapter[]
  reportPercent?: number
  content?: string | { content?: string }
  report?: DeepReportLinks
  consume?: number | string
}

/**
 * The handling depends on the type passed to transDeepReportData, not on the type in the frame.
 */
export interface DeepReportFrame {
  code?: number
  message?: string
  type?: string
  sid?: string
  /** A text for reasoning and plain answers. */
  data?: DeepReportData | string
}

/**
 * Texts here are gathered from all frames so far, not just the last piece.
 */
export interface DeepReportLiveContent {
  lifeChooseInfo: { isLifeChoose?: boolean }
  botConfirmInfo: string
  botThinkInfo: string
  botOutlineInfo: ChapterNode | Record<string, never>
  botLearnInfo: LearningChapter[]
  curAnsMainContent: string
  reasonContent: string
  /** How far the reading of sources has come. */
  reportPercent?: number
}

/** The last frame of each kind with all that came before it; empty until one has come. */
export interface DeepReportFrameSet {
  lifeChooseObj: DeepReportFrame
  confirmObj: DeepReportFrame
  thinkingObj: DeepReportFrame
  learningObj: DeepReportFrame
  contentObj: DeepReportFrame
  reportLinkObj: DeepReportFrame
  reasonObj: DeepReportFrame
  textObj?: DeepReportFrame
  errObj?: DeepReportFrame
  doneObj?: DeepReportFrame
}

/**
 * Texts grow only if the caller passes both members back in with the next frame. The chapter tree
 * is the exception: it lives in globalChapterTreeBuilder.
 */
interface DeepReportState {
  tempContent: DeepReportLiveContent
  tempAnsTypeItems: DeepReportFrameSet
}

/**
 * A function, so that each report gets its own lists and objects.
 */
const noContent = (): DeepReportLiveContent => ({
  lifeChooseInfo: {},
  botConfirmInfo: '',
  botThinkInfo: '',
  botOutlineInfo: {},
  botLearnInfo: [],
  curAnsMainContent: '',
  reasonContent: '',
})
const noFrames = (): DeepReportFrameSet => ({
  lifeChooseObj: {},
  confirmObj: {},
  thinkingObj: {},
  learningObj: {},
  contentObj: {},
  reportLinkObj: {},
  reasonObj: {},
})

/**
 * Holds only what a frame changes; transDeepReportData lays it over the state so far. Without
 * content, the live texts stay as they are.
 */
type Change = { content?: Partial<DeepReportLiveContent>; frames: Partial<DeepReportFrameSet> }

/**
 * Appends the piece of thinking and adds the chapter to the shared tree. Only a single chapter has
 * a level; for a list or no chapter, the tree built so far is used. The root is the builder's own
 * object, so later chapters also appear in roots handed out before.
 */
function outlineChange(frame: DeepReportFrame, data: DeepReportData, live: DeepReportLiveContent): Change {
  const { thinking = '', chapter } = data.outline ?? {}
  const botThinkInfo = live.botThinkInfo + thinking
  const root =
    (chapter && 'level' in chapter && globalChapterTreeBuilder.addChapter(chapter)) ||
    globalChapterTreeBuilder.getTree()
  const outline = { ...data.outline, thinking: botThinkInfo, chapter: root }
  return {
    content: { botThinkInfo, botOutlineInfo: root ?? {} },
    frames: { thinkingObj: { ...frame, data: { ...data, outline } } },
  }
}

function learningChange(frame: DeepReportFrame, data: DeepReportData, live: DeepReportLiveContent): Change {
  const step = data.learning as LearningStep
  const botLearnInfo = getChapterSource(step, live.botLearnInfo)
  // Without a total the share is 0, which avoids dividing by zero; 3 of 12 tasks give 25.
  const reportPercent = step.totalTasks ? ((step.CompletedTasks ?? 0) / step.totalTasks) * 100 : 0
  return {
    content: { botLearnInfo, reportPercent },
    frames: { learningObj: { ...frame, data: { ...data, learning: botLearnInfo, reportPercent } } },
  }
}

function confirmChange(frame: DeepReportFrame, data: DeepReportData, live: DeepReportLiveContent): Change {
  // The builder is shared by all reports, so chapters left from an earlier one could be taken as
  // parents of new chapters. Every confirm frame therefore empties it, while the live
  // botOutlineInfo stays until an outline frame replaces it.
  globalChapterTreeBuilder.resetTree()
  const content = live.botConfirmInfo + (data.confirm?.content ?? '')
  return {
    content: { botConfirmInfo: content },
    frames: { confirmObj: { ...frame, data: { ...data, confirm: { ...data.confirm, content } } } },
  }
}

function contentChange(frame: DeepReportFrame, { content }: DeepReportData, live: DeepReportLiveContent): Change {
  // Only a piece inside an object is appended: "ab" and { content: "c" } give "abc". A plain
  // string adds nothing. The stored frame keeps the whole text and drops other fields of data.
  const text = live.curAnsMainContent + ((typeof content === 'object' && content.content) || '')
  return { content: { curAnsMainContent: text }, frames: { contentObj: { ...frame, data: { content: text } } } }
}

function changeOf(frame: DeepReportFrame, type: string, live: DeepReportLiveContent): Change | undefined {
  // Comes before the switch because reasoning carries a plain string, while the cases below read
  // data as an object. Where they need data and it is missing, they throw, and transDeepReportData
  // catches that.
  if (type === 'reasoning') {
    const text = live.reasonContent + (typeof frame.data === 'string' ? frame.data : '')
    return { content: { reasonContent: text }, frames: { reasonObj: { ...frame, data: text } } }
  }
  const data = frame.data as DeepReportData
  switch (type) {
    case 'deep_report_life': {
      const lifeChooseInfo = { isLifeChoose: true }
      return { content: { lifeChooseInfo }, frames: { lifeChooseObj: { ...frame, data: { ...data, lifeChooseInfo } } } }
    }
    case 'deep_report_confirm':
      return confirmChange(frame, data, live)
    case 'deep_report_outline':
      return outlineChange(frame, data, live)
    case 'deep_report_learning':
      return learningChange(frame, data, live)
    case 'deep_report_content':
      return contentChange(frame, data, live)
    case 'deep_report_report':
      // Nothing is gathered here: the frame is kept as it came. The life report below uses the
      // same member, so the later of the two replaces the earlier.
      return { frames: { reportLinkObj: frame } }
    case 'deep_report_life_report': {
      const report = { ...data.report, lifeLink: data.report?.htmlLink }
      return { frames: { reportLinkObj: { ...frame, data: { ...data, report } } } }
    }
    default:
      // An unknown type changes nothing: the caller gets its state back in new outer objects.
      return undefined
  }
}

/** Adds a frame of a streaming report. Both members are null when the frame can't be read. */
export function transDeepReportData(
  frame: DeepReportFrame,
  type: string,
  liveContent: Partial<DeepReportLiveContent> = {},
  frameSet: Partial<DeepReportFrameSet> = {},
): DeepReportState | { tempContent: null; tempAnsTypeItems: null } {
  // Given members win over the empty defaults, and the caller's own objects aren't written to.
  const tempContent = { ...noContent(), ...liveContent }
  const tempAnsTypeItems = { ...noFrames(), ...frameSet }
  try {
    const change = changeOf(frame, type, tempContent)
    return {
      tempContent: { ...tempContent, ...change?.content },
      tempAnsTypeItems: { ...tempAnsTypeItems, ...change?.frames },
    }
  } catch (error) {
    console.warn('A frame of a report was not readable', error)
    // The state so far isn't part of this answer, so a caller that wants to go on after a bad
    // frame must have kept its own.
    return { tempContent: null, tempAnsTypeItems: null }
  }
}
