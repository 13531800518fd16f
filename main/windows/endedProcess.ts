import { dialog, type WebContents } from 'electron'
import { logger } from '../log/logger'
import { ownRouteOf } from '../pages'

/** In milliseconds. Who loses the process twice within it would most likely lose it a third time. */
const PAUSE = 60_000

/** Loads a page of ours again when its process has ended; soon after the last time only once the user knows of it. */
export function loadAgainWhenEnded(page: WebContents): void {
  let last = -Infinity
  page.on('render-process-gone', (_event, { reason }) => {
    const route = ownRouteOf(page.getURL())
    if (route === null) return // a site: its tab asks the user
    logger.error(`[窗口] 页面进程已结束: ${route || 'titlebar'} (${reason})`)
    const isFirst = performance.now() - last > PAUSE
    last = performance.now()
    if (isFirst) page.reload()
    else void tellAndReload(page)
  })
}

async function tellAndReload(page: WebContents): Promise<void> {
  await dialog.showMessageBox({
    type: 'warning',
    message: '应用的一个页面又停止了响应，已经结束',
    detail: '重新载入后可以继续使用。如果反复出现，请重新启动应用。',
    buttons: ['重新载入'],
  })
  if (!page.isDestroyed()) page.reload()
}
