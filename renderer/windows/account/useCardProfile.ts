import { useEffect, useState } from 'react'
import type { UserProfile } from '../../../shared/service/account'
import { getUserInfo } from '../../shell/api'
import { onPush } from '../../shell/host'

/** By what a load lacked: the pause before the next one, and how many may have gone before. */
const RETRIES = {
  picture: { pause: 2_000, most: 3 },
  profile: { pause: 1_500, most: 3 },
  answer: { pause: 3_000, most: 2 },
}

/** Nobody else loads the profile in this window, and its page stays: what doesn't come is asked for again. */
export function useCardProfile(): Partial<UserProfile> {
  const [profile, setProfile] = useState<Partial<UserProfile>>({})
  useEffect(() => {
    let newest = 0
    let timer: ReturnType<typeof setTimeout> | undefined
    const stop = (): void => {
      newest++
      clearTimeout(timer)
    }
    const load = async (attempt = 0): Promise<void> => {
      stop()
      const turn = newest
      const retry = ({ pause, most }: (typeof RETRIES)['answer']): void => {
        if (turn === newest && attempt < most) timer = setTimeout(() => void load(attempt + 1), pause)
      }
      try {
        const loaded = (await getUserInfo())?.userProfile
        if (!loaded) return retry(RETRIES.profile)
        if (turn === newest) setProfile(loaded)
        if (!loaded.avatar) retry(RETRIES.picture)
      } catch (error) {
        console.warn('Failed to fetch user info from API:', error)
        retry(RETRIES.answer)
      }
    }
    void load()
    const ends = [
      onPush('session:user-info-changed', () => void load()),
      onPush('statistics:session-changed', stop),
      stop,
    ]
    return () => ends.forEach((end) => end())
  }, [])
  return profile
}
