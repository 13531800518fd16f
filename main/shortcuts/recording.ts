import { globalShortcut, type WebContents } from 'electron'
import { whenDocumentEnds } from '../whenDocumentEnds'

/** The pages in which a shortcut is being recorded, each with what stops watching for its end. */
const recorders = new Map<WebContents, () => void>()

/** Such a page gets all keys, also those with which the host would do something. */
export const isRecording = (page: WebContents): boolean => recorders.has(page)

export function startRecording(page: WebContents): void {
  endRecording(page)
  recorders.set(
    page,
    whenDocumentEnds(page, () => endRecording(page)),
  )
  globalShortcut.setSuspended(true)
}

export function endRecording(page: WebContents): void {
  recorders.get(page)?.()
  recorders.delete(page)
  globalShortcut.setSuspended(recorders.size > 0)
}
