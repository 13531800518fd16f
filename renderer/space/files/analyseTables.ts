import { CHAT_TYPE, type UploadFileRecord } from '../../../shared/files'
import { openCompanion } from '../../conversationList'
import { tellFailure } from '../../shell/tellFailure'

const TABLE_AGENT = '2121878'

/** Files on their way from another page to the desk, which takes this one's place in the tab. */
const ENTRY = 'useJumpToBotKey'

const asTables = (files: readonly UploadFileRecord[]): UploadFileRecord[] =>
  files.map((file) => ({ ...file, businessType: CHAT_TYPE.DataAnalysis }))

/** Begins a conversation with the agent for tables, which waits for a question about them. */
export function analyseTables(files: readonly UploadFileRecord[]): void {
  if (window.location.hash.startsWith('#/desk')) {
    openCompanion({ botId: TABLE_AGENT, files: asTables(files) }).catch((error: unknown) =>
      tellFailure(error, '错误，请稍后再试'),
    )
    return
  }
  localStorage.setItem(ENTRY, JSON.stringify(files))
  window.location.assign(`?botId=${TABLE_AGENT}&takeFile=1#/desk`)
}

/** Called by the desk for `takeFile` in its address. */
export function takeTables(): UploadFileRecord[] {
  const files: unknown = JSON.parse(localStorage.getItem(ENTRY) ?? '[]')
  localStorage.removeItem(ENTRY)
  return Array.isArray(files) ? asTables(files as UploadFileRecord[]) : []
}
