/** What the editor reads of an element's style. */
const READ = [
  'text-align',
  'color',
  'background-color',
  'font-weight',
  'font-style',
  'text-decoration',
  'white-space',
] as const

const LINES = ['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'td', 'th'].map((name) => `${name}[align]`).join()

/**
 * Office programs put a style sheet on the clipboard, and say by old attributes what differs from it. The editor reads only
 * the elements' own styles: they get both. (Left to itself, its library would let the sheet win over an element's own.)
 */
export function applyStyles(root: DocumentFragment): void {
  for (const line of root.querySelectorAll<HTMLElement>(LINES))
    if (!line.style.textAlign) line.style.textAlign = line.getAttribute('align')!
  for (const font of root.querySelectorAll('font[color]')) {
    const words = document.createElement('span')
    words.style.color = font.getAttribute('color')!
    words.append(...font.childNodes)
    font.append(words)
  }
  // only in a page of their own are style sheets read
  const page = document.implementation.createHTMLDocument()
  page.head.append(...root.querySelectorAll('style'))
  const rules = [...page.styleSheets].flatMap(({ cssRules }) => [...cssRules])
  for (const rule of rules.toReversed()) if (rule instanceof CSSStyleRule) apply(rule, root)
}

/** What an element has already comes from itself or from a later rule. */
function apply({ selectorText, style }: CSSStyleRule, root: DocumentFragment): void {
  const values = READ.map((name) => [name, style.getPropertyValue(name)] as const).filter(([, value]) => value)
  if (values.length === 0) return
  for (const element of root.querySelectorAll<HTMLElement>(selectorText))
    for (const [name, value] of values)
      if (!element.style.getPropertyValue(name)) element.style.setProperty(name, value)
}
