/*
 * Builds an object that reads and sets the zoom by a factor kept here; setting it also tells the
 * host, while a notice from the host only overwrites it.
 */
import type { Host } from './host'

/** Each zoom level is 1.2 times the one before. */
const LEVEL = 1.2

export function createWebFrame(host: Host): object {
  let factor = 1
  host.on('zoom', (notice) => {
    factor = notice.factor
  })
  const setZoomFactor = (wanted: number): void => {
    factor = wanted
    host.tell({ type: 'zoom', factor })
  }
  return {
    getZoomFactor: () => factor,
    setZoomFactor,
    // Undoes `setZoomLevel`: level 2 sets the factor 1.44, and log 1.44 / log 1.2 is 2 again, save
    // for rounding.
    getZoomLevel: () => Math.log(factor) / Math.log(LEVEL),
    setZoomLevel: (level: number) => setZoomFactor(LEVEL ** level),
    setVisualZoomLevelLimits: () => {},
  }
}
