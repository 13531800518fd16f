import { useEffect, useState } from 'react'
import { ask } from '../../shell/host'

/** The platform's name, which tells where the system draws its window buttons. */
export function usePlatform(): string {
  const [platform, setPlatform] = useState('darwin')
  useEffect(() => {
    ask('platform:name').then(setPlatform, (error: unknown) =>
      console.warn('The host did not name its platform', error),
    )
  }, [])
  return platform
}
