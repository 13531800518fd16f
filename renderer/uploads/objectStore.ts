import { uploadSignatures } from '../../shared/service/files'
import { CLIENT_ERROR, ClientError, RequestCancelled } from '../shell/api'
import { call } from '../shell/api/call'
import { getFileType } from './files'

export interface StoreOptions {
  /** Part of the object's name, where several pages may store at the same moment. */
  uuid?: string
  signal?: AbortSignal
  /** @param share of the bytes that have gone, 0 to 1 */
  onProgress?: (share: number) => void
}

let lastMoment = 0
/** No millisecond comes twice: objects are named by them. */
const nextMoment = (): number => (lastMoment = Math.max(Date.now(), lastMoment + 1))

/** Puts a file into the object store, at an address that the service signs for it. Resolves where it lies. */
export async function uploadFile(file: File, { uuid = '', signal, onProgress }: StoreOptions = {}): Promise<string> {
  const extension = getFileType(file.name)
  if (!extension) throw new ClientError(CLIENT_ERROR.business, '文件名缺少扩展名')
  const fileName = `${nextMoment()}${uuid}.${extension}`
  const signature = await call(uploadSignatures.sign, { body: { fileName }, signal, mustAnswer: true })
  const { url, authorization, date, host } = signature!
  // the store reads these as they stand
  const address = `${url}&authorization=${btoa(authorization)}&date=${date}&host=${host}`
  const link = linkIn(await send(address, authorization, file, signal, onProgress))
  if (!link) throw new ClientError(CLIENT_ERROR.transport)
  return link
}

/** Resolves the store's answer. Only this kind of request tells how much has gone. */
function send(
  address: string,
  authorization: string,
  file: File,
  signal?: AbortSignal,
  onProgress?: (share: number) => void,
): Promise<string> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    const abort = (): void => request.abort()
    request.open('POST', address)
    request.setRequestHeader('Authorization', authorization)
    request.upload.onprogress = ({ loaded, total, lengthComputable }) => {
      if (lengthComputable) onProgress?.(loaded / total)
    }
    request.onabort = () => reject(new RequestCancelled('取消上传'))
    request.onerror = () => reject(new ClientError(CLIENT_ERROR.transport))
    request.onload = () => resolve(request.status === 200 ? request.responseText : '')
    request.onloadend = () => signal?.removeEventListener('abort', abort)
    if (signal?.aborted) return reject(new RequestCancelled('取消上传'))
    signal?.addEventListener('abort', abort)
    // a slice has no type: with one the browser would ask the store for leave to name it, which the store refuses
    request.send(file.slice())
  })
}

/** The address in the store's answer; empty when it holds none. */
function linkIn(answer: string): string {
  try {
    const { code, data } = JSON.parse(answer) as { code?: number; data?: { link?: unknown } }
    return code === 0 && typeof data?.link === 'string' ? data.link : ''
  } catch {
    return ''
  }
}
