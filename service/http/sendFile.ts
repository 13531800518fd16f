import { Readable } from 'node:stream'
import type { Call } from './Call'

export interface ServedFile {
  type: string
  size: number
  /** `end` belongs to the piece. */
  read: (start: number, end: number) => Readable
}

/** What is stored here may come from anywhere: as a page it may run and open its links, but has no part in this origin. */
const CAN_RUN = /html|xml|svg/

/** Answers with a file, or with the piece that a player asks for. The query `download` names a file to save it as. */
export function sendFile({ request, response, url }: Call, { type, size, read }: ServedFile) {
  const saveAs = url.searchParams.get('download')
  const headers = {
    'Content-Type': type,
    'Accept-Ranges': 'bytes',
    'X-Content-Type-Options': 'nosniff',
    ...(CAN_RUN.test(type) && { 'Content-Security-Policy': 'sandbox allow-scripts allow-popups' }),
    ...(saveAs && { 'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(saveAs)}` }),
  }
  const [isRange, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '') ?? []
  if (!isRange || !(from || to)) {
    response.writeHead(200, { ...headers, 'Content-Length': size })
    if (size === 0) response.end()
    else read(0, size - 1).pipe(response)
    return
  }
  // "-500" asks for the last 500 bytes
  const start = from ? Number(from) : Math.max(size - Number(to), 0)
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  if (start > end) return void response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
  response.writeHead(206, {
    ...headers,
    'Content-Length': end - start + 1,
    'Content-Range': `bytes ${start}-${end}/${size}`,
  })
  read(start, end).pipe(response)
}

export const sendBytes = (call: Call, type: string, bytes: Uint8Array) =>
  sendFile(call, { type, size: bytes.length, read: (start, end) => Readable.from([bytes.subarray(start, end + 1)]) })
