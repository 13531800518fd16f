/*
 * Checks that an answer looks the same whether its text arrives at once or in growing prefixes.
 * Random texts are joined from PIECES, cut at random places and drawn both ways through
 * AnswerDrawing, and the resulting elements are compared. A second test draws unfinished special
 * code blocks and expects no visible text, and a video address only once its line is whole.
 */
import { expect, test } from 'vitest'
import { AnswerDrawing } from './AnswerDrawing'

/** What has a meaning of its own, or gets one from what stands beside it or comes later. */
const PIECES = [
  ...String.raw`text 中文 ： “ مرحبا * ** ~~ _ ${'`'} ${'``'} [x] [a] [b][a] [a]: [^1^] [x](https://x.test) ![a](https://a.test/p.png)
    " ( ) | $ $$ \[ \] \( \) x^2 \frac{a}{b} \* \ &amp; --- === - = < > <b> </b> <br> <p> <div> </div> <details> </details>
    <pre> </pre> <table> </table> <td> <!-- --> </a>`.split(/\s+/),
  ...' ·  ·    ·\t·\n·\n·\n·\n\n·\n\n·\r·\r\n·\0'.split('·'),
  ...'# ·> ·- ·1. ·2) ·```\n·```js\n·~~~\n·a | b\n--|--\n·|x|\n|-|\n'.split('·'),
  ...'[a]: https://a.test/x·[b]: <https://b.test> "t"·[a]:\n·[x]: C\n·[b]·[//]: # (x)\n'.split('·'),
  ...'3. ·1978. ·>5·+ 35\n·128\n·| $|x|$ | 3 |\n·|--|--|\n·2**10·2*3·____·__init__·$5·\\d·=·<p>·<ul> '.split('·'),
  '```metadata\n{"pluginInvoked":true,"pluginMetadataList":[{"pluginId":"plugin-xyz-2018ba0c"}]}\n```\n',
]

/** The same numbers from 0 to 1 at every run. */
function numbers(seed: number): () => number {
  // The seed must not be 0, or every number would be 0. Seed 7919 gives 382258049 / 2147483647,
  // about 0.178. The products stay small enough for exact integers, and results stay below 1, so
  // upTo(n) never answers n.
  let state = seed
  return () => (state = (state * 48271) % 2147483647) / 2147483647
}

function draw(texts: readonly string[]): HTMLElement {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, {})
  for (const [index, text] of texts.entries()) {
    // Only the last text is passed as complete; those before it count as still growing.
    drawing.set(text, index === texts.length - 1)
    drawing.work(() => false)
  }
  box.normalize() // text that grew may stand in several nodes
  return box
}

// VITE_TEXTS=50000 npx vitest run drawing/streaming
test.each([
  { count: Number(import.meta.env.VITE_TEXTS ?? 1200), pieces: 25 },
  { count: Number(import.meta.env.VITE_TEXTS ?? 1200) / 100, pieces: 3000 }, // read in several steps
])(
  '$count texts of up to $pieces pieces look the same however they arrive',
  ({ count, pieces }) => {
    for (let seed = 1; seed <= count; seed++) {
      const random = numbers(seed * 7919)
      const upTo = (most: number): number => Math.floor(random() * most)
      const text = Array.from({ length: 3 + upTo(pieces) }, () => PIECES[upTo(PIECES.length)]).join('')
      // Sorted cuts make every text a prefix of the next, as in a stream. A cut may be 0 or occur
      // twice, so empty and unchanged texts are tried too.
      const cuts = Array.from({ length: 1 + upTo(6) }, () => upTo(text.length)).toSorted((one, other) => one - other)
      const streamed = draw([...cuts.map((cut) => text.slice(0, cut)), text])
      const opened = draw([text])
      if (streamed.isEqualNode(opened)) continue
      // The message holds the text and its cuts, enough to repeat a failure by hand.
      expect(streamed.innerHTML, `${JSON.stringify(text)} cut at ${cuts.join()}`).toBe(opened.innerHTML)
    }
  },
  600_000,
)

test.each([
  ['```hidream_video\nhttps://films.te', ''],
  ['```hidream_video\nhttps://films.test/a.webm\n``', 'https://films.test/a.webm'],
  ['```multi_image_url\n{"url":"https://pictures.te', ''],
  ['```metadata\n{"pluginInvoked":true,"plug', ''],
])('of %j, which still grows, only a whole address is shown', (text, address) => {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, {})
  // The text stays incomplete, though nothing follows.
  drawing.set(text, false)
  drawing.work(() => false)
  expect(box.textContent?.trim()).toBe('')
  expect(box.querySelector('video')?.getAttribute('src') ?? '').toBe(address)
})
