/*
 * Binds the account service's profile endpoints to functions; each hands its arguments to `call`
 * and returns the promise as it is, so a failure reaches the caller.
 */
import { profile } from '../../../shared/service/account'
import type { BodyOf } from '../../../shared/service/endpoint'
import { call } from '../../shell/api/call'

/** Fields that hold empty text count as unset. */
export const getUserProfile = () => call(profile.read)

export const getAllAvatarList = () => call(profile.avatars)

export const getAllAreaList = (langType: 'zh_CN' | 'en_US') => call(profile.areas, { query: { langType } })

export const uploadUserProfile = (body: BodyOf<typeof profile.update>) =>
  call(profile.update, { body, timeLimit: 20_000, mustAnswer: true })
