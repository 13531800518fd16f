import { DOMParser, type Node, type Schema } from '@tiptap/pm/model'
import { markdownToHtml } from '../formats'

/** A text as the page reads it: nothing in it runs or loads. */
function parse(html: string): DocumentFragment {
  const template = document.createElement('template')
  template.innerHTML = html
  return template.content
}

/** The editor writes each blank on purpose; others indent their HTML. */
const isOwnHtml = (html: string): boolean => html.includes('class="custom-paragraph"')

/** Reads an article's HTML, some blocks at a time. */
export function* htmlBlocks(schema: Schema, html: string): Generator<readonly Node[]> {
  const content = parse(html)
  yield [] // that took long enough
  const options = { preserveWhitespace: isOwnHtml(html) }
  const box = content.ownerDocument.createElement('div')
  while (content.firstChild) {
    // text between blocks belongs together
    do box.append(content.firstChild)
    while (content.firstChild && !(content.firstChild instanceof Element))
    if (box.textContent.trim() || box.querySelector('img, hr, p, table'))
      yield DOMParser.fromSchema(schema).parse(box, options).children
    box.replaceChildren()
  }
}

export function markdownBlocks(schema: Schema, markdown: string): readonly Node[] {
  const html = markdownToHtml(markdown, { breaks: true })
  return html ? DOMParser.fromSchema(schema).parse(parse(html)).children : []
}
