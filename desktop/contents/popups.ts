import type { WindowOpenHandlerResponse, HandlerDetails, BrowserWindowConstructorOptions } from 'electron'
import { browser } from '../chromium/browser'
import type { Command, Parameters, Protocol } from '../chromium/protocol'
import type { Popup } from './targets'

type Decide = (details: HandlerDetails) => WindowOpenHandlerResponse

/** New windows that a page asks for. The host's handler decides; nothing opens by itself. */
export class Popups {
  decide: Decide = () => ({ action: 'allow' })
  private readonly announced: Protocol.Page.windowOpenPayload[] = []

  constructor(private readonly open: (url: string, options?: BrowserWindowConstructorOptions) => void) {}

  announce(details: Protocol.Page.windowOpenPayload): void {
    this.announced.push(details)
  }

  answer(popup: Popup, referrer: string): void {
    const { url, windowName, windowFeatures } = this.announced.shift() ?? {
      url: popup.url,
      windowName: '',
      windowFeatures: [],
    }
    discard(popup)
    const answer = this.decide({
      url,
      frameName: windowName === '_blank' ? '' : windowName,
      features: windowFeatures.join(),
      disposition: windowFeatures.length > 0 ? 'new-window' : 'foreground-tab',
      referrer: { url: referrer, policy: 'strict-origin-when-cross-origin' },
    })
    if (answer.action === 'allow') this.open(url, answer.overrideBrowserWindowOptions)
  }
}

/**
 * The page waits at its start. Closing it there would hang its opener for good, and letting it run would send its
 * request: so it runs without a network until it closes.
 */
function discard({ sessionId, targetId }: Popup): void {
  const tell = <C extends Command>(command: C, parameters?: Parameters<C>): void =>
    void browser.send(command, parameters, sessionId).catch(() => {})
  tell('Network.enable')
  tell('Network.emulateNetworkConditions', {
    offline: true,
    latency: 0,
    downloadThroughput: -1,
    uploadThroughput: -1,
  })
  tell('Runtime.runIfWaitingForDebugger')
  browser.send('Target.closeTarget', { targetId }).catch(() => {})
}
