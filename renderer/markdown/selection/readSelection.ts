import { isAllowedAddress } from '../text/allowedHtml'
import { formulaSource } from './formulaSource'

const ANSWER = '.result-inner'
/** A file whose text is drawn with the look that it has there. */
const FILE = '[data-file-text]'
/** Here words lie over shapes, and the browser would take the page's white for what is behind them. */
const SLIDES = '[data-file-text="slides"]'
/** Those over the pages of PDF files have no words. */
const LINK = 'a:not(:empty)'
const NOTE_MARK = '[data-footnote], [data-endnote], [data-note] > :first-child > sup:first-child'
const NO_TEXT = 'button, [role="button"], input, select, textarea, .visually-hidden'

/** Other programs know these. Of all others only the content is taken. */
const KEPT =
  /^(?:p|h[1-6]|[uo]l|li|d[ldt]|blockquote|pre|code|table|caption|thead|tbody|tfoot|t[rdh]|a|strong|em|[bisu]|del|ins|mark|su[bp]|[bh]r|img)$/
/** They mean something without content, too. */
const EMPTY = /^(?:li|t[dh]|[bh]r|img)$/
const HEADINGS = 'h1, h2, h3, h4, h5, h6'
/** Selected whole, they keep their look. That of slides is too large, and a file's tables hold names and numbers for sentences. */
const LINES = `:is(${HEADINGS}, p):not(${SLIDES} *, ${FILE} table *)`
/** They mean nothing without the elements around them. */
const PARTS = /^(?:[uo]l|table|thead|tbody|tfoot|tr)$/

/**
 * What is selected, if it reaches into an answer, a file or a link and is more than words: a line of code, or a piece of text
 * that is neither a link nor a whole line, has no form to keep.
 */
export function readSelection(): HTMLElement | undefined {
  const selection = getSelection()
  if (!selection?.rangeCount || selection.isCollapsed) return undefined
  const range = selection.getRangeAt(0).cloneRange()
  endInText(range)
  const { commonAncestorContainer: common } = range
  const inner = common instanceof Element ? common : common.parentElement
  if (!inner) return undefined
  const words = range.toString().trim()
  const line = inner.closest(LINES)
  const whole = line?.textContent.trim() === words ? line : undefined
  const isPiece = inner.closest('pre, code') ? !words.includes('\n') : common instanceof Text && !whole
  if (isPiece && !inner.closest(`${SLIDES}, a`)) return undefined
  const reaches = (place: string): boolean =>
    inner.closest(place) !== null || Array.from(inner.querySelectorAll(place)).some((one) => range.intersectsNode(one))
  const reached = [ANSWER, FILE, LINK].find(reaches)
  if (!reached) return undefined
  const root = whole?.matches(HEADINGS)
    ? whole
    : (inner.closest('[data-formula], math, a, pre') ?? (PARTS.test(inner.localName) && inner.closest('ul, ol, table')))
  const content = contentOf(root ? read(root, range) : readChildren(whole ?? inner, range))
  // of charts, only the browser knows the words
  if (!content.hasChildNodes()) return undefined
  if (reached === FILE) content.dataset.isFile = ''
  if (reached === LINK || inner.closest('pre')) content.dataset.isAsShown = ''
  dropLightColours(content)
  return content
}

/** Light letters of a file stand on something dark. Where that isn't copied, nobody would see them. */
function dropLightColours(content: Element): void {
  for (const letters of content.querySelectorAll<HTMLElement>('[style*="color"]')) {
    const [red = 0, green = 0, blue = 0] = (letters.style.color.match(/\d+/g) ?? []).map(Number)
    const isLight = 0.3 * red + 0.6 * green + 0.1 * blue > 200
    if (isLight && !letters.closest('[style*="background"]')) letters.style.color = ''
  }
}

/** All that is drawn in an element of the page. */
export function readAll(element: Element): HTMLElement {
  const range = document.createRange()
  range.selectNodeContents(element)
  return contentOf(readChildren(element, range))
}

