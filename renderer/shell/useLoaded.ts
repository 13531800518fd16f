import { useEffect, useEffectEvent, useState } from 'react'
import { useRetryOnline } from './useRetryOnline'

/** What a component shows is loaded with it, and again on request. Undefined until it is there. */
export function useLoaded<T>(load: () => Promise<T>) {
  const [value, setValue] = useState<T>()
  const [isFailed, setFailed] = useState(false)
  const [attempt, setAttempt] = useState(0)
  const start = useEffectEvent(load)
  useEffect(() => {
    let isLeft = false
    start().then(
      (loaded) => !isLeft && setValue(() => loaded),
      (error: unknown) => {
        console.warn('A part of the page was not loaded', error)
        if (!isLeft) setFailed(true)
      },
    )
    return () => void (isLeft = true)
  }, [attempt])

  const retry = (): void => {
    setFailed(false)
    setAttempt(attempt + 1)
  }
  useRetryOnline(isFailed, retry)
  return { value, isFailed, retry }
}
