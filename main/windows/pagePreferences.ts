import type { WebPreferences } from 'electron'
import { bridgeScript, rendererUrlArguments } from '../pages'

/** For pages that may show outside sites: they reach the host only through the tab bridge, which judges each address. */
export const sandboxedPage = (): WebPreferences => ({
  preload: bridgeScript('tab'),
  additionalArguments: rendererUrlArguments(),
  contextIsolation: true,
  nodeIntegration: false,
  sandbox: true,
})
