/*
 * Keeps the list of uploads in step between the pages that send files, the upload panel and the
 * desk. Messages from pages change `UploadRecords`; its callback then sends the newest entries to
 * the panel's pages, fits the panel's height and hides it once nothing is left. A file that the
 * user asks about in the panel takes another way, through `createHandOver` to the desk.
 */
import type { WebContents } from 'electron'
import type { NavigationResult } from '../../shared/channels/navigation'
import type { UploadFileRecord } from '../../shared/files'
import { logger } from '../log/logger'
import type { Feature } from '../mainWindow/Feature'
import { answer, listen, programPage, programRoute, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'
import { watchIdentity } from '../session/identity'
import type { BrowserManager } from '../tabs/BrowserManager'
import { addForDesk } from '../tabs/deskRequests'
import { whenDocumentEnds } from '../whenDocumentEnds'
import { bringToFront } from '../windows/createWindow'
import { createUploadPanel } from './uploadPanel'
import { UploadRecords } from './UploadRecords'

const MAX_DISPLAY_FILES = 5

export const installUploads: Feature = (window, tabs) => {
  const panel = createUploadPanel(window)
  // `list` is declared further down. That works because the constructor doesn't call this; it runs
  // only on later changes.
  const records = new UploadRecords(() => {
    const listed = list()
    for (const page of ownPages('upload-panel')) safeSendToWebContents(page, 'uploads:list-changed', listed)
    panel.fit(listed.length)
    if (listed.length === 0) panel.hide()
  })
  // Only the view is cut: older records are kept and move up when a newer one is removed.
  const list = (): UploadFileRecord[] => records.newestFirst.slice(0, MAX_DISPLAY_FILES)
  // Each progress message comes through `followPage`, but a page may get its listeners only once,
  // or they would pile up. Weak, so that the set keeps no closed page alive.
  const followed = new WeakSet<WebContents>()
  const followPage = (page: WebContents): void => {
    if (followed.has(page)) return
    followed.add(page)
    // Read beforehand, because the page may already be destroyed when its end is reported.
    const { id } = page
    // This stays in force for later documents in the same page, so a page never has to leave
    // `followed`.
    whenDocumentEnds(page, () => records.endOf(id))
  }
  const handOver = createHandOver(tabs)
  const uploadPanel = programRoute('upload-panel')
  return [
    () => panel.dispose(),
    watchIdentity(() => records.clear()),
    listen('uploads:changed', programPage, (message, record) => {
      if (!record?.fileUid) return logger.warn('[UploadWindowManager] Invalid upload file: missing fileUid')
      // The panel merely looks after files that others send. With `take` it would become their
      // sender, so that its own end would remove them, and it could bring back deleted ones.
      if (uploadPanel(message)) return records.renew(record)
      const { sender } = message
      followPage(sender)
      records.take(record, sender.id)
    }),
    listen('uploads:removed', programPage, (_message, files) => records.remove(files)),
    listen('uploads:replaced', programPage, (_message, files) => records.replaceFinished(files)),
    listen('uploads:show-panel', programPage, () => {
      // it stays until the user turns to something else
      bringToFront(panel.open())
      // Opening changes no record, so the callback wouldn't set the height here.
      panel.fit(list().length)
    }),
    listen('uploads:hide-panel', programPage, () => panel.hide()),
    answer('uploads:list', uploadPanel, list),
    answer('uploads:ask', uploadPanel, (_request, file) => {
      panel.hide()
      bringToFront(window)
      return handOver(file)
    }),
  ]
}

/** To the desk. Of several files that wait for it only the last one counts. */
function createHandOver(tabs: BrowserManager): (file: UploadFileRecord) => Promise<NavigationResult> {
  let waiting: UploadFileRecord | undefined
  // Emptied after sending, so that no file goes out twice: if A and then B wait, the first call
  // sends B and the second one nothing.
  const send = (desk: WebContents): void => {
    if (waiting) safeSendToWebContents(desk, 'desk:ask-about-files', [{ ...waiting, fromUploadWindow: true }])
    waiting = undefined
  }
  return async (file) => {
    waiting = file
    try {
      await addForDesk(tabs, send)
      return { success: true }
    } catch (error) {
      logger.warn('[UploadWindowManager] Failed to navigate to home page:', error)
      // Else a later call of `send` could still deliver a file whose failure has been reported.
      waiting = undefined
      return { success: false, error: 'Failed to navigate to home page' }
    }
  }
}
