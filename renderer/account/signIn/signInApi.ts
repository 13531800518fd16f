import { signIn, type LoginSession } from '../../../shared/service/account'
import type { BodyOf } from '../../../shared/service/endpoint'
import { call } from '../../shell/api/call'

export const getCaptcha = () => call(signIn.captcha)

export const getVerifyCode = (body: BodyOf<typeof signIn.sendSmsCode>) => call(signIn.sendSmsCode, { body })

export const phoneLogin = (body: BodyOf<typeof signIn.smsCode>) => call(signIn.smsCode, { body })

export const passwordlogin = (body: BodyOf<typeof signIn.password>) => call(signIn.password, { body })

/** @param fd the device's key */
export const getLoginQrcode = (fd: string) => call(signIn.qrCode, { query: { fd } })

/**
 * Rejects until the phone app has confirmed the code.
 * @param fd the key that came with the code
 */
export const getAppSacnCode = (fd: string): Promise<LoginSession | undefined> =>
  call(signIn.qrConfirmation, { query: { fd } })
