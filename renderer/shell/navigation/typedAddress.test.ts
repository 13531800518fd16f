import { expect, test } from 'vitest'
import { isTypedAddress } from './typedAddress'

test.each([
  ['example.com', true],
  ['docs.example.com', true],
  ['www.1688.com', true],
  ['www.hongda-pifa.com.cn', true],
  ['192.168.1.1:8080', true],
  ['999.999.999.999', true],
  ['https://example.com/a?b=c#d', true],
  ['http://localhost:3000', true],
  ['a.com', false],
  ['example.c2', false],
  ['example.com/path', false],
  ['localhost:3000', false],
  ['-example.com', false],
  ['www.-example.com', false],
  ['12.5-13.5', false],
  ['HTTPS://example.com', false],
  ['https://', false],
  ['https://example.com/report 帮我总结一下', false],
  ['https://example.com/wiki/上海', true],
  ['https://example.com/report这篇文章讲了什么', false],
  ['https://example.com/2026/，讲了什么', false],
  ['https://example.com/wiki/上海？', false],
  ['javascript:alert(1)', false],
  ['hello world', false],
])('%s', (text, expected) => expect(isTypedAddress(text)).toBe(expected))
