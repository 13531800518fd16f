/*
 * Draws huge Markdown texts in a real page and checks that they appear completely without blocking
 * it. Each entry of the table is drawn by use, once whole and once as four growing prefixes, and
 * its "ж" marks are counted in the page's text. use then scrolls through the box and answers the
 * longest task, which the test compares with the limit.
 */
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import '../../shell/theme/page.css'
import '../../shell/theme/tokens.css'
import { MarkdownAnswer } from '../MarkdownAnswer'

const LENGTH = 200_000
/**
 * repeat drops the fraction of its count: six characters fit 33,333 times, which gives 199,998
 * characters rather than 200,000.
 */
const fill = (part: string): string => part.repeat(LENGTH / part.length)
const fenced = (language: string, part: string): string => `\`\`\`${language}\n${fill(part)}\n\`\`\``
const formula = String.raw`x^2+\frac{a}{b}+`.repeat(200)

/** Each "ж" must be seen in the end. */
const texts: Record<string, string> = {
  'letters of several scripts without a blank': fill('жaمرحباb中'),
  'dollar signs between letters': fill('$中ж'),
  'characters of many marks': `ж${fill('\u0301')}`,
  'lines of one paragraph': fill('ж\n'),
  'code on one line': fenced('js', 'ж=1;'),
  'code on short lines': fenced('', 'ж\n'),
  'pieces of code in a sentence': fill('`ж` '),
  'rows of a table': `|a|b|\n|-|-|\n${fill('|ж|1|\n')}`,
  'columns of a table': `${'|ж'.repeat(30_000)}\n${'|-'.repeat(30_000)}\n`,
  'marks of sources': `${fill('[^1^]')}ж`,
  'small formulas': `${fill('$x$ ')}ж`,
  'large formulas': fill(`$${formula}$ ж\n\n`),
  'roots in roots': fill(`$${String.raw`\sqrt{`.repeat(150)}x${'}'.repeat(150)}$ ж\n\n`),
  'tags without an end': fill('<div>ж'),
  'boxes in boxes': '<span style="display:inline-block">ж'.repeat(5000),
  'comments without an end': fill('<!-- ж '),
  'folded paragraphs': `<details>\n\n${fill('ж\n\n')}</details>`,
  'quotes in quotes': fill(`${'> '.repeat(99)}ж\n\n`),
  'one quote': fill('> ж\n'),
  'lists in lists': `${'1. '.repeat(50_000)}ж`,
  'one item of a list': `- a\n\n${fill('  ж\n\n')}`,
  'bold words': fill('**ж**文'),
  'beginnings of links': fill('ж[a]['),
  'beginnings of pictures': fill('ж!['),
  'links whose targets come later': `${fill('[ж] ')}\n\n[ж]: https://a.test`,
}

/** Milliseconds. Alone, none takes more than 400; a busy machine needs more than twice as long. */
const LONGEST_TASK = 1000

const nextFrame = (): Promise<number> => new Promise(requestAnimationFrame)

/** Draws a text to its end and scrolls through it. Answers the longest task in milliseconds. */
async function use(parts: readonly string[], marks: number): Promise<number> {
  // Stays 0 if no long task is reported, since browsers list only tasks above 50 ms.
  let longest = 0
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) longest = Math.max(longest, duration)
  })
  observer.observe({ type: 'longtask' })
  const box = document.body.appendChild(document.createElement('div'))
  box.style.cssText = 'width: 700px; height: 600px; overflow: auto'
  const root = createRoot(box)
  for (const [index, mdText] of parts.entries()) {
    const isLast = index === parts.length - 1
    root.render(<MarkdownAnswer mdText={mdText} isAnswerComplete={isLast} />)
    for (let frame = 0; frame < 5; frame++) await nextFrame()
  }
  await expect.poll(() => countMarks(box.textContent), { timeout: 30_000, interval: 200 }).toBe(marks)
  for (let step = 0; step < 20; step++) {
    // The steps run from 0/19 to 19/19, so the last one asks for the full height and the browser
    // stops at the lowest position.
    box.scrollTop = (step / 19) * box.scrollHeight
    await nextFrame()
  }
  // One more frame lets entries of the last scroll step arrive before the observer is
  // disconnected.
  await nextFrame()
  observer.disconnect()
  root.unmount()
  box.remove()
  return longest
}

const countMarks = (text: string): number => text.split('ж').length - 1

test.each(Object.entries(texts))(
  '200 KB of %s are drawn to their end and leave the page usable',
  async (_what, text) => {
    const streamed = [0.3, 0.6, 0.9, 1].map((share) => text.slice(0, text.length * share))
    // The line that defines a link target isn't shown, so its "ж" must not be counted.
    const marks = countMarks(text.replace(/\n\[ж\].*/, ''))
    for (const parts of [[text], streamed]) {
      // what else a busy machine does may lengthen a task, but hardly every time
      let longest = Infinity
      // Infinity makes the first round run. The best round counts: after 1300 and 900 ms the loop
      // stops with 900, and only four slow rounds fail.
      for (let round = 0; round < 4 && longest >= LONGEST_TASK; round++) {
        longest = Math.min(longest, await use(parts, marks))
      }
      expect(longest).toBeLessThan(LONGEST_TASK)
    }
  },
  120_000,
)
