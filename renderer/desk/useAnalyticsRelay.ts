import { useEffect } from 'react'
import { onPush } from '../shell/host'
import { BrantCollector } from '../shell/statistics'

/** Records the usage events of windows that have no statistics client. */
export function useAnalyticsRelay(): void {
  useEffect(
    () => onPush('telemetry:event', ({ eid, params }) => BrantCollector.onEvent(String(eid), { ...params })),
    [],
  )
}
