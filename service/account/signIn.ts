/*
 * Signs a user in by SMS code, by password or by a QR code, each ending in `openSession`. A
 * captcha challenge has to be fetched before an SMS code is requested or a password is tried. The
 * QR way keeps the time each code was shown in memory and confirms it by waiting, without a real
 * scan.
 */
import { signIn } from '../../shared/service/account'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { isAccountName, isMobile, openSession } from './accounts'
import { checkCaptcha, newChallenge } from './captcha'
import { drawQrCode } from './qrCode'

/** The same for everyone, told in the README. */
export const SMS_CODE = '123456'
const PASSWORD = 'ondrel123'
const SCANNING_USER = '13800138000'
const SCAN_MS = 5_000

/** When each shown QR code was made, by its key. */
const qrCodes = new Map<string, number>()
let qrCodesShown = 0

export const signInRoutes = [
  answers(signIn.captcha, () => ({
    gt: 'local-service',
    challenge: newChallenge(),
    success: true,
    new_captcha: true,
  })),
  answers(signIn.sendSmsCode, (call) => {
    // Checked first, so the challenge is spent even if the number is then refused; another attempt
    // needs a new one.
    checkCaptcha(call)
    if (!isMobile(call.text('mobile'))) throw new Refusal('手机号格式不正确')
  }),
  answers(signIn.smsCode, (call) => {
    if (!isMobile(call.text('mobile'))) throw new Refusal('手机号格式不正确')
    if (call.text('verifyCode') !== SMS_CODE) throw new Refusal('验证码错误')
    return openSession(call.text('mobile'))
  }),
  answers(signIn.password, (call) => {
    checkCaptcha(call)
    const name = call.text('accountName')
    if (!isAccountName(name) || call.text('accountPwd') !== PASSWORD) throw new Refusal('账号或密码错误')
    return openSession(name)
  }),
  answers(signIn.qrCode, (call) => {
    // The counter keeps keys apart when a client sends the same `fd` twice: `x` becomes `x-1`,
    // then `x-2`.
    const fd = `${call.text('fd')}-${++qrCodesShown}`
    qrCodes.set(fd, Date.now())
    return { img: drawQrCode(`${call.origin}/mobile/scan?fd=${encodeURIComponent(fd)}`), fd }
  }),
  answers(signIn.qrConfirmation, (call) => {
    const shownAt = qrCodes.get(call.text('fd'))
    if (!shownAt) throw new Refusal('二维码已失效')
    // Asked too early, it refuses but keeps the key, so the client can ask again until five
    // seconds have passed.
    if (Date.now() - shownAt < SCAN_MS) throw new Refusal('等待扫码确认')
    // A code signs in once; asking again with its key is refused as expired.
    qrCodes.delete(call.text('fd'))
    return openSession(SCANNING_USER)
  }),
]
