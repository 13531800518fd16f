/*
 * Checks with tables of addresses how a route is read from a hash and which addresses count as the
 * desk, as an own page or as replaceable by the local desk. The rows for own pages are built on
 * `own`, the renderer's address, and the others show that an equal hash or path elsewhere doesn't
 * count.
 */
import { describe, expect, test, vi } from 'vitest'
import { extractHashFromUrl, rendererUrlArguments } from '../pages'
import { isDeskAddress, isInternalPageUrl, localDeskQuery } from './routes'

// Hoisted above the imports, because `routes` reads `configuration.pages` while it is being
// loaded; a plain assignment here would run after that.
vi.hoisted(() => (process.env.ONDREL_ENVIRONMENT = 'production'))
vi.mock('electron', () => ({ app: { isPackaged: false } }))

/**
 * The lazy match cuts only up to the first "=", so any later one in the address would stay.
 */
const own = rendererUrlArguments()[0]!.replace(/^.*?=/, '')

// Just one slash after the "#" is dropped, hence "#//desk" gives "/desk", which is not the desk's
// route.
test.each([
  [`${own}#/desk?x=1`, 'desk'],
  [`${own}#desk`, 'desk'],
  [`${own}#/desk/read`, 'desk/read'],
  [`${own}#//desk`, '/desk'],
  [`${own}#`, ''],
  [`${own}#/?x=1`, ''],
  [own, ''],
])('route of %s', (address, route) => expect(extractHashFromUrl(address)).toBe(route))

test.each([
  ['own page', `${own}?chatId=1#/desk`, true],
  ['a page below the desk', `${own}#/desk/read`, false],
  ['a site with the same hash', 'https://site.test/#/desk', false],
  ['another file with the same hash', 'file:///tmp/index.html#/desk', false],
])('the desk: %s', (_why, address, expected) => expect(isDeskAddress(address)).toBe(expected))

test.each([
  ['', true],
  [`${own}#/settings`, true],
  ['http://localhost:1/#/unknown', false],
  ['https://site.test/', false],
  ['https://www.ondrel.example/help', true],
  ['mailto:somebody@site.test', true],
])('own page for the history: %s', (address, expected) => expect(isInternalPageUrl(address)).toBe(expected))

// Null means that the address stays as it is. A replaceable address without a query would give an
// empty string instead, so the two must not be confused.
describe('the local desk takes the place of', () => {
  const service = 'https://www.ondrel.example'
  test.each([
    ['the remote desk, with its query', `${service}/desk?chatId=5#top`, 'chatId=5'],
    ['no reading page of another site', 'https://site.test/desk/read?id=5', null],
    ['not the download page', `${service}/desktop-app-download`, null],
    ['not the reader of documents', `${service}/deskPdf-reader?id=5`, null],
    ['not itself', `${own}#/desk/read`, null],
    ['no site that is given the address', `https://share.test/?url=${service}/desk`, null],
    ['no other site', 'https://site.test/', null],
  ])('%s', (_why, address, query) => expect(localDeskQuery(address)).toBe(query))
})
