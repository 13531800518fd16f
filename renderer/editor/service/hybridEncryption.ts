import { fromUint8Array, toUint8Array } from 'js-base64'

const IV_LENGTH = 12
/** SHA-1 is what the service decrypts with; for padding it is as safe as any. */
const RSA = { name: 'RSA-OAEP', hash: 'SHA-1' }

/**
 * Encrypts a text for the owner of a public key (PEM, or Base64 alone): a new AES key for the text, and that key by RSA.
 * Answers Base64 of both, each in Base64, with "|" between them.
 */
export async function hybridEncrypt(text: string, publicKey: string): Promise<string> {
  const body = toUint8Array(publicKey.replace(/-----[^-]+-----|\s/g, ''))
  const owner = await crypto.subtle.importKey('spki', body.slice(), RSA, false, ['encrypt'])
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, true, ['encrypt'])
  const rawKey = await crypto.subtle.exportKey('raw', key)
  const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH))
  const content = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text))
  const lockedKey = await crypto.subtle.encrypt(RSA, owner, rawKey)
  return btoa(`${base64(lockedKey)}|${base64(iv, content)}`)
}

function base64(...parts: (ArrayBuffer | Uint8Array)[]): string {
  const all = parts.flatMap((part) => [...new Uint8Array(part)])
  return fromUint8Array(new Uint8Array(all))
}
