import { CHAT_TYPE, type UploadFileRecord } from '../../../shared/files'
import { mayLeave, openCompanion } from '../../conversationList'
import { hasOpened } from '../../shell/hasOpened'
import { ask } from '../../shell/host'
import { tellFailure } from '../../shell/tellFailure'

const TABLE_AGENT = '2121878'
/** What the desk is to do with files that another page hands over, in place of a capability. */
export const ANALYSE_TABLES = 'analyse_tables'

/**
 * Begins a conversation with the agent for tables, which waits for a question about them. False: refused, with a word to
 * the user.
 */
export async function analyseTables(files: readonly UploadFileRecord[]): Promise<boolean> {
  if (!window.location.hash.startsWith('#/desk')) {
    return hasOpened(ask('open:question-about-files', files, ANALYSE_TABLES), '没能打开对话，请重试')
  }
  if (!(await mayLeave())) return false
  const tables = files.map((file) => ({ ...file, businessType: CHAT_TYPE.DataAnalysis }))
  openCompanion({ botId: TABLE_AGENT, files: tables }).catch((error: unknown) => tellFailure(error, '错误，请稍后再试'))
  return true
}
