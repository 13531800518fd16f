/** Where a produced file can be seen and had. Files that only have a key get addresses when they are asked for. */
import { presignArtifacts, useTaskHelperStore, type Fields } from '../../conversation'
import { popups } from '../../shell/popups'
import { fieldOf } from './fileEntries'

export interface ArtifactLinks {
  /** Empty: none. */
  previewUrl: string
  downloadUrl: string
}
const noLinks: ArtifactLinks = { previewUrl: '', downloadUrl: '' }

export const directArtifactLinks = (record: Fields): ArtifactLinks => ({
  previewUrl: fieldOf(record, 'previewUrl', 'preview_url'),
  downloadUrl: fieldOf(record, 'downloadUrl', 'download_url', 'url', 'attachmentUrl', 'attachment_url'),
})

const hasLink = ({ previewUrl, downloadUrl }: ArtifactLinks): boolean => Boolean(previewUrl || downloadUrl)

/** Answers why there are none, for the user. @param label the file's name */
export async function findArtifactLinks(record: Fields, label: string): Promise<ArtifactLinks | string> {
  const direct = directArtifactLinks(record)
  if (hasLink(direct)) return direct
  const storageKey = fieldOf(record, 'storageKey', 'storage_key')
  if (!storageKey) return `${label} 缺少文件标识，无法预览`
  const chatId = fieldOf(record, 'chatId') || useTaskHelperStore.getState().currentChatId
  if (!chatId) return '当前会话不存在，无法下载文件'
  if (!/^\d+$/.test(chatId)) return '当前会话异常，无法下载文件'

  const body = { chatId: Number(chatId), storageKeys: [storageKey] }
  const urls = await presignArtifacts(body)
  const links = directArtifactLinks({ ...(urls.find((entry) => entry.storageKey === storageKey) ?? urls[0]) })
  return hasLink(links) ? links : `获取 ${label} 文件链接失败`
}

/** Tells the user why there are none. */
export async function resolveArtifactLinks(record: Fields, label: string): Promise<ArtifactLinks> {
  const found = await findArtifactLinks(record, label)
  if (typeof found !== 'string') return found
  void popups.message.error(found)
  return noLinks
}

/** It can be had, but nothing is known that would show it. */
export function hasOnlyDirectDownload(record: Fields): boolean {
  const { previewUrl, downloadUrl } = directArtifactLinks(record)
  return downloadUrl !== '' && previewUrl === '' && fieldOf(record, 'storageKey', 'storage_key') === ''
}
