import type { WebPreferences } from 'electron'
import { getAppearance } from '../appearance/appearance'
import { bridgeScript, rendererUrlArguments } from '../pages'

/** "index" belongs to pages that never show an outside site: only their process runs without a sandbox. */
export type Bridge = 'tab' | 'index' | 'settings' | 'capture'

export const pagePreferences = (bridge: Bridge): WebPreferences => ({
  preload: bridgeScript(bridge),
  additionalArguments: [...rendererUrlArguments(), `--ondrel-appearance=${JSON.stringify(getAppearance())}`],
  contextIsolation: true,
  nodeIntegration: false,
  spellcheck: false, // it would fetch dictionaries from others
  sandbox: bridge !== 'index',
})
