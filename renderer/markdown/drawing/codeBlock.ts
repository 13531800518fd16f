import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { colourCode, isKnownLanguage } from './colours'

/** The box that holds the code alone. */
const boxOf = (block: Element): HTMLElement | null => block.querySelector('.inner-code')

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

/** Lines and characters that are laid out together where the code is too long for colours. */
const PART_LINES = 300
const PART_LENGTH = 10_000

/** The code in parts of whole lines, if these aren't endless. */
function partsOf(code: string): string[] {
  const parts: string[] = []
  for (let start = 0, end = 0; start < code.length; start = end) {
    for (let lines = 0; lines < PART_LINES && end < code.length; lines++) {
      const next = code.indexOf('\n', end) + 1 || code.length
      if (next > start + PART_LENGTH) break
      end = next
    }
    if (end === start) end += PART_LENGTH
    parts.push(code.slice(start, end))
  }
  return parts
}

/** Shows endless code in parts, which cost nothing while they are off the screen. What has grown are the last ones. */
function showParts(box: HTMLElement, code: string): void {
  const known = [...box.children]
  const parts = partsOf(code).map((text, index) => {
    const before = known[index]
    if (before?.className === 'code-part' && before.textContent === text) return before
    const part = element('div', 'code-part', text)
    part.style.containIntrinsicHeight = `auto ${text.split('\n').length - 1}lh`
    return part
  })
  const changed = parts.findIndex((part, index) => part !== known[index])
  const same = changed < 0 ? parts.length : changed
  for (const gone of [...box.childNodes].slice(same)) gone.remove()
  box.append(...parts.slice(same))
}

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

  if (code.length > LONGEST_COLOURED) {
    showParts(box, code)
    return
  }
  const known = box.textContent
  const isLittle = code.length > LONG_CODE && code.length < (coloured.get(block) ?? 0) * (1 + SHARE)
  if (growing && isLittle && code.startsWith(known)) {
    box.append(code.slice(known.length))
    return
  }
  coloured.set(block, code.length)
  // which language it is can't be told from its first words
  const colours = growing && !language ? undefined : colourCode(code, language)
  if (colours) box.innerHTML = colours
  else box.textContent = code
}
