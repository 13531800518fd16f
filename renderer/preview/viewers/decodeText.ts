/** Texts come in UTF-8 or UTF-16, and older Chinese ones in the national encoding. */
export function decodeText(data: Uint8Array): string {
  const isWide = (data[0] === 0xff && data[1] === 0xfe) || (data[0] === 0xfe && data[1] === 0xff)
  if (isWide) return new TextDecoder(data[0] === 0xff ? 'utf-16le' : 'utf-16be').decode(data)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(data)
  } catch {
    return new TextDecoder('gb18030').decode(data)
  }
}
