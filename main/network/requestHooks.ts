/** All request hooks of the default session: it holds one listener for each kind, so a second module would undo them. */
import { app, type OnBeforeSendHeadersListenerDetails, session, webContents, type WebFrameMain } from 'electron'
import { clientType } from '../client/clientType'
import { configuration } from '../configuration'
import { addressOf, isRendererAddress } from '../pages'
import { mainStore } from '../store/mainStore'
import {
  type CrossOriginGrant,
  getHeader,
  grantAccess,
  isPresignedAddress,
  isServiceRequest,
  withoutHeaders,
} from './requestRules'
import { followSentForm, reportUnansweredForm } from './sentForms'

const MAX_GRANTS = 4096
const defaultRequestHeaders =
  'Content-Type, X-Requested-With, clientType, Version, Channel, Botweb, Lang-Code, Challenge, Seccode, Validate'

const serviceHosts = {
  hosts: configuration.serviceHosts,
  allowPlain: configuration.pages.environment === 'development',
}

/** Both by request id; an entry lives until the request ends. */
const grants = new Map<number, CrossOriginGrant>()
const identified = new Set<number>()

/** A page that runs from a file looks for scheme-relative scripts on the disk. */
export function installCaptchaRedirect(): void {
  const lost = { urls: configuration.captchaHosts.map((host) => `file://${host}/*`) }
  session.defaultSession.webRequest.onBeforeRequest(lost, ({ url }, callback) => {
    const isLost = configuration.captchaHosts.some((host) => url.startsWith(`file://${host}/`))
    callback(isLost ? { redirectURL: url.replace('file://', 'https://') } : {})
  })
}

/** The program's own files don't wait for the host: a page asks for dozens at its start. */
const WEB = {
  urls: ['http://*/*', 'https://*/*', 'ws://*/*', 'wss://*/*'],
  excludeUrls: configuration.objectStore ? [`${configuration.objectStore}*`] : [],
}

/** Sends identity and client with the requests of own pages to the service, and lets the page program read the answers. */
export function installRequestHeaderPolicy(): void {
  const { webRequest } = session.defaultSession
  webRequest.onBeforeSendHeaders(WEB, (request, callback) => {
    followSentForm(request)
    callback({ requestHeaders: headersFor(request) })
  })
  webRequest.onHeadersReceived(WEB, ({ id, responseHeaders }, callback) => {
    const grant = grants.get(id)
    callback(grant ? { responseHeaders: grantAccess(responseHeaders ?? {}, grant) } : {})
  })
  webRequest.onCompleted(WEB, forget)
  webRequest.onErrorOccurred(WEB, (request) => {
    forget(request)
    reportUnansweredForm(request)
  })
}

function forget({ id }: { id: number }): void {
  grants.delete(id)
  identified.delete(id)
}

/** Called again at each redirect, so that a request loses the identity on its way to anybody else. */
function headersFor(request: OnBeforeSendHeadersListenerDetails): Record<string, string> {
  const { id, url, method, resourceType, requestHeaders } = request
  const requester = requesterOf(request)
  grants.delete(id)
  const referer = getHeader(requestHeaders, 'Referer')
  const isAllowed = resourceType === 'mainFrame' ? mayLoad(request) : requester !== undefined
  if (!isServiceRequest(url, serviceHosts) || isPresignedAddress(url) || !isAllowed) {
    return identified.delete(id) ? withoutHeaders(requestHeaders, clientHeaderNames) : requestHeaders
  }
  identified.add(id)
  const headers = { ...withoutHeaders(requestHeaders, clientHeaderNames), ...clientHeaders() }
  if (!requester && referer) headers.referer = referer
  if (requester !== 'page program' || grants.size >= MAX_GRANTS) return headers
  const origin = getHeader(requestHeaders, 'Origin') ?? 'null'
  if (origin !== 'null' && origin !== 'file://') return headers
  const asked = getHeader(requestHeaders, 'Access-Control-Request-Headers')
  grants.set(id, { origin, headers: asked ?? defaultRequestHeaders })
  const isPreflight = method === 'OPTIONS' && getHeader(requestHeaders, 'Access-Control-Request-Method') !== undefined
  return isPreflight ? withoutHeaders(headers, ['Origin']) : headers
}

/**
 * Any site may lead the user to the service, but only its own pages may change anything there. What the window shows doesn't
 * tell who sends the form: a site can choose one that it has opened.
 */
const mayLoad = ({ method, requestHeaders }: OnBeforeSendHeadersListenerDetails): boolean =>
  method === 'GET' || method === 'HEAD' || isServiceRequest(getHeader(requestHeaders, 'Origin') ?? '', serviceHosts)

const clientHeaderNames = ['Cookie', 'Version', 'clientType', 'Channel', 'biosUuid', 'referer'] as const

function clientHeaders(): Record<(typeof clientHeaderNames)[number], string> {
  return {
    Cookie: `ssoSessionId=${stored('ssoSessionId', 'undefined')};account_id=${stored('account_id', 'undefined')}`,
    Version: app.getVersion(),
    clientType: String(clientType),
    Channel: stored('packegeChannel', ''),
    biosUuid: stored('biosUuid', ''),
    referer: `${configuration.pages.serviceOrigin}/`,
  }
}

/** Pages write to the store too: a character that no header may hold would make every request fail. */
const stored = (key: string, absent: string): string =>
  mainStore.has(key) ? String(mainStore.get(key)).replaceAll(/[^ -~]/g, '') : absent

function requesterOf({
  webContentsId,
  frame,
}: OnBeforeSendHeadersListenerDetails): 'page program' | 'service page' | undefined {
  const page = webContentsId === undefined ? undefined : webContents.fromId(webContentsId)
  const address = page && addressOf(page)
  if (!address || isForeignFrame(frame)) return undefined
  if (isRendererAddress(address)) return 'page program'
  return address.startsWith('https:') && isServiceRequest(address, serviceHosts) ? 'service page' : undefined
}

/** Other sites and sandboxed previews live in frames of own pages, without their powers. */
function isForeignFrame(frame: WebFrameMain | null | undefined): boolean {
  try {
    return Boolean(frame?.parent) && frame?.origin !== frame?.top?.origin
  } catch {
    return true // the frame is gone
  }
}
