import { encode } from 'js-base64'
import { useSetAtom } from 'jotai'
import { useEffect, useEffectEvent, useState } from 'react'
import type { UserInfoResponse } from '../../shared/service/account'
import { SSO } from '../account'
import { getUserInfo, isTold } from '../shell/api'
import { avatar, userInfo, userInfoProfileAtom, userNickname } from '../shell/state/account'
import defaultAvatar from '../shell/ui/defaultAvatar.svg'
import { config } from '../shell/environment'
import { onPush } from '../shell/host'
import { Argreement } from './Argreement'

const ATTEMPTS = 3
const PAUSE_MS = 500

const mustAgreeFirst = ({ userAgreement }: UserInfoResponse): boolean =>
  userAgreement !== undefined && userAgreement !== null && !userAgreement

/** Loads the user's profile, out of sight. Until the user agreement is accepted there is none. */
export function Header({ onLoadError }: { onLoadError: () => void }) {
  const [mustAgree, setMustAgree] = useState(false)
  const setUser = useSetAtom(userInfo)
  const setAvatar = useSetAtom(avatar)
  const setProfile = useSetAtom(userInfoProfileAtom)
  const setNickname = useSetAtom(userNickname)
  const reportFailure = useEffectEvent(onLoadError)

  useEffect(
    () =>
      onPush('session:identity', ({ ssoSessionId, account_id }) => {
        SSO.setOrigin({ passportOrigin: config.PASSPORT, ssoOrigin: config.AUTH_SITE })
        SSO.setSSOCookie(ssoSessionId, account_id, encode(window.location.href))
      }),
    [],
  )

  useEffect(() => {
    let isLeft = false
    let timer: ReturnType<typeof setTimeout> | undefined

    const load = async (attempt: number): Promise<void> => {
      try {
        const info = (await getUserInfo()) ?? {}
        if (isLeft) return
        if (mustAgreeFirst(info)) return setMustAgree(true)
        if (!info.userInfo) throw new Error('user_profile_unavailable')
        setAvatar(info.avatar || defaultAvatar)
        if (info.userProfile) {
          setProfile(info.userProfile)
          setNickname(info.userProfile.nickname)
        }
        setUser(info.userInfo)
      } catch (error) {
        if (isLeft || isTold(error)) return
        if (attempt < ATTEMPTS) timer = setTimeout(() => void load(attempt + 1), PAUSE_MS * attempt)
        else reportFailure()
      }
    }
    void load(1)
    return () => {
      isLeft = true
      clearTimeout(timer)
    }
  }, [setAvatar, setNickname, setProfile, setUser])

  return <Argreement open={mustAgree} />
}
