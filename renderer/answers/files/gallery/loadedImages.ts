import { loadable } from '../../../shell/loadable'
import type { TaskFileEntry } from '../fileEntries'
import { isImageEntry } from '../galleryPlan'
import { fullImageUrl } from './galleryFiles'

/** Addresses of pictures that have been shown: they need no placeholder again. */
export const loadedImageUrls = new Set<string>()
const loading = new Set<string>()

/** Loads the pictures before and after the shown one. */
export function preloadNeighbourImages(files: readonly TaskFileEntry[], activeId: string): void {
  const pictures = files.filter(isImageEntry)
  const active = pictures.findIndex(({ id }) => id === activeId)
  if (active < 0) return
  for (const neighbour of [pictures[active - 1], pictures[active + 1]]) {
    const address = neighbour && fullImageUrl(neighbour)
    if (!address || loadedImageUrls.has(address) || loading.has(address)) continue
    loading.add(address)
    const image = new Image()
    image.decoding = 'async'
    image.onload = () => {
      loading.delete(address)
      loadedImageUrls.add(address)
    }
    image.onerror = () => loading.delete(address)
    image.src = loadable(address)
  }
}
