import { accountEnd, type EncodedCaptchaResult } from '../../../shared/service/account'
import { call } from '../../shell/api/call'

/** Whether the account owns agent interfaces that others may still call. */
export const check = () => call(accountEnd.check, { mustAnswer: true })

/** Sends a code to the account's own phone. */
export const sendVerifyCode = (body: EncodedCaptchaResult) => call(accountEnd.sendSmsCode, { body, mustAnswer: true })

/** Deletes the account that is signed in. */
export const submitDelete = (verifyCode: string) => call(accountEnd.submit, { query: { verifyCode }, mustAnswer: true })

/** Reopens the deleted account that is signed in. */
export const recover = () => call(accountEnd.recover, { mustAnswer: true })
