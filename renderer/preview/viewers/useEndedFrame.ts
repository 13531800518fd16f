import { useCallback, useEffect, useState } from 'react'
import { onPush } from '../../shell/host'

/** Whether the page in a frame hung and was ended; the function begins anew. */
export function useEndedFrame(): [hasEnded: boolean, begin: () => void] {
  const [hasEnded, setEnded] = useState(false)
  useEffect(() => onPush('tab:frames-ended', () => setEnded(true)), [])
  return [hasEnded, useCallback(() => setEnded(false), [])]
}
