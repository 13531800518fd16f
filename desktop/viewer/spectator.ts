/*
 * Connects one open viewer with the desktop in both directions. Outwards, a timer describes the
 * desktop again and again and sends it when it differs from the last one, while pictures,
 * addresses and paths go out as they come. Inwards, receive hands each message of the person to
 * the code that acts on it. The pages of visible windows found by look decide whose pictures, file
 * choices and drags are followed. end has to run when the viewer is gone, or the timer and the
 * listeners on openRequests would go on working for it.
 */
import { statSync } from 'node:fs'
import { WebContents } from '../contents/webContents'
import { openBoxes } from '../system/dialog'
import { Menu } from '../system/menu'
import { nativeTheme } from '../system/nativeTheme'
import { Notification } from '../system/notification'
import { screen } from '../system/screen'
import { openRequests } from '../system/shell'
import { Tray } from '../system/tray'
import { BaseWindow } from '../windows/baseWindow'
import { PersonClipboard } from './clipboard'
import { describeDesktop, findMenuItem } from './desktopState'
import { followDrags } from './drags'
import { FileChoice } from './fileChoice'
import { dropFiles } from './files'
import { actOnWindow, compose, enterText, moveCursor, moveMouse, pressKey } from './input'
import type { PersonMessage } from './messages'
import type { Following } from './following'
import { fillPicked, mayOpenPicker, movePicker } from './pickers'
import { followPictures } from './pictures'
import type { Connection, ViewerSession } from './server'

/** Often enough for menus and dragged windows to feel immediate. */
const MILLISECONDS_BETWEEN_LOOKS = 30

/** One person who looks at the desktop and works with it. */
export class Spectator implements ViewerSession {
  private readonly pictures: Following
  private readonly files: FileChoice
  private readonly clipboard: PersonClipboard
  private readonly drags = followDrags()
  private readonly timer: NodeJS.Timeout
  /**
   * The desktop sent last, as JSON. Each viewer has its own, so one that comes later still gets
   * the whole desktop.
   */
  private shown = ''

  constructor(private readonly connection: Connection) {
    this.pictures = followPictures(async (contents, picture) => {
      connection.send({ type: 'frame', page: contents.id, picture })
      // A picture counts as shown only when it has left, so a slow connection skips to the newest
      // one instead of queueing them all.
      await connection.drained()
    })
    this.files = new FileChoice(connection.send)
    this.clipboard = new PersonClipboard(connection.send)
    openRequests.on('address', this.openAddress)
    openRequests.on('path', this.tellPath)
    this.timer = setInterval(() => this.look(), MILLISECONDS_BETWEEN_LOOKS)
    // Needs pictures, files and drags to exist already, as it sets their pages.
    this.look()
  }

  end(): void {
    clearInterval(this.timer)
    this.clipboard.end()
    openRequests.off('address', this.openAddress)
    openRequests.off('path', this.tellPath)
    this.drags.set([])
    this.pictures.set([])
    this.files.pages.set([])
  }

  /**
   * The server waits for the answer before it passes on the next message, so a returned promise
   * keeps the person's input in order.
   */
  receive(message: PersonMessage): void | Promise<void> {
    this.clipboard.follow(message)
    switch (message.type) {
      case 'screen':
        screen.setSize(message)
        return nativeTheme.setSystemDark(message.dark)
      case 'cursor':
        return moveCursor(message)
      case 'mouse':
      case 'key':
        return this.press(message)
      case 'compose':
        return compose(message)
      case 'text':
        return enterText(message)
      case 'paste':
        return this.clipboard.paste(message)
      case 'drop-files':
        return dropFiles(message.page, message.x, message.y, message.files)
      case 'window':
        return actOnWindow(message)
      case 'leave-windows':
        // Unlike hiding a window, blur passes the focus to no other one.
        return BaseWindow.getFocusedWindow()?.blur()
      case 'bounds':
        // The window may have closed since the person moved it; then nothing happens.
        return BaseWindow.fromId(message.id)?.setBounds(message.bounds)
      case 'answer':
        return openBoxes.find(({ id }) => id === message.id)?.answer(message.answer)
      case 'files':
        return this.files.choose(message.id, message.files)
      case 'picked':
        return fillPicked(message)
      case 'menu':
        return this.clipboard.choose(() => chooseMenuItem(message))
      case 'tray':
        return clickTray(message)
      case 'notification':
        return clickNotification(message)
    }
  }

  private async press(message: Extract<PersonMessage, { type: 'mouse' | 'key' }>): Promise<void> {
    await (message.type === 'mouse' ? moveMouse(message) : pressKey(message))
    // Looked for only after the input has arrived, since that is what opens a picker. Not awaited,
    // so that the next messages need not wait for the page.
    if (mayOpenPicker(message)) void movePicker(this.connection.send)
  }

  /**
   * An arrow function in a field, so that on and off get the same function and end can remove it.
   * Addresses with other schemes, such as file:, are only shown as text.
   */
  private readonly openAddress = (url: string): void => {
    if (/^(https?|mailto):/.test(url)) this.connection.send({ type: 'open-address', url })
    else this.connection.send({ type: 'notice', text: url })
  }

  private readonly tellPath = (path: string): void => {
    // A missing path gives undefined instead of an error, and is told as a notice just like a
    // folder.
    const isFile = statSync(path, { throwIfNoEntry: false })?.isFile()
    if (isFile) this.connection.send({ type: 'file', path, href: this.connection.offer(path) })
    else this.connection.send({ type: 'notice', text: path })
  }

  /** Sends the desktop when anything in it has changed. */
  private look(): void {
    const desktop = describeDesktop()
    const text = JSON.stringify(desktop)
    if (text === this.shown) return
    this.shown = text
    // Goes out before the pages are followed: the viewer needs the images in place, as it drops
    // pictures of pages it does not know.
    this.connection.send({ type: 'desktop', desktop })
    const pages = desktop.windows
      .filter(({ visible }) => visible)
      .flatMap((window) => window.pages)
      .map(({ id }) => WebContents.fromId(id))
      .filter((contents) => contents !== undefined)
    this.pictures.set(pages)
    this.files.pages.set(pages)
    this.drags.set(pages)
  }
}

function chooseMenuItem({ menu, path }: Extract<PersonMessage, { type: 'menu' }>): void {
  const open = menu === 'open' ? Menu.open?.menu : Menu.getApplicationMenu()
  // Found before the popup closes, because the path starts from the menu that is open now.
  const item = findMenuItem(open, path)
  Menu.open?.menu.closePopup()
  item?.click({}, BaseWindow.getFocusedWindow() ?? undefined)
}

function clickTray({ index, button }: Extract<PersonMessage, { type: 'tray' }>): void {
  const tray = Tray.all[index]
  const details = { altKey: false, shiftKey: false, ctrlKey: false, metaKey: false }
  tray?.emit(button, details, tray.getBounds(), screen.cursor)
  // Comes after the event, so that a listener can still change the menu.
  if (button === 'right-click') tray?.popUpContextMenu()
}

function clickNotification({ index, action }: Extract<PersonMessage, { type: 'notification' }>): void {
  // Held on to before the event, as a listener may change the list and the index would then point
  // to another one.
  const notification = Notification.shown[index]
  if (action === 'click') notification?.emit('click', {})
  notification?.close()
}
