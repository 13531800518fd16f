import { useSetAtom } from 'jotai'
import { useEffect } from 'react'
import { getUserInfo } from '../api'
import { userInfoProfileAtom } from './account'
import { onPush } from '../host'

/** Another window changed the user's name or picture: loads them again. */
export function useProfileRefresh(): void {
  const setProfile = useSetAtom(userInfoProfileAtom)
  useEffect(() => {
    let newest = 0
    const load = async (): Promise<void> => {
      const turn = ++newest
      const profile = (await getUserInfo())?.userProfile
      if (profile && turn === newest) setProfile(profile)
    }
    const ends = [
      // on failure the known name and picture stay
      onPush('session:user-info-changed', () => void load().catch(() => {})),
      onPush('statistics:session-changed', () => {
        newest++
      }),
    ]
    return () => {
      newest++
      for (const end of ends) end()
    }
  }, [setProfile])
}
