import type { PDFDocumentProxy } from 'pdfjs-dist'
import css from './pdf.module.css'
import { openPdf } from './openPdf'
import { PdfPage } from './PdfPage'

const REDRAW_MS = 150

/** Resolves when the first page can be read. */
export async function drawPdf(
  place: HTMLElement,
  data: Uint8Array<ArrayBuffer>,
  signal: AbortSignal,
  onCount: (pages: number) => void,
): Promise<void> {
  const file = await openPdf(data, signal)
  const size = (await file.getPage(1)).getViewport({ scale: 1 })
  if (signal.aborted) return
  const list = document.createElement('div')
  list.className = css.pages!
  const goTo = async (target: string | unknown[]): Promise<void> =>
    pages[await pageOf(file, target)]?.element.scrollIntoView()
  // the others are taken to be like the first until they are near
  const pages = Array.from(
    { length: file.numPages },
    (_, index) => new PdfPage(file, index + 1, size, (to) => void goTo(to)),
  )
  list.append(...pages.map(({ element }) => element))
  place.replaceChildren(list)
  signal.addEventListener('abort', () => list.remove())
  await pages[0]!.draw()

  const near = new Set<PdfPage>()
  const byElement = new Map<Element, PdfPage>(pages.map((page) => [page.element, page]))
  const redraw = (page: PdfPage): void => {
    page.draw().catch((error: unknown) => {
      if (!signal.aborted) console.warn(`Page ${page.number} could not be drawn:`, error)
    })
  }
  const watch = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting } of entries) {
        const page = byElement.get(target)!
        if (isIntersecting === near.has(page)) continue
        if (isIntersecting) {
          near.add(page)
          if (page !== pages[0] || !page.element.firstChild) redraw(page)
        } else {
          near.delete(page)
          page.clear()
        }
      }
    },
    { root: place, rootMargin: '100% 0px' },
  )
  for (const { element } of pages) watch.observe(element)

  let timer: ReturnType<typeof setTimeout> | undefined
  let width = list.clientWidth
  const fit = new ResizeObserver(() => {
    if (list.clientWidth === width) return
    width = list.clientWidth
    clearTimeout(timer)
    timer = setTimeout(() => near.forEach(redraw), REDRAW_MS)
  })
  fit.observe(place)

  onCount(pages.length)
  signal.addEventListener('abort', () => {
    watch.disconnect()
    fit.disconnect()
    clearTimeout(timer)
  })
}

/** The index of the page to which a link inside the document leads. */
async function pageOf(file: PDFDocumentProxy, target: string | unknown[]): Promise<number> {
  const place = typeof target === 'string' ? await file.getDestination(target) : target
  const [page] = place ?? []
  if (typeof page === 'number') return page
  return page ? file.getPageIndex(page as Parameters<PDFDocumentProxy['getPageIndex']>[0]) : 0
}
