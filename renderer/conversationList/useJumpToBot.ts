import { useLocation } from 'react-router-dom'
import type { UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { handleSaveFile, storeFiles } from './fileHandOver'

/** Hands files over to a conversation with an agent. */
export function useJumpToBot() {
  const { pathname } = useLocation()

  const jumpToBot = async (files: readonly UploadFileRecord[], botId: Id): Promise<void> => {
    storeFiles(files)
    if (pathname === '/desk' || pathname === '/') await handleSaveFile(botId, '1')
    // `getAllDialogList` completes it there
    else window.location.assign(`?botId=${encodeURIComponent(botId)}&takeFile=1#/desk`)
  }
  return { jumpToBot, handleSaveFile }
}
