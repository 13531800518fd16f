import type { Host } from './host'

/** Each zoom level is 1.2 times the one before. */
const LEVEL = 1.2

export function createWebFrame(host: Host): object {
  const getZoomFactor = (): number => devicePixelRatio
  const setZoomFactor = (factor: number): void => host.tell({ type: 'zoom', factor })
  return {
    getZoomFactor,
    setZoomFactor,
    getZoomLevel: () => Math.log(getZoomFactor()) / Math.log(LEVEL),
    setZoomLevel: (level: number) => setZoomFactor(LEVEL ** level),
    setVisualZoomLevelLimits: () => {},
  }
}
