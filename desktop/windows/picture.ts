import { setTimeout as wait } from 'node:timers/promises'
import type { Rectangle, Size } from 'electron'
import { callInBridge } from '../contents/execution'
import { WebContents } from '../contents/webContents'
import type { BaseWindow } from './baseWindow'
import { layersOf } from './layers'

/** Something flat: a colour, a line of text on it, or the picture of a page. */
export interface Shape extends Rectangle {
  borderRadius?: number
  colour?: string
  text?: string
  textColour?: string
  shadow?: boolean
  picture?: Uint8Array<ArrayBuffer>
}

/** One picture of a window as a person would see it, as a PNG file: its pages laid over each other. */
export async function takePicture(window: BaseWindow): Promise<Buffer> {
  const [width, height] = window.getContentSize()
  return drawShapes(await pagesOf(window), { width, height })
}

/** The pages of a window at their places in it, the lowest first. */
export async function pagesOf(window: BaseWindow): Promise<Shape[]> {
  const pages = layersOf(window).map(async ({ contents, x, y, width, height, borderRadius }) => {
    const png = await pictureOf(contents)
    return png ? [{ x, y, width, height, borderRadius, picture: new Uint8Array(png) }] : []
  })
  return (await Promise.all(pages)).flat()
}

/** In milliseconds: Chromium may refuse a closing page before it tells that the page is gone. */
const CLOSING_TIME = 1000

/** Nothing of a page that closes meanwhile: the others are still wanted. */
function pictureOf(contents: WebContents): Promise<Buffer | undefined> {
  return new Promise((resolve, reject) => {
    const handleClosed = (): void => resolve(undefined)
    contents.once('destroyed', handleClosed)
    contents
      .capturePage()
      .then(
        (picture) => resolve(picture.toPNG()),
        async (error: unknown) => {
          if (!contents.isDestroyed()) await wait(CLOSING_TIME)
          if (contents.isDestroyed()) handleClosed()
          else reject(error as Error)
        },
      )
      .finally(() => contents.off('destroyed', handleClosed))
  })
}

/** Any page can draw; `scale` is that of the whole picture. */
export async function drawShapes(shapes: Shape[], size: Size, scale = 1): Promise<Buffer> {
  const artist = WebContents.getAllWebContents().find(({ state }) => state.bridgeWorld)
  if (!artist) throw new Error('No page is there to draw the picture')
  return Buffer.from(await callInBridge(artist, draw, { ...size, scale, shapes }))
}

/** Runs in the page, as text: it can use nothing of this module. */
async function draw({ width, height, scale, shapes }: Size & { scale: number; shapes: Shape[] }): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale))
  const context = canvas.getContext('2d')!
  context.scale(scale, scale)
  const images = await Promise.all(
    shapes.map(async ({ picture }) => (picture ? createImageBitmap(new Blob([picture])) : undefined)),
  )
  shapes.forEach((shape, index) => {
    const { x, y, width, height, borderRadius = 0, colour, text, textColour = '#000', shadow } = shape
    const image = images[index]
    context.save()
    context.beginPath()
    context.roundRect(x, y, width, height, borderRadius)
    if (shadow) Object.assign(context, { shadowColor: 'rgb(0 0 0 / 18%)', shadowBlur: 28, shadowOffsetY: 8 })
    if (colour) {
      context.fillStyle = colour
      context.fill()
    }
    context.clip()
    if (image) context.drawImage(image, x, y, width, height)
    if (text) {
      Object.assign(context, { fillStyle: textColour, font: '13px system-ui, sans-serif', textBaseline: 'middle' })
      context.fillText(text, x, y + height / 2)
    }
    context.restore()
  })
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
}
