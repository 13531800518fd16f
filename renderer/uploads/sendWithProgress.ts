import { CLIENT_ERROR, ClientError, RequestCancelled } from '../shell/api'

export interface ProgressOptions {
  signal?: AbortSignal
  /** @param share of the bytes that have gone, 0 to 1 */
  onProgress?: (share: number) => void
}

interface Answer {
  status: number
  statusText: string
  text: string
  /** Another address has answered than the one that was asked. */
  isRedirected: boolean
}

/** Sends a body, without the user's cookies. Only this kind of request tells how much has gone. */
export function sendWithProgress(
  address: string,
  headers: Record<string, string>,
  body: XMLHttpRequestBodyInit,
  { signal, onProgress, method = 'POST' }: ProgressOptions & { method?: 'POST' | 'PUT' },
): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    const abort = (): void => request.abort()
    request.open(method, address)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ loaded, total, lengthComputable }) => {
      if (lengthComputable) onProgress?.(loaded / total)
    }
    request.onabort = () => reject(new RequestCancelled('取消上传'))
    request.onerror = () => reject(new ClientError(CLIENT_ERROR.transport))
    request.onload = () => {
      const { status, statusText, responseText: text, responseURL } = request
      resolve({ status, statusText, text, isRedirected: responseURL !== new URL(address, location.href).href })
    }
    request.onloadend = () => signal?.removeEventListener('abort', abort)
    if (signal?.aborted) return reject(new RequestCancelled('取消上传'))
    signal?.addEventListener('abort', abort)
    request.send(body)
  })
}
