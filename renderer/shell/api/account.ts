import { decode } from 'js-base64'
import { account, PERMISSIONS, type SignInState, type UserInfoResponse } from '../../../shared/service/account'
import { call } from './call'
import { signInQuestion } from './early'
import { requestTo } from './requestTo'
import { isSentEarly } from './send'

/** Who is signed in, with the phone number decoded. */
export async function checkUserInfo(): Promise<SignInState | undefined> {
  const state = await call(account.signInState, signInQuestion())
  return state?.mobile ? { ...state, mobile: decode(state.mobile) } : state
}

export const getUserInfo = () => call(account.userInfo)

/** The profile that was asked for early, once. Without a good one the desk asks, and deals with the answer. */
export async function getEarlyUserInfo(): Promise<UserInfoResponse | undefined> {
  return isSentEarly(requestTo(account.userInfo)) ? getUserInfo().catch(() => undefined) : undefined
}

/** Records that the user accepts the user agreement. */
export const userAgreement = () => call(account.acceptAgreement)

export const getPermission = () => call(account.permissions, { body: { permissions: PERMISSIONS } })

export const getUserWatermark = () => call(account.watermark)

export const getMemorySwitchStatus = () => call(account.memorySwitches)

/** Recent prompt suggestions drawn from memory. */
export const getTaskMemoryRecommend = () => call(account.memorySuggestions)

export const getTaskMemoryConfig = () => call(account.taskMemoryConfig)
