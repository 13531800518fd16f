/*
 * Drives the region editor in a real browser and compares the PNG it hands over with the known
 * screen, pixel by pixel. One region is selected, then copied plain, with a rectangle, with two
 * texts, and again after all marks are undone. The screen has two pixels for each logical one, so
 * that mixing up the two units would show.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { endShow, showForTest } from '../../../shell/showForTest'
import { RegionEditor } from './RegionEditor'
import type { CaptureAction } from './ScreenshotOperations'

afterEach(endShow)

const screen = { width: 400, height: 300 }

/** A fine screen: two pixels for each logical one, and no two of them alike. */
function drawScreen(): ImageData {
  const { width, height } = { width: screen.width * 2, height: screen.height * 2 }
  // A pixel's number gives its colour. Green tells the block of 2048 pixels and stays below 256
  // (479999 >> 11 is 234); within a block, red and blue together don't repeat, as 251 and 256
  // share no factor. Full opacity keeps the canvas from rounding the colours.
  const pixels = Uint8ClampedArray.from({ length: width * height * 4 }, (_, index) => {
    const place = index >> 2
    return [place % 251, place >> 11, (place * 7) % 256, 255][index % 4]!
  })
  return new ImageData(pixels, width, height)
}

async function readPixels(png: Uint8Array<ArrayBuffer>): Promise<ImageData> {
  const picture = await createImageBitmap(new Blob([png]))
  const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!
  context.drawImage(picture, 0, 0)
  return context.getImageData(0, 0, picture.width, picture.height)
}

function movePointer(type: string, [clientX, clientY]: [number, number]): void {
  // Sent to the topmost element at that point, as a real pointer would be, and bubbling from there
  // to the editor's surface.
  const target = document.elementFromPoint(clientX, clientY)!
  target.dispatchEvent(new PointerEvent(type, { clientX, clientY, pointerId: 1, bubbles: true, cancelable: true }))
}
async function drag(from: [number, number], to: [number, number]): Promise<void> {
  movePointer('pointerdown', from)
  movePointer('pointermove', to)
  movePointer('pointerup', to)
  // Gives React a frame to render before the next step looks at the page.
  await new Promise((resolve) => requestAnimationFrame(resolve))
}

test('what is handed over is the region in its own pixels, with the marks that were not undone', async () => {
  // pointers that a test makes can't be captured
  vi.spyOn(Element.prototype, 'setPointerCapture').mockImplementation(() => {})
  const known = drawScreen()
  const taken = vi.fn<(action: CaptureAction, image: Uint8Array<ArrayBuffer>) => void>()
  showForTest(
    <RegionEditor picture={await createImageBitmap(known)} screen={screen} onAction={taken} onCancel={() => {}} />,
  )
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const copy = async (): Promise<ImageData> => {
    // The image is composed asynchronously; without the clearing, the poll would be content with
    // an earlier copy.
    taken.mockClear()
    await button('复制').click()
    await expect.poll(() => taken.mock.lastCall?.[0]).toBe('copy')
    return readPixels(taken.mock.lastCall![1])
  }
  await expect.poll(() => document.querySelector('canvas')).not.toBeNull()
  await drag([40, 30], [140, 100])
  await expect.element(page.getByText('200 × 140')).toBeVisible()

  const context = new OffscreenCanvas(known.width, known.height).getContext('2d')!
  context.putImageData(known, 0, 0)
  // The region starts at 40, 30 and is 100 by 70 logical pixels, all doubled here.
  const expected = context.getImageData(80, 60, 200, 140)
  const plain = await copy()
  expect([plain.width, plain.height]).toEqual([200, 140])
  expect(plain.data.every((value, index) => value === expected.data[index])).toBe(true)

  await button('标记').click()
  // Relative to the region and doubled, the rectangle goes from 40, 40 to 120, 100.
  await drag([60, 50], [100, 80])
  const marked = await copy()
  const pixelAt = ({ data, width }: ImageData, x: number, y: number): number[] => [
    ...data.subarray((y * width + x) * 4, (y * width + x) * 4 + 3),
  ]
  // the left side of the rectangle
  expect(pixelAt(marked, 40, 60)).toEqual([0xe5, 0x38, 0x3b])
  // Inside the rectangle the screen shows through unchanged: it is an outline.
  expect(pixelAt(marked, 80, 70)).toEqual(pixelAt(expected, 80, 70))

  await button('文本').click()
  await drag([70, 60], [70, 60])
  await userEvent.keyboard('██')
  // still being typed when the button is pressed
  expect(pixelAt(await copy(), 75, 92)).toEqual([0xe5, 0x38, 0x3b])

  // Just 20 logical pixels are left between this click and the region's right edge at 140.
  await drag([120, 40], [120, 40])
  await userEvent.keyboard('██')
  // there is room for one: the other one stands below it, in the field and in the picture
  const field = page.getByRole('textbox', { name: '标记文字' }).element()
  expect(field.getBoundingClientRect().right).toBeLessThanOrEqual(140)
  expect(field.clientHeight).toBeGreaterThan(60)
  // Pixel 166, 112 is 123, 86 on the screen, well below the click at 40 and so in the second line.
  expect(pixelAt(await copy(), 166, 112)).toEqual([0xe5, 0x38, 0x3b])

  // One for the rectangle and one for each of the two texts.
  for (let count = 0; count < 3; count++) await button('撤销').click()
  await expect.element(button('撤销')).toBeDisabled()
  expect((await copy()).data.every((value, index) => value === expected.data[index])).toBe(true)
})
