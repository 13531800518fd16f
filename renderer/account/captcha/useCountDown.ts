import { useCallback, useEffect, useState } from 'react'

const SECOND = 1_000

/** Counts whole seconds down. It follows the time that has passed: timers run late in a window that is hidden, and the user may set the clock. */
export function useCountDown(seconds = 60) {
  const [end, setEnd] = useState<number>()
  const [time, setTime] = useState(seconds)

  useEffect(() => {
    if (end === undefined) return
    const timer = setInterval(() => {
      const left = Math.ceil((end - performance.now()) / SECOND)
      if (left > 0) setTime(left)
      else setEnd(undefined)
    }, SECOND)
    return () => clearInterval(timer)
  }, [end])

  const start = useCallback(() => {
    setTime(seconds)
    setEnd(performance.now() + seconds * SECOND)
  }, [seconds])
  const stop = useCallback(() => setEnd(undefined), [])

  return { time, isRunning: end !== undefined, start, stop }
}
