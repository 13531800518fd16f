const SMALLEST = 50
const LARGEST = 6000

/** Recognition needs a picture of some size in both directions. */
export function resolutionRefusals({ width, height }: { width: number; height: number }): string[] {
  const refusals: string[] = []
  if (Math.max(width, height) > LARGEST) refusals.push('图片分辨率超出限制（长和宽都不能超过6000）')
  if (Math.min(width, height) < SMALLEST) refusals.push('图片分辨率超出限制（长和宽都不能小于50）')
  return refusals
}
