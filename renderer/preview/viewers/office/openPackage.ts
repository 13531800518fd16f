import JSZip from 'jszip'
import { UnreadableFile } from '../failure'
import { pictureTypeOf, type ReadPart } from './parts'

export interface OfficePackage {
  read: ReadPart
  /** The address of a picture; undefined for kinds that no browser draws. */
  pictureAt: (path: string) => Promise<string | undefined>
}

const CONTAINER = [0xd0, 0xcf, 0x11, 0xe0]

/** Unpacks the texts of an office file; its pictures wait until they are asked for. */
export async function openPackage(data: Uint8Array<ArrayBuffer>, signal: AbortSignal): Promise<OfficePackage> {
  // files with a password are wrapped in the older container format
  if (CONTAINER.every((byte, index) => data[index] === byte)) throw new UnreadableFile('locked')
  const archive = await JSZip.loadAsync(data)
  const parts = new Map<string, Uint8Array>()
  const texts = Object.values(archive.files).filter(({ name }) => /\.(xml|rels)$/i.test(name))
  await Promise.all(texts.map(async (file) => parts.set(file.name, await file.async('uint8array'))))

  const addresses = new Map<string, Promise<string | undefined>>()
  const load = async (path: string): Promise<string | undefined> => {
    const type = pictureTypeOf(path)
    const bytes = type && (await archive.file(path)?.async('arraybuffer'))
    return bytes && !signal.aborted ? URL.createObjectURL(new Blob([bytes], { type })) : undefined
  }
  signal.addEventListener('abort', () => {
    for (const address of addresses.values())
      void address.then(
        (known) => known && URL.revokeObjectURL(known),
        () => {}, // whoever asked for it has been told
      )
  })
  return {
    read: (path) => parts.get(path),
    pictureAt: (path) => {
      const known = addresses.get(path) ?? load(path)
      addresses.set(path, known)
      return known
    },
  }
}
