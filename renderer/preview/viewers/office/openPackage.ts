import JSZip from 'jszip'
import { decodeText } from '../decodeText'
import { UnreadableFile } from '../failure'
import { countElements, MOST_ELEMENTS } from './countElements'
import { pictureTypeOf, type ReadPart, SVG } from './parts'
import { Turn } from './Turn'
import { PICTURE_BUDGET, TEXT_BUDGET, unpack } from './unpack'

export interface OfficePackage {
  read: ReadPart
  /** The address of a picture; undefined for kinds that no browser draws. */
  pictureAt: (path: string) => Promise<string | undefined>
}

/** With this begin files of the older kinds, and those that a password protects. */
const CONTAINER = [0xd0, 0xcf, 0x11, 0xe0]
/** The part that holds a file with a password; names have two bytes a letter. */
const LOCKED = 'EncryptedPackage'.split('').join('\0')

/** Unpacks the texts of an office file; its pictures wait until they are asked for. */
export async function openPackage(data: Uint8Array<ArrayBuffer>, signal: AbortSignal): Promise<OfficePackage> {
  if (CONTAINER.every((byte, index) => data[index] === byte))
    throw new UnreadableFile(new TextDecoder('latin1').decode(data).includes(LOCKED) ? 'locked' : 'older')
  const archive = await JSZip.loadAsync(data)
  const parts = new Map<string, Uint8Array>()
  const texts = Object.values(archive.files).filter(({ name }) =>
    /\.(xml|rels|vml|mht|mhtml|htm|html|xhtml)$/i.test(name),
  )
  const budget = { left: TEXT_BUDGET }
  // one by one: the first that is too much ends it
  for (const file of texts) parts.set(file.name, await unpack(file, budget, signal))

  const addresses = new Map<string, Promise<string | undefined>>()
  const load = async (path: string): Promise<string | undefined> => {
    const type = pictureTypeOf(path)
    const picture = archive.file(path)
    if (!type || !picture) return undefined
    const bytes = await unpack(picture, { left: PICTURE_BUDGET }, signal)
    if (type === SVG && (await new Turn(signal).finish(countElements(decodeText(bytes)))) > MOST_ELEMENTS)
      return undefined
    return signal.aborted ? undefined : URL.createObjectURL(new Blob([bytes], { type }))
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
