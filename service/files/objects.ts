import { createReadStream, existsSync } from 'node:fs'
import { mkdtemp, open, rm, type FileHandle } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { replaceFile } from '../../main/store/replaceFile'
import type { ServedFile } from '../http/sendFile'
import { keptFile } from '../keeping/folder'
import { keptMap } from '../keeping/kept'
import { typeOf } from './types'

const objects = keptMap<string, Pick<ServedFile, 'type' | 'size'>>('stored files')
/** Those that end with the process. */
const nameless = new Map<string, FileHandle>()
let lastPart = 0

/** Writes an object as it arrives: however large it is, it takes no memory. */
export async function keepObject(name: string, bytes: AsyncIterable<Uint8Array> | Uint8Array[]) {
  const path = keptFile(name)
  // whoever reads the former one goes on with that
  const part = `${path}.${++lastPart}.part`
  const file = path ? await open(part, 'w', 0o600) : await openNamelessFile()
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
    if (path) await rm(part)
    throw error
  }
  if (path) {
    await file.close()
    replaceFile(part, path)
  } else nameless.set(name, file)
  objects.set(name, { type, size })
}

export function findObject(name: string): ServedFile | undefined {
  const object = objects.get(name)
  if (!object) return undefined
  const file = nameless.get(name)
  if (file) return { ...object, read: (start, end) => file.createReadStream({ start, end, autoClose: false }) }
  const path = keptFile(name)
  if (!path || !existsSync(path)) return undefined
  return { ...object, read: (start, end) => createReadStream(path, { start, end }) }
}

/** Before all else is forgotten, their names too. */
export async function forgetObjects() {
  const paths = [...objects.keys()].flatMap((name) => keptFile(name) ?? [])
  await Promise.all(paths.map((path) => rm(path, { force: true })))
  for (const file of nameless.values()) file.close().catch((error: unknown) => console.warn('Not closed:', error))
  nameless.clear()
}

/** A file that has lost its name already ends with the process, however that ends. */
async function openNamelessFile(): Promise<FileHandle> {
  const folder = await mkdtemp(join(tmpdir(), 'service-object-'))
  const file = await open(join(folder, 'object'), 'w+')
  await rm(folder, { recursive: true })
  return file
}
