import type { HandlerDetails, Referrer, WindowOpenHandlerResponse } from 'electron'
import { browser } from '../chromium/browser'
import type { EventHandlers, Protocol } from '../chromium/protocol'
import type { Popup } from './targets'

type Decide = (details: HandlerDetails) => WindowOpenHandlerResponse

const REFUSED_BY_SANDBOX = /^Blocked opening .* in a new window/

/** New windows that a page asks for. The host's handler decides; nothing opens by itself. */
export class Popups {
  decide: Decide = () => ({ action: 'allow' })
  private readonly announced: Protocol.Page.windowOpenPayload[] = []

  /**
   * @param address what the page shows
   * @param open gets no popup when Chromium has made none that could be used
   */
  constructor(
    private readonly address: () => string,
    private readonly open: (popup: Popup | undefined, url: string, answer: WindowOpenHandlerResponse) => void,
  ) {}

  readonly handlers: EventHandlers = {
    'Page.windowOpen': (details) => void this.announced.push(details),
    // it was announced, but never comes: the next window would get its address
    'Log.entryAdded': ({ entry }) => {
      if (REFUSED_BY_SANDBOX.test(entry.text)) this.announced.pop()
    },
    'Page.frameRequestedNavigation': ({ url, disposition }) => {
      if (disposition === 'newTab') this.followLink(url, 'background-tab')
      if (disposition === 'newWindow') this.followLink(url, 'new-window')
    },
  }

  /** A link that was pressed with the wheel, or together with a key. The page that Chromium makes for it is closed on arrival. */
  private followLink(url: string, disposition: HandlerDetails['disposition']): void {
    const answer = this.decide({ url, frameName: '', features: '', disposition, referrer: this.referrer() })
    if (answer.action === 'allow') this.open(undefined, url, answer)
  }

  private readonly referrer = (): Referrer => ({ url: this.address(), policy: 'strict-origin-when-cross-origin' })

  async answer(popup: Popup): Promise<void> {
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
      referrer: this.referrer(),
      // known only when the page has asked for it, which waits for this answer
      get postBody(): never {
        throw new Error("The stand-in can't tell what a form posts into a new window")
      },
    })
    if (answer.action === 'allow') this.open(popup, url, answer)
    else await discard(popup)
  }
}

/** A tool may let the page run before the host has said whether there is to be one: then its first request waits. */
export function holdBack({ sessionId, events }: Popup): void {
  void browser.listen(sessionId, (name, details) => void events.push([name, details]))
  // who misses the beginning of its load takes the request for a press on a link to a file, and never hears the end
  browser.send('Page.enable', {}, sessionId).catch(() => {})
  browser.send('Network.enable', {}, sessionId).catch(() => {})
  browser.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] }, sessionId).catch(() => {})
}

/** The page waits at its start. Closing it there would hang its opener for good: so it runs, without any request. */
async function discard({ sessionId, targetId }: Popup): Promise<void> {
  browser.forget(sessionId)
  // without an opener it answers only after its first request, which it never gets
  browser.send('Runtime.runIfWaitingForDebugger', {}, sessionId).catch(() => {})
  // a tool may have closed it already
  await browser.send('Target.closeTarget', { targetId }).catch(() => {})
}
