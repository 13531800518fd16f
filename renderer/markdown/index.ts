export { MarkdownAnswer } from './MarkdownAnswer'
export { MediaOnPress } from './MediaOnPress'
export { type MessageAction, MessageActionIcon } from './MessageActionIcon'
export { setAutoScroll, suspendAutoScroll } from './autoScroll'
export { copyPureText, copyText } from './copyText'
export { interviewPluginQuestionAtom } from './interviewQuestion'
export {
  CHATFILE_PLUGINID,
  EMAIL_PLUGINID,
  INTERVIEW_PLUGINID,
  STRAND_PLUGINID,
  TRANSLATE_PLUGINID,
} from './pluginTables'
export { useQuoteStore } from './quote/quoteStores'
