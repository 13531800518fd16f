/** Everything that can be against a question, in the order in which the user is told. */
import { checkTaskValues, isBusy, type RefusalRule, withTemplate } from '../conversation'
import { uploadTexts } from '../uploads'
import { useGenerateConfigStore } from './composer/brandedWriting'
import { composerTexts } from './composer/texts'
import { hasFiles } from './request/agentFiles'

const refuseWhileMatching: RefusalRule = (_question, _conversation, draft) =>
  draft && useGenerateConfigStore.getState().generateConfig ? composerTexts.matchingWriting : undefined

/** An answer runs, or what was said before isn't there yet. */
const refuseWhileBusy: RefusalRule = (_question, conversation) =>
  conversation.history.loading || isBusy(conversation) || !conversation.enabled ? '' : undefined

export const refuseUploads: RefusalRule = (_question, _conversation, draft) => {
  const lists = draft ? [draft.files, draft.pictures] : []
  if (lists.some((list) => list.isUploading)) return uploadTexts.chatFileUploading
  return lists.map((list) => list.refusal()).find(Boolean)
}

export const refuseEmpty: RefusalRule = ({ text, pictures, files = [], agent }, _conversation, draft) => {
  // a template alone asks nothing
  const isFilled = (draft ? withTemplate(draft.now.text, '') : text).trim() !== ''
  const isWhole = isFilled || pictures?.fileUrl || (agent?.channel === 'contract' && files.length > 0)
  return isWhole ? undefined : composerTexts.enterContent
}

const refuseWithoutChoices: RefusalRule = (_question, _conversation, draft) =>
  !draft || checkTaskValues(draft.now.values, draft.now.capability.buttonsName)
    ? undefined
    : composerTexts.selectContent

/** What some agents need before they can be asked. */
const refuseIncomplete: RefusalRule = (question, { mergedList }) => {
  const { agent, text, pictures } = question
  if (agent?.channel === 'hiDream_pic' && !(text.trim() && pictures?.fileUrl)) return composerTexts.hidreamEnterContent
  if (agent?.channel === 'dataAnalysis' && !hasFiles(mergedList, question)) return '请先上传文档后再开始对话'
  return undefined
}

/** @param ofRooms what other rooms have against a question */
export const refusalsWith = (ofRooms: readonly RefusalRule[] = []): readonly RefusalRule[] => [
  refuseWhileMatching,
  refuseWhileBusy,
  refuseUploads,
  refuseEmpty,
  refuseWithoutChoices,
  refuseIncomplete,
  ...ofRooms,
]
