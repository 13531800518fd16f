/*
 * Checks that addresses are matched by their parsed host, not by their text.
 */
import { expect, test } from 'vitest'
import { isOnHost } from './hosts'

test.each([
  ['the host itself', 'https://www.site.test/a', true],
  ['a subdomain, in capitals', 'https://A.WWW.site.test/', true],
  ['a look-alike that only ends so', 'https://evilwww.site.test/', false],
  ['the host as a user name', 'https://www.site.test@evil.test/', false],
  ['an entry with a port, right port', 'http://127.0.0.1:81/', true],
  ['an entry with a port, other port', 'http://127.0.0.1:82/', false],
  ['no address', 'www.site.test', false],
])('%s', (_why, address, expected) => expect(isOnHost(address, ['www.site.test', '127.0.0.1:81'])).toBe(expected))
