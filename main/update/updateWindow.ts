/*
 * Opens the window that offers an update and later moves it to a new place. Both ways compute
 * position and size together in `boundsFor` and differ in the size they pass.
 */
import { type BrowserWindow, screen } from 'electron'
import type { UpdateInfo } from '../../shared/channels/update'
import { createWindow } from '../windows/createWindow'
import { loadRoute } from '../windows/loadRoute'
import { placeUpdateWindow } from './updateRules'

const SIZE = { width: 350, height: 300 }
const SIZE_UNDER_BUTTON = { width: 310, height: 315 }
/** The service wants everybody to update. */
const FORCED = 5

type Size = typeof SIZE

/**
 * The place depends on the size, so both must come from the same call. The work area is that of
 * the screen nearest to the wanted point, which needn't be the main window's.
 */
const boundsFor = (mainWindow: BrowserWindow, { buttonPosition }: UpdateInfo, size: Size) => ({
  ...size,
  ...placeUpdateWindow(
    mainWindow.getBounds(),
    size,
    buttonPosition,
    (point) => screen.getDisplayNearestPoint(point).workArea,
  ),
})

export function createUpdateWindow(mainWindow: BrowserWindow, info: UpdateInfo): BrowserWindow {
  const isForced = info.upgradeLevel === FORCED
  const window = createWindow(
    {
      title: '更新',
      bridge: 'index',
      role: 'none',
      endsWithSession: false,
      colours: 'transparent',
      small: 'panel',
      isMovable: true,
    },
    {
      ...boundsFor(mainWindow, info, SIZE),
      resizable: false,
      fullscreenable: false,
      alwaysOnTop: isForced,
      movable: !isForced,
    },
  )
  // Hidden, not closed, even if the update is forced: the loaded page stays and can be shown
  // again.
  window.on('blur', () => window.hide())
  void loadRoute(window.webContents, 'update')
  return window
}

/**
 * Changes the size as well as the place, also when `info` has no button position and the window is
 * centred.
 */
export const placeWindow = (window: BrowserWindow, mainWindow: BrowserWindow, info: UpdateInfo): void =>
  window.setBounds(boundsFor(mainWindow, info, SIZE_UNDER_BUTTON))
