import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { colourCode, isKnownLanguage } from './colours'

/** The box that holds the code alone. */
const boxOf = (block: Element): Element | null => block.querySelector('.inner-code')

function element(tag: string, className: string, ...content: (string | Node)[]): HTMLElement {
  const made = document.createElement(tag)
  made.className = className
  made.append(...content)
  return made
}

function header(label: string): HTMLElement {
  const copy = element('button', 'code-block-header__copy', localeConfig[persistedLocale].copyCode)
  copy.setAttribute('type', 'button')
  return element('div', 'code-block-header', label, copy)
}

/** Colouring more would hold up the page. */
const LONGEST_COLOURED = 30_000
/** Growing code of this length gets its colours anew only when it has grown by the share. */
const LONG_CODE = 3000
const SHARE = 0.1

/** How much of a block has its colours. */
const coloured = new WeakMap<Element, number>()

/** Shows a code block with its language and the label that copies it. Its element says in attributes what it holds. */
export function drawCode(block: HTMLElement, code: string): void {
  const { code: word = '', growing, plain } = block.dataset
  const language = isKnownLanguage(word) ? word : ''
  const before = boxOf(block)
  const box = before ?? element('div', 'inner-code')
  if (!before) {
    block.className = 'code-block-wrapper'
    const body = element('code', `hljs code-block-body ${language}`.trim(), ...(plain ? [] : [header(language)]), box)
    block.replaceChildren(body)
  }

  const known = box.textContent
  const isLittle = code.length > LONG_CODE && code.length < (coloured.get(block) ?? 0) * (1 + SHARE)
  if (growing && isLittle && code.startsWith(known)) {
    box.append(code.slice(known.length))
    return
  }
  coloured.set(block, code.length)
  // which language it is can't be told from its first words
  const isPlain = (growing && !language) || code.length > LONGEST_COLOURED
  const colours = isPlain ? undefined : colourCode(code, language)
  if (colours) box.innerHTML = colours
  else box.textContent = code
}
