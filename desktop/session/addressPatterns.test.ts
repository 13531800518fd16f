/*
 * Checks which addresses the patterns fit, and that the patterns made by `leaveOut` pass over one
 * folder but still reach its neighbours.
 */
import { expect, test } from 'vitest'
import { leaveOut, matchesAddress } from './addressPatterns'

// '*.' before a host also fits the bare host but not 'othersite.test', '*://' doesn't include
// files, and an address within a query doesn't count.
test.each([
  ['<all_urls>', 'file:///app/index.html', true],
  ['*://*/*', 'https://site.test:8080/a?b=c', true],
  ['*://*/*', 'file:///app/index.html', false],
  ['https://*.site.test/*', 'https://site.test/a', true],
  ['https://*.site.test/*', 'https://deep.www.site.test/a', true],
  ['https://*.site.test/*', 'https://othersite.test/a', false],
  ['https://*.site.test/*', 'http://www.site.test/a', false],
  ['http://127.0.0.1:8700/api/*', 'http://127.0.0.1:8700/api/user', true],
  ['http://127.0.0.1:8700/api/*', 'http://127.0.0.1:8701/api/user', false],
  ['https://site.test/*', 'https://evil.test/?https://site.test/', false],
])('%s and %s: %s', (pattern, address, expected) => expect(matchesAddress([pattern], address)).toBe(expected))

test.each([
  ['http://127.0.0.1:87/store/a', false],
  ['http://127.0.0.1:87/stories', true],
  ['http://127.0.0.1:8/store/a', true],
  ['http://site.test/?http://127.0.0.1:87/store/a', true],
  ['https://127.0.0.1:87/store/a', true],
])('with one folder left out, %s is seen: %s', (address, expected) => {
  const patterns = leaveOut(['http://*/*', 'https://*/*'], 'http://127.0.0.1:87/store/*')
  const fits = (pattern: string): boolean =>
    address.startsWith(pattern.replace(/(\*\/)?\*$/, '').replaceAll(/\\(.)/g, '$1'))
  expect(patterns.some(fits)).toBe(expected)
})
