import type { AgentDetails } from '../../shared/service/agents'
import { loadable } from '../shell/loadable'

const LIGHTEST_DARK = 144
/** Pixels. The averages of a large picture are those of a small one. */
const MOST = 256

/** Calls back whether the agent's background is dark; never when its picture can't be read. */
export function judgeBrightness({ pc_background }: AgentDetails, callback: (isDark: boolean) => void): void {
  if (!pc_background) return callback(false)
  const picture = new Image()
  picture.crossOrigin = 'anonymous'
  picture.onload = () => callback(isDark(picture))
  picture.src = loadable(pc_background)
}

function isDark(picture: HTMLImageElement): boolean {
  const { naturalWidth, naturalHeight } = picture
  const scale = Math.min(1, MOST / Math.max(naturalWidth, naturalHeight))
  const width = Math.max(1, Math.round(naturalWidth * scale))
  const height = Math.max(1, Math.round(naturalHeight * scale))
  const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
  context.drawImage(picture, 0, 0, width, height)
  const { data } = context.getImageData(0, 0, width, height)
  const average = (channel: number): number => {
    let sum = 0
    for (let index = channel; index < data.length; index += 4) sum += data[index]!
    return Math.floor((sum * 4) / data.length)
  }
  return (299 * average(0) + 587 * average(1) + 114 * average(2)) / 1000 <= LIGHTEST_DARK
}
