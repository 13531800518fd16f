/*
 * Fetches the user's profile on mount and hands it to takeProfile, with retries and, after the
 * last failure, a call to onLoadError. It shows the agreement once the fetched info demands it.
 * Separately, an identity pushed by the host is written to the SSO cookie, after the origins are
 * set.
 */
import { encode } from 'js-base64'
import { useEffect, useEffectEvent, useState } from 'react'
import { SSO } from '../account'
import { getUserInfo, isTold } from '../shell/api'
import { mustAgreeFirst, takeProfile } from '../shell/state/takeProfile'
import { config } from '../shell/environment'
import { onPush } from '../shell/host'
import { Argreement } from './Argreement'

const ATTEMPTS = 3
const PAUSE_MS = 500

/** Loads the user's profile, out of sight. Until the user agreement is accepted there is none. */
export function Header({ onLoadError }: { onLoadError: () => void }) {
  const [mustAgree, setMustAgree] = useState(false)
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
        // Thrown into the catch below, so that a profile that isn't taken is retried like a failed
        // request.
        if (!takeProfile(info)) throw new Error('user_profile_unavailable')
      } catch (error) {
        if (isLeft || isTold(error)) return
        // Waits 500 ms after the first failure and 1000 ms after the second; the third one is
        // reported.
        if (attempt < ATTEMPTS) timer = setTimeout(() => void load(attempt + 1), PAUSE_MS * attempt)
        else reportFailure()
      }
    }
    void load(1)
    return () => {
      isLeft = true
      clearTimeout(timer)
    }
  }, [])

  return mustAgree && <Argreement open />
}
