/*
 * Fills the `roles` table of the menu module with actions that find their page or window by focus
 * at the moment an entry is chosen. The table is shared by reference, so `installMenuRoles` has to
 * run before such an entry is chosen: an item throws for a role that it can't find there.
 */
import { app } from '../app/app'
import { WebContents } from '../contents/webContents'
import { BaseWindow } from '../windows/baseWindow'
import { roles } from './menu'

const ZOOM_STEP = 0.5

/** Entries with a role act on the focused page or window. */
export function installMenuRoles(): void {
  // Returns a function, so the focus is looked up at each choice and not at installation. Without
  // a focused page the choice does nothing.
  const onPage = (act: (page: WebContents) => void) => (): void => {
    const page = WebContents.getFocusedWebContents()
    if (page) act(page)
  }
  const onWindow = (act: (window: BaseWindow) => void) => (): void => {
    const window = BaseWindow.getFocusedWindow()
    if (window) act(window)
  }
  // Steps add up from the page's present level: two steps in from 0 give 1.
  const zoomBy = (step: number): (() => void) => onPage((page) => page.setZoomLevel(page.getZoomLevel() + step))
  // Adds to the existing object, because `MenuItem` holds that one. Keys must be in lower case, as
  // `runRole` lowers the name before its lookup.
  Object.assign(roles, {
    undo: onPage((page) => page.undo()),
    redo: onPage((page) => page.redo()),
    cut: onPage((page) => page.cut()),
    copy: onPage((page) => page.copy()),
    paste: onPage((page) => page.paste()),
    pasteandmatchstyle: onPage((page) => page.pasteAndMatchStyle()),
    delete: onPage((page) => page.delete()),
    selectall: onPage((page) => page.selectAll()),
    reload: onPage((page) => page.reload()),
    forcereload: onPage((page) => page.reloadIgnoringCache()),
    toggledevtools: onPage((page) => page.toggleDevTools()),
    resetzoom: onPage((page) => page.setZoomLevel(0)),
    zoomin: zoomBy(ZOOM_STEP),
    zoomout: zoomBy(-ZOOM_STEP),
    togglefullscreen: onWindow((window) => window.setFullScreen(!window.isFullScreen())),
    minimize: onWindow((window) => window.minimize()),
    close: onWindow((window) => window.close()),
    quit: () => app.quit(),
  })
}
