/** Files that were made to hold up whoever opens them: a text full of beginnings has no end that a reader could find. */
import { expect, test } from 'vitest'
import { writesDays } from './office/formatNumber'
import { finish } from './office/Turn'
import { readXml } from './office/xml'
import { withFirstScripts } from './pageInside'
import { readCellLooks } from './sheets/cellLooks'
import { readCsv } from './sheets/readCsv'
import { takeInlineTexts } from './sheets/richText'
import { readEquation } from './word/equations'
import { readLines } from './word/webPages'

const BEGINNINGS = [
  '<a',
  '<a "',
  '<a" "',
  `<a '"`,
  '<a b=',
  '<a/',
  '<!',
  '<!--',
  '<!-- -->',
  '<![CDATA[',
  '<c ',
  '<is>',
]
const OTHERS = [
  'a',
  '1',
  ' ',
  '\n',
  '"',
  '"\n',
  '&',
  '&#',
  '<script ',
  '</',
  '<table><tr><td>',
  'content-type:\n',
  '=',
  '\\lc1',
  '\\a\\lc',
]
const [SHORTEST, LONGEST] = [100, 100_000]

/** In milliseconds. The quickest of a few runs: others keep the machine busy. */
function timeOf(read: (text: string) => unknown, text: string): number {
  const times = [1, 2, 3].map(() => {
    const start = performance.now()
    read(text)
    return performance.now() - start
  })
  return Math.min(...times)
}

/** The browser knows the signs that are called by names. */
const readPage = (text: string): string[] => finish(readLines(new TextEncoder().encode(text.replaceAll('&', ''))))

test.each<[string, (text: string) => unknown]>([
  ['XML', readXml],
  ['an element', (text) => readXml(`<a ${text}>`)],
  ['a web page', withFirstScripts],
  ['a web page in a text document', readPage],
  ['a web archive', (text) => readPage(`Content-Type: text/html\n\n${text}`)],
  ['the looks of cells', (text) => readCellLooks(text, 5000)],
  ['texts in cells', (text) => takeInlineTexts(undefined, text)],
  ['a list', (text) => readCsv(text, 5000)],
  ['a format', writesDays],
  ['an equation', (text) => readEquation(`\\b${text}`)],
])('the time for %s grows with its length alone', (_what, read) => {
  for (const word of [...BEGINNINGS, ...OTHERS]) {
    const times: number[] = []
    for (let length = SHORTEST; length <= LONGEST; length *= 2) {
      const time = timeOf(read, word.repeat(length / word.length))
      // for four times the length: what grew by the square would take 16 times as long
      const most = Math.max(50, 10 * (times.at(-2) ?? 0))
      expect(time, `${length} letters of ${JSON.stringify(word)}`).toBeLessThan(most)
      times.push(time)
    }
  }
})
