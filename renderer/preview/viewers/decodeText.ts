import { finish, type Steps } from './office/Turn'
import { readPieces } from './readBytes'

/** Texts come in UTF-8 or UTF-16. Of the first the decoder throws a `TypeError` where it is something else. */
function decoderFor([first, second]: Uint8Array): TextDecoder {
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le')
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be')
  return new TextDecoder('utf-8', { fatal: true })
}

/** The national encoding of older Chinese texts. */
const olderDecoder = (): TextDecoder => new TextDecoder('gb18030')

/** In bytes. */
const STEP = 512 * 1024

function* decode(data: Uint8Array, decoder: TextDecoder): Steps<string> {
  let text = ''
  for (let at = 0; at < data.length; at += STEP) {
    text += decoder.decode(data.subarray(at, at + STEP), { stream: true })
    yield
  }
  return text + decoder.decode()
}

export function* decodeInSteps(data: Uint8Array): Steps<string> {
  try {
    return yield* decode(data, decoderFor(data))
  } catch {
    return yield* decode(data, olderDecoder())
  }
}

export const decodeText = (data: Uint8Array): string => finish(decodeInSteps(data))

/** In pieces: to join a long text holds the page up, and so does to search in what was joined. */
export async function readTexts(file: Blob, signal: AbortSignal): Promise<string[]> {
  const read = async (decoder: TextDecoder): Promise<string[]> => {
    const texts: string[] = []
    for await (const piece of readPieces(file, signal)) texts.push(decoder.decode(piece, { stream: true }))
    texts.push(decoder.decode())
    return texts
  }
  try {
    return await read(decoderFor(new Uint8Array(await file.slice(0, 2).arrayBuffer())))
  } catch (error) {
    if (!(error instanceof TypeError)) throw error
    return read(olderDecoder())
  }
}
