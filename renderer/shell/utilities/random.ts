/** Without characters that look alike. */
const ALPHABET = 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678'

/** Fit for keys: drawn from the secure source, every character equally likely. */
export function randomString(length: number): string {
  const even = 256 - (256 % ALPHABET.length)
  let text = ''
  while (text.length < length) {
    const bytes = crypto.getRandomValues(new Uint8Array(length))
    for (const byte of bytes) if (byte < even && text.length < length) text += ALPHABET[byte % ALPHABET.length]
  }
  return text
}
