import { isLoadable } from '../../shell/loadable'
import { UnreadableFile } from './failure'
import { Turn } from './office/Turn'

export interface LoadedFile {
  data: Blob
  /** Another one for each loading. */
  id: number
  /** Says when it was last changed, where the server tells that. */
  version?: string
}

let lastId = 0

/**
 * The bytes stay with the browser until a viewer reads them: taking 20 MB over would hold the page up.
 * @param limit in bytes: of more than that nothing is kept
 * @param known what was loaded before; it is answered again if it hasn't changed
 */
export async function loadFile(
  address: string,
  limit: number,
  signal: AbortSignal,
  known?: LoadedFile,
): Promise<LoadedFile> {
  if (!isLoadable(address)) throw new UnreadableFile('missing')
  const response = await fetch(address, { signal }).catch(() => {
    throw new UnreadableFile('unreachable')
  })
  if (response.status >= 500) throw new UnreadableFile('unreachable')
  if (!response.ok) throw new UnreadableFile('missing')
  const check = (size: number): void => {
    if (size > limit) throw new UnreadableFile('large')
  }
  const [changed, length] = ['last-modified', 'content-length'].map((name) => response.headers.get(name))
  const version = changed ? `${changed}, ${length}` : undefined
  if (known && version && known.version === version) {
    await response.body?.cancel()
    return known
  }
  const promised = Number(length)
  check(promised)
  const body = promised > 0 ? response.blob() : gather(response, check, signal)
  const data = await body.catch((error: unknown) => {
    throw error instanceof UnreadableFile ? error : new UnreadableFile('unreachable')
  })
  check(data.size)
  if (data.size === 0) throw new UnreadableFile('empty')
  return { data, id: ++lastId, version }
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
