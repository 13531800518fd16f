/*
 * Shows a PDF as a list of pages of which only a part stands in the document. One observer fills
 * and empties blocks of pages up to two heights of `place` away, a second one draws and clears
 * single pages up to one height away. What holds an end of the selection is not given up at once
 * but waits in `kept` until the selection has left it. The first page is drawn before the
 * observers start; copying, selecting by mouse and redrawing at a new width are set up after it.
 */
import type { PDFDocumentProxy } from 'pdfjs-dist'
import css from './pdf.module.css'
import { copyPages } from './copyPages'
import { openPdf } from './openPdf'
import { PageBlock } from './PageBlock'
import { PdfPage } from './PdfPage'
import { selectByMouse } from './selectByMouse'

/**
 * So long the width must rest before pages are drawn again.
 */
const REDRAW_MS = 150
/** Pages that come and go together. */
const BLOCK = 20

/** Resolves when the first page can be read. */
export async function drawPdf(
  place: HTMLElement,
  data: Uint8Array<ArrayBuffer>,
  signal: AbortSignal,
  onCount: (pages: number) => void,
): Promise<void> {
  const file = await openPdf(data, signal)
  const size = (await file.getPage(1)).getViewport({ scale: 1 })
  // The caller may have given up during the waiting; `place` is still untouched here.
  if (signal.aborted) return
  const list = document.createElement('div')
  list.className = css.pages!
  const goTo = async (target: string | unknown[]): Promise<void> => {
    const index = await pageOf(file, target)
    // Index 45 is place 5 in block 2. An index behind the last page finds no block or no page, and
    // nothing scrolls.
    const block = blocks[Math.floor(index / BLOCK)]
    if (!block) return
    // Filling alone would not do: `show` also has the pages watched, and only so is the one
    // scrolled to drawn.
    show(block)
    block.fill()[index % BLOCK]?.element.scrollIntoView()
  }
  // the others are taken to be like the first until they are near
  const blocks = Array.from({ length: Math.ceil(file.numPages / BLOCK) }, (_, index) => {
    // Page numbers begin at 1. Of 45 pages the third block begins with 41 and holds min(20, 46 -
    // 41) = 5.
    const first = index * BLOCK + 1
    const count = Math.min(BLOCK, file.numPages + 1 - first)
    const build = (): PdfPage[] =>
      Array.from({ length: count }, (_page, at) => new PdfPage(file, first + at, size, (to) => void goTo(to)))
    return new PageBlock(first, count, size.height / size.width, build)
  })
  // Filled ahead of the observers, because the first page has to stand in the document when `draw`
  // reads its width.
  const [firstPage] = blocks[0]!.fill()
  list.append(...blocks.map(({ element }) => element))
  place.replaceChildren(list)
  signal.addEventListener('abort', () => list.remove())
  // Not caught, unlike in `redraw`: if the first page fails, the caller learns of it.
  await firstPage!.draw()

  /** What is far from the reader and stays, because the selection begins or ends in it: it would end there else. */
  const kept = new Map<Element, () => void>()
  const giveUp = (element: Element, leave: () => void): void => {
    if (hasSelectionEnd(element)) kept.set(element, leave)
    else leave()
  }
  const giveUpKept = (): void => {
    for (const [element, leave] of kept) {
      if (hasSelectionEnd(element)) continue
      kept.delete(element)
      leave()
    }
  }
  document.addEventListener('selectionchange', giveUpKept, { signal })

  // Pages that are drawn or being drawn. The first is in it already, so that the observer doesn't
  // draw it a second time.
  const near = new Set([firstPage!])
  const byElement = new Map<Element, PdfPage>()
  const redraw = (page: PdfPage): void => {
    page.draw().catch((error: unknown) => {
      if (!signal.aborted) console.warn(`Page ${page.number} could not be drawn:`, error)
    })
  }
  const leave = (page: PdfPage): void => {
    // A page may be left twice, by its own observer and with its block. `delete` answers true only
    // the first time.
    if (near.delete(page)) giveUp(page.element, () => page.clear())
  }
  const watch = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) {
        const page = byElement.get(target)
        // An observer also reports each element when it begins to watch it, so what is on the
        // right side already is skipped. A late report about a page whose block is empty finds
        // nothing in `byElement`.
        if (!page || isIntersecting === near.has(page)) continue
        if (!isIntersecting) leave(page)
        else {
          near.add(page)
          // Else the next change of the selection would clear a page that is near again.
          kept.delete(target)
          redraw(page)
        }
      }
    },
    { root: place, rootMargin: '100% 0px' },
  )
  // May be called for a filled block, as `goTo` does: observing an element twice changes nothing.
  const show = (block: PageBlock): void => {
    kept.delete(block.element)
    for (const page of block.fill()) {
      byElement.set(page.element, page)
      watch.observe(page.element)
    }
  }
  const hide = (block: PageBlock): void =>
    giveUp(block.element, () => {
      // Once unwatched, the pages are no longer reported as gone, so they are left here.
      for (const page of block.empty()) {
        byElement.delete(page.element)
        watch.unobserve(page.element)
        leave(page)
      }
    })
  const byPlace = new Map<Element, PageBlock>(blocks.map((block) => [block.element, block]))
  const watchBlocks = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) (isIntersecting ? show : hide)(byPlace.get(target)!)
    },
    // they are there before their pages are near
    { root: place, rootMargin: '200% 0px' },
  )
  for (const { element } of blocks) watchBlocks.observe(element)

  // Outside of all pages `closest` finds nothing and `list` is looked up instead, which is no key
  // of the map: the answer is undefined.
  const pageAt = (node: Node): PdfPage | undefined => {
    const element = node instanceof Element ? node : node.parentElement
    return byElement.get(element?.closest('article') ?? list)
  }
  const copy = copyPages(file, place, pageAt, signal)
  // the browser tells it where the selection begins, which may be above the file
  document.addEventListener('copy', (event) => void copy(event), { signal })
  selectByMouse(place, list, signal)

  let timer: ReturnType<typeof setTimeout> | undefined
  // In pixels of the screen, like the canvases. A change of height alone leaves it as it is and
  // redraws nothing.
  const widthOnScreen = (): number => list.clientWidth * devicePixelRatio
  let width = widthOnScreen()
  const fit = new ResizeObserver(() => {
    if (widthOnScreen() === width) return
    width = widthOnScreen()
    clearTimeout(timer)
    // Only near pages are drawn again; the others take the new width when they come near.
    timer = setTimeout(() => near.forEach(redraw), REDRAW_MS)
  })
  fit.observe(place)

  onCount(file.numPages)
  signal.addEventListener('abort', () => {
    watch.disconnect()
    watchBlocks.disconnect()
    fit.disconnect()
    clearTimeout(timer)
  })
}

/**
 * Looks at the two ends only. A page in the middle of a selection may go, as `copyPages` reads its
 * words from the file.
 */
function hasSelectionEnd(element: Element): boolean {
  const selection = getSelection()
  return [selection?.anchorNode, selection?.focusNode].some((node) => node && element.contains(node))
}

/** The index of the page to which a link inside the document leads. */
async function pageOf(file: PDFDocumentProxy, target: string | unknown[]): Promise<number> {
  // A name has to be looked up in the file, an array is the destination itself. It begins with the
  // index of the page or a reference to it; a name that isn't found leads to the first page.
  const place = typeof target === 'string' ? await file.getDestination(target) : target
  const [page] = place ?? []
  if (typeof page === 'number') return page
  return page ? file.getPageIndex(page as Parameters<PDFDocumentProxy['getPageIndex']>[0]) : 0
}
