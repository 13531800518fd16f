/*
 * Checks that the tag finder gives the same parts for a text whether it comes whole, character by
 * character or cut in two at any inner place. A table of texts with their expected readings covers
 * tags, tags that break off, comparisons and code. The last test looks at what single calls return
 * while a tag is still undecided.
 */
import { expect, test } from 'vitest'
import { TaggedText } from './TaggedText'

/** The parts in one line: tags in brackets, neighbouring texts joined. */
function read(pieces: string[]): string {
  const tagged = new TaggedText()
  // The closing call releases what was held back: without it 'r<s' at the end would lose its '<s',
  // which might still become '<start>'.
  const parts = [...pieces.flatMap((piece) => tagged.add(piece)), ...tagged.add('', true)]
  return parts
    .map((part) => ('text' in part ? part.text : 'opens' in part ? `[${part.opens}]` : `[/${part.closes}]`))
    .join('')
}

test.each([
  ['tags in any case', '<Title>题目</TITLE>正文', '[title]题目[/title]正文'],
  ['other tags', '<b>粗</b> 1 < 2 <', '<b>粗</b> 1 < 2 <'],
  ['a closing tag that was broken off', '<abstract>摘要</abst', '[abstract]摘要'],
  ['an opening one', '题目<artic', '题目'],
  ['comparisons at the end', 'r < s，a<b，r<s', 'r < s，a<b，r<s'],
  ['inline code', '写成 `<title>` 和 ``a ` <article>`` 吧<start>', '写成 `<title>` 和 ``a ` <article>`` 吧[start]'],
  ['a lone backquote', '一个 ` 号 <title>\n`', '一个 ` 号 [title]\n`'],
  ['fenced code', '```html\n<article>\n``\n```\n<article>', '```html\n<article>\n``\n```\n[article]'],
  ['a fence with other marks in it', '~~~\n```\n<title>\n~~~\n<title>', '~~~\n```\n<title>\n~~~\n[title]'],
  ['code directly behind a tag', '<article>```\n</article>\n```</article>', '[article]```\n</article>\n```</article>'],
])('%s: the same however it is cut', (_why, text, expected) => {
  expect(read([text])).toBe(expected)
  expect(read(text.split(''))).toBe(expected)
  for (let at = 1; at < text.length; at++) expect(read([text.slice(0, at), text.slice(at)])).toBe(expected)
})

test('only what may become a tag is held back', () => {
  const tagged = new TaggedText()
  expect(tagged.add('正文<')).toEqual([{ text: '正文' }])
  expect(tagged.add('/arti')).toEqual([])
  // The 's' rules out '</article>', so the held characters come out together with the new ones as
  // one text.
  expect(tagged.add('san>')).toEqual([{ text: '</artisan>' }])
})
