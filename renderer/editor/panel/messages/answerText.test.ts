/*
 * Pins how the raw text of an answer becomes Markdown and how it is cut into tagged parts. Most
 * cases are pairs of input and result; the last test guards against patterns whose time explodes
 * on long input.
 */
import { expect, test } from 'vitest'
import { splitTagged, toMarkdown } from './answerText'

// Each row holds a name, the input and the result. Marks need a number, a name and three more
// numbers: "^1^A^2^3^4" has them, while "^1^A^2" is left as written.
test.each([
  ['line ends written out', 'a\\nb', 'a\nb'],
  ['behind a backslash', 'a\\\\nb', 'a\\\nb'],
  ['a whole fence written out', '```js\\nlet a\\n```', '```js\nlet a\n```'],
  ['a path in code, a formula', '`C:\\new` $\\nu$ a\\nb', '`C:\\new` $\\nu$ a\nb'],
  ['in a text with lines they mean themselves', 'C:\\new\n$\\nu$', 'C:\\new\n$\\nu$'],
  ['an asterisk between paragraphs', 'a\n\n*\nb', 'a\nb'],
  ['an asterisk before a list', 'a\n*\n\n- b', 'a\n- b'],
  ['an asterisk before bold words', 'a\n\n*\n\n**b**', 'a\n**b**'],
  ['an asterisk in code', '```css\n/*\n*\n*/\n```', '```css\n/*\n*\n*/\n```'],
  ['a numbered superscript', 'a<sup data-number="3">x</sup>', 'a[^3^]'],
  ['five pieces', '<sup>^1^A^2^3^4</sup>', '**A**[^1^][^2^][^3^][^4^]'],
  ['three pieces', '<sup>^1^A^2</sup>', '<sup>^1^A^2</sup>'],
  ['full-width brackets', '见［^1^A^2^3［^4］', '见**A**[^1^][^2^][^3^][^4^]'],
  ['a superscript in code', '`<sup data-number="3">x</sup>`', '`<sup data-number="3">x</sup>`'],
])('%s', (_what, text, expected) => expect(toMarkdown(text)).toBe(expected))

// With the default of a complete answer the same input would lose its last line and give "a".
test('an asterisk at the end may still become a list', () => expect(toMarkdown('a\n*', false)).toBe('a\n*'))

// A <details> in the text makes <summary> plain HTML instead of a part. Parts of white space alone
// are dropped, so an opening <article> has no empty part before it.
test.each([
  ['none', 'a < b', [{ text: 'a < b' }]],
  ['closed ones', '前<title>题</title>后', [{ text: '前' }, { tag: 'title', text: '题' }, { text: '后' }]],
  ['one that is open', '<article>一\n\n二', [{ tag: 'article', text: '一\n\n二' }]],
  ['one in code', '`<title>` <title>题</title>', [{ text: '`<title>` ' }, { tag: 'title', text: '题' }]],
  ['HTML', '<details><summary>a</summary></details>', [{ text: '<details><summary>a</summary></details>' }]],
])('tags around the parts of an article: %s', (_what, text, parts) => expect(splitTagged(text)).toEqual(parts))

test('hostile texts take no time', () => {
  const start = performance.now()
  // The ending with an asterisk and "<sup" gets past the quick checks that would skip the costly
  // steps. The empty ending is needed too, since escapes are unfolded only where there is no real
  // line end.
  for (const piece of ['`', '\\(', '\\[', '$', '\n', '\n*\n', '［^', '<sup>', '<title>', '~~~\n', '\\n`'])
    for (const ending of ['', '\n*\n<sup']) splitTagged(toMarkdown(piece.repeat(20_000) + ending))
  expect(performance.now() - start).toBeLessThan(3_000)
})
