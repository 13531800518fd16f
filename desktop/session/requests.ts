import type { Command, EventHandlers, Parameters, Protocol } from '../chromium/protocol'
import type { WebContents } from '../contents/webContents'
import { isDownload, offerResponse } from './downloads'
import type { Session } from './session'
import type { HookName, RequestDetails } from './webRequest'

type Paused = Protocol.Fetch.requestPausedPayload
type Header = Protocol.Fetch.HeaderEntry

/** What the host is told about a request, from its first hook to its end. */
interface RequestRecord {
  id: number
  url: string
  /** The addresses through which it came, its own the last. */
  chain: string[]
  method: string
  resourceType: string
  frameId: string | undefined
  statusCode: number
  /** The host knows that it has failed. */
  hasFailed: boolean
}

const RESOURCE_TYPES: Partial<Record<Protocol.Network.ResourceType, string>> = {
  Stylesheet: 'stylesheet',
  Script: 'script',
  Image: 'image',
  Font: 'font',
  XHR: 'xhr',
  Fetch: 'xhr',
  Preflight: 'xhr',
  Ping: 'ping',
  Media: 'media',
  WebSocket: 'webSocket',
}

/** In milliseconds. */
const AFTER_START = 1000

let lastId = 0

/** The requests of one page, brought to the session's hooks. */
export class Requests {
  /** Addresses that links wanted to save; the host fetches them once Chromium has told the file's name. */
  readonly stoppedLinks = new Set<string>()
  private isExact = false
  private readonly records = new Map<string, RequestRecord>()

  constructor(
    private readonly session: Session,
    private readonly contents: WebContents,
  ) {}

  /**
   * Documents always wait for the host, which may stop a navigation or take the answer as a download. Other requests wait
   * only while a hook wants to see them.
   */
  async intercept(): Promise<void> {
    const { webRequest } = this.session
    const patterns = (requestStage: 'Request' | 'Response', wanted: string[]): Protocol.Fetch.RequestPattern[] => [
      { urlPattern: '*', requestStage, resourceType: 'Document' },
      ...wanted.map((urlPattern) => ({ urlPattern, requestStage })),
    ]
    const wanted = (...names: HookName[]) => webRequest.wanted(names, this.isExact)
    await this.contents.page.sendNow('Fetch.enable', {
      patterns: [
        ...patterns('Request', wanted('onBeforeRequest', 'onBeforeSendHeaders', 'onSendHeaders')),
        ...patterns('Response', wanted('onHeadersReceived')),
      ],
    })
  }

  /**
   * Chromium copies the body into each request that it brings: a large upload would stop everything for a minute. What the
   * hooks exclude has to pass unseen, but no page should wait for that at its start.
   */
  private becomeExact(): void {
    if (this.isExact) return
    this.isExact = true
    setTimeout(() => this.update(), AFTER_START).unref()
  }

  /** After a change of the hooks. A page that isn't ready yet asks for them itself. */
  update(): void {
    if (this.contents.page.targetId) this.intercept().catch(() => {})
  }

  addressOf(networkId: string): { url: string; frameId: string | undefined } | undefined {
    return this.records.get(networkId)
  }

  readonly handlers: EventHandlers = {
    'Page.loadEventFired': () => {
      // sites upload nothing that the host excludes
      if (this.contents.state.url.startsWith('file:')) this.becomeExact()
    },
    // beside the queue of events: a hook may take its time
    'Fetch.requestPaused': (paused) => {
      this.handle(paused).catch((error: unknown) => {
        // the page may have given up the request meanwhile
        if (!this.contents.isDestroyed() && !/Invalid InterceptionId/.test(String(error))) console.error(error)
      })
    },
    'Network.requestWillBeSent': ({ requestId, request, frameId, redirectResponse }) => {
      const record = this.record(requestId)
      if (redirectResponse)
        this.session.webRequest.tell('onBeforeRedirect', {
          ...this.describe(record),
          redirectURL: request.url,
          statusCode: redirectResponse.status,
          fromCache: false,
        })
      Object.assign(record, { url: request.url, method: request.method, frameId })
    },
    'Network.responseReceived': ({ requestId, response }) => {
      const record = this.records.get(requestId)
      if (!record) return
      record.statusCode = response.status
      this.session.webRequest.tell('onResponseStarted', {
        ...this.describe(record),
        fromCache: response.fromDiskCache ?? false,
      })
    },
    'Network.loadingFinished': ({ requestId }) => {
      const record = this.records.get(requestId)
      this.records.delete(requestId)
      if (record) this.session.webRequest.tell('onCompleted', { ...this.describe(record), fromCache: false })
    },
    'Network.loadingFailed': ({ requestId, errorText }) => {
      const record = this.records.get(requestId)
      this.records.delete(requestId)
      if (record) this.tellFailure(record, errorText)
    },
  }

  private tellFailure(record: RequestRecord, error: string): void {
    if (record.hasFailed) return
    record.hasFailed = true
    this.session.webRequest.tell('onErrorOccurred', { ...this.describe(record), error, fromCache: false })
  }

  private record(networkId: string): RequestRecord {
    const known = this.records.get(networkId)
    if (known) return known
    const record: RequestRecord = {
      id: ++lastId,
      url: '',
      chain: [],
      method: 'GET',
      resourceType: 'other',
      frameId: undefined,
      statusCode: 0,
      hasFailed: false,
    }
    this.records.set(networkId, record)
    return record
  }

  private describe({ id, url, method, resourceType, statusCode }: RequestRecord) {
    return { id, url, method, resourceType, statusCode, webContentsId: this.contents.id, timestamp: Date.now() }
  }

