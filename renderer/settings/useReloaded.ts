import { useCallback, useEffect, useRef, useState } from 'react'
import { isCancelled } from '../shell/api'
import { useWindowFocus } from './useWindowFocus'

/**
 * What the service holds, loaded with the component and again when the user returns to the window. Only the newest load
 * counts, and what was loaded stays when it fails. `read` must stay the same function.
 */
export function useReloaded<T>(read: () => Promise<T | undefined>) {
  const [data, setData] = useState<T>()
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading')
  const newest = useRef(0)

  const reload = useCallback((): Promise<void> => {
    const turn = ++newest.current
    return read().then(
      (loaded) => {
        if (turn !== newest.current) return
        setData(loaded)
        setState('loaded')
      },
      (error: unknown) => {
        if (turn === newest.current && !isCancelled(error)) setState('failed')
      },
    )
  }, [read])
  useEffect(() => void reload(), [reload])
  useWindowFocus(() => void reload())

  const retry = (): void => {
    setState('loading')
    void reload()
  }
  return { data, isLoading: state === 'loading', isFailed: state === 'failed', reload, retry }
}
