import { expect, test } from 'vitest'
import { isValidLinkUrl } from './linkAddress'

test.each([
  ['example.com', true],
  ['https://www.example.com/a_b/c d.html', true],
  ['192.168.0.1:8080/a?b', true],
  ['localhost:3000', true],
  ['example.com:8080', true],
  ['https://example.com/search?q=1', true],
  ['https://example.com/a#b', true],
  ['https://zh.example.org/wiki/夜市', true],
  ['example.photography', true],
  ['例子.中国', true],
  ['http://[::1]:8080/', true],
  ['https://name:word@example.com', true],
  ['name@example.com', false],
  ['ftp://example.com', false],
  ['3.14', false],
  ['https://example', false],
  ['two words.com', false],
  ['javascript:alert(1)', false],
  ['没有网址', false],
  [`${'a.'.repeat(50_000)}!`, false],
  [' ', false],
])('%.40s', (text, expected) => expect(isValidLinkUrl(text)).toBe(expected))
