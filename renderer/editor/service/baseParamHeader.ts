import { encode } from 'js-base64'
import { type EditorApiResponse, EDITOR_SUCCESS, editor } from '../../../shared/service/editor'
import { requestTo } from '../../shell/api/requestTo'
import { hybridEncrypt } from './hybridEncryption'

const KEY_LASTS_MS = 600_000

let cached: { key: string; since: number } | undefined
let onItsWay: Promise<string | undefined> | undefined

/** The service's public key, for all clients of the page; nothing when it can't be had, and then the next call asks again. */
function getRSAPublicKey(): Promise<string | undefined> {
  if (cached && Date.now() - cached.since < KEY_LASTS_MS) return Promise.resolve(cached.key)
  onItsWay ??= fetchKey().finally(() => (onItsWay = undefined))
  return onItsWay
}

async function fetchKey(): Promise<string | undefined> {
  try {
    const response = await fetch(requestTo(editor.publicKey).address)
    const { code, data } = (await response.json()) as EditorApiResponse<{ publicKey?: string }>
    if (code === EDITOR_SUCCESS && data?.publicKey) {
      cached = { key: data.publicKey, since: Date.now() }
      return cached.key
    }
    console.warn('No public key of the editor service:', code)
  } catch (error) {
    console.warn('No public key of the editor service:', error)
  }
  return undefined
}

/**
 * What every call tells about its conversation: encrypted, or as it is while the service gives no key. Nothing when its
 * key can't be used; then the next call asks for another one.
 */
export async function writeBaseParam(fields: object): Promise<string | undefined> {
  const text = JSON.stringify(fields)
  const key = await getRSAPublicKey()
  if (!key) return encode(text)
  try {
    return await hybridEncrypt(text, key)
  } catch (error) {
    console.warn('The public key of the editor service can’t be used:', error)
    cached = undefined
    return undefined
  }
}
