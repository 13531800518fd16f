/*
 * Fixes how values are merged into a query and how a cookie is found, on strings passed in instead
 * of the page's real address and cookies.
 */
import { expect, test } from 'vitest'
import { mergeQuery, readSsoCookie } from './addresses'

const none = { token: '', ssoSessionId: '' }
test.each([
  ['drops what is emptied', none, 'file:///a.html?token=x&b=1#/desk?c=2', 'file:///a.html?b=1#/desk?c=2'],
  ['leaves an address without a query', none, 'file:///a.html#/desk', 'file:///a.html#/desk'],
  ['keeps a value with "="', none, 'http://a.test/?jump=YQ==&empty=', 'http://a.test/?jump=YQ=='],
  ['adds to the end', { url: 'YQ==' }, 'http://a.test/b?c=1', 'http://a.test/b?c=1&url=YQ=='],
])('%s', (_why, values, address, expected) => expect(mergeQuery(values, address)).toBe(expected))

test('a cookie is found by its exact name', () => {
  // `my_account_id` and the value `account_id=4` are decoys that a plain text search would hit;
  // the value `2=3` must keep its own `=`.
  const cookies = 'my_account_id=1; account_id=2=3; x=account_id=4'
  expect([readSsoCookie('account_id', cookies), readSsoCookie('id', cookies)]).toEqual(['2=3', undefined])
})
