import { expect, test, vi } from 'vitest'
import { isPageProgram } from '../shared/pageProgram'
import { hasUrlScheme, isDeskPageUrl, isRendererAddress, rendererUrlArguments, resolveDeepLinkAlias } from './pages'

vi.mock('electron', () => ({ app: { isPackaged: false } }))

const pageProgram = rendererUrlArguments()[0]!.replace(/^.*?=/, '')

test.each([
  ['another hash and a query', `${pageProgram}?a=1#/desk`, true],
  ['the same name in another folder', 'file:///tmp/renderer/index.html', false],
  ['the same path on a site', pageProgram.replace('file://', 'https://site.test'), false],
  ['no address', 'index.html', false],
])('own page: %s', (_why, address, expected) => expect(isRendererAddress(address)).toBe(expected))

test.each([
  ['c:', 'C:', true],
  ['C:', 'C:', true],
  ['c:', 'D:', false],
])('a program started from %s, shown from %s', (started, shown, expected) =>
  expect(isPageProgram(`file:///${shown}/app/index.html#/desk`, `file:///${started}/app/index.html`)).toBe(expected),
)

test.each([
  ['without a slash', `${pageProgram}#desk`, true],
  ['with a query', `${pageProgram}#/desk?id=1`, true],
  ['with more letters', `${pageProgram}#/desktop`, false],
  ['the alias', ' ONDREL://ondrel-chat ', true],
  ['a local server', 'http://127.0.0.1:5173/#/desk', true],
  ['an outside site', 'https://site.test/#/desk', false],
  ['another local file', 'file:///tmp/page.html#/desk', false],
])('desk address: %s', (_why, address, expected) => expect(isDeskPageUrl(address)).toBe(expected))

test('aliases count only as a whole, schemes at the beginning', () => {
  expect(resolveDeepLinkAlias(' ONDREL://Ondrel-Settings ')).toBe('settings')
  expect(resolveDeepLinkAlias('ondrel://ondrel-settings/more')).toBeUndefined()
  expect(hasUrlScheme(' mailto:a@site.test')).toBe(true)
  expect(hasUrlScheme('www.site.test/a:b')).toBe(false)
})
