/*
 * Answers the requests about a signed-in account, the ending and recovery of an account, appeals
 * against a suspension, and product notices. Each group is a list of routes that pair a shared
 * endpoint with its handler; a handler returns the data or throws a `Refusal`. Handlers change the
 * account record in place, so a `state` or `appeal` set here is what later requests meet.
 */
import { account, accountEnd, appeal, APPEAL_CODE, PERMISSIONS, product } from '../../shared/service/account'
import { updateNotice } from '../downloads/routes'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { suspendedAccount } from './accounts'
import { checkCaptcha } from './captcha'
import { avatarOf } from './pictures'
import { SMS_CODE } from './signIn'

const GRANTED = new Set<string>(['ai_read_bot', 'deep_report', 'ondrel_memory_gray'])

export const accountRoutes = [
  answers(account.signInState, ({ identity }) =>
    identity ? { status: 2, mobile: Buffer.from(identity.name).toString('base64') } : { status: 0 },
  ),
  answers(account.userInfo, (call) => {
    const { id, name, agreed, profile } = call.requireAccount()
    const avatar = avatarOf(call)
    return {
      userAgreement: agreed ? 1 : 0,
      userInfo: { uid: id, account: name, nickname: profile.nickname },
      avatar,
      userProfile: { account: name, avatar, nickname: profile.nickname ?? '' },
    }
  }),
  answers(account.acceptAgreement, (call) => {
    call.requireAccount().agreed = true
  }),
  answers(account.permissions, (call) => {
    call.requireAccount()
    // Only names that are both known and asked for get an answer; an unknown name is left out, not
    // answered with false.
    const granted = PERMISSIONS.filter((name) => call.all('permissions').includes(name))
    // `accountType` is a number among booleans: asking for it and `deep_report` gives `{
    // accountType: 1, deep_report: true }`.
    return Object.fromEntries(granted.map((name) => [name, name === 'accountType' ? 1 : GRANTED.has(name)]))
  }),
  answers(account.watermark, (call) => ({ watermark: `Ondrel ${call.requireAccount().name.slice(-4)}` })),
  answers(account.memorySwitches, (call) => call.requireAccount().memory),
  answers(account.memorySuggestions, () => []),
  answers(account.taskMemoryConfig, () => ({ tasks: [] })),
]

export const accountEndRoutes = [
  answers(accountEnd.check, (call) => ({ status: call.requireAccount().agentInterfaces })),
  answers(accountEnd.sendSmsCode, (call) => {
    call.requireAccount()
    checkCaptcha(call)
  }),
  answers(accountEnd.submit, (call) => {
    if (call.text('verifyCode') !== SMS_CODE) throw new Refusal('验证码错误')
    call.requireAccount().state = 'deleted'
  }),
  answers(accountEnd.recover, ({ identity }) => {
    // Reads the identity directly, as the account to recover is a deleted one; no identity is
    // refused like an active one.
    if (identity?.state !== 'deleted') throw new Refusal('没有可以重新开通的账号')
    identity.state = 'active'
  }),
  answers(appeal.status, ({ identity }) => {
    // Without an identity the account last refused as suspended is meant; with neither, the code
    // below becomes `notSuspended`.
    const account = identity ?? suspendedAccount()
    const code = account?.state === 'suspended' ? account.appeal : APPEAL_CODE.notSuspended
    // The status travels as the code of a refusal, so this handler throws in every case and
    // returns nothing. Only a failed appeal carries a reason.
    throw new Refusal('', code, code === APPEAL_CODE.appealFailed ? '申诉理由不充分' : undefined)
  }),
  answers(appeal.submit, (call) => {
    const account = call.identity ?? suspendedAccount()
    // A blank reason is refused before `appeal` changes, so the earlier appeal status stays.
    if (!account || !call.text('userFeedback').trim()) throw new Refusal('请填写申诉理由')
    account.appeal = APPEAL_CODE.underAppeal
  }),
]

export const productRoutes = [
  answers(product.updateNotice, updateNotice),
  answers(product.feedback, (call) => {
    call.requireAccount()
  }),
  answers(product.feedbackWithoutAccount, () => {}),
]
