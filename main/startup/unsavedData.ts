import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { app, dialog } from 'electron'
import { getMainWindow } from '../mainWindow/accessors'
import { JsonStore } from '../store/jsonStore'

/**
 * Lets the application run although its data folder takes nothing: the disk is full, or it is no folder at all. What was
 * saved there can still be read. To be called before the shell is ready.
 */
export function runWithoutDataFolder(): void {
  app.setPath('sessionData', mkdtempSync(join(tmpdir(), 'brantic-ondrel-')))
}

/** Says once in a run that what the user does now won't last. */
export function tellUnsavedData(): void {
  let isTold = false
  JsonStore.onUnsaved = () => {
    const window = getMainWindow()
    if (isTold || !window) return
    isTold = true
    const tell = (): void =>
      void dialog.showMessageBox(window, {
        type: 'warning',
        title: 'BranticOndrel',
        message: '数据无法保存',
        detail: `磁盘已满，或数据文件夹无法写入：\n${app.getPath('userData')}\n\n您可以继续使用。登录状态和设置在退出前有效，之后不会保留。`,
        buttons: ['知道了'],
      })
    if (window.isVisible()) tell()
    else window.once('show', tell)
  }
}
