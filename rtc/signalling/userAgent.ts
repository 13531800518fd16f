/*
 * Builds the record that describes this device at login. `describeDevice` first waits for the
 * platform version, which is asked for on Windows alone, and hands it with the agent text to
 * `systemName`. That function works on its two arguments only, so it can be tested without a
 * browser.
 */
import type { LoginUserAgent } from '../types/protocol'

export const VERSION = '5.2024.8.0_00'

/** The first pattern that the agent text holds names the system. */
const SYSTEMS: [name: string, pattern: RegExp][] = [
  ['Chrome OS', /CrOS/],
  ['Windows 10', /(Windows 10.0|Windows NT 10.0)/],
  ['Windows 8.1', /(Windows 8.1|Windows NT 6.3)/],
  ['Windows 8', /(Windows 8|Windows NT 6.2)/],
  ['Windows 7', /(Windows 7|Windows NT 6.1)/],
  ['Windows Vista', /Windows NT 6.0/],
  ['Windows Server 2003', /Windows NT 5.2/],
  ['Windows XP', /(Windows NT 5.1|Windows XP)/],
  ['Windows 2000', /(Windows NT 5.0|Windows 2000)/],
  ['Windows ME', /(Win 9x 4.90|Windows ME)/],
  ['Windows 98', /(Windows 98|Win98)/],
  ['Windows 95', /(Windows 95|Win95|Windows_95)/],
  ['Windows NT 4.0', /(Windows NT 4.0|WinNT4.0|WinNT|Windows NT)/],
  ['Windows CE', /Windows CE/],
  ['Windows 3.11', /Win16/],
  ['Android', /Android/],
  ['Open BSD', /OpenBSD/],
  ['Sun OS', /SunOS/],
  ['Linux', /(Linux|X11)/],
  ['iOS', /(iPhone|iPad|iPod)/],
  ['Mac OS X', /Mac OS X/],
  ['Mac OS', /(MacPPC|MacIntel|Mac_PowerPC|Macintosh)/],
  ['QNX', /QNX/],
  ['UNIX', /UNIX/],
  ['BeOS', /BeOS/],
  ['OS/2', /OS\/2/],
  ['Search Bot', /(nuhk|Googlebot|Yammybot|Openbot|Slurp|MSNBot|Ask Jeeves\/Teoma|ia_archiver)/],
]

/** Name and version in one, such as "Windows11" or "Linux-". `platformVersion` is what the agent text hides. */
export function systemName(userAgent: string, platformVersion?: string) {
  // The order of the table decides: Android texts also hold "Linux", and iPhone texts hold "like
  // Mac OS X", so the narrower system has to come first. Without a match the name is "-", which
  // ends as "--".
  const name = SYSTEMS.find(([, pattern]) => pattern.test(userAgent))?.[0] ?? '-'
  if (name.startsWith('Windows ')) {
    const version = name.slice('Windows '.length)
    // Windows 11 still calls itself 10 there
    return `Windows${version === '10' && parseInt(platformVersion ?? '', 10) >= 13 ? '11' : version}`
  }
  // Only versions that begin with 10 are taken, underscores included, as in 10_15_7.
  if (name === 'Mac OS X') return name + (/Mac OS X (10[\d._]+)/.exec(userAgent)?.[1] ?? '-')
  if (name === 'Android') return name + (/Android ([\d._]+)/.exec(userAgent)?.[1] ?? '-')
  if (name === 'iOS') {
    // Without a match the empty array leaves `major` undefined. "OS 17_4" has no third number, so
    // the patch becomes 0 and the result iOS17.4.0.
    const [, major, minor, patch = '0'] = /OS (\d+)_(\d+)_?(\d+)?/.exec(userAgent) ?? []
    return major ? `${name}${major}.${minor}.${patch}` : `${name}-`
  }
  // The dash stands where a version would be, as in "Linux-".
  return `${name}-`
}

interface AgentData {
  platform?: string
  getHighEntropyValues?: (hints: string[]) => Promise<{ platformVersion?: string }>
}

/**
 * Resolves to undefined wherever the version can't be had, and `systemName` then goes by the agent
 * text alone.
 */
async function platformVersion() {
  const { userAgentData } = navigator as { userAgentData?: AgentData }
  if (userAgentData?.platform?.toLowerCase() !== 'windows') return undefined
  try {
    // The await has to stay inside the try: a rejected request would otherwise make the whole
    // description fail.
    return (await userAgentData.getHighEntropyValues?.(['platformVersion']))?.platformVersion
  } catch {
    return undefined
  }
}

/** How the login describes this device. */
export async function describeDevice(browser: { browser: string; version: string }, location?: string) {
  const { connection } = navigator as { connection?: { effectiveType?: string } }
  const description: LoginUserAgent = {
    sdk: { type: 'WebRTC', version: VERSION },
    device: {
      osName: systemName(navigator.userAgent, await platformVersion()),
      osVersion: `${browser.browser}/${browser.version}`,
      netType: connection?.effectiveType ?? 'unknown',
    },
    capabilities: { isp: 'unknown', location: location ?? 'unknown', trikleIce: false, secure: true },
  }
  return description
}