  /** A press on a link that names a file begins no navigation, but asks for a document all the same. */
  private isOfDownloadLink({ networkId = '', resourceType, responseStatusCode, request }: Paused): boolean {
    const isAsked = resourceType === 'Document' && request.method === 'GET' && responseStatusCode === undefined
    return isAsked && request.url.startsWith('http') && !this.records.has(networkId)
  }

  private async handle(paused: Paused): Promise<void> {
    if (this.isOfDownloadLink(paused)) {
      this.stoppedLinks.add(paused.request.url)
      return this.stop(paused.requestId, 'Aborted')
    }
    const record = this.record(paused.networkId ?? paused.requestId)
    const { request, frameId, resourceType } = paused
    if (record.chain.at(-1) !== request.url) record.chain.push(request.url)
    const documentType = frameId === this.contents.page.targetId ? 'mainFrame' : 'subFrame'
    Object.assign(record, {
      url: request.url,
      method: request.method,
      frameId,
      resourceType: resourceType === 'Document' ? documentType : (RESOURCE_TYPES[resourceType] ?? 'other'),
    })
    const details = {
      ...this.describe(record),
      webContents: this.contents,
      frame: this.contents.innerFrames.find(frameId),
      referrer: request.headers.Referer ?? '',
      uploadData: request.postDataEntries?.map(({ bytes = '' }) => ({ bytes: Buffer.from(bytes, 'base64') })),
    }
    if (paused.responseErrorReason) {
      // on the way back the load's end tells the exact name: a form's old answer may be gone, which counts as "Failed" here
      if (!this.contents.state.isTraversing)
        this.tellFailure(record, `net::ERR${paused.responseErrorReason.replaceAll(/[A-Z]/g, '_$&').toUpperCase()}`)
      // the page before it is still there, and the host may have stopped the load
      await this.go('Fetch.continueRequest', { requestId: paused.requestId })
    } else if (paused.responseStatusCode === undefined) await this.handleRequest(paused, details)
    else await this.handleResponse(paused, paused.responseStatusCode, details, record.chain)
  }

  private async handleRequest(paused: Paused, details: RequestDetails): Promise<void> {
    const { requestId, request } = paused
    const { webRequest } = this.session
    if (
      details.resourceType === 'mainFrame' &&
      !this.contents.mayNavigate(request.url, Boolean(paused.redirectedRequestId))
    )
      return this.stop(requestId, 'Aborted')

    const before = await webRequest.ask('onBeforeRequest', details)
    if (before.cancel) return this.stop(requestId, 'BlockedByClient')
    if (before.redirectURL)
      return this.go('Fetch.fulfillRequest', {
        requestId,
        responseCode: 307,
        responseHeaders: redirectHeaders(before.redirectURL, request.headers.Origin),
      })

    const requestHeaders = { ...request.headers }
    const sending = await webRequest.ask('onBeforeSendHeaders', { ...details, requestHeaders })
    if (sending.cancel) return this.stop(requestId, 'BlockedByClient')
    webRequest.tell('onSendHeaders', {
      ...details,
      requestHeaders: sending.requestHeaders ?? request.headers,
    })
    await this.go('Fetch.continueRequest', {
      requestId,
      headers: sending.requestHeaders && toEntries(sending.requestHeaders),
    })
  }

  /** With or without changes the body goes on streaming. */
  private async handleResponse(
    paused: Paused,
    statusCode: number,
    details: RequestDetails,
    chain: string[],
  ): Promise<void> {
    const { requestId, responseHeaders = [], responseStatusText = '' } = paused
    const statusLine = `HTTP/1.1 ${statusCode} ${responseStatusText}`.trim()
    const answer = await this.session.webRequest.ask('onHeadersReceived', {
      ...details,
      statusCode,
      statusLine,
      responseHeaders: toRecord(responseHeaders),
    })
    if (answer.cancel) return this.stop(requestId, 'BlockedByClient')
    if (paused.resourceType === 'Document' && isDownload(paused.request.url, statusCode, responseHeaders))
      return offerResponse(this.session, this.contents, paused, chain)
    if (!answer.responseHeaders && !answer.statusLine) return this.go('Fetch.continueResponse', { requestId })
    await this.go('Fetch.continueResponse', {
      requestId,
      responseCode: Number(answer.statusLine?.split(' ')[1] ?? statusCode),
      responsePhrase: responseStatusText || undefined,
      responseHeaders: answer.responseHeaders ? toEntries(answer.responseHeaders) : responseHeaders,
    })
  }

  private stop(requestId: string, errorReason: Protocol.Network.ErrorReason): Promise<void> {
    return this.go('Fetch.failRequest', { requestId, errorReason })
  }

  private async go<C extends Command>(command: C, parameters: Parameters<C>): Promise<void> {
    await this.contents.page.sendNow(command, parameters)
  }
}

function toRecord(headers: Header[]): Record<string, string[]> {
  const record: Record<string, string[]> = {}
  for (const { name, value } of headers) record[name] = [...(record[name] ?? []), value]
  return record
}

const toEntries = (headers: Record<string, string | string[]>): Header[] =>
  Object.entries(headers).flatMap(([name, values]) => [values].flat().map((value) => ({ name, value: String(value) })))

const redirectHeaders = (target: string, origin: string | undefined): Header[] => [
  { name: 'Location', value: target },
  { name: 'Access-Control-Allow-Origin', value: origin ?? '*' },
  { name: 'Access-Control-Allow-Credentials', value: 'true' },
]
