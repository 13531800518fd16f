/*
 * Checks how single lines of code are cut into coloured pieces; the expected text lists each piece
 * that isn't plain as kind:text.
 */
import { expect, test } from 'vitest'
import { highlightCodeLine } from './highlightCodeLine'

test.each([
  ['def add(a): # "sum"', 'python', 'keyword:def function:add string:"sum"'],
  ['  # a comment "text"', 'python', 'comment:# a comment "text"'],
  ['/* one */ return 1.5e3', 'java', 'comment:/* one */ keyword:return number:1.5e3'],
  [String.raw`const text = 'it\'s' + /a\/b/gi`, 'javascript', String.raw`keyword:const string:'it\'s' string:/a\/b/gi`],
  ['constructor of String', 'toString', 'keyword:of number:String'],
  ['', '', ''],
])('%s', (line, language, expected) => {
  const parts = highlightCodeLine(line, language)
  // Nothing of the line may get lost or change, whatever its colours.
  expect(parts.map(({ text }) => text).join('')).toBe(line)
  const coloured = parts.filter(({ kind }) => kind !== 'text')
  expect(coloured.map(({ kind, text }) => `${kind}:${text}`).join(' ')).toBe(expected)
})
