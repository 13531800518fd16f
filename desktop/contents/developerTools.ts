import { browser } from '../chromium/browser'

/** There is no window for them here: any Chromium can show them at this address. */
export function printDeveloperTools(targetId: string): void {
  const address = browser.debuggingAddress
  if (!address) return console.log('Developer tools need the switch --remote-debugging-port=PORT.')
  const { host } = new URL(address)
  console.log(`Developer tools of this page: ${address}/devtools/inspector.html?ws=${host}/devtools/page/${targetId}`)
}
