/*
 * Builds addresses that make the object store deliver a picture scaled, cropped or converted, and
 * tells which addresses belong to that store. Others get no processing from `buildUrl`, only the
 * loss of their query.
 */
import { configuration } from '../../../shell/configuration'

/** What the object store does to a picture, told by the picture's address. */
export interface ImageProcessing {
  resize?: { mode?: string; width?: number; height?: number; limit?: boolean }
  crop?: { x: number; y: number; width: number; height: number }
  quality?: number
  format?: string
}

/**
 * In a data address a question mark is part of the content, so nothing is cut there.
 */
export const withoutQuery = (address: string): string =>
  address.startsWith('data:') ? address : address.replace(/\?.*$/s, '')

export function isOSSUrl(address?: string | null): boolean {
  if (!address || !URL.canParse(address)) return false
  const { host, protocol } = new URL(address)
  const { pictureStore } = configuration
  // `host` includes a port that isn't the default. The dot admits subdomains only: for the store
  // "s.example", "a.s.example" passes and "as.example" doesn't.
  return /^https?:$/.test(protocol) && (host === pictureStore || host.endsWith(`.${pictureStore}`))
}

/** Any query that the address had is dropped. */
export function buildUrl(address: string, { resize, crop, quality, format }: ImageProcessing): string {
  const bare = withoutQuery(address)
  if (!isOSSUrl(bare)) return bare
  const parts: string[] = []
  if (resize) {
    const { mode = 'lfit', width, height, limit = true } = resize
    // Missing and zero sizes are filtered out below, so a width of 300.4 alone gives
    // "resize,m_lfit,w_300,limit_1".
    const size = [width && `w_${Math.round(width)}`, height && `h_${Math.round(height)}`, limit && 'limit_1']
    parts.push([`resize,m_${mode}`, ...size].filter(Boolean).join(','))
  }
  if (crop) {
    const [x, y, width, height] = [crop.x, crop.y, crop.width, crop.height].map(Math.round)
    parts.push(`crop,x_${x},y_${y},w_${width},h_${height}`)
  }
  if (quality) parts.push(`quality,q_${quality}`)
  if (format) parts.push(`format,${format}`)
  return parts.length > 0 ? `${bare}?x-oss-process=image/${parts.join('/')}` : bare
}
