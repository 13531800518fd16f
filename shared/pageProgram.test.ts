/*
 * Checks which addresses count as the program's own pages.
 */
import { expect, test } from 'vitest'
import { isInternalPage } from './pageProgram'

// The match is anchored at the start, so localhost inside a query doesn't count.
test.each([
  ['', true],
  ['file:///app/index.html#/desk', true],
  ['http://localhost:5173/', true],
  ['https://site.test/#/settings', false],
  ['https://site.test/?from=localhost', false],
])('no assistant beside %j: %j', (address, expected) => expect(isInternalPage(address)).toBe(expected))
