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

export async function readBytes(file: Blob, signal: AbortSignal): Promise<Uint8Array<ArrayBuffer>> {
  const whole = new Uint8Array(file.size)
  let at = 0
  for await (const piece of readPieces(file, signal)) {
    whole.set(piece, at)
    at += piece.length
  }
  return whole
}
