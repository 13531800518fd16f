import type { WebContents, WebContentsView } from 'electron'
import { logger } from '../log/logger'
import type { Feature } from '../mainWindow/Feature'
import { isRendererPage, localRouteAddress } from '../pages'
import { createView, pageOf } from '../windows/createView'
import { siteOf } from './siteTitle'

const SIZE = { width: 520, height: 100 }
/** In milliseconds. */
const SHOWN_FOR = 6_000

/**
 * A site that fills the screen covers the title bar, too, and can draw one of its own: for a moment the user reads whose
 * page it is, and how to leave it.
 */
export const installFullScreenNotice: Feature = (window, tabs) => {
  let notice: WebContentsView | undefined
  let hiding: NodeJS.Timeout | undefined
  /** It goes on filling the screen when the user comes back to it from another tab. */
  let filling: WebContents | undefined

  const place = (): void => {
    if (!notice || window.isDestroyed()) return
    const { width } = window.getContentBounds()
    notice.setBounds({ x: Math.round((width - SIZE.width) / 2), y: 0, ...SIZE })
    if (window.contentView.children.at(-1) !== notice) window.contentView.addChildView(notice)
  }
  const hide = (): void => {
    clearTimeout(hiding)
    const page = pageOf(notice)
    if (notice && !window.isDestroyed()) window.contentView.removeChildView(notice)
    notice = undefined
    page?.close()
  }
  const show = async (): Promise<void> => {
    hide()
    const site = filling
    if (!site || isRendererPage(site)) return
    const view = createView(window, { role: 'none' })
    notice = view
    view.setBackgroundColor('#00000000')
    await view.webContents.loadURL(localRouteAddress('full-screen', `site=${encodeURIComponent(siteOf(site))}`))
    if (notice !== view) return
    place()
    hiding = setTimeout(hide, SHOWN_FOR)
  }

  const follow = (page: WebContents | undefined): void => {
    filling = page
    show().catch((error: unknown) => logger.warn('[标签页] 全屏提示未能显示:', error))
  }

  tabs.on('created', ({ page }) => {
    page.on('enter-html-full-screen', () => follow(page))
    page.on('leave-html-full-screen', () => follow(undefined))
    page.once('destroyed', () => page === filling && follow(undefined))
  })
  tabs.on('activated', ({ page }) => (page === filling ? follow(page) : hide()))
  // tabs are laid on top again when the window changes
  tabs.on('placed', place)
  return [hide]
}
