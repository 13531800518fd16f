/*
 * Checks that code of several lines is coloured as a whole, so that a comment goes on over a line
 * break, and comes out as one list of parts for each line.
 */
import { expect, test } from 'vitest'
import { highlightCodeLines } from './highlightCodeLines'

test.each([
  ['def add(a): # "sum"', 'python', 'keyword:def function:add comment:# "sum"'],
  ['/* one\n\ntwo */ return 1.5e3', 'java', 'comment:/* one comment:two */ keyword:return number:1.5e3'],
  [String.raw`const text = 'it\'s' + /a\/b/gi`, 'javascript', String.raw`keyword:const string:'it\'s' string:/a\/b/gi`],
  ['constructor of String', 'toString', ''],
  ['', '', ''],
])('%j', (code, language, expected) => {
  const lines = highlightCodeLines(code, language)
  // An empty line must remain as an empty list, or the lines below would move up.
  expect(lines.map((parts) => parts.map(({ text }) => text).join(''))).toEqual(code.split('\n'))
  const coloured = lines.flat().filter(({ kind }) => kind !== 'text')
  expect(coloured.map(({ kind, text }) => `${kind}:${text}`).join(' ')).toBe(expected)
})
