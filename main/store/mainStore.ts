import { join } from 'node:path'
import { app } from 'electron'
import { JsonStore } from './jsonStore'

/**
 * What several windows and the host share: identity, preferences, appearance, flags, and whatever pages keep here.
 * Flags such as `auto-start` hold the texts "true" and "false". Pages write here too: check a value before you use it.
 */
export const mainStore = new JsonStore(join(app.getPath('userData'), 'rirodo_dez.json'))
