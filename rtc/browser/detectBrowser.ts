const UNKNOWN = '未知浏览器'

// the first that the agent text names; Edge and Opera name Chrome too
const NAMES = [
  ['firefox', 'Firefox'],
  ['trident', 'IE'],
  ['opr', 'OPR'],
  ['edge', 'Edge'],
  ['chrome', 'Chrome'],
  ['safari', 'Safari'],
] as const

type BrowserName = (typeof NAMES)[number][1] | typeof UNKNOWN

const findName = (agent: string): BrowserName => NAMES.find(([word]) => agent.includes(word))?.[1] ?? UNKNOWN

/** Internet Explorer 11 no longer calls itself so. */
const isLastExplorer = (browser: BrowserName, agent: string) => browser === 'IE' && !agent.includes('ie')

/** Name and version as the login describes the device with them; Edge and Opera come with their Chrome's version. */
export function detectBrowser(userAgent = navigator.userAgent): { browser: BrowserName; version: string } {
  const agent = userAgent.toLowerCase()
  const browser = findName(agent)
  if (isLastExplorer(browser, agent)) return { browser, version: '11' }
  const version = browser === 'Safari' ? /version.*?([\d.]+)/ : /(?:firefox|trident|opr|chrome|safari).*?([\d.]+)/
  return { browser, version: version.exec(agent)?.[1] ?? '' }
}

/** Name and the browser's own main version, NaN when the agent text doesn't tell it. */
export function detectBrowserMajor(userAgent = navigator.userAgent): { browser: BrowserName; version: number } {
  const agent = userAgent.toLowerCase()
  const browser = findName(agent)
  if (isLastExplorer(browser, agent)) return { browser, version: 11 }
  const word = browser === 'Safari' ? 'version' : browser.toLowerCase()
  const [, major] = new RegExp(`${word}.(\\d{1,3})`).exec(agent) ?? []
  return { browser, version: major ? Number(major) : NaN }
}
