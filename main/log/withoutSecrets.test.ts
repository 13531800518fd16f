import { expect, test } from 'vitest'
import { withoutSecrets } from './withoutSecrets'

test.each([
  ["loading 'https://site.test/back?code=1&b=2#c', twice", "loading 'https://site.test/back', twice"],
  ['{"url":"https://site.test/#access_token=1","a":"?b"}', '{"url":"https://site.test/","a":"?b"}'],
  ['to wss://me:secret@site.test:80/a?', 'to wss://site.test:80/a'],
  ['file:///app/index.html?chatId=1#/desk?a=b', 'file:///app/index.html#/desk'],
  ['Who? #1', 'Who? #1'],
])('%s', (line, expected) => expect(withoutSecrets(line)).toBe(expected))

test('what a long text loses at its end shows no password', () =>
  expect(withoutSecrets(`${'.'.repeat(9_985)} https://me:secret@site.test/`).slice(-10)).toBe('. https://'))
