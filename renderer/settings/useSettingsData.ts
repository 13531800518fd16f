/*
 * Fills the shared permission and profile atoms on mount, by two loads that run side by side, so
 * neither waits for the other or fails with it.
 */
import { useSetAtom } from 'jotai'
import { useEffect } from 'react'
import { getPermission, getUserInfo, isExpected } from '../shell/api'
import { permissionAtom, userInfoProfileAtom } from '../shell/state/account'
import { useProfileRefresh } from '../shell/state/useProfileRefresh'

/** Loads what the frame and several sections show. On failure the former values stay. */
export function useSettingsData(): void {
  const setPermissions = useSetAtom(permissionAtom)
  const setProfile = useSetAtom(userInfoProfileAtom)
  useProfileRefresh()
  useEffect(() => {
    const load = async <T>(read: () => Promise<T | undefined>, take: (value: T) => void): Promise<void> => {
      try {
        const value = await read()
        // An answer can be undefined without an error; the atom then keeps its value.
        if (value) take(value)
      } catch (error) {
        // Nobody awaits `load`, so this surfaces as an unhandled rejection.
        if (!isExpected(error)) throw error
      }
    }
    void load(getPermission, setPermissions)
    void load(async () => (await getUserInfo())?.userProfile, setProfile)
  }, [setPermissions, setProfile])
}
