import createPurifier, { type Config, type DOMPurify } from 'dompurify'
import { allowedStyle, isAllowedAddress } from '../text/allowedHtml'
import type { TextRules } from '../text/rules'
import { holdForeignMedia } from './heldMedia'

const words = (list: string): string[] => list.split(/\s+/)

const config = {
  ADD_TAGS:
    words(`audio video source math mrow mi mo mn msup msub mfrac mover munder munderover msqrt mroot mtable mtr mtd
    mtext mspace annotation semantics`),
  ADD_ATTR: words(`class id style target rel data-source-index data-index data-plugin-type data-search-query
    data-search-engine data-search-url data-ckt-poster allow allowfullscreen frameborder`),
  FORBID_TAGS: words('script iframe object embed form input textarea button style dialog'),
  FORBID_ATTR: words(`onerror onload onclick onmouseover onfocus onblur onmouseout onchange oninput onsubmit popover
    srcset background xlink:href`),
  RETURN_DOM_FRAGMENT: true,
} satisfies Config

let purifier: DOMPurify | undefined

/** One for all: reading the configuration anew for every block takes longer than cleaning. */
function purify(html: string): DocumentFragment {
  if (!purifier) {
    purifier = createPurifier(window)
    purifier.setConfig(config)
  }
  return purifier.sanitize(html, { RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment()
}

/** Tags that Markdown itself becomes, exactly as the renderer writes them. */
const OWN_TAGS = [
  '/?(?:p|w?br|strong|em|s|code|h[1-6]|ul|ol|li|blockquote|hr|table|thead|tbody|tr|th|td)',
  'ol(?: start="\\d+")?(?: data-digits="\\d")?',
  'li value="\\d+"',
  't[hd] style="text-align:(?:left|center|right)"',
  'li(?: value="\\d+")? class="task(?: done)?"',
  'div class="table-scroll"',
  '(?:p|span) data-formula="(?:inline|display)"',
  '(?:p|span) class="formula-error"',
  'pre data-code="[\\w+#.-]*"(?: data-growing="true")?',
  'span class="custom-footnote"',
  'span class="custom-footnote" role="button" tabindex="0" data-index="[\\w.]*"',
  '/(?:div|span|pre)',
]
const NEEDS_CLEANING = new RegExp(`<(?!(?:${OWN_TAGS.join('|')})(?: data-continues="true")?>)`)

function parse(html: string): DocumentFragment {
  const template = document.createElement('template')
  template.innerHTML = html
  return template.content
}

/**
 * The last pass over everything that an answer has become, whoever wrote it: no script, no address that leads into the
 * program, no style that lays something over the page.
 */
export function cleanHtml(html: string, { mediaOnPress }: TextRules = {}): DocumentFragment {
  if (!NEEDS_CLEANING.test(html)) return parse(html) // nearly always, in a fraction of the time
  const clean = purify(html)
  for (const element of clean.querySelectorAll<HTMLElement>('[style]')) {
    const style = allowedStyle(element.getAttribute('style') ?? '')
    if (style) element.setAttribute('style', style)
    else element.removeAttribute('style')
  }
  for (const element of clean.querySelectorAll('[src], [href], [poster]'))
    for (const name of ['src', 'href', 'poster']) {
      const address = element.getAttribute(name)
      if (address !== null && !isAllowedAddress(element.localName, address)) element.removeAttribute(name)
    }
  for (const link of clean.querySelectorAll('a')) {
    link.target = '_blank'
    link.rel = 'noopener'
  }
  if (mediaOnPress) holdForeignMedia(clean)
  return clean
}
