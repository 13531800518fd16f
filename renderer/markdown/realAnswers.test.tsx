import { expect, test } from 'vitest'
import { AnswerDrawing } from './drawing/AnswerDrawing'
import { REAL_ANSWERS } from './realAnswers'
import { copySelection } from './selection/copySelection'
import './answer.css'

/** What of a formula's source must be seen in it: figures, signs and Chinese words. Its commands are drawn otherwise. */
const figuresOf = (tex: string): string =>
  (
    tex
      .replaceAll('∣', '|')
      .replace(/\\[a-z]+/gi, '')
      .match(/[\d%|=+\p{Script=Han}]/gu) ?? []
  ).join('')

/** Its source, if all figures of it are drawn. */
function readFormula(place: HTMLElement): string {
  const drawn = place.querySelector('math')?.cloneNode(true) as Element | undefined
  if (!drawn) return place.textContent
  drawn.querySelector('annotation')?.remove()
  const { tex = '', formula } = place.dataset
  if (figuresOf(drawn.textContent) !== figuresOf(tex)) return `⟨${drawn.textContent}⟩`
  return formula === 'display' ? `$$${tex}$$` : `$${tex}$`
}

/** The number that the browser shows before a point of a list. */
function numberOf(item: HTMLLIElement): number {
  const before = item.previousElementSibling
  if (item.hasAttribute('value')) return item.value
  return before instanceof HTMLLIElement ? numberOf(before) + 1 : (item.parentElement as HTMLOListElement).start
}

/** What a person reads in an element, written as in the table of answers. */
function read(node: Node): string {
  if (node instanceof Text) return node.data
  if (!(node instanceof HTMLElement) || node.className === 'code-block-header') return ''
  if (node.dataset.formula) return readFormula(node)
  const inner = Array.from(node.childNodes, read).join('')
  if (node instanceof HTMLLIElement) {
    const mark = node.parentElement instanceof HTMLOListElement ? `${numberOf(node)}.` : '•'
    const box = node.classList.contains('done') ? '☑' : node.classList.contains('task') ? '☐' : ''
    return ` ${mark} ${box} ${inner} `
  }
  if (node.className === 'custom-footnote') return `[${inner}]`
  if (node.localName === 'sup') return `^${inner}`
  if (node.localName === 'sub') return `_${inner}`
  if (node.localName === 'hr') return ' --- '
  return /^(?:p|br|t[dh]|div|pre|h\d|blockquote)$/.test(node.localName) ? ` ${inner} ` : inner
}

/** Words, numbers and signs, however they are set apart. */
const piecesOf = (text: string): string => (text.match(/\p{N}+|[\p{L}\p{M}]+|\S/gu) ?? []).join(' ')
const signsOf = (text: string): string => text.replace(/[^*$|<>~_\\[\]`=+#]/g, '')

const MARKED = 'strong, em, s, b, i, u, a, h1, h2, h3, h4, h5, h6, [data-formula]:has(.katex)'

/** What lies on the clipboard when all of an answer was selected: the text, and what the HTML shows. */
function copyAll(box: HTMLElement): string[] {
  box.className = 'result-inner'
  document.body.replaceChildren(box)
  getSelection()?.selectAllChildren(box)
  const clipboardData = new DataTransfer()
  copySelection(new ClipboardEvent('copy', { clipboardData }))
  const pasted = document.createElement('div')
  pasted.innerHTML = clipboardData.getData('text/html')
  return [clipboardData.getData('text/plain'), read(pasted)]
}

test.each(REAL_ANSWERS)('$kind: $text', ({ text, shown, marked }) => {
  const box = document.createElement('div')
  const whole = new AnswerDrawing(box, {})
  whole.set(text, true)
  whole.work(() => false)
  expect(piecesOf(read(box))).toBe(piecesOf(shown))
  expect(Array.from(box.querySelectorAll(MARKED), read).map((words) => words.trim())).toEqual(marked)

  for (const copied of copyAll(box)) expect(piecesOf(copied)).toBe(piecesOf(shown))

  // piece by piece: no sign is seen that isn't there in the end
  const growing = document.createElement('div')
  const drawing = new AnswerDrawing(growing, {})
  for (let end = 1; end <= text.length; end++) {
    drawing.set(text.slice(0, end), false)
    drawing.work(() => false)
    const signs = signsOf(read(growing))
    expect(signsOf(read(box)).slice(0, signs.length), `at ${JSON.stringify(text.slice(0, end))}`).toBe(signs)
  }
  drawing.set(text, true)
  drawing.work(() => false)
  expect(growing.innerHTML).toBe(box.innerHTML)
})
