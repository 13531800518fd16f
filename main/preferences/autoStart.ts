/** Starting with the system: the setting of the user and the system's login item that follows it. */
import { execFile } from 'node:child_process'
import { app } from 'electron'
import { logger } from '../log/logger'
import { answer, programPage } from '../messages'
import { isMac, isMissing, isOpenHarmony } from '../platform'
import { afterFirstPage } from '../startup/afterFirstPage'
import { mainStore } from '../store/mainStore'
import { autoStartFile } from './autoStartFile'

const storeKey = 'auto-start'
const isWanted = (): boolean => mainStore.get(storeKey) === 'true'

interface LoginItem {
  isEnabled(): boolean
  setEnabled(enabled: boolean): void
}

const systemLoginItem: LoginItem = {
  isEnabled: () => app.getLoginItemSettings().openAtLogin,
  setEnabled: (enabled) => app.setLoginItemSettings({ openAtLogin: enabled }),
}

const unsupportedLoginItem: LoginItem = {
  isEnabled: () => false,
  setEnabled: () => {
    throw new Error('当前系统暂不支持开机自启')
  },
}

function chooseLoginItem(): LoginItem {
  if (isMissing('autoStart')) return unsupportedLoginItem
  // an AppImage runs from a place that it has only until its end
  return process.platform === 'linux'
    ? autoStartFile(app.getPath('appData'), process.env.APPIMAGE ?? process.execPath)
    : systemLoginItem
}
const loginItem = chooseLoginItem()

export function installAutoStart(): void {
  afterFirstPage('initAutoStart', 500, () => {
    if (!isMissing('autoStart')) initAutoStart()
    if (!isOpenHarmony) logSystemVersion()
  })
  const denied = 'desktop_preferences_denied'
  answer('auto-start:get', programPage, () => loginItem.isEnabled(), denied)
  answer(
    'auto-start:set',
    programPage,
    (_request, enabled) => {
      if (typeof enabled !== 'boolean') throw new Error(denied)
      loginItem.setEnabled(enabled)
      if (loginItem.isEnabled() !== enabled) throw new Error('系统未能更新开机启动设置')
      mainStore.set(storeKey, String(enabled))
      return enabled
    },
    denied,
  )
}

/** Turns auto-start on at the first run, and on again when it was removed outside the application. */
function initAutoStart(): void {
  if (!mainStore.has('first')) {
    mainStore.set('first', true)
    mainStore.set(storeKey, 'true')
  }
  try {
    if (isWanted() && !loginItem.isEnabled()) loginItem.setEnabled(true)
  } catch (error) {
    logger.info('检查启动项时出错:', error)
  }
}

function logSystemVersion(): void {
  const [program, words] = isMac ? ['system_profiler', ['SPSoftwareDataType']] : ['systeminfo', []]
  const child = execFile(program, words, { windowsHide: true }, (error) => {
    if (error) logger.info('获取版本信息错误:', error.message)
  })
  child.stdout?.on('data', (piece: string) => logger.info(`版本信息: ${isMac ? piece : (piece.split(':')[1] ?? '')}`))
}
