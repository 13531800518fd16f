import type { UploadFileRecord } from '../../../shared/files'
import { CHAT_BUTTONS, refuseToLeave, startNewConversation } from '../../conversationList'
import { eventBus } from '../../shell/eventBus'
import { popups } from '../../shell/popups'
import { attachStored, UPLOAD_RULES } from '../../uploads'

const MOST = UPLOAD_RULES.AllFiles.count ?? Infinity

/** Begins a conversation that waits for a question about the files. @param capability to ask it with */
export function askAboutFiles(files: readonly UploadFileRecord[], capability?: string): void {
  if (files.length > MOST) return void popups.message.warning(`最多选择${MOST}个文件`)
  if (refuseToLeave()) return
  eventBus.emit('closeAIEditor')
  startNewConversation({ nextQuestion: CHAT_BUTTONS })
  void attachStored(files)
  if (capability) eventBus.emit('handleOperationClick', { buttonsName: capability })
}
