import { expect, test } from 'vitest'
import { namesPage } from './readsPages'

test.each([
  ['分析这个网页的主要内容：https://site.test/a', '', true],
  ['HTTP://site.test 说了什么？', '', true],
  ['生成脑图', '', true],
  ['为什么？', 'web-summary', true],
  ['怎么生成脑图？', '', false],
])('%s (%s) gives the assistant a web page: %s', (message, resFunctionType, expected) =>
  expect(namesPage({ message, resFunctionType })).toBe(expected),
)
