const LARGE = 1 << 20
const PAUSED_REQUEST = Buffer.from('{"method":"Fetch.requestPaused"')
const QUOTE = 0x22
const BACKSLASH = 0x5c

/**
 * A paused request carries its body twice, as text and as Base64. For an upload that is hundreds of megabytes, which
 * nobody needs: both are emptied before the message is parsed.
 */
export function withoutUploads(message: Buffer): Buffer {
  if (message.length < LARGE || !message.subarray(0, PAUSED_REQUEST.length).equals(PAUSED_REQUEST)) return message
  // Base64 holds no bracket, so that the first one ends the list
  return empty(empty(message, '"postData":"', endOfText), '"postDataEntries":[', (bytes, start) =>
    bytes.indexOf(']', start),
  )
}

function empty(message: Buffer, key: string, findEnd: (message: Buffer, start: number) => number): Buffer {
  const found = message.indexOf(key)
  if (found < 0) return message
  const start = found + key.length
  return Buffer.concat([message.subarray(0, start), message.subarray(findEnd(message, start))])
}

/** The place of the quote that ends the JSON text beginning at `start`. */
function endOfText(message: Buffer, start: number): number {
  let end = message.indexOf(QUOTE, start)
  while (isEscaped(message, end)) end = message.indexOf(QUOTE, end + 1)
  return end
}

function isEscaped(message: Buffer, position: number): boolean {
  let backslashes = 0
  while (message[position - 1 - backslashes] === BACKSLASH) backslashes++
  return backslashes % 2 === 1
}
