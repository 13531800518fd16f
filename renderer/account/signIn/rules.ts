/** A mainland mobile number. */
export const isMobile = (text: string): boolean => /^1[3456789]\d{9}$/.test(text)

/** What was typed or pasted, without the gaps that people put into a number. */
export const phoneNumber = (typed: string): string => typed.replace(/[\s-]/g, '').slice(0, 11)

const isEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)

export const CODE_LENGTH = 6
export const codeDigits = (typed: string): string => typed.replace(/\D/g, '').slice(0, CODE_LENGTH)

/** What is wrong with an account and its password, if anything. */
export function credentialFault(account: string, password: string): string | undefined {
  if (!account || !password) return '请输入账号和密码'
  if (!isMobile(account) && !isEmail(account)) return '请输入正确的手机号或邮箱'
  return password.length < 6 || password.length > 20 ? '请输入6-20位密码' : undefined
}
