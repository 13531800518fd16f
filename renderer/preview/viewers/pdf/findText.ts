import { clamp, memoize, minBy } from 'lodash-es'
import css from './pdf.module.css'

/** Each word, or line of them, lies on its page by its coordinates. */
export const WORDS = `.${css.text} span[role]`

interface Point {
  x: number
  y: number
}

interface Word {
  text: Text
  /** Seen from the corner of the page, as that may be scrolled. */
  box: DOMRect
  column: number
}

/**
 * Answers what text of a PDF file is nearest to the mouse: for one click a place between two letters, for two a word, for three a
 * line. It measures each page once, so take another one when pages may have changed their size.
 * @param place in which the pages are scrolled: only what is in sight counts
 */
export function textFinder(place: Element, list: Element): (mouse: MouseEvent, clicks: number) => Range | undefined {
  const wordsOf = memoize(readWords)
  return ({ clientX, clientY }, clicks) => {
    const { left, right, top, bottom } = place.getBoundingClientRect()
    const point = { x: clamp(clientX, left, right), y: clamp(clientY, top, bottom) }
    const pages = list.querySelectorAll(`.${css.text}:not(:empty)`)
    const page = minBy([...pages], (one) => distance(point, one.getBoundingClientRect()).y)
    if (!page) return undefined
    const corner = page.getBoundingClientRect()
    const word = nearestWord(wordsOf(page), { x: point.x - corner.x, y: point.y - corner.y })
    return word && nearestPart(word.text, point, clicks)
  }
}

const distance = ({ x, y }: Point, { left, right, top, bottom }: DOMRect): Point => ({
  x: Math.max(left - x, x - right, 0),
  y: Math.max(top - y, y - bottom, 0),
})

function readWords(page: Element): Word[] {
  const corner = page.getBoundingClientRect()
  let column = 0
  let lastTop = 0
  return Array.from(page.querySelectorAll(WORDS), (element) => {
    const { x, y, width, height } = element.getBoundingClientRect()
    const box = new DOMRect(x - corner.x, y - corner.y, width, height)
    // the text goes on further up
    if (box.bottom + height < lastTop) column++
    lastTop = box.top
    return { text: element.firstChild as Text, box, column }
  })
}

/**
 * Beside a short line that line is meant, however near the next one is, but not one of another column. So the column is found
 * first: what stands above or below the point counts more than what stands beside it. For the line it is the other way round.
 */
function nearestWord(page: Word[], point: Point): Word | undefined {
  const all = page.map((word) => ({ word, away: distance(point, word.box) }))
  const nearest = minBy(all, ({ away }) => away.x ** 2 + away.y * 10)
  const column = all.filter(({ word }) => word.column === nearest?.word.column)
  return minBy(column, ({ away }) => away.x + away.y ** 2 * 10)?.word
}

const letters = new Intl.Segmenter()
const words = new Intl.Segmenter(undefined, { granularity: 'word' })

/** From where to where one click, two or three select. */
function partsOf(text: string, clicks: number): [from: number, to: number][] {
  if (clicks > 2) return [[0, text.length]]
  if (clicks > 1) {
    const all = Array.from(words.segment(text)).filter(({ segment }) => segment.trim())
    return all.map(({ index, segment }) => [index, index + segment.length])
  }
  const places = Array.from(letters.segment(text), ({ index }) => index)
  return [...places, text.length].map((at) => [at, at])
}

function nearestPart(text: Text, point: Point, clicks: number): Range | undefined {
  const ranges = partsOf(text.data, clicks).map(([from, to]) => {
    const range = new Range()
    range.setStart(text, from)
    range.setEnd(text, to)
    return range
  })
  return minBy(ranges, (range) => {
    const { x, y } = distance(point, range.getBoundingClientRect())
    return x + y
  })
}
