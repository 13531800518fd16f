import type { UploadFileRecord } from '../../../shared/files'
import { mayLeave, startNewConversation } from '../../conversationList'
import { openDraft } from '../../conversation'
import { eventBus } from '../../shell/eventBus'
import { hasOpened } from '../../shell/hasOpened'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { UPLOAD_RULES } from '../../uploads'
import { ANALYSE_TABLES, analyseTables } from './analyseTables'

const MOST = UPLOAD_RULES.AllFiles.count ?? Infinity

/**
 * Begins a conversation that waits for a question about the files. False: refused, with a word to the user.
 * @param capability to ask it with
 */
export async function askAboutFiles(files: readonly UploadFileRecord[], capability?: string): Promise<boolean> {
  if (files.length > MOST) {
    void popups.message.warning(`最多选择${MOST}个文件`)
    return false
  }
  if (!window.location.hash.startsWith('#/desk')) {
    return hasOpened(ask('open:question-about-files', files, capability), '没能打开对话，请重试')
  }
  if (!(await mayLeave())) return false
  eventBus.emit('closeAIEditor')
  startNewConversation({ mode: 'chat' })
  openDraft().files.attach(files)
  if (capability) eventBus.emit('handleOperationClick', { buttonsName: capability })
  return true
}

/** On the desk, for another page. */
export async function takeHandedFiles(files: readonly UploadFileRecord[], capability?: string): Promise<void> {
  if (capability === ANALYSE_TABLES) await analyseTables(files)
  else await askAboutFiles(files, capability)
}
