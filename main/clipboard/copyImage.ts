/*
 * Brings an image from an https address to the clipboard: it is downloaded into a temporary file,
 * read back, decoded and written as PNG. The folder is removed at the end, whether or not that
 * worked.
 */
import { createWriteStream } from 'node:fs'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { get } from 'node:https'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { clipboard, ClipboardItem, nativeImage } from 'electron'
import { logger } from '../log/logger'

/** Each copy has a folder of its own, so that two at once don't mix. */
export async function copyImage(address: string, download = downloadFile): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'ondrel-image-'))
  const file = join(folder, 'image.jpg')
  try {
    await download(address, file)
    await writeClipboardImage(await readFile(file))
  } finally {
    // Both outcomes are handled, so a failed removal is only logged and doesn't replace the result
    // of the copy.
    await rm(folder, { recursive: true, force: true }).then(
      () => logger.info(`已删除临时文件：${file}`),
      (error: unknown) => logger.error(`删除文件失败：${file}`, error),
    )
  }
}

async function downloadFile(address: string, file: string): Promise<void> {
  const answer = await new Promise<IncomingMessage>((resolve, reject) => {
    get(address, resolve).on('error', reject)
  })
  // Redirects aren't followed by get, so a 302 ends here as well.
  if (answer.statusCode !== 200) {
    // An unread body would keep the connection occupied.
    answer.destroy()
    throw new Error(`Failed to get image. Status code: ${answer.statusCode}`)
  }
  await pipeline(answer, createWriteStream(file))
}

export async function writeClipboardImage(bytes: Buffer): Promise<void> {
  const image = nativeImage.createFromBuffer(bytes)
  // Bytes that can't be decoded give an empty image, not an error.
  if (image.isEmpty()) throw new Error('clipboard_image_empty')
  const png = new Blob([new Uint8Array(image.toPNG())], { type: 'image/png' })
  await clipboard.write([new ClipboardItem({ 'image/png': png })])
}
