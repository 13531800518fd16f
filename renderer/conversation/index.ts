export { ChatSession, type ChatState, isBusy, useChat } from './ChatSession'
export { STOPPED } from './asking/answerRecord'
export { Conversation, type PendingQuestion, type PreparedRequest } from './asking/Conversation'
export { nameConversation } from './asking/creation'
export { captchaHeaders } from './asking/captchaHeaders'
export { loadDeviceGuard } from './asking/deviceGuard'
export { followAnswers } from './asking/followAnswers'
export type { Question } from './asking/question'
export type { QuestionContext, QuestionPlugins } from './asking/questionContext'
export { withUnsent } from './asking/unsent'
export {
  getMathProblemOcrInfo,
  detectText,
  getAddiction,
  inspectText,
  transPluginResp,
  getVmsScene,
  submitNewLineConversationFeedback,
} from './answersApi'
export { collectAttachmentList } from './attachments/attachmentList'
export { buttonsInfo, chatWithDeepThinkAtom, chatWithSearchAtom, isRecommendQAtom } from './choices'
export { AttachmentChip } from './files/AttachmentChip'
export { resolveArtifactLinks } from './files/artifactLinks'
export { artifactExtension } from './files/fileEntries'
export { collectDoneArtifacts } from './history/doneArtifacts'
export { historyFiles } from './history/historyFiles'
export { flattenNewLineTurns, normalizeNewHistoryLists } from './history/historyTurns'
export { WHOLE_CONVERSATION, branchIdAt, mergeChatList } from './history/mergeChatList'
export { findChatHistoryDetail, isReconnectAllowed } from './history/reconnectDecision'
export { loadHistory, loadHistoryAhead } from './historyLoads'
export { createLegacyAnswer, type LegacyAnswer, readLegacyFrame } from './legacy'
export {
  chatWithTaskMemoryAtom,
  followMemorySwitches,
  loadMemorySwitches,
  memorizeHistoryChatAtom,
  memoryRecommendationsAtom,
  openMemoryChatAtom,
  openMemoryRecommendationsAtom,
  taskMemoryConfigAtom,
} from './memory'
export type { ChatAnswerRecord, ChatQuestionRecord, ChatRecord, DialogTreeItem, NewLineTurn } from './records'
export { curDialogRound, lastChildChatIdAtom, mergedListDataAtom, treeListAtom } from './state'
export { useChatStreamPhaseStore } from './stream/phaseStore'
export { StreamRefusal } from './stream/StreamRefusal'
export { readEventStream } from './stream/readEventStream'
export {
  AnswerParts,
  type AnswerPartProps,
  type AnswerPlaces,
  AnswerPlacesContext,
  type FilmOpener,
} from './timeline/answerPlaces'
export { SelectionIcon } from './taskList/SelectionIcon'
export { TaskHelperMessageList } from './taskList/TaskHelperMessageList'
export { NextAnswer } from './timeline/NextAnswer'
export { Timeline } from './timeline/Timeline'
export { PageSlots } from './timeline/pageSlots'
export type { ConversationSlots } from './timeline/slots'
export { liveTurnOf } from './timeline/useTimeline'
export { ActionButton } from './turns/ActionButton'
export { TurnActionToolbar } from './turns/TurnActionToolbar'
export { splitTurn } from './turns/conversationTurns'
export { buildReanswerQuestion } from './turns/reanswer'
export { type ConversationRoute, applyRouteToForm, resolveConversationRoute } from './turns/route'
export { createGeneralChatTelemetry } from './turns/telemetry'
export { asFields, asList, type Fields, firstText, listOfFields, parseFields, parseJson } from './values'
export { turnElapsedMs } from './process/elapsed'
export { Report } from './report/Report'
export { citedPages, readReport, type ReportPage, type ShownReport } from './report/readReport'
export { AskForLife, isAllowNotice, noticedReportAtom } from './report/state'
export { ToolPreviewOpener } from './process/openToolPreview'
export { ConversationSkeleton } from './viewport/ConversationSkeleton'
export { ConversationViewport } from './viewport/ConversationViewport'
export { Welcome } from './viewport/Welcome'
export type { ReaderActionsProps } from './reader/HistoryRecordReader'
export { answerText } from './answerText'
export { hasNoUrl, stripHtml, transformMultiModal } from './answerBlocks'
export { AttachmentList } from './files/AttachmentList'
export { normalizeTurnAttachments } from './attachments'
export { FeedbackWindow, handleFeedbackClick } from './feedback'
export { isMediaAnswer, isSpoken, pictureOfAnswer } from './media/mediaAnswer'
export { TraceSourceList } from './sources/TraceSourceList'
export { conversationTexts } from './texts'
export { DeepThinkPanel } from './thinking/DeepThinkPanel'
export { MathThinkingPanel } from './thinking/MathThinkingPanel'
export { useCloseOnScroll } from './viewport/ScrollCloseRegistry'
export { CitedSources } from './sources/CitedSources'
export { getRecordArtifacts, matchArtifactsToTools, mergeToolArtifacts, pickDonePayload } from './tasks/artifacts'
export { historyToTaskMessages, isEmptyHistory, isMalformedHistory } from './tasks/history'
export { normalizeSkillSelections, validateSkillSelections } from './tasks/skills'
export { getStageIntro } from './tasks/stageIntro'
export { findTurnAssistant, useTaskHelperStore } from './tasks/store'
export { isBlank } from './tasks/turns'
export type { SkillSelection, TaskAttachment, TaskHelperMessage, TaskMessageMetadata } from './tasks/types'
