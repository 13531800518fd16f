import { joinBytes } from './joinBytes'

/** In bytes. */
const STEP = 1024 * 1024

/** Piece by piece: a blob's `arrayBuffer` fetches all of them in one go, which holds the page up. */
export async function* readPieces(file: Blob, signal: AbortSignal): AsyncGenerator<Uint8Array<ArrayBuffer>, void> {
  for (let at = 0; at < file.size; at += STEP) {
    const piece = await file.slice(at, at + STEP).arrayBuffer()
    signal.throwIfAborted()
    yield new Uint8Array(piece)
  }
}

export const readBytes = (file: Blob, signal: AbortSignal): Promise<Uint8Array<ArrayBuffer>> =>
  joinBytes(readPieces(file, signal), file.size, signal)
