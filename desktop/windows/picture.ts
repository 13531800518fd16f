import { callInBridge } from '../contents/execution'
import type { BaseWindow } from './baseWindow'
import { layersOf, type Layer } from './layers'

/** One picture of a window as a person would see it, as a PNG file: its pages laid over each other. */
export async function takePicture(window: BaseWindow): Promise<Buffer> {
  const [width, height] = window.getContentSize()
  const layers = layersOf(window)
  const pictures = await Promise.all(layers.map(async ({ contents }) => (await contents.capturePage()).toPNG()))
  const artist = layers.find(({ contents }) => contents.state.bridgeWorld)
  if (!artist) throw new Error('The window shows no page')
  const composition = {
    width,
    height,
    layers: layers.map(({ contents: _contents, ...place }, index) => ({
      ...place,
      picture: new Uint8Array(pictures[index]!),
    })),
  }
  // one of the window's own pages draws it
  return Buffer.from(await callInBridge(artist.contents, draw, composition))
}

interface Composition {
  width: number
  height: number
  layers: (Omit<Layer, 'contents'> & { picture: Uint8Array<ArrayBuffer> })[]
}

/** Runs in the page, as text: it can use nothing of this module. */
async function draw({ width, height, layers }: Composition): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  for (const { picture, borderRadius, ...place } of layers) {
    const image = await createImageBitmap(new Blob([picture]))
    context.save()
    context.beginPath()
    context.roundRect(place.x, place.y, place.width, place.height, borderRadius)
    context.clip()
    context.drawImage(image, place.x, place.y, place.width, place.height)
    context.restore()
  }
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
}
