import { DOMParser, type Node, type Schema } from '@tiptap/pm/model'
import { fitSpans, freePictures, removeNames } from '../extensions/foreignHtml'
import { lowerSigns } from '../extensions/loweredSigns'
import { markdownToHtml } from '../formats'
import { settledPart } from './settledPart'

/** A text as the page reads it: nothing in it runs or loads. */
function parse(html: string): DocumentFragment {
  const template = document.createElement('template')
  template.innerHTML = html
  fitSpans(template.content)
  lowerSigns(template.content)
  return template.content
}

/** The editor writes each blank on purpose; others indent their HTML. */
export const isOwnHtml = (html: string): boolean => html.includes('class="custom-paragraph"')

/** Characters that the browser reads at once. */
const PIECE = 10_000

/** Reads an article's HTML, some blocks at a time. */
export function* htmlBlocks(schema: Schema, html: string): Generator<readonly Node[]> {
  const options = { preserveWhitespace: isOwnHtml(html) }
  // without a window nothing in it runs or loads
  const page = document.implementation.createHTMLDocument()
  const box = page.createElement('div')
  page.open()
  page.write('<body>')
  const { body } = page
  for (let at = 0; at < html.length; at += PIECE) {
    page.write(html.slice(at, at + PIECE))
    removeNames(body)
    const isLast = at + PIECE >= html.length
    if (isLast) page.close()
    // the last one may still grow
    while (body.firstChild && (isLast || body.firstElementChild?.nextElementSibling)) {
      // text between blocks belongs together
      do box.append(body.firstChild)
      while (body.firstChild && !(body.firstChild instanceof Element))
      fitSpans(box)
      lowerSigns(box)
      if (box.textContent.trim() || box.querySelector('img, hr, p, table, pre, h1, h2, h3, h4, h5, h6'))
        yield DOMParser.fromSchema(schema).parse(box, options).children
      box.replaceChildren()
    }
  }
}

export function markdownBlocks(schema: Schema, markdown: string): readonly Node[] {
  const html = markdownToHtml(markdown, { breaks: true, speaksOfTags: true })
  if (!html) return []
  const page = parse(html)
  freePictures(page)
  return DOMParser.fromSchema(schema).parse(page).children
}

/** Characters of Markdown that are read at once. */
export const MARKDOWN_PIECE = 1000

/** Reads an article's Markdown, some blocks at a time. */
export function* markdownPieces(schema: Schema, markdown: string): Generator<readonly Node[]> {
  let rest = markdown
  while (rest.length > MARKDOWN_PIECE) {
    const settled = settledPart(rest, MARKDOWN_PIECE)
    if (settled === 0) break
    yield markdownBlocks(schema, rest.slice(0, settled))
    rest = rest.slice(settled)
  }
  yield markdownBlocks(schema, rest)
}
