import type { WebPreferences } from 'electron'
import { getAppearance } from '../appearance/appearance'
import { bridgeScript, rendererUrlArguments } from '../pages'

export type Bridge = 'tab' | 'index' | 'settings' | 'capture'

export const pagePreferences = (bridge: Bridge, sandbox = true): WebPreferences => ({
  preload: bridgeScript(bridge),
  additionalArguments: [...rendererUrlArguments(), `--ondrel-appearance=${JSON.stringify(getAppearance())}`],
  contextIsolation: true,
  nodeIntegration: false,
  spellcheck: false, // it would fetch dictionaries from others
  sandbox,
})
