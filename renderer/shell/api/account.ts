import { decode, encode } from 'js-base64'
import { account, PERMISSIONS, type SignInState, type UserInfoResponse } from '../../../shared/service/account'
import { call } from './call'

function pageAddress(): string {
  try {
    return encode(window.location.href)
  } catch {
    return ''
  }
}

const askSignInState = (isEarly = false) =>
  call(account.signInState, { headers: { Referorigin: pageAddress() }, mayBeSignedOut: true, isEarly })

let isProfileComing = false

/** Asks what the desk needs first, while its screens are still on their way. */
export function askEarlyForDesk(): void {
  void askSignInState(true)
  void call(account.userInfo, { isEarly: true })
  isProfileComing = true
}

/** The profile that was asked for early, once. Without a good one the desk asks, and deals with the answer. */
export async function getEarlyUserInfo(): Promise<UserInfoResponse | undefined> {
  if (!isProfileComing) return undefined
  isProfileComing = false
  return getUserInfo().catch(() => undefined)
}

/** Who is signed in, with the phone number decoded. */
export async function checkUserInfo(): Promise<SignInState | undefined> {
  const state = await askSignInState()
  return state?.mobile ? { ...state, mobile: decode(state.mobile) } : state
}

export const getUserInfo = () => call(account.userInfo)

/** Records that the user accepts the user agreement. */
export const userAgreement = () => call(account.acceptAgreement)

export const getPermission = () => call(account.permissions, { body: { permissions: PERMISSIONS } })

export const getUserWatermark = () => call(account.watermark)

export const getMemorySwitchStatus = () => call(account.memorySwitches)

/** Recent prompt suggestions drawn from memory. */
export const getTaskMemoryRecommend = () => call(account.memorySuggestions)

export const getTaskMemoryConfig = () => call(account.taskMemoryConfig)
