import { isLoadable } from '../../shell/loadable'
import { UnreadableFile } from './failure'
import { Turn } from './office/Turn'

/**
 * The bytes stay with the browser until a viewer reads them: taking 20 MB over would hold the page up.
 * @param limit in bytes: of more than that nothing is kept
 */
export async function loadFile(address: string, limit: number, signal: AbortSignal): Promise<Blob> {
  if (!isLoadable(address)) throw new UnreadableFile('missing')
  const response = await fetch(address, { signal }).catch(() => {
    throw new UnreadableFile('unreachable')
  })
  if (response.status >= 500) throw new UnreadableFile('unreachable')
  if (!response.ok) throw new UnreadableFile('missing')
  const check = (size: number): void => {
    if (size > limit) throw new UnreadableFile('large')
  }
  const promised = Number(response.headers.get('content-length'))
  check(promised)
  const body = promised > 0 ? response.blob() : gather(response, check, signal)
  const file = await body.catch((error: unknown) => {
    throw error instanceof UnreadableFile ? error : new UnreadableFile('unreachable')
  })
  check(file.size)
  if (file.size === 0) throw new UnreadableFile('empty')
  return file
}

/** Nobody has said how much will come: it may have no end. */
async function gather(response: Response, check: (size: number) => void, signal: AbortSignal): Promise<Blob> {
  const turn = new Turn(signal)
  const pieces: Blob[] = []
  let size = 0
  for await (const piece of response.body ?? []) {
    check((size += piece.length))
    pieces.push(new Blob([piece]))
    // a fast source always has the next one ready
    await turn.offer()
  }
  return new Blob(pieces)
}
