import { expect, test } from 'vitest'
import { uprightPhoto } from './uprightPhoto'

/** "Turn me by 90 degrees", as phones write it behind the first two bytes. */
const TURNED = 'ffe1002245786966000049492a0008000000010012010300010000000600000000000000'

test('a photo that lies on its side is stored as it is shown', async () => {
  const canvas = new OffscreenCanvas(40, 20)
  canvas.getContext('2d')!.fillRect(0, 0, 40, 20)
  const bytes = await (await canvas.convertToBlob({ type: 'image/jpeg' })).bytes()
  const note = Uint8Array.from(TURNED.match(/../g)!, (byte) => parseInt(byte, 16))
  const file = new File([bytes.slice(0, 2), note, bytes.slice(2)], 'a.jpg', { type: 'image/jpeg' })
  const image = new Image()
  image.src = URL.createObjectURL(file)
  await image.decode()

  // as it stands in the file, behind the mark "ff c0", its length and a byte
  const sizeOf = async (photo: File): Promise<number[]> => {
    const view = new DataView(await photo.arrayBuffer())
    let at = 2
    while (view.getUint16(at) !== 0xffc0) at += 2 + view.getUint16(at + 2)
    return [view.getUint16(at + 7), view.getUint16(at + 5)]
  }
  expect(await sizeOf(file)).toEqual([40, 20])
  expect(await sizeOf(await uprightPhoto(file, image))).toEqual([20, 40])
})
