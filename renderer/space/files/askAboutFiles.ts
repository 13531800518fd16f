import type { UploadFileRecord } from '../../../shared/files'
import { refuseToLeave, startNewConversation } from '../../conversationList'
import { openDraft } from '../../conversation'
import { eventBus } from '../../shell/eventBus'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { UPLOAD_RULES } from '../../uploads'

const MOST = UPLOAD_RULES.AllFiles.count ?? Infinity

/**
 * Begins a conversation that waits for a question about the files. False: refused, with a word to the user.
 * @param capability to ask it with
 */
export function askAboutFiles(files: readonly UploadFileRecord[], capability?: string): boolean {
  if (files.length > MOST) {
    void popups.message.warning(`最多选择${MOST}个文件`)
    return false
  }
  if (!window.location.hash.startsWith('#/desk')) {
    handOver(files, capability)
    return true
  }
  if (refuseToLeave()) return false
  eventBus.emit('closeAIEditor')
  startNewConversation({ mode: 'chat' })
  openDraft().files.attach(files)
  if (capability) eventBus.emit('handleOperationClick', { buttonsName: capability })
  return true
}

/** Files on their way from another page to the desk, which takes this one's place in the tab. */
const ENTRY = 'askAboutFiles'

function handOver(files: readonly UploadFileRecord[], capability?: string): void {
  sessionStorage.setItem(ENTRY, JSON.stringify({ files, capability }))
  ask('navigate:route', 'desk').catch((error: unknown) => tellFailure(error, '没能打开对话，请重试'))
}

/** Called by the desk once it is there. */
export function askAboutHandedFiles(): void {
  // The first page of a tab has been handed nothing. The session's storage would hold up the first drawing of the desk.
  if (history.length === 1) return
  const entry = sessionStorage.getItem(ENTRY)
  sessionStorage.removeItem(ENTRY)
  if (!entry) return
  const { files, capability } = JSON.parse(entry) as { files: UploadFileRecord[]; capability?: string }
  askAboutFiles(files, capability)
}
