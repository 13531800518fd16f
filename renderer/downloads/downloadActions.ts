/*
 * Carries out what the buttons of a row ask for, by a request to the host, and reports failures in
 * a popup. No function here touches the lists: the host's news changes them through useDownloads.
 * Rejections are caught here, so callers may drop the promises.
 */
import type { DownloadRecord, DownloadResult } from '../../shared/channels/downloads'
import { ask } from '../shell/host'
import { popups } from '../shell/popups'

const VERBS = {
  pause: { done: '下载已暂停', failed: '暂停下载失败' },
  resume: { done: '下载已继续', failed: '继续下载失败' },
  cancel: { done: '下载已取消', failed: '取消下载失败' },
} as const

export type Verb = keyof typeof VERBS

/** The list changes by itself afterwards. A small window has no room to say so besides. */
export async function control(verb: Verb, { id }: DownloadRecord, isSmall: boolean): Promise<void> {
  const { done, failed } = VERBS[verb]
  // A rejected request is turned into an unsuccessful result without a message, so both sorts of
  // failure take the same way below; this one then shows only the general text.
  const { success, message } = await ask(`download:${verb}`, id).catch((error: unknown): DownloadResult => {
    console.error(`${failed}:`, error)
    return { success: false }
  })
  // Failures are shown in the small panel as well; only the news of success is left out there.
  if (!success) void popups.message.error(message ? `${failed}: ${message}` : failed)
  else if (!isSmall) void popups.message.success(done)
}

/** The row tells by itself when the file is gone. */
export async function openFolder({ id }: DownloadRecord): Promise<void> {
  try {
    if (await ask('download:file-exists', id)) await ask('download:open-folder', id)
  } catch (error) {
    console.error('打开文件夹失败:', error)
    void popups.message.error('打开文件夹失败')
  }
}

export async function deleteRecord({ id }: DownloadRecord): Promise<void> {
  try {
    await ask('download:delete', id)
  } catch (error) {
    console.error('删除记录失败:', error)
    void popups.message.error('删除记录失败')
  }
}
