/*
 * Keeps the list of tray icons that are in place: constructing one adds it, destroying it takes it
 * out. Setters only store values, for others to read.
 */
import type { Rectangle } from 'electron'
import { ShellObject } from '../shellObject'
import type { Menu } from './menu'
import { NativeImage } from './nativeImage'
import { workArea } from './screen'

const toImage = (image: NativeImage | string): NativeImage =>
  typeof image === 'string' ? NativeImage.createFromPath(image) : image

export class Tray extends ShellObject {
  static readonly all: Tray[] = []

  menu: Menu | null = null
  toolTip = ''
  private destroyed = false

  image: NativeImage

  constructor(image: NativeImage | string) {
    super()
    this.image = toImage(image)
    Tray.all.push(this)
  }

  setImage(image: NativeImage | string): void {
    this.image = toImage(image)
  }

  setToolTip(text: string): void {
    this.toolTip = text
  }

  setTitle(_title: string): void {}
  setIgnoreDoubleClickEvents(_ignore: boolean): void {}

  setContextMenu(menu: Menu | null): void {
    this.menu = menu
  }

  popUpContextMenu(menu = this.menu): void {
    menu?.popup()
  }

  /**
   * Places the icon just below the work area, near its right end: an area of 1280 by 720 gives x
   * 1160 and y 720.
   */
  getBounds(): Rectangle {
    const { width, height } = workArea()
    return { x: width - 120, y: height, width: 24, height: 24 }
  }

  isDestroyed(): boolean {
    return this.destroyed
  }

  destroy(): void {
    // A second call must stop here: indexOf would give -1, and splice would remove the last tray
    // in the list, which is another one.
    if (this.destroyed) return
    this.destroyed = true
    Tray.all.splice(Tray.all.indexOf(this), 1)
  }
}
