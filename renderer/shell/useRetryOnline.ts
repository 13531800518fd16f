import { useEffectEvent, useLayoutEffect } from 'react'
import { onPush } from './host'

/** What could not be loaded is asked for again as soon as the connection is back, without a press. */
export function useRetryOnline(isFailed: boolean, retry: () => void): void {
  const tryAgain = useEffectEvent(retry)
  // before anybody sees that it failed
  useLayoutEffect(() => (isFailed ? onPush('network:restored', () => tryAgain()) : undefined), [isFailed])
}
