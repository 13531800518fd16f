import { constants, createDecipheriv, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import type { IncomingHttpHeaders } from 'node:http'

const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })

export const publicKeyText = () => publicKey.export({ type: 'spki', format: 'pem' }).toString()

/** Bytes of the beginning and of the end of what is encrypted. */
const [IV, TAG] = [12, 16]

/** What a page tells about itself and its conversation with every call. */
export interface BaseParam {
  isEncrypted: boolean
  fields: Record<string, unknown>
}

/** Nothing when the call told nothing; "unreadable" when it was encrypted for somebody else, or damaged. */
export function readBaseParam(headers: IncomingHttpHeaders): BaseParam | 'unreadable' | undefined {
  const sent = headers['x-auth-baseparam']
  if (typeof sent !== 'string') return undefined
  try {
    const text = Buffer.from(sent, 'base64').toString()
    const [key, content] = text.split('|')
    // a page that couldn't have the key sends the record as it is
    const isEncrypted = !text.startsWith('{') && key !== undefined && content !== undefined
    const fields: unknown = JSON.parse(isEncrypted ? decrypt(key, content) : text)
    return fields instanceof Object ? { isEncrypted, fields: fields as BaseParam['fields'] } : 'unreadable'
  } catch {
    return 'unreadable'
  }
}

/** A key of its own for each call, encrypted for this service, and the record encrypted with it. */
function decrypt(key: string, content: string): string {
  const padding = { key: privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha1' }
  const bytes = Buffer.from(content, 'base64')
  const cipher = createDecipheriv(
    'aes-256-gcm',
    privateDecrypt(padding, Buffer.from(key, 'base64')),
    bytes.subarray(0, IV),
  )
  cipher.setAuthTag(bytes.subarray(-TAG))
  return Buffer.concat([cipher.update(bytes.subarray(IV, -TAG)), cipher.final()]).toString()
}
