/*
 * Connects a page to its place in the tree of views: changes of size or visibility, here or
 * further up, arrive through update() and are passed to the page only if they differ from what it
 * was last told.
 */
import { WebContents } from '../contents/webContents'
import { View } from './view'

interface Options {
  webPreferences?: ConstructorParameters<typeof WebContents>[0]
  webContents?: WebContents
}

/**
 * Weak, so that the entry alone keeps no page alive.
 */
const viewOf = new WeakMap<WebContents, WebContentsView>()

export const findView = (contents: WebContents): WebContentsView | undefined => viewOf.get(contents)

/**
 * The alpha comes first in eight digits: #00ffffff is transparent, #000000 is plain black.
 */
const isTransparent = (colour: string): boolean => colour === 'transparent' || /^#00[\da-f]{6}$/i.test(colour)

export class WebContentsView extends View {
  private contents: WebContents | undefined
  /**
   * A page counts as shown at first, so one in a hidden view is told so at the first update.
   */
  private shown = true
  private size = ''

  constructor({ webContents, webPreferences }: Options = {}) {
    super()
    this.contents = webContents ?? new WebContents(webPreferences)
    viewOf.set(this.contents, this)
    this.contents.once('destroyed', () => {
      this.contents = undefined
    })
  }

  /** Undefined once the page is gone, whatever the real shell's types say. */
  get webContents(): WebContents {
    return this.contents as WebContents
  }

  override setBackgroundColor(colour: string): void {
    super.setBackgroundColor(colour)
    this.contents?.surface.setTransparent(isTransparent(colour))
  }

  override update(): void {
    super.update()
    if (!this.contents) return
    const { width, height } = this.getBounds()
    // An empty box leaves the page at its last size.
    if (width > 0 && height > 0 && this.size !== `${width}x${height}`) {
      this.size = `${width}x${height}`
      this.contents.surface.setSize(width, height)
    }
    const shown = this.isShown()
    if (shown === this.shown) return
    this.shown = shown
    // a page that closes meanwhile needs no answer
    this.contents.setShown(shown).catch(() => {})
  }
}
