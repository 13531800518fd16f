import { isUtf8 } from 'node:buffer'
import { existsSync } from 'node:fs'
import { basename, join, parse } from 'node:path'
import { app } from '../app/app'
import { browser } from '../chromium/browser'
import type { Protocol } from '../chromium/protocol'
import type { WebContents } from '../contents/webContents'
import type { WebFrameMain } from '../contents/webFrameMain'
import { shellEvent } from '../shellObject'
import { DownloadItem, type DownloadDetails, type DownloadSource } from './downloadItem'
import type { Session } from './session'

type Header = Protocol.Fetch.HeaderEntry
const PIECE = 256 * 1024

/** Who began a download. The origin is empty when the host did, and where a page goes through its history. */
interface Initiator {
  contents: WebContents
  frame: WebFrameMain
  origin: string
}

function initiatorIn(contents: WebContents, frameId: string): Initiator {
  const frame = contents.innerFrames.find(frameId)
  const { pendingUrl, isTraversing } = contents.state
  const isNamed = frame !== contents.mainFrame || (pendingUrl === '' && !isTraversing)
  return { contents, frame, origin: isNamed ? frame.origin : '' }
}

const SHOWN_BY_PAGES =
  /^(text\/(html|plain|css|xml|javascript)|image\/|audio\/|video\/|application\/(xhtml\+xml|xml|json|pdf|javascript)|multipart\/x-mixed)/i

const valueOf = (headers: Header[], name: string): string =>
  headers.find((header) => header.name.toLowerCase() === name)?.value ?? ''

/** An answer to a navigation that no page can show, or that says it is a file. */
export function isDownload(url: string, statusCode: number, headers: Header[]): boolean {
  if (statusCode !== 200 || !url.startsWith('http')) return false
  const type = valueOf(headers, 'content-type')
  return /^\s*attachment/i.test(valueOf(headers, 'content-disposition')) || (type !== '' && !SHOWN_BY_PAGES.test(type))
}

/**
 * Takes a page's request over, and the page stays as it was. While a body is taken from Chromium the page can't hear the
 * host, and its next download would end this one: so the host fetches once more what can be fetched again.
 */
