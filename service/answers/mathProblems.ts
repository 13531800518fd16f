import { buffer } from 'node:stream/consumers'
import type { MathProblemBlock } from '../../shared/service/answers'
import { findObject } from '../files/objects'
import { Refusal } from '../http/refusal'
import { pictureSize } from './pictureSize'

/** Lower pictures hold no problem. */
const LOWEST = 100
/** The size of a JPEG may stand behind a preview picture and camera data. */
const HEADER_BYTES = 256 * 1024

/** Finds two problems side by side in the upper half of every stored picture. */
export async function findMathProblems(address: string): Promise<MathProblemBlock[]> {
  const picture = findObject(address.split(/[?#]/, 1)[0]?.split('/').at(-1) ?? '')
  if (!picture) throw new Refusal('没有找到这张图片')
  const beginning = await buffer(picture.read(0, Math.min(HEADER_BYTES, picture.size) - 1))
  const { width, height } = pictureSize(beginning) ?? { width: 0, height: 0 }
  if (height < LOWEST) return []
  const block = (from: number, to: number): MathProblemBlock => {
    const [left, right] = [Math.round(width * from), Math.round(width * to)]
    const [top, bottom] = [Math.round(height * 0.05), Math.round(height * 0.45)]
    return { x: [left, right, right, left], y: [top, top, bottom, bottom] }
  }
  return [block(0.04, 0.48), block(0.52, 0.96)]
}
