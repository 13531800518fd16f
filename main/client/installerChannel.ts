import { readFileSync } from 'node:fs'
import { logger } from '../log/logger'
import { isWindowsLike } from '../platform'
import { mainStore } from '../store/mainStore'

const channelFile = 'C:\\ProgramData\\brantic_ondrel_client_setup\\channel.txt'

/** The word before the ending of an installer's file name: "setup-1.1.1-partner7.exe" gives "partner7". */
export const channelWordOf = (fileName: string): string | undefined => /-(\w+)\.[A-Za-z0-9]+$/.exec(fileName)?.[1]

/** The channel through which the application was installed; the installer leaves its file name behind. */
export function readInstallerChannel(): string {
  if (!isWindowsLike) return ''
  try {
    const word = channelWordOf(readFileSync(channelFile, 'utf8'))
    const stored = mainStore.getText('packegeChannel') ?? ''
    if (!word || word === stored) return stored
    mainStore.set('packegeChannel', word)
    return word
  } catch (error) {
    logger.warn('读取文件时出错:', String(error))
    return ''
  }
}
