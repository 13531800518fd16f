import { app, type WebContents } from 'electron'
import { DEFAULT_DESKTOP_PREFERENCES, type DesktopPreferences } from '../../shared/channels/preferences'
import { isOnRoute } from '../../shared/pageProgram'
import { answer, programPage, programRoute, safeSendToWebContents } from '../messages'
import { addressOf, isRendererPage, ownPages } from '../pages'
import { mainStore } from '../store/mainStore'
import { isValidDesktopPreference, readDesktopPreferences } from './preferenceRules'
import { changeProxyMode, initProxyMode, restoreProxyMode } from './proxyMode'
import { TaskActivity } from './taskActivity'

const storeKey = 'desktop-preferences-v1'
/** The pages that work on tasks, and whose text size follows the preference instead of a zoom. */
const taskRoutes = ['desk', 'ai-chat-manager']

let current: DesktopPreferences = DEFAULT_DESKTOP_PREFERENCES
let isSaving = false

export const getDesktopPreferences = (): DesktopPreferences => current

/** Loads the preferences and applies them; resolved once the default session has its proxy mode. */
export async function initDesktopPreferences(): Promise<void> {
  current = readDesktopPreferences(mainStore.get(storeKey))
  const activity = new TaskActivity(getDesktopPreferences)
  app.on('web-contents-created', (_event, page) => {
    activity.follow(page)
    for (const event of ['did-navigate', 'did-navigate-in-page', 'did-finish-load'] as const) {
      page.on(event as 'did-finish-load', () => resetZoom(page))
    }
  })
  answer('preferences:get', programPage, getDesktopPreferences, 'desktop_preferences_denied')
  answer(
    'preferences:set',
    programPage,
    (_request, key, value) => savePreference(key, value, activity),
    'desktop_preferences_denied',
  )
  answer(
    'preferences:activity',
    programRoute(...taskRoutes),
    ({ sender }, running) => {
      if (typeof running !== 'boolean') throw new Error('desktop_activity_denied')
      activity.report(sender, running)
    },
    'desktop_activity_denied',
  )
  await initProxyMode(() => current.proxyMode)
}

async function savePreference(
  key: keyof DesktopPreferences,
  value: unknown,
  activity: TaskActivity,
): Promise<DesktopPreferences> {
  if (!isValidDesktopPreference(key, value)) throw new Error('desktop_preferences_denied')
  if (isSaving) throw new Error('设置正在保存，请稍后重试')
  if (key === 'proxyMode' && activity.isAnyRunning) throw new Error('请等待当前任务结束后再切换网络代理')
  isSaving = true
  const changed = { ...current, [key]: value }
  try {
    if (key === 'proxyMode') await changeProxyMode(changed.proxyMode)
    mainStore.set(storeKey, changed)
  } catch (error) {
    if (key === 'proxyMode') await restoreProxyMode(current.proxyMode)
    throw error
  } finally {
    isSaving = false
  }
  current = changed
  activity.update()
  for (const page of ownPages()) {
    resetZoom(page)
    safeSendToWebContents(page, 'preferences:changed', current)
  }
  return current
}

function resetZoom(page: WebContents): void {
  if (!isRendererPage(page) || !isOnRoute(addressOf(page), ...taskRoutes)) return
  page.setZoomMode('isolated') // pages of one origin share their zoom otherwise
  page.setZoomFactor(1)
}
