import { getDefaultStore } from 'jotai'
import type { UserInfoResponse } from '../../../shared/service/account'
import defaultAvatar from '../ui/things/defaultAvatar.svg'
import { avatar, userInfo, userInfoProfileAtom } from './account'

export const mustAgreeFirst = ({ userAgreement }: UserInfoResponse): boolean =>
  userAgreement !== undefined && !userAgreement

/** Lets the desk show its pages. False: the service hasn't told of an account, or the user must agree first. */
export function takeProfile(info: UserInfoResponse): boolean {
  if (mustAgreeFirst(info) || !info.userInfo) return false
  const { set } = getDefaultStore()
  set(avatar, info.avatar || defaultAvatar)
  if (info.userProfile) set(userInfoProfileAtom, info.userProfile)
  set(userInfo, info.userInfo)
  return true
}
