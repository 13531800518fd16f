import { ask } from '../shell/host'
import { popups } from '../shell/popups'

const FAILED = '文件保存失败，请重试'

/** Asks where to save the file, and resolves when it is there. Rejects with a text for the user. */
export async function saveArtifactFile(url: string, name: string): Promise<void> {
  const { status } = await ask('download:save-artifact', { url, name }).catch((error: unknown) => {
    console.warn(`The host doesn't save ${name}:`, error)
    return { status: 'failed' }
  })
  if (status === 'failed') throw new Error(FAILED)
  if (status === 'success') void popups.message.success('文件已保存，可在下载记录中打开或定位')
}

/** Tells a failure itself. */
export const saveArtifactFileQuietly = (url: string, name: string): Promise<void> =>
  saveArtifactFile(url, name).catch(() => void popups.message.error(FAILED))
