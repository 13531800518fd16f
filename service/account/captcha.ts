import { randomBytes } from 'node:crypto'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'

const open = new Set<string>()

export function newChallenge(): string {
  const challenge = randomBytes(16).toString('hex')
  open.add(challenge)
  return challenge
}

/** Accepts a solved captcha once. The widget answers each challenge with the same text and the ending "|solved". */
export function checkCaptcha(call: Call) {
  const challenge = call.text('geetest_challenge')
  const code = Buffer.from(call.text('geetest_seccode'), 'base64').toString()
  const solved = call.text('geetest_validate') === `${challenge}|solved` && code === `${challenge}|code`
  if (!solved || !open.delete(challenge)) throw new Refusal('人机验证未通过，请重试')
}
