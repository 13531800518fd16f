import JSZip, { type JSZipObject, type JSZipStreamHelper } from 'jszip'
import { UnreadableFile } from '../failure'
import { joinBytes } from '../joinBytes'

/** What may still come out of an archive, in bytes. Its own lists may lie about it. */
export interface Budget {
  left: number
}

const MB = 1024 * 1024

/** For what is read as a whole: its elements take many times as much memory. */
export const TEXT_BUDGET = 128 * MB
export const PICTURE_BUDGET = 100 * MB

/** Answers the pieces of a file in an archive one by one, until the budget is spent. */
async function unpackPieces(
  file: JSZipObject,
  budget: Budget,
  signal: AbortSignal,
  take: (piece: Uint8Array<ArrayBuffer>) => void,
): Promise<void> {
  // its types leave this function out
  const stream = (
    file as unknown as { internalStream: (type: 'uint8array') => JSZipStreamHelper<Uint8Array<ArrayBuffer>> }
  ).internalStream('uint8array')
  await new Promise<void>((resolve, reject) => {
    stream
      .on('data', (piece) => {
        budget.left -= piece.length
        if (budget.left >= 0 && !signal.aborted) return take(piece)
        stream.pause()
        reject(signal.aborted ? (signal.reason as Error) : new UnreadableFile('swelling'))
      })
      .on('error', reject)
      .on('end', resolve)
      .resume()
  })
}

export async function unpack(file: JSZipObject, budget: Budget, signal: AbortSignal): Promise<Uint8Array<ArrayBuffer>> {
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let size = 0
  await unpackPieces(file, budget, signal, (piece) => {
    pieces.push(piece)
    size += piece.length
  })
  return joinBytes(pieces, size, signal)
}

/**
 * The same archive with nothing packed in it, for readers that would unpack by themselves: some never end with what isn't
 * packed as it says. Throws if there is more than that in it.
 */
export async function unpackAll(data: Uint8Array, most: number): Promise<Uint8Array> {
  const archive = await JSZip.loadAsync(data)
  const budget = { left: most }
  const { signal } = new AbortController()
  const plain = new JSZip()
  for (const file of Object.values(archive.files))
    if (!file.dir) plain.file(file.name, await unpack(file, budget, signal))
  return plain.generateAsync({ type: 'uint8array', compression: 'STORE' })
}
