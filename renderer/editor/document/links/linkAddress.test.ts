import { expect, test } from 'vitest'
import { isValidLinkUrl } from './linkAddress'

test.each([
  ['example.com', true],
  ['https://www.example.com/a_b/c d.html', true],
  ['192.168.0.1:8080/a?b', true],
  ['localhost:3000', true],
  ['example.com:8080', false],
  ['example.com/?a=1', false],
  ['javascript:alert(1)', false],
  ['没有网址', false],
  [`example.com/${'a/'.repeat(50_000)}!`, false],
  [' ', false],
])('%.40s', (text, expected) => expect(isValidLinkUrl(text)).toBe(expected))
