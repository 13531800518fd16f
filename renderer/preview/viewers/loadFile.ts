import { UnreadableFile } from './failure'
import { joinBytes } from './joinBytes'
import { Turn } from './office/Turn'

/** @param limit in bytes: of more than that nothing is kept */
export async function loadFile(address: string, limit: number, signal: AbortSignal): Promise<Uint8Array<ArrayBuffer>> {
  const response = await fetch(address, { signal }).catch(() => {
    throw new UnreadableFile('unreachable')
  })
  if (response.status >= 500) throw new UnreadableFile('unreachable')
  if (!response.ok) throw new UnreadableFile('missing')
  const turn = new Turn(signal)
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let size = 0
  const check = (length: number): void => {
    if (length > limit) throw new UnreadableFile('large')
  }
  check(Number(response.headers.get('content-length')))
  for await (const piece of response.body ?? []) {
    pieces.push(piece)
    check((size += piece.length))
    // a fast source always has the next one ready
    await turn.offer()
  }
  if (size === 0) throw new UnreadableFile('empty')
  return joinBytes(pieces, size, signal)
}
