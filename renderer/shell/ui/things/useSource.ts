import { useCallback } from 'react'
import { loadable } from '../../loadable'

/**
 * The `ref` of a picture or a film that shows a file of this machine, or what lies at an address.
 * @param fragment "#t=1": a film that isn't played shows its first second
 */
export function useSource(source: string | Blob, fragment = '') {
  return useCallback(
    (element: HTMLImageElement | HTMLVideoElement | null) => {
      if (!element) return
      const address = typeof source === 'string' ? source : URL.createObjectURL(source)
      element.src = loadable(address) + fragment
      return () => {
        if (address !== source) URL.revokeObjectURL(address)
      }
    },
    [source, fragment],
  )
}
