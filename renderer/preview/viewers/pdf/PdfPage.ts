/*
 * Shows one page of a PDF in an `article`: a canvas with the picture, invisible words over it for
 * selecting, and links. The element has the proportions handed in until `draw` has fetched the
 * page and knows its own. `draw` may be called again while an earlier call is still waiting, for
 * example after a change of width; `turn` tells the earlier one that it has been overtaken.
 * `clear` empties the element and outdates a running call in the same way, and a later `draw`
 * writes the words anew.
 */
import type { PageViewport, PDFDocumentProxy, PDFPageProxy, RenderTask } from 'pdfjs-dist'
import { TextLayer } from 'pdfjs-dist'
import { openLink } from '../../../shell/openLink'
import css from './pdf.module.css'
import { streamWords } from './streamWords'

/**
 * What is used of the notes that pdf.js answers. `rect` is in the coordinates of the file, not in
 * those of the screen.
 */
interface LinkNote {
  subtype: string
  rect: number[]
  url?: string
  dest?: string | unknown[]
}

/** A page of the document. Only those near the reader are drawn, the others give their memory back. */
export class PdfPage {
  readonly element = document.createElement('article')
  /**
   * Stays after `clear`, so that coming back needs no second fetch.
   */
  private page: PDFPageProxy | undefined
  private rendering: RenderTask | undefined
  /** Invisible ones over the drawn ones. */
  private words: { element: HTMLElement; layer: TextLayer; ready: Promise<unknown> } | undefined
  /** Counts up, so that an outdated drawing notices. */
  private turn = 0

  constructor(
    private readonly file: PDFDocumentProxy,
    readonly number: number,
    private size: { width: number; height: number },
    private readonly goTo: (target: string | unknown[]) => void,
  ) {
    this.element.className = css.page!
    this.element.ariaLabel = `第 ${number} 页`
    this.resize()
  }

  /** Its height as a share of its width. */
  get ratio(): number {
    return this.size.height / this.size.width
  }

  private resize(): void {
    this.element.style.aspectRatio = `1 / ${this.ratio}`
  }

  async draw(): Promise<void> {
    // A later `draw` or a `clear` raises `this.turn`, so a call whose number differs after waiting
    // must leave the element alone.
    const turn = ++this.turn
    this.rendering?.cancel()
    const page = (this.page ??= await this.file.getPage(this.number))
    if (turn !== this.turn) return
    this.size = page.getViewport({ scale: 1 })
    this.resize()
    const scale = this.element.clientWidth / this.size.width
    // An element that is hidden or out of the document has no width, and there would be nothing to
    // draw on.
    if (scale === 0) return
    const viewport = page.getViewport({ scale })
    const canvas = document.createElement('canvas')
    // The viewport counts in CSS pixels, the canvas in those of the screen: 800 wide at a
    // `devicePixelRatio` of 1.5 makes 1200, and `transform` enlarges the drawing by the same 1.5.
    canvas.width = Math.round(viewport.width * devicePixelRatio)
    canvas.height = Math.round(viewport.height * devicePixelRatio)
    const transform = [devicePixelRatio, 0, 0, devicePixelRatio, 0, 0]
    this.rendering = page.render({ canvas, viewport, transform })
    try {
      await this.rendering.promise
    } catch (error) {
      // Cancelling rejects the promise. That is no failure if a later turn has begun; any other
      // error goes to the caller.
      if (turn !== this.turn) return
      throw error
    }
    this.element.style.setProperty('--total-scale-factor', String(scale))
    // Words are written once and later only fitted to the new viewport, which keeps their nodes.
    const words = this.words ?? this.writeWords(page, viewport)
    words.layer.update({ viewport })
    // The old picture stays until notes and words are both there, so a page that is drawn again
    // doesn't go blank meanwhile.
    const [notes] = await Promise.all([page.getAnnotations(), words.ready])
    if (turn !== this.turn) return
    this.words = words
    const links = (notes as LinkNote[]).filter(({ subtype, url, dest }) => subtype === 'Link' && (url || dest))
    // words that are there already don't move: the selection may begin or end in them
    const outdated = [...this.element.children].filter((child) => child !== words.element)
    for (const child of outdated) child.remove()
    if (!words.element.parentNode) this.element.append(words.element)
    words.element.before(canvas)
    words.element.after(...links.map((link) => this.linkOver(link)))
  }

  /**
   * Doesn't wait for the words: `draw` does so by `ready`, which has long been settled when they
   * are used again.
   */
  private writeWords(page: PDFPageProxy, viewport: PageViewport): NonNullable<PdfPage['words']> {
    const element = document.createElement('div')
    element.className = css.text!
    const layer = new TextLayer({ textContentSource: streamWords(page), container: element, viewport })
    return { element, layer, ready: layer.render() }
  }

  private linkOver({ rect, url, dest }: LinkNote): HTMLElement {
    // Files count upwards from the bottom, the screen downwards from the top. On an upright page
    // 800 high whose corner is at 0, 700 to 720 become 100 and 80, so the link starts at 80, which
    // is 10%, and is 2.5% high. Turned pages may swap the other two as well, hence the smaller
    // value and the absolute difference.
    const [left = 0, bottom = 0, right = 0, top = 0] = this.page!.getViewport({ scale: 1 }).convertToViewportRectangle(
      rect,
    )
    const { width, height } = this.size
    const percent = (part: number, whole: number): string => `${(part / whole) * 100}%`
    const link = document.createElement('a')
    link.className = css.link!
    link.href = url ?? '#'
    link.ariaLabel = url ?? '转到文中位置'
    Object.assign(link.style, {
      left: percent(Math.min(left, right), width),
      top: percent(Math.min(top, bottom), height),
      width: percent(Math.abs(right - left), width),
      height: percent(Math.abs(bottom - top), height),
    })
    link.addEventListener('click', (event) => {
      event.preventDefault()
      if (url) openLink(url)
      else if (dest) this.goTo(dest)
    })
    return link
  }

  clear(): void {
    // Without this a `draw` that is still waiting would fill the emptied element again.
    this.turn++
    this.rendering?.cancel()
    this.words = undefined
    this.element.replaceChildren()
    this.page?.cleanup()
  }
}
