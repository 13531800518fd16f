/*
 * Checks the two decisions that guard the bridge: whether an address counts as the application's
 * own page, and whether a page may use a channel. The second takes the first's outcome as a plain
 * flag, so the tests cover them separately.
 */
import { expect, test, vi } from 'vitest'
import { mayUse } from './access'
import { isInternalPageLocation } from './pageLocation'

const own = { pageProgramUrl: 'file:///app/index.html', webHosts: ['www.site.test'] }

test.each([
  ['the page program', 'file:///app/index.html?a#/desk', true],
  ['another file', 'file:///tmp/index.html', false],
  ['a web host, in capitals', 'https://WWW.site.test/a', true],
  ['a web host in the clear', 'http://www.site.test/a', false],
  ['a host below a web host', 'https://a.www.site.test/', false],
  ['the system scheme', 'ondrel://ondrel-chat', true],
  ['an empty frame', 'about:blank', false],
])('own page: %s', (_why, address, expected) => expect(isInternalPageLocation(address, own)).toBe(expected))

test('without the page program no file is own', () =>
  expect(isInternalPageLocation('file:///app/index.html', { ...own, pageProgramUrl: undefined })).toBe(false))

// The number is how many console errors a refusal writes, and 0 means allowed. Each kind has its
// own list, so "tab:own-id" passes as invoke but not as send. A sensitive channel complains twice.
test.each<['send' | 'invoke', string, number]>([
  ['send', 'telemetry:relay', 0],
  ['send', 'tab:own-id', 1],
  ['invoke', 'tab:own-id', 0],
  ['invoke', 'side-panel:toggle', 0],
  ['invoke', 'store:get', 1],
  ['send', 'update:download', 2],
])('an outside site may %s %s with %i complaints', (kind, name, complaints) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(mayUse(kind, name, 'https://site.test/', false)).toBe(complaints === 0)
  expect(log).toHaveBeenCalledTimes(complaints)
  // An own page passes whatever the channel, even a sensitive one.
  expect(mayUse(kind, name, 'file:///app/index.html', true)).toBe(true)
  log.mockRestore()
})