function contentOf(nodes: readonly Node[]): HTMLElement {
  const content = create('div')
  add(content, nodes)
  for (const part of content.querySelectorAll('[data-continues]')) part.removeAttribute('data-continues')
  return content
}

/** Three clicks on a line select it up to the beginning of the next one. */
function endInText(range: Range): void {
  if (range.endOffset > 0) return
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  texts.currentNode = range.endContainer
  let text = texts.previousNode()
  while (text && !text.textContent?.trim()) text = texts.previousNode()
  if (text && range.intersectsNode(text)) range.setEnd(text, text.textContent?.length ?? 0)
}

/** Appends what was read. Lists, tables and paragraphs that are drawn in pieces become whole again. */
function add(parent: Element, nodes: readonly Node[]): void {
  for (const node of nodes) {
    const before = parent.lastElementChild
    const isContinued = node instanceof HTMLElement && node.dataset.continues && before?.localName === node.localName
    if (isContinued) add(before, [...node.childNodes])
    else parent.append(node)
  }
}

function readChildren(element: Element, range: Range): Node[] {
  const { whiteSpace, userSelect, visibility } = getComputedStyle(element)
  const isSeen = userSelect !== 'none' && visibility === 'visible'
  const isTyped = /^(?:pre|break)/.test(whiteSpace) && !element.closest('pre')
  return Array.from(element.childNodes).flatMap((node) => {
    if (!range.intersectsNode(node)) return []
    if (node instanceof HTMLElement || node instanceof MathMLElement) return read(node, range)
    if (!(node instanceof Text) || !isSeen) return []
    const end = node === range.endContainer ? range.endOffset : node.length
    const text = node.data.slice(node === range.startContainer ? range.startOffset : 0, end)
    return isTyped ? typedText(text) : text ? [new Text(text)] : []
  })
}

/** Text whose blanks and line ends count. */
function typedText(text: string): Node[] {
  // it keeps an empty line of a file open
  if (text === '\u200b') return [create('br')]
  const place = create('span')
  place.style.whiteSpace = 'pre-wrap'
  place.append(...text.split('\n').flatMap((line, index) => (index > 0 ? [create('br'), line] : [line])))
  return text ? [place] : []
}

const create = (name: string): HTMLElement => document.createElement(name)

function read(element: Element, range: Range): Node[] {
  const { localName: name } = element
  const { display } = getComputedStyle(element)
  if (display !== 'contents' && !element.checkVisibility()) return []
  if (element instanceof HTMLElement && element.dataset.tex !== undefined && !element.matches('.formula-error')) {
    if (!isTouched(element.querySelector('.katex-html') ?? element, range)) return []
    const marks = element.dataset.formula === 'display' ? '$$' : '$'
    const source = new Text(marks + element.dataset.tex + marks)
    return name === 'p' ? [copyElement(element, [source])] : [source]
  }
  if (name === 'math') return isTouched(element, range) ? [new Text(formulaSource(element))] : []
  if (element.matches(`.custom-footnote, ${NOTE_MARK}`))
    return isTouched(element, range) ? [new Text(`[${element.textContent}]`)] : []
  // what stands on each page is copied once at most
  const isRepeated = element.matches('[data-repeated]')
  if (isRepeated && !(element.closest('table') ?? element).contains(range.startContainer)) return []
  const isOfFile = element instanceof HTMLElement && element.closest(FILE) !== null
  // a shape that leads somewhere is a button, and has words
  if (element.matches(NO_TEXT) && !isOfFile) return []

  const inner = readChildren(element, range)
  const isEmpty = inner.length === 0
  if (isOfFile && name === 'span') return isEmpty || inner.some(isBlock) ? inner : [copyLetters(element, inner)]
  // attachments stand below each other
  if (name === 'a' && !isEmpty && !/^(?:inline|contents)/.test(display))
    return [copyElement(create('div'), [copyElement(element, inner)])]
  if (KEPT.test(name))
    return isEmpty && (!EMPTY.test(name) || element.textContent.trim()) ? [] : [copyElement(element, inner)]
  if (name === 'rt') return isEmpty ? [] : [new Text('('), ...inner, new Text(')')]
  if (isEmpty || /^(?:inline|contents|ruby)/.test(display)) return inner
  return element.matches('[data-note]') || inner.some(isLineOfText) ? [copyElement(create('div'), inner)] : inner
}

