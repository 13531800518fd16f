/** The configuration of the account panel, and whatever preferences pages keep with it. */
import { join } from 'node:path'
import { app } from 'electron'
import type { SettingsWindowConfig } from '../../shared/channels/menuPanels'
import { answer, ownPage, safeSendToWebContents } from '../messages'
import { JsonStore } from '../store/jsonStore'
import type { AttachedPanel } from '../windows/AttachedPanel'

export const DONE = { success: true } as const

const DEFAULTS: SettingsWindowConfig = {
  position: 'right',
  offset: { x: 10, y: 10 },
  autoHide: true,
  alwaysOnTop: false,
}

/** The returned functions end the answers. */
export function answerAccountPanelStore(panel: AttachedPanel): (() => void)[] {
  const store = new JsonStore(join(app.getPath('userData'), 'settings-window.json'))
  const getConfig = (): SettingsWindowConfig => ({ ...DEFAULTS, ...(store.get('config') as object) })
  const saveConfig = (changes: Partial<SettingsWindowConfig>) => {
    store.set('config', { ...getConfig(), ...changes })
    return DONE
  }
  const setPreferences = (preferences: Record<string, unknown>) => {
    store.set('userPreferences', preferences)
    if (panel.window) safeSendToWebContents(panel.window.webContents, 'account-panel:preferences-updated', preferences)
    return DONE
  }
  return [
    answer('account-panel:get-config', ownPage, getConfig),
    answer('account-panel:set-config', ownPage, (_request, changes) => {
      saveConfig(changes)
      panel.window?.setAlwaysOnTop(Boolean(getConfig().alwaysOnTop))
      return DONE
    }),
    answer('account-panel:set-position', ownPage, (_request, position, offset) =>
      saveConfig({ position, ...(offset && { offset }) }),
    ),
    answer('account-panel:get-preferences', ownPage, () => ({ ...(store.get('userPreferences') as object) })),
    answer('account-panel:set-preferences', ownPage, (_request, preferences) => setPreferences(preferences)),
    answer('account-panel:reset-preferences', ownPage, () => setPreferences({})),
  ]
}
