/*
 * Checks what headOf shows of a question at first.
 */
import { expect, test } from 'vitest'
import { headOf } from './FoldedText'

// The last row's slice at 500 splits the first emoji; its lone half is dropped, leaving 499
// characters.
test.each([
  ['a usual question', '写一份报告', undefined],
  ['a long one', '字'.repeat(200_000), `${'字'.repeat(500)}…`],
  ['many lines', 'a\n'.repeat(31), `${'a\n'.repeat(14)}a…`],
  ['a cut within a character', `${'字'.repeat(499)}${'😀'.repeat(1000)}`, `${'字'.repeat(499)}…`],
])('%s', (_what, text, head) => expect(headOf(text)).toBe(head))
