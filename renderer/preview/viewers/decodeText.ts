import { finish, type Steps } from './office/Turn'

/** In bytes. */
const STEP = 512 * 1024

function* decode(data: Uint8Array, label: string, fatal = false): Steps<string> {
  const decoder = new TextDecoder(label, { fatal })
  let text = ''
  for (let at = 0; at < data.length; at += STEP) {
    text += decoder.decode(data.subarray(at, at + STEP), { stream: true })
    yield
  }
  return text + decoder.decode()
}

/** Texts come in UTF-8 or UTF-16, and older Chinese ones in the national encoding. */
export function* decodeInSteps(data: Uint8Array): Steps<string> {
  const isWide = (data[0] === 0xff && data[1] === 0xfe) || (data[0] === 0xfe && data[1] === 0xff)
  if (isWide) return yield* decode(data, data[0] === 0xff ? 'utf-16le' : 'utf-16be')
  try {
    return yield* decode(data, 'utf-8', true)
  } catch {
    return yield* decode(data, 'gb18030')
  }
}

export const decodeText = (data: Uint8Array): string => finish(decodeInSteps(data))
