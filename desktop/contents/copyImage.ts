import { callInBridge } from './execution'
import type { WebContents } from './webContents'

/** Puts the picture at a place of the page into the clipboard, as the page has loaded it. */
export async function copyImageAt(contents: WebContents, x: number, y: number): Promise<void> {
  const zoom = contents.getZoomFactor()
  const url = await callInBridge(contents, findImage, { x: x / zoom, y: y / zoom })
  if (!url) return
  const { page } = contents
  const { content, base64Encoded } = await page.send('Page.getResourceContent', { frameId: page.targetId, url })
  await callInBridge(contents, copyPicture, new Uint8Array(Buffer.from(content, base64Encoded ? 'base64' : 'utf8')))
}

/** Runs in the page, as text. */
const findImage = ({ x, y }: { x: number; y: number }): string | undefined =>
  document.elementsFromPoint(x, y).find((element) => element instanceof HTMLImageElement)?.currentSrc

/** Runs in the page, as text. The clipboard takes PNG only. */
async function copyPicture(file: Uint8Array<ArrayBuffer>): Promise<void> {
  const picture = await createImageBitmap(new Blob([file])).catch(async () => {
    // only elements know drawings
    const drawing = new Image()
    drawing.src = URL.createObjectURL(new Blob([file], { type: 'image/svg+xml' }))
    await drawing.decode()
    URL.revokeObjectURL(drawing.src)
    return drawing
  })
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  canvas.getContext('2d')!.drawImage(picture, 0, 0)
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': await canvas.convertToBlob() })])
}
