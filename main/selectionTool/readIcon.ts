import { readFile, stat } from 'node:fs/promises'
import { nativeImage } from 'electron'

/** In bytes; whatever is larger is no icon. */
const LARGEST = 2 ** 20

/** The icon as a PNG file, or nothing for a file that is no picture: a page must not read anything else by this way. */
export async function readIcon(path: string): Promise<Buffer | undefined> {
  const file = await stat(path)
  if (!file.isFile() || file.size > LARGEST) return undefined
  const picture = nativeImage.createFromBuffer(await readFile(path))
  return picture.isEmpty() ? undefined : picture.toPNG()
}
