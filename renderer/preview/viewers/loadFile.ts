import { UnreadableFile } from './failure'

/** @param limit in bytes: of more than that nothing is kept */
export async function loadFile(address: string, limit: number, signal: AbortSignal): Promise<Uint8Array<ArrayBuffer>> {
  const response = await fetch(address, { signal }).catch(() => {
    throw new UnreadableFile('unreachable')
  })
  if (response.status >= 500) throw new UnreadableFile('unreachable')
  if (!response.ok) throw new UnreadableFile('missing')
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let size = 0
  const check = (length: number): void => {
    if (length > limit) throw new UnreadableFile('large')
  }
  check(Number(response.headers.get('content-length')))
  for await (const piece of response.body ?? []) {
    pieces.push(piece)
    check((size += piece.length))
  }
  if (size === 0) throw new UnreadableFile('empty')
  return new Uint8Array(await new Blob(pieces).arrayBuffer())
}
