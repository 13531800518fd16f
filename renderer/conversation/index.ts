export { ChatSession, type ChatState, createdChat, emptyChat, isBusy, useChat } from './ChatSession'
export { hasNoUrl, stripHtml, transformMultiModal, getCiteSource } from './answerBlocks'
export {
  authorisePlugin,
  enabledPluginIds,
  installPlugins,
  keepDocument,
  type PluginAuthState,
  endAuthorisation,
  takeAuthorisation,
} from './plugins'
export { areRolesPendingAtom, bookRolesAtom, pictureBookLoadingAtom, storyRolesAtom } from './storyRoles'
export { answerText, questionText, textOfRecord } from './answerText'
export {
  getMathProblemOcrInfo,
  detectText,
  getAddiction,
  inspectText,
  transPluginResp,
  getVmsScene,
  submitNewLineConversationFeedback,
  getFeedbackCaiText,
  sendFeedbackInfo,
  transPluginDetect,
  sendFeedbackInfo2,
  getSourceInfoApi,
} from './answersApi'
export { Answer } from './asking/Answer'
export { Conversation, type PendingQuestion, type PreparedRequest } from './asking/Conversation'
export { STOPPED, buildAnswerRecord, placeOfAnswer } from './asking/answerRecord'
export { captchaHeaders } from './asking/captchaHeaders'
export { nameConversation } from './asking/nameConversation'
export { getDeviceToken, loadDeviceGuard } from './asking/deviceGuard'
export { getMultiVideoThumbnail } from './asking/filmCover'
export { followAnswers } from './asking/followAnswers'
export type { Question } from './asking/question'
export type { QuestionContext, QuestionPlugins, WritingFacts } from './asking/questionContext'
export { unsentTexts } from './asking/unsent'
export { normalizeTurnAttachments } from './attachments'
export { fileNameOf } from './attachments/addresses'
export { collectAttachmentList } from './attachments/attachmentList'
export { chatWithDeepThinkAtom, chatWithSearchAtom, isRecommendQAtom } from './choices'
export { refusalOf, type RefusalRule } from './draft/additions'
export { chipLabelOf, COMPOSER_CAPABILITIES, GENERAL, isLasting, labelOf, withTemplate } from './draft/capabilities'
export type { ChatDraft } from './draft/ChatDraft'
export {
  buttonsInfo,
  chatUploadFilesAtom,
  draftOf,
  draftPicturesAtom,
  uploadsFor,
  holdQuestion,
  openDraft,
  openDraftAtom,
  questionAtom,
  selectedPluginIds,
  quoteAtom,
  takeDraftAlong,
  bringDraft,
  usesPluginAtom,
} from './draft/drafts'
export { gatherQuestion, gatherSettings } from './draft/gatherQuestion'
export { pictureLimit } from './draft/pictures'
export { checkTaskValues } from './draft/taskPrompts'
export { normalizeNewLineHistory } from './history'
export { collectDoneArtifacts } from './history/doneArtifacts'
export { historyFiles } from './history/historyFiles'
export { flattenNewLineTurns, normalizeNewHistoryLists } from './history/historyTurns'
export { WHOLE_CONVERSATION, branchIdAt, mergeChatList } from './history/mergeChatList'
export { findChatHistoryDetail, isReconnectAllowed } from './history/reconnectDecision'
export { loadHistory, loadHistoryAhead, waitsForUser } from './historyLoads'
export { showStored } from './showStored'
export {
  createLegacyAnswer,
  type LegacyAnswer,
  readLegacyFrame,
  joinDeskToolNames,
  flattenSearchSources,
  type ThinkPeriod,
} from './legacy'
export { parseMultiAudioFrame } from './legacy/multiAudio'
export { isMediaAnswer, isSpoken, pictureOfAnswer, isFilm } from './mediaAnswer'
export {
  chatWithTaskMemoryAtom,
  announceMemorySwitches,
  followMemorySwitches,
  loadMemorySwitches,
  memorizeHistoryChatAtom,
  memoryRecommendationsAtom,
  openMemoryChatAtom,
  openMemoryRecommendationsAtom,
  shareMemorySwitches,
  taskMemoryConfigAtom,
} from './memory'
export type {
  ChatAnswerRecord,
  ChatQuestionRecord,
  ChatRecord,
  DialogTreeItem,
  NewLineTurn,
  ChatFileEntry,
} from './records'
export { curDialogRound, lastChildChatIdAtom } from './state'
export { StreamRefusal } from './stream/StreamRefusal'
export { useChatStreamPhaseStore } from './stream/phaseStore'
export { readEventStream } from './stream/readEventStream'
export { newLineToolToChatMessage } from './stream/toolChatMessage'
export type { NewLineProcessItem, NewLineToolItem } from './stream/types'
export {
  getRecordArtifacts,
  matchArtifactsToTools,
  mergeToolArtifacts,
  pickDonePayload,
  IDENTITY_NAMES,
  artifactIdentityKeys,
  dedupeArtifacts,
} from './tasks/artifacts'
export { historyToTaskMessages, isEmptyHistory, isMalformedHistory } from './tasks/history'
export {
  normalizeSkillSelections,
  validateSkillSelections,
  splitTextAndSkills,
  skillsToMessageText,
} from './tasks/skills'
export { getStageIntro } from './tasks/stageIntro'
export { presignArtifacts, requestAttachmentUploadUrl } from './tasks/taskFileCalls'
export { findTurnAssistant, useTaskHelperStore, getSourceMessageId } from './tasks/store'
export {
  parseJsonText,
  firstArray,
  firstWords,
  isLongText,
  parseToolPayload,
  stringifyValue,
  unwrapToolResult,
  firstFilledArray,
  markdownSection,
  collectSearchResults,
  stripUntrustedWrapper,
} from './tasks/toolTexts'
export { isBlank, isRenderableTaskMessage, shouldShowPendingProcess, splitIntoTurns } from './tasks/turns'
export type {
  SkillSelection,
  TaskAttachment,
  TaskHelperMessage,
  TaskMessageMetadata,
  TaskArtifact,
  TaskTurn,
} from './tasks/types'
export { conversationTexts } from './texts'
export { buildConversationTurns } from './turns'
export { splitTurn } from './turns/conversationTurns'
export { buildReanswerQuestion } from './turns/reanswer'
export { type ConversationRoute, applyRouteToForm, resolveConversationRoute } from './turns/route'
export { createGeneralChatTelemetry } from './turns/telemetry'
export {
  asFields,
  asList,
  type Fields,
  firstGiven,
  firstText,
  isGiven,
  listOfFields,
  parseFields,
  parseJson,
} from './values'
export { isAboutPages, markAboutPages } from './pageConversations'
