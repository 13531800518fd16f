import { uploadSignatures } from '../../shared/service/files'
import { CLIENT_ERROR, ClientError } from '../shell/api'
import { call } from '../shell/api/call'
import { extensionOf } from '../shell/utilities/fileKinds'
import { type ProgressOptions, sendWithProgress } from './sendWithProgress'

export interface StoreOptions extends ProgressOptions {
  /** Part of the object's name, where several pages may store at the same moment. */
  uuid?: string
  /** The service looks at the picture before it gives leave to store it. */
  isInspected?: boolean
}

let lastMoment = 0
/** No millisecond comes twice: objects are named by them. */
const nextMoment = (): number => (lastMoment = Math.max(Date.now(), lastMoment + 1))

/** Puts a file into the object store, at an address that the service signs for it. Resolves where it lies. */
export async function uploadFile(file: File, options: StoreOptions = {}): Promise<string> {
  const { uuid = '', isInspected, signal, onProgress } = options
  const extension = extensionOf(file.name)
  if (!extension) throw new ClientError(CLIENT_ERROR.business, '文件名缺少扩展名')
  const fileName = `${nextMoment()}${uuid}.${extension}`
  const signature = isInspected
    ? await call(uploadSignatures.signPicture, { body: { file }, signal, mustAnswer: true })
    : await call(uploadSignatures.sign, { body: { fileName }, signal, mustAnswer: true })
  const { url, authorization, date, host } = signature!
  // the store reads these as they stand
  const address = `${url}&authorization=${btoa(authorization)}&date=${date}&host=${host}`
  // a slice has no type: with one the browser would ask the store for leave to name it, which the store refuses
  const { status, text } = await sendWithProgress(address, { Authorization: authorization }, file.slice(), {
    signal,
    onProgress,
  })
  const link = status === 200 && linkIn(text)
  if (!link) throw new ClientError(CLIENT_ERROR.transport)
  return link
}

/** For an `UploadQueue` that keeps the addresses of its files. */
export function intoObjectStore({ file }: { file?: File }, options: StoreOptions): Promise<string> {
  if (!file) throw new Error('Only a file of this machine can be stored')
  return uploadFile(file, options)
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
