import { type ImgHTMLAttributes, useState } from 'react'
import { loadable } from '../../loadable'

/** A picture that the service names, for decoration. Its place stays empty when it doesn't load. */
export function Picture({ src, ...rest }: Omit<ImgHTMLAttributes<HTMLImageElement>, 'alt'>) {
  const [failed, setFailed] = useState<string>()
  const visibility = src && src !== failed ? undefined : 'hidden'
  return <img {...rest} src={src && loadable(src)} alt="" style={{ visibility }} onError={() => setFailed(src)} />
}
