import { useEffect, useState } from 'react'
import { ask } from '../shell/host'

/** Empty until the host has answered. */
export function useClientVersion(): string {
  const [version, setVersion] = useState('')
  useEffect(() => {
    ask('client:version').then(setVersion, () => {})
  }, [])
  return version
}
