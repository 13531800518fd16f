import type { WebPreferences } from 'electron'
import { getAppearance } from '../appearance/appearance'
import { bridgeScript, rendererUrlArguments } from '../pages'

export type Bridge = 'tab' | 'index' | 'settings' | 'capture'

export const pagePreferences = (bridge: Bridge, sandbox = true): WebPreferences => ({
  preload: bridgeScript(bridge),
  additionalArguments: [...rendererUrlArguments(), `--ondrel-appearance=${JSON.stringify(getAppearance())}`],
  contextIsolation: true,
  nodeIntegration: false,
  enableBlinkFeatures: 'BlockingFocusWithoutUserActivation', // what frames are allowed is decided by their "allow"
  spellcheck: false, // it would fetch dictionaries from others
  // from a page's second box on, the user can end them: they hold up the whole window
  safeDialogs: true,
  safeDialogsMessage: '不再显示这个网页的弹窗',
  sandbox,
})
