import { createContext, useContext, useEffect, useState } from 'react'
import type { OfficePackage } from '../office/openPackage'

/** The file whose pictures are drawn. */
export const PictureSource = createContext<Pick<OfficePackage, 'pictureAt'> | null>(null)

/** The address of a picture once it is unpacked; empty for kinds that can't be drawn. A written one is its own address. */
export function usePicture(path: string | undefined): string | undefined {
  const source = useContext(PictureSource)
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    if (!source || !path) return
    let isShown = true
    source.pictureAt(path).then(
      (known) => isShown && setAddress(known ?? ''),
      (error: unknown) => console.warn('A picture of the file could not be read:', error),
    )
    return () => void (isShown = false)
  }, [source, path])
  // without a path it lies outside of the file
  return path === '' || path?.startsWith('data:') ? path : address
}
