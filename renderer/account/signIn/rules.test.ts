/*
 * Pins down the pure input checks of the sign-in form through tables of inputs and expected
 * results, without rendering anything.
 */
import { expect, test } from 'vitest'
import { codeDigits, credentialFault, isMobile, phoneNumber } from './rules'

test.each([
  ['13800138000', true],
  ['12800138000', false],
  ['1380013800', false],
  ['+8613800138000', false],
])('mobile number %s: %s', (text, expected) => expect(isMobile(text)).toBe(expected))

// Passwords of 20 and 21 characters sit on either side of the upper limit; the empty password
// shows that the missing-field message wins over the length message.
test.each([
  ['13800138000', '123456', undefined],
  ['a@b.test', 'x'.repeat(20), undefined],
  ['a@b', '123456', '请输入正确的手机号或邮箱'],
  ['a b@c.test', '123456', '请输入正确的手机号或邮箱'],
  ['a@b.test', '12345', '请输入6-20位密码'],
  ['a@b.test', 'x'.repeat(21), '请输入6-20位密码'],
  ['a@b.test', '', '请输入账号和密码'],
])('account %s with password %s: %s', (account, password, fault) =>
  expect(credentialFault(account, password)).toBe(fault),
)

test('only digits enter a code, six at most', () => expect(codeDigits('12a 34-5678')).toBe('123456'))

test('a pasted number may have gaps', () => expect(phoneNumber('138 0013-8000 ')).toBe('13800138000'))
