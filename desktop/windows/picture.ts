import type { BaseWindow } from './baseWindow'
import { layersOf, type Layer } from './layers'

/** One picture of a window as a person would see it, as a PNG file: its pages laid over each other. */
export async function takePicture(window: BaseWindow): Promise<Buffer> {
  const [width, height] = window.getSize()
  const layers = layersOf(window)
  const pictures = await Promise.all(layers.map(async ({ contents }) => (await contents.capturePage()).toPNG()))
  const [artist] = layers
  if (!artist) throw new Error('The window shows no page')
  const composition = {
    width,
    height,
    layers: layers.map(({ contents: _contents, ...place }, index) => ({
      ...place,
      picture: pictures[index]!.toString('base64'),
    })),
  }
  return compose(artist, composition)
}

interface Composition {
  width: number
  height: number
  layers: (Omit<Layer, 'contents'> & { picture: string })[]
}

/** One of the window's own pages draws it, in the world of its bridge script, where the page doesn't notice. */
async function compose({ contents }: Layer, composition: Composition): Promise<Buffer> {
  const { result, exceptionDetails } = await contents.page.send('Runtime.evaluate', {
    expression: `(${draw.toString()})(${JSON.stringify(composition)})`,
    contextId: contents.state.bridgeWorld || undefined,
    awaitPromise: true,
    returnByValue: true,
  })
  if (exceptionDetails) throw new Error(`The picture failed: ${exceptionDetails.exception?.description}`)
  return Buffer.from(result.value as string, 'base64')
}

/** Runs in the page, as text: it can use nothing of this module. */
async function draw({ width, height, layers }: Composition): Promise<string> {
  type Base64 = { fromBase64(text: string): Uint8Array<ArrayBuffer> }
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  for (const { picture, borderRadius, ...place } of layers) {
    const bytes = (Uint8Array as unknown as Base64).fromBase64(picture)
    const image = await createImageBitmap(new Blob([bytes], { type: 'image/png' }))
    context.save()
    context.beginPath()
    context.roundRect(place.x, place.y, place.width, place.height, borderRadius)
    context.clip()
    context.drawImage(image, place.x, place.y, place.width, place.height)
    context.restore()
  }
  const file = await canvas.convertToBlob()
  return (new Uint8Array(await file.arrayBuffer()) as Uint8Array & { toBase64(): string }).toBase64()
}
