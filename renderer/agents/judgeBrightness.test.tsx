/*
 * Runs `judgeBrightness` on pictures of one colour around its limit of 144, and on none.
 */
import { expect, test } from 'vitest'
import { judgeBrightness } from './judgeBrightness'

const plain = (colour: string): string => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 900, height: 30 })
  const context = canvas.getContext('2d')!
  context.fillStyle = colour
  context.fillRect(0, 0, 900, 30)
  return canvas.toDataURL()
}

// Grey 144 weighs exactly 144 and still counts as dark; pure green weighs 587 × 255 / 1000 =
// 149.685 and doesn't.
test.each([
  ['light grey', plain('rgb(150, 150, 150)'), false],
  ['the lightest grey that is dark', plain('rgb(144, 144, 144)'), true],
  ['green, which looks lighter than it is', plain('rgb(0, 255, 0)'), false],
  ['no picture', '', false],
])('%s', async (_what, pc_background, expected) => {
  expect(await new Promise<boolean>((resolve) => judgeBrightness({ pc_background }, resolve))).toBe(expected)
})
