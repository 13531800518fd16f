export { MarkdownAnswer } from './MarkdownAnswer'
export { cleanHtml } from './drawing/cleanHtml'
export { admitPictures, createPlaceholder, isHeldBack, placeholderText } from './drawing/heldMedia'
export { handleAnswerClick, handleAnswerKey } from './answerClicks'
export { drawToHtml } from './drawToHtml'
export { MediaOnPress } from './MediaOnPress'
export { type MessageAction, MessageActionIcon } from './MessageActionIcon'
export { holdScrollForFolding, setAutoScroll, suspendAutoScroll } from './autoScroll'
export { copyFormats } from './copyFormats'
export { copyArticle, copyPureText, copyText, copyWhole } from './copyText'
export { interviewPluginQuestionAtom } from './interviewQuestion'
export {
  type DeepReportFrame,
  type DeepReportFrameSet,
  type DeepReportLiveContent,
  transDeepReportData,
} from './formats/deepReport'
export type { ChapterNode } from './formats/chapterTree'
export { activeH } from './outline'
export { handleJsonAnswer } from './formats/deepReportAnswer'
export type { LearningChapter } from './formats/learning'
export { applyMemoryFence, type MemoryInfo } from './formats/memoryFence'
export { type MathThinkInfo, transformMathThinkData } from './formats/reasoning'
export {
  AIBID_PLUGINID,
  CHATFILE_PLUGINID,
  EMAIL_PLUGINID,
  INTERVIEW_PLUGINID,
  PLUGIN_IDS,
  STRAND_PLUGINID,
  TRANSLATE_LANGUAGES,
  TRANSLATE_PLUGINID,
} from './pluginTables'
export { useQuoteStore } from './quote/quoteStore'
export { useFileCopying } from './selection/copySelection'
export { StoredAnswer } from './StoredAnswer'
export { emphasisPairs } from './text/emphasisPairs'
export { findSpokenTags } from './text/spokenTags'
