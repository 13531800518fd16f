import { clamp, memoize, minBy, times } from 'lodash-es'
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
 * Beside a short line that line is meant, however near the next one is, but never the one of another column. Columns are high, so
 * that it counts most how far a point lies beside them; lines are wide.
 */
function nearestWord(words: Word[], point: Point): Word | undefined {
  const all = words.map((word) => ({ word, away: distance(point, word.box) }))
  const nearest = minBy(all, ({ away }) => away.x ** 2 + away.y * 10)
  const column = all.filter(({ word }) => word.column === nearest?.word.column)
  return minBy(column, ({ away }) => away.x + away.y ** 2 * 10)?.word
}

const segmenter = new Intl.Segmenter(undefined, { granularity: 'word' })

function nearestPart(text: Text, point: Point, clicks: number): Range | undefined {
  const { data } = text
  const placesBetween = (): [number, number][] => times(data.length + 1, (at) => [at, at])
  const words = (): [number, number][] =>
    Array.from(segmenter.segment(data), ({ index, segment }) => [index, index + segment.length])
  const parts = clicks === 1 ? placesBetween() : clicks === 2 ? words() : [[0, data.length] as const]
  const ranges = parts.map(([from, to]) => {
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
