/*
 * Keeps slide decks and draws them as HTML pages. `keepDeck` stores a deck under a new id, and
 * `drawDeck` finds it by that id and builds the page anew each time. The outline is kept just as
 * it came and is examined only while drawing, where the helpers put empty values in place of wrong
 * shapes: a malformed outline shows as blank text or missing slides, not as an error.
 */
import { randomBytes } from 'node:crypto'
import { asFields, asText, listOf } from './values'
import { keptMap } from '../keeping/kept'
import { escapeHtml } from '../sites/layout'
import { coloursOf } from './templates'

interface Deck {
  template: unknown
  outline: unknown
}

const decks = keptMap<string, Deck>('decks')

/** Keeps a deck where it can be looked at; answers its id. */
export function keepDeck(deck: Deck, kind = 'deck'): string {
  // Six random bytes make twelve hexadecimal digits after the kind, as in `deck-` and then the
  // digits.
  const id = `${kind}-${randomBytes(6).toString('hex')}`
  decks.set(id, deck)
  return id
}

const slide = (content: string, kind = '') => `<section class="${kind}">${content}</section>`

/** The deck as it was sent: its cover, and then the pages of each chapter. */
export function drawDeck(id: string): string | undefined {
  const deck = decks.get(id)
  // An unknown id is left to the caller, which can then answer with a page of its own.
  if (!deck) return undefined
  const [ground, ink, accent] = coloursOf(deck.template)
  const { title, subTitle, chapters } = asFields(deck.outline)
  // Each chapter gives a slide with its number, counted from 1, and then one slide for each of its
  // pages. Two chapters with three and two pages make seven slides, and the cover makes eight.
  const pages = listOf(chapters).map((chapter, index) => {
    const heading = escapeHtml(asText(chapter.chapterTitle))
    // The three empty `<i>` are drawn by the style sheet as bars in place of lines of text, the
    // last one shorter.
    const contents = listOf(chapter.chapterContents).map((page) =>
      slide(`<small>${heading}</small><h3>${escapeHtml(asText(page.chapterTitle))}</h3><i></i><i></i><i></i>`),
    )
    return slide(`<b>${index + 1}</b><h2>${heading}</h2>`, 'chapter') + contents.join('')
  })
  return `<!doctype html><html lang="zh-CN"><head><meta charset="utf-8"><title>${escapeHtml(asText(title))}</title>
<link rel="icon" href="data:,"><style>
body { margin: 0; padding: 32px; background: #d9dbe0; font: 20px/1.5 system-ui, "Microsoft YaHei", "Noto Sans CJK SC", sans-serif }
section { box-sizing: border-box; display: flex; flex-direction: column; justify-content: center; gap: 12px; width: min(100%, 800px); aspect-ratio: 16 / 9; margin: 0 auto 24px; padding: 8%; border-radius: 8px; background: ${ground}; color: ${ink}; overflow-wrap: anywhere }
h1, h2, h3, p { margin: 0 } h1 { font-size: 40px } h2 { font-size: 34px }
section::before { content: ""; width: 56px; height: 6px; background: ${accent} }
b { color: ${accent}; font-size: 48px; line-height: 1 }
i { height: 10px; border-radius: 5px; background: ${ink}; opacity: .16 } i:last-child { width: 60% }
</style></head><body>${slide(`<h1>${escapeHtml(asText(title))}</h1><p>${escapeHtml(asText(subTitle))}</p>`, 'cover')}${pages.join('')}</body></html>`
}
