import { startTransition, useEffect, useState } from 'react'

/** How many of many parts to draw by now: the page goes on between the steps. Parts that come later are drawn so, too. */
export function useSteps(length: number, step: number): number {
  const [count, setCount] = useState(step)
  const most = Math.max(length, step)
  if (count > most) setCount(most)
  const isWhole = count >= length
  useEffect(() => {
    if (isWhole) return
    const timer = setTimeout(() => startTransition(() => setCount(count + step)))
    return () => clearTimeout(timer)
  }, [count, isWhole, step])
  return count
}
