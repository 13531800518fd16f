import type { PDFDocumentProxy } from 'pdfjs-dist'
import { copyWhole } from '../../../markdown'
import type { PdfPage } from './PdfPage'
import { streamWords } from './streamWords'

/**
 * Copies what is selected from one page to another, or out of the file. Pages between them may be far from the reader, so
 * their words come from the file. What lies on one page or on two neighbours is all there.
 * @param place holds all pages
 * @param pageAt the page in which a node lies; undefined around all of them
 */
export function copyPages(
  file: PDFDocumentProxy,
  place: Element,
  pageAt: (node: Node) => PdfPage | undefined,
  signal: AbortSignal,
): (event: ClipboardEvent) => Promise<void> {
  // the browser takes what comes within some seconds: of a very long file the second try is quick
  const known = new Map<number, Promise<string>>()
  const wordsOf = (number: number): Promise<string> => {
    const words = known.get(number) ?? readWords(file, number)
    known.set(number, words)
    return words
  }
  return async (event) => {
    const selection = getSelection()
    if (!selection?.rangeCount) return
    const range = selection.getRangeAt(0)
    if (![selection.anchorNode, range.startContainer].some((node) => place.contains(node))) return
    const [first, last] = [pageAt(range.startContainer), pageAt(range.endContainer)]
    const [from, to] = [first ? first.number + 1 : 1, last ? last.number - 1 : file.numPages]
    if (from > to) return
    event.preventDefault()
    const [beginning, end] = [first, last].map((page) => (page ? [wordsIn(range, page.element)] : []))
    const between = await Promise.all(Array.from({ length: to - from + 1 }, (_, index) => wordsOf(from + index)))
    if (!signal.aborted) copyWhole([...beginning!, ...between, ...end!].join('\n'), '复制成功')
  }
}

function wordsIn(range: Range, page: Element): string {
  const part = document.createRange()
  part.selectNodeContents(page)
  if (page.contains(range.startContainer)) part.setStart(range.startContainer, range.startOffset)
  if (page.contains(range.endContainer)) part.setEnd(range.endContainer, range.endOffset)
  const content = part.cloneContents()
  for (const lineEnd of content.querySelectorAll('br')) lineEnd.replaceWith('\n')
  return content.textContent
}

async function readWords(file: PDFDocumentProxy, number: number): Promise<string> {
  try {
    let words = ''
    for await (const { items } of streamWords(await file.getPage(number)))
      for (const item of items) if ('str' in item) words += item.str + (item.hasEOL ? '\n' : '')
    return words
  } catch (error) {
    // on the screen it is empty, too
    console.warn(`The words of page ${number} could not be read:`, error)
    return ''
  }
}
