import { mkdtemp, open, rm, type FileHandle } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ServedFile } from '../http/sendFile'
import { typeOf } from './types'

const objects = new Map<string, ServedFile & { file: FileHandle }>()

/** Writes an object as it arrives: however large it is, it takes no memory. */
export async function keepObject(name: string, bytes: AsyncIterable<Uint8Array> | Uint8Array[]) {
  const file = await openNamelessFile()
  let size = 0
  let type = typeOf(name, new Uint8Array())
  try {
    for await (const chunk of bytes) {
      if (size === 0) type = typeOf(name, chunk)
      await file.writeFile(chunk)
      size += chunk.length
    }
  } catch (error) {
    await file.close()
    throw error
  }
  const read = (start: number, end: number) => file.createReadStream({ start, end, autoClose: false })
  objects.set(name, { file, type, size, read })
}

export const findObject = (name: string): ServedFile | undefined => objects.get(name)

export function forgetObjects() {
  for (const { file } of objects.values()) file.close().catch((error: unknown) => console.warn('Not closed:', error))
  objects.clear()
}

/** A file that has lost its name already ends with the process, however that ends. */
async function openNamelessFile(): Promise<FileHandle> {
  const folder = await mkdtemp(join(tmpdir(), 'service-object-'))
  const file = await open(join(folder, 'object'), 'w+')
  await rm(folder, { recursive: true })
  return file
}
