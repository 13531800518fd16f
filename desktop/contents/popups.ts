import type { BrowserWindowConstructorOptions, HandlerDetails, PostBody, WindowOpenHandlerResponse } from 'electron'
import { browser } from '../chromium/browser'
import type { Command, EventHandlers, Parameters, Protocol } from '../chromium/protocol'
import type { Popup } from './targets'

type Decide = (details: HandlerDetails) => WindowOpenHandlerResponse

const REFUSED_BY_SANDBOX = /^Blocked opening .* in a new window/

/** New windows that a page asks for. The host's handler decides; nothing opens by itself. */
export class Popups {
  decide: Decide = () => ({ action: 'allow' })
  private readonly announced: Protocol.Page.windowOpenPayload[] = []

  constructor(private readonly open: (url: string, options?: BrowserWindowConstructorOptions) => void) {}

  readonly handlers: EventHandlers = {
    'Page.windowOpen': (details) => void this.announced.push(details),
    // it was announced, but never comes: the next window would get its address
    'Log.entryAdded': ({ entry }) => {
      if (REFUSED_BY_SANDBOX.test(entry.text)) this.announced.pop()
    },
  }

  async answer(popup: Popup, referrer: string): Promise<void> {
    const { url, windowName, windowFeatures } = this.announced.shift() ?? {
      url: popup.url,
      windowName: '',
      windowFeatures: [],
    }
    const answer = this.decide({
      url,
      frameName: windowName === '_blank' ? '' : windowName,
      features: windowFeatures.join(),
      disposition: windowFeatures.length > 0 ? 'new-window' : 'foreground-tab',
      referrer: { url: referrer, policy: 'strict-origin-when-cross-origin' },
      postBody: await discard(popup, url),
    })
    if (answer.action === 'allow') this.open(url, answer.overrideBrowserWindowOptions)
  }
}

const PATIENCE = 1000

/**
 * The page waits at its start. Closing it there would hang its opener for good: so it runs until its first request, which
 * is never sent, but tells what a form wanted to post.
 */
async function discard({ sessionId, targetId }: Popup, url: string): Promise<PostBody | undefined> {
  const tell = <C extends Command>(command: C, parameters?: Parameters<C>): void =>
    void browser.send(command, parameters, sessionId).catch(() => {})
  const firstRequest = new Promise<Protocol.Fetch.requestPausedPayload | undefined>((resolve) => {
    void browser.listen(sessionId, (name, details) => {
      if (name === 'Fetch.requestPaused') resolve(details as Protocol.Fetch.requestPausedPayload)
    })
    setTimeout(resolve, /^https?:/.test(url) ? PATIENCE : 0, undefined)
  })
  tell('Fetch.enable', { patterns: [{ urlPattern: '*' }] })
  tell('Runtime.runIfWaitingForDebugger')
  const paused = await firstRequest
  browser.forget(sessionId)
  if (paused) tell('Fetch.failRequest', { requestId: paused.requestId, errorReason: 'Aborted' })
  browser.send('Target.closeTarget', { targetId }).catch(() => {})
  return paused?.request.method === 'POST' ? readForm(paused.request) : undefined
}

function readForm({ headers, postDataEntries = [] }: Protocol.Network.Request): PostBody {
  const type = Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-type')?.[1] ?? ''
  const [contentType = '', boundary] = type.split('; boundary=')
  const data = postDataEntries.map(({ bytes = '' }) => ({
    type: 'rawData' as const,
    bytes: Buffer.from(bytes, 'base64'),
  }))
  return { contentType, ...(boundary && { boundary }), data }
}
