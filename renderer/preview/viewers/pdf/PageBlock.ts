import css from './pdf.module.css'
import type { PdfPage } from './PdfPage'

/** Pages of a long document: far from the reader they are only a space as high as all of them. */
export class PageBlock {
  readonly element = document.createElement('div')
  private pages: PdfPage[] | undefined

  /** @param ratio the height of a page as a share of its width, until they are known better */
  constructor(
    first: number,
    count: number,
    ratio: number,
    private readonly build: () => PdfPage[],
  ) {
    this.element.className = css.block!
    this.element.dataset.firstPage = String(first)
    this.element.style.setProperty('--gaps', String(count - 1))
    this.keepSpace(ratio * count)
  }

  private keepSpace(ratio: number): void {
    this.element.style.aspectRatio = `1 / ${ratio}`
  }

  fill(): PdfPage[] {
    this.pages ??= this.build()
    if (!this.element.firstChild) {
      this.element.style.aspectRatio = ''
      this.element.append(...this.pages.map(({ element }) => element))
    }
    return this.pages
  }

  /** Answers the pages that stood in it. */
  empty(): PdfPage[] {
    if (!this.pages || !this.element.firstChild) return []
    this.keepSpace(this.pages.reduce((sum, { ratio }) => sum + ratio, 0))
    this.element.replaceChildren()
    return this.pages
  }
}