const BLOCK = /^(?:p|h[1-6r]|[uo]l|li|d[ldt]|blockquote|pre|table|div)$/
const isBlock = (node: Node): boolean => node instanceof Element && BLOCK.test(node.localName)
const isLineOfText = (node: Node): boolean => (node instanceof Text ? Boolean(node.data.trim()) : !isBlock(node))

/** Whether anything in it is selected: a selection may end at its edge. */
function isTouched(element: Element, range: Range): boolean {
  const part = document.createRange()
  part.selectNodeContents(element)
  if (part.compareBoundaryPoints(Range.START_TO_START, range) < 0)
    part.setStart(range.startContainer, range.startOffset)
  if (part.compareBoundaryPoints(Range.END_TO_END, range) > 0) part.setEnd(range.endContainer, range.endOffset)
  return /[^\s\u200b]/.test(part.toString())
}

/** What the elements tell beyond their content. */
const ATTRIBUTES = ['data-continues', 'alt', 'colspan', 'rowspan']
const ADDRESSES = ['href', 'src']

function copyElement(element: Element, content: readonly Node[]): HTMLElement {
  const copy = create(element.localName)
  for (const name of [...ATTRIBUTES, ...ADDRESSES]) {
    const value = element.getAttribute(name)
    if (value && (ATTRIBUTES.includes(name) || isAllowedAddress(copy.localName, value))) copy.setAttribute(name, value)
  }
  const style = element.closest(FILE) && element.getAttribute('style')
  if (style) copy.style.cssText = style
  else if (element instanceof HTMLTableCellElement) copy.style.textAlign = element.style.textAlign
  add(copy, content)
  const { code: language } = element instanceof HTMLElement ? element.dataset : {}
  if (language !== undefined) nameCode(copy, language)
  if (copy instanceof HTMLLIElement && element instanceof HTMLLIElement) {
    if (element.parentElement instanceof HTMLOListElement) copy.value = numberOf(element, element.parentElement)
    const tick = element.matches('.done') ? '☑ ' : element.matches('.task') ? '☐ ' : ''
    if (tick) (copy.firstElementChild?.localName === 'p' ? copy.firstElementChild : copy).prepend(tick)
  }
  return copy
}

/** Some letters of a file, with their look. What stands higher or lower must tell it by more than that. */
function copyLetters(element: HTMLElement, content: readonly Node[]): HTMLElement {
  const copy = copyElement(element, content)
  const shift = { super: 'sup', sub: 'sub' }[copy.style.verticalAlign]
  if (!shift) return copy
  copy.style.verticalAlign = ''
  const shifted = create(shift)
  shifted.append(copy)
  return shifted
}

/** Other programs know its language by a class, and take a line end at the end for an empty line. */
function nameCode(block: HTMLElement, language: string): void {
  const code = block.querySelector('code') ?? block
  code.textContent = code.textContent.replace(/\n$/, '')
  if (language) code.className = `language-${language}`
}

function numberOf(item: HTMLLIElement, list: HTMLOListElement): number {
  const step = list.reversed ? -1 : 1
  let steps = 0
  for (let one: Element | null = item; one; one = one.previousElementSibling, steps += step)
    if (one instanceof HTMLLIElement && one.hasAttribute('value')) return one.value + steps
  return (list.reversed && !list.hasAttribute('start') ? list.childElementCount + 1 : list.start - 1) + steps
}