export async function offerResponse(
  session: Session,
  contents: WebContents,
  { requestId, request, frameId, responseHeaders = [] }: Protocol.Fetch.requestPausedPayload,
  chain: string[],
): Promise<void> {
  const { page } = contents
  const initiator = initiatorIn(contents, frameId)
  if (request.method === 'GET') {
    await page.sendNow('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    const { Referer: referer = '', 'User-Agent': agent = '' } = request.headers
    return fetchDownload(session, request.url, { referer, 'user-agent': agent }, initiator, chain)
  }
  const { stream } = await page.sendNow('Fetch.takeResponseBodyAsStream', { requestId })
  const details = describe(chain, (name) => valueOf(responseHeaders, name))
  if (valueOf(responseHeaders, 'content-encoding')) details.totalBytes = 0
  offer(session, initiator, details, {
    read: async () => {
      const { data, base64Encoded, eof } = await page.sendNow('IO.read', { handle: stream, size: PIECE })
      const piece = Buffer.from(data, base64Encoded ? 'base64' : 'utf8')
      return eof && piece.length === 0 ? null : piece
    },
    close: async () => {
      // the page may be closed by now
      await page.sendNow('IO.close', { handle: stream }).catch(() => {})
      await page.sendNow('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(() => {})
    },
  })
}

/** `downloadURL`: the host fetches the file itself, with the cookies of its address. */
export async function fetchDownload(
  session: Session,
  url: string,
  headers: Record<string, string> = {},
  initiator?: Initiator,
  earlier = [url],
  wantedName = '',
): Promise<void> {
  const cookies = await session.cookies.get({ url })
  const cookie = cookies.map(({ name, value }) => `${name}=${value}`).join('; ')
  const abort = new AbortController()
  const response = await fetch(url, {
    headers: { ...(cookie && { cookie }), ...headers },
    signal: abort.signal,
  }).catch((error: unknown) => {
    console.warn(`The download of ${url} failed: ${String(error)}`)
    return undefined
  })
  const reader = response?.ok ? response.body?.getReader() : undefined
  const chain = response?.redirected ? [...earlier, response.url] : earlier
  const details = describe(chain, (name) => response?.headers.get(name) ?? '')
  if (wantedName && !/filename/i.test(details.contentDisposition)) details.filename = basename(wantedName)
  // the length of a compressed body says nothing about the file
  if (response?.headers.has('content-encoding')) details.totalBytes = 0
  offer(session, initiator, details, {
    read: async () => {
      if (!reader) throw new Error(`answered with status ${response?.status ?? 'none'}`)
      const { done, value } = await reader.read()
      return done ? null : Buffer.from(value)
    },
    close: async () => abort.abort(),
  })
}

function offer(
  session: Session,
  initiator: Initiator | undefined,
  details: DownloadDetails,
  source: DownloadSource,
): void {
  void announce(session, initiator, details).receive(source)
}

function announce(session: Session, initiator: Initiator | undefined, details: DownloadDetails): DownloadItem {
  const item = new DownloadItem(details, unusedPath(details.filename), initiator?.origin ?? '')
  const event = shellEvent()
  session.emit('will-download', event, item, initiator?.contents ?? null, initiator?.frame ?? null)
  if (event.defaultPrevented) item.cancel()
  return item
}

/** Downloads of blob: and data: addresses reach no hook: Chromium writes them into `folder`, and an item follows. */
export async function followChromiumDownloads(session: Session, folder: string): Promise<void> {
  const items = new Map<string, DownloadItem>()
  browser.on({
    'Browser.downloadWillBegin': ({ frameId, guid, url, suggestedFilename }) => {
      const [contents, requests] = session.findPage(frameId) ?? []
      const initiator = contents && initiatorIn(contents, frameId)
      if (contents && requests?.stoppedLinks.delete(url)) {
        const headers = { referer: contents.state.url, 'user-agent': contents.getUserAgent() }
        return void fetchDownload(session, url, headers, initiator, [url], suggestedFilename)
      }
      const details = { ...describe([url], () => ''), filename: basename(suggestedFilename) || 'download' }
      items.set(guid, announce(session, initiator, details))
    },
    'Browser.downloadProgress': ({ guid, state, filePath, totalBytes }) => {
      const item = items.get(guid)
      if (!item || state === 'inProgress') return
      items.delete(guid)
      // a tool may have moved Chromium's folder
      item.takeFile(filePath ?? join(folder, guid), totalBytes, state === 'completed')
    },
  })
  await browser.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folder,
    eventsEnabled: true,
  })
}

const describe = (chain: string[], header: (name: string) => string): DownloadDetails => ({
  chain,
  filename: filenameOf(header('content-disposition'), chain.at(-1)!),
  mimeType: header('content-type').split(';')[0] ?? '',
  totalBytes: Number(header('content-length')) || 0,
  lastModified: header('last-modified'),
  etag: header('etag'),
  contentDisposition: header('content-disposition'),
})

/** The name that the server gives, else the last part of the address. Never a path. */
export function filenameOf(contentDisposition: string, url: string): string {
  const [, encoded] = /filename\*=(?:UTF-8'[^']*')?([^;]+)/i.exec(contentDisposition) ?? []
  const [, quoted, plain] = /filename=(?:"([^"]+)|([^";]+))/i.exec(contentDisposition) ?? []
  const named = encoded ?? readBytes(quoted ?? plain) ?? (URL.canParse(url) ? new URL(url).pathname : '')
  return basename(decode(named.trim()).replaceAll('\\', '/')) || 'download'
}

/** Headers come as one character a byte, and many servers write names as they are: in UTF-8, or as China's computers did. */
function readBytes(text: string | undefined): string | undefined {
  if (!text || /[\u0100-\uffff]/.test(text)) return text
  const bytes = Buffer.from(text, 'latin1')
  return new TextDecoder(isUtf8(bytes) ? 'utf-8' : 'gb18030').decode(bytes)
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

function unusedPath(filename: string): string {
  const folder = app.getPath('downloads')
  const { name, ext } = parse(filename)
  let path = join(folder, filename)
  for (let count = 1; existsSync(path); count++) path = join(folder, `${name} (${count})${ext}`)
  return path
}
