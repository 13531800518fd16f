import { AnswerDrawing } from '../drawing/AnswerDrawing'
import { toHtml } from './copySelection'
import type { TextRules } from '../text/rules'
import { readAll } from './readSelection'
import '../answer.css'

/** The HTML of a text, as if it were drawn on the page and all of it selected. */
export function textToHtml(text: string, rules?: TextRules): string {
  const box = document.createElement('div')
  box.className = 'result-inner'
  const drawing = new AnswerDrawing(box, { ...rules, mediaOnPress: true })
  drawing.set(text, true)
  drawing.work(() => false)
  for (const place of box.querySelectorAll<HTMLElement>('.held-picture')) place.replaceWith(pictureOf(place))
  // only what is on the page has a look, by which it is read
  document.body.append(box)
  try {
    return toHtml(readAll(box))
  } finally {
    box.remove()
  }
}

/** A picture that nobody has asked for must not load where the text is pasted either: a link leads there. */
function pictureOf({ dataset: { address = '' }, textContent }: HTMLElement): Node {
  const shown = Array.from(document.images).find((picture) => picture.getAttribute('src') === address)
  return shown?.cloneNode() ?? Object.assign(document.createElement('a'), { href: address, textContent })
}
