/** The applications in which the text-selection tool stays off. */
import type { ExitingAppMessage, ForbiddenAppEntry } from '../../shared/channels/textSelection'
import { soundRecords } from '../../shared/soundRecords'
import { logger } from '../log/logger'
import { listen, programPage, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'
import { isMac } from '../platform'
import { mainStore } from '../store/mainStore'
import { readIcon } from './readIcon'
import { clearSelectedText } from './selectedText'

const storeKey = 'exitAppKey'

export function installForbiddenApps(): void {
  listen('selection:forbid-app', programPage, async (_message, app) => {
    clearSelectedText()
    await forbid(app)
  })
  listen('selection:allow-app', programPage, (_message, position) => {
    const apps = readApps()
    if (!Number.isInteger(position) || position < 0 || position >= apps.length) return
    mainStore.set(storeKey, apps.toSpliced(position, 1))
    tellSettings() // a second open list would free the wrong one
  })
}

/** The settings page reads them by the same rule, and names one by its position. */
const readApps = (): ForbiddenAppEntry[] =>
  soundRecords<ForbiddenAppEntry>(mainStore.get(storeKey), { name: 'string', imgUrl: 'string' })

async function forbid({ app_icon_path: path, selected_application: name }: ExitingAppMessage): Promise<void> {
  const isForbidden = (): boolean => readApps().some((entry) => entry.name === name)
  if (isForbidden()) return
  const icon = isMac ? path : Buffer.from(path, 'base64').toString('utf8')
  const picture = await readIcon(icon.replaceAll('\\', '/')).catch((error: unknown) => {
    logger.info('文件不存在', error)
  })
  if (!picture) return
  // another application may have been added while the icon was read
  if (!isForbidden()) {
    mainStore.set(storeKey, [...readApps(), { name, imgUrl: `data:image/png;base64,${picture.toString('base64')}` }])
  }
  tellSettings()
}

function tellSettings(): void {
  for (const page of ownPages('settings')) safeSendToWebContents(page, 'selection:forbidden-apps', readApps())
}
