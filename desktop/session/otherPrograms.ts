/*
 * Takes a document request whose scheme isn't among Chromium's own, asks the page's navigation
 * check and then the "openExternal" permission, and hands the address to the system only if both
 * agree.
 */
import type { Protocol } from '../chromium/protocol'
import type { WebContents } from '../contents/webContents'
import { shell } from '../system/shell'

const CHROMIUM_SCHEMES = /^(https?|file|about|blob|data|javascript|filesystem|chrome[\w-]*|devtools):/

/** Addresses that Chromium can't load itself start other programs, if the host agrees. */
export async function offerToSystem(
  contents: WebContents,
  { type, frameId, redirectResponse, request: { url: externalURL } }: Protocol.Network.requestWillBeSentPayload,
): Promise<void> {
  if (type !== 'Document' || CHROMIUM_SCHEMES.test(externalURL)) return
  const frame = contents.innerFrames.find(frameId)
  const isMainFrame = frame === contents.mainFrame
  const url = isMainFrame ? contents.state.url : frame.url
  // Only the main frame passes this check; an inner frame goes straight to the permission.
  if (isMainFrame && !contents.mayNavigate(externalURL, redirectResponse !== undefined)) return
  const wish = { permission: 'openExternal', url, isMainFrame, externalURL }
  if (await contents.session.permissions.ask(contents, wish)) await shell.openExternal(externalURL)
}
