import { useCallback, useEffect, useState } from 'react'
import type { FollowedKey } from '../../shared/channels/store'
import { ask, onPush } from '../shell/host'

interface StoredSetting {
  /** Undefined when it was never set, and until it has been read. */
  value: unknown
  isKnown: boolean
  /** Rejects when the host refuses; the value then stays. */
  save: (value: unknown) => Promise<void>
}

/** A setting in the host's store. It follows changes that other windows make. */
export function useStoredSetting(key: FollowedKey): StoredSetting {
  const [known, setKnown] = useState<{ value: unknown }>()
  useEffect(() => {
    let isOvertaken = false
    const end = onPush('store:changed', (changed, value) => {
      if (changed !== key) return
      isOvertaken = true
      setKnown({ value })
    })
    ask('store:get', key).then(
      (value) => isOvertaken || setKnown({ value }),
      (error: unknown) => console.warn(`"${key}" could not be read`, error),
    )
    return () => {
      isOvertaken = true
      end()
    }
  }, [key])
  const save = useCallback(
    async (value: unknown) => {
      await ask('store:set', key, value)
      setKnown({ value })
    },
    [key],
  )
  return { value: known?.value, isKnown: known !== undefined, save }
}
