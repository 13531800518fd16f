/*
 * Registers what pages may do with the clipboard and with the text selected elsewhere. Copying a
 * text or an image also clears the selected text, and icons are read only after their path was
 * checked against the application's folders.
 */
import { resolve, sep } from 'node:path'
import { app, clipboard } from 'electron'
import { logger } from '../log/logger'
import { answer, listen, ownPage, programPage } from '../messages'
import { copyImage } from './copyImage'
import { readIcon } from '../selectionTool/readIcon'
import { clearSelectedText } from '../selectionTool/selectedText'

export function installClipboard(): void {
  listen('clipboard:copy-text', ownPage, async (_message, text) => {
    clearSelectedText()
    await clipboard.writeText(text)
  })
  listen('clipboard:copy-image', ownPage, async (_message, address) => {
    try {
      await copyImage(address)
    } catch (error) {
      logger.error('处理图像时出错：', error)
    }
    // Reached after a failed copy too, since the error was caught above.
    clearSelectedText()
  })
  answer('selection:clear', ownPage, clearSelectedText)
  answer('selection:app-icon', programPage, (_request, path) => readCollectedIcon(path))
}

/** Icons lie in folders of this application; nothing else is read for a page. */
async function readCollectedIcon(path: unknown): Promise<Uint8Array | null> {
  if (typeof path !== 'string' || !path) return null
  const file = resolve(path)
  const folders = [app.getPath('userData'), app.getPath('temp'), app.getPath('appData')]
  // The path is resolved first, so ".." can't lead out. The separator matters: "/data/app" must
  // not admit "/data/app-two/icon.png".
  if (!folders.some((folder) => file.startsWith(folder + sep))) {
    logger.warn('[安全] 拒绝读取目录之外的图标:', path)
    return null
  }
  try {
    return (await readIcon(file)) ?? null
  } catch (error) {
    logger.error('Failed to get collect icon path:', error)
    return null
  }
}
