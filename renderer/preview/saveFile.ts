import { ask } from '../shell/host'
import { popups } from '../shell/popups'

const FAILED = '文件保存失败，请重试'

/** Addresses of the files that are being saved: the host refuses a second time, but nothing has failed. */
const underWay = new Set<string>()

/** Asks where to save the file, and resolves when it is there. Rejects with a text for the user. */
export async function saveArtifactFile(url: string, name: string): Promise<void> {
  if (underWay.has(url)) return void popups.message.info('文件正在保存，请稍候')
  underWay.add(url)
  const { status } = await ask('download:save-artifact', { url, name }).catch((error: unknown) => {
    console.warn(`The host doesn't save ${name}:`, error)
    return { status: 'failed' }
  })
  underWay.delete(url)
  if (status === 'failed') throw new Error(FAILED)
  if (status === 'success') void popups.message.success('文件已保存，可在下载记录中打开或定位')
}

/** Tells a failure itself. */
export const saveArtifactFileQuietly = (url: string, name: string): Promise<void> =>
  saveArtifactFile(url, name).catch(() => void popups.message.error(FAILED))
