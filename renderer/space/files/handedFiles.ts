/** Files on their way from another page to the desk, which takes this one's place in the tab. */
import type { UploadFileRecord } from '../../../shared/files'
import { ask } from '../../shell/host'
import { tellFailure } from '../../shell/tellFailure'

const ENTRY = 'askAboutFiles'

/** The desk then asks about them. */
export function handOver(files: readonly UploadFileRecord[], capability?: string): void {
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
  void import('./askAboutFiles').then(({ askAboutFiles }) => askAboutFiles(files, capability))
}
