/*
 * Turns the live windows, menus, trays, notifications and boxes into plain data for the viewer.
 * Each call reads everything afresh, and only the data URLs of icons are kept between calls. A
 * choice in a menu comes back as a path of indexes, which is looked up in the live menu, so the
 * described items must keep the order and number of the real ones.
 */
import type { NativeImage } from '../system/nativeImage'
import { openBoxes } from '../system/dialog'
import { Menu, type MenuItem } from '../system/menu'
import { Notification } from '../system/notification'
import { Tray } from '../system/tray'
import type { BaseWindow } from '../windows/baseWindow'
import { layersOf } from '../windows/layers'
import { orderedWindows } from '../windows/order'
import type { DesktopState, MenuEntry, WindowState } from './messages'

/** Everything that a person sees now, save for the pictures of the pages. */
export function describeDesktop(): DesktopState {
  const { open } = Menu
  const windows = orderedWindows()
  return {
    isStarting: !windows.some(({ everShown }) => everShown),
    windows: windows.map(describeWindow),
    menu: open && { items: describeMenu(open.menu), ...open.position },
    applicationMenu: describeMenu(Menu.getApplicationMenu()),
    trays: Tray.all.map(({ toolTip, image }) => ({ toolTip, icon: iconOf(image) })),
    notifications: Notification.shown.map(({ title, body }) => ({ title, body })),
    boxes: openBoxes.map(({ id, box }) => ({ id, box })),
  }
}

/**
 * Page positions are moved down by the title bar: a layer at y 0 under a bar of 30 is sent with y
 * 30. A full-screen window counts as maximized too, and gets no overlay buttons.
 */
function describeWindow(window: BaseWindow): WindowState {
  const { titleBarOverlay, options } = window
  return {
    ...window.getBounds(),
    id: window.id,
    title: window.getTitle(),
    visible: window.isVisible(),
    minimized: window.isMinimized(),
    maximized: window.isMaximized() || window.isFullScreen(),
    focused: window.isFocused(),
    titleBarHeight: window.titleBarHeight,
    resizable: window.resizable,
    inTaskBar: options.type !== 'toolbar' && !window.getParentWindow(),
    ignoresMouse: window.ignoresMouse,
    followsMouse: window.followsMouse,
    fullScreen: window.isFullScreen(),
    backgroundColor: options.transparent ? 'transparent' : window.getBackgroundColor(),
    buttons:
      titleBarOverlay && !window.isFullScreen()
        ? {
            height: titleBarOverlay.height ?? 32,
            color: titleBarOverlay.color ?? 'transparent',
            symbolColor: titleBarOverlay.symbolColor ?? '#000',
          }
        : undefined,
    pages: layersOf(window).map(({ contents, x, y, width, height, borderRadius }) => ({
      id: contents.id,
      x,
      y: y + window.titleBarHeight,
      width,
      height,
      borderRadius,
      ...contents.state.pointer,
    })),
  }
}

/**
 * A hidden item stays in the list with an empty label. Filtering it out would shift the indexes
 * after it, and a choice would reach the wrong item.
 */
const describeMenu = (menu: Menu | null | undefined): MenuEntry[] =>
  (menu?.items ?? []).map((item) => ({
    label: item.visible ? item.label : '',
    type: item.type as MenuEntry['type'],
    enabled: item.enabled,
    checked: item.checked,
    accelerator: item.accelerator ?? '',
    items: describeMenu(item.submenu),
  }))

/** Follows a person's choice through submenus. */
export function findMenuItem(menu: Menu | null | undefined, [index = -1, ...rest]: number[]): MenuItem | undefined {
  // An empty path gives index -1 and so no item. [2, 0] takes the third item, then the first of
  // its submenu; a step that leads nowhere ends in undefined.
  const item = menu?.items[index]
  return rest.length > 0 ? findMenuItem(item?.submenu, rest) : item
}

/**
 * Keyed weakly by the image object, so an entry doesn't keep its image alive.
 */
const icons = new WeakMap<NativeImage, string>()

function iconOf(image: NativeImage): string {
  const known = icons.get(image)
  // Compared with undefined because an empty image is remembered as an empty string.
  if (known !== undefined) return known
  const icon = image.isEmpty() ? '' : image.toDataURL()
  icons.set(image, icon)
  return icon
}
