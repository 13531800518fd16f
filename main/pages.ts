/** Tells the system's own pages from outside sites. */
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { WebContents, WebFrameMain } from 'electron'
import { configuration } from './configuration'

/** The built page program; the host's own bundle lies in `dist/main`. */
export const pageProgramFile = join(__dirname, '../renderer/index.html')
const pageProgram = pathToFileURL(pageProgramFile)

export const bridgeScript = (name: 'tab' | 'index' | 'settings' | 'capture'): string =>
  join(__dirname, `../bridge/${name}.cjs`)

export interface PageRequest {
  sender: WebContents
  senderFrame: WebFrameMain | null
}

export function isRendererAddress(address: string): boolean {
  try {
    const { protocol, host, pathname } = new URL(address)
    return protocol === pageProgram.protocol && host === pageProgram.host && pathname === pageProgram.pathname
  } catch {
    return false
  }
}

export const isRendererPage = (page: WebContents): boolean => !page.isDestroyed() && isRendererAddress(page.getURL())

export const isMainFrame = ({ sender, senderFrame }: PageRequest): boolean =>
  senderFrame !== null && !sender.isDestroyed() && senderFrame === sender.mainFrame

/** The frame's own address is judged: the page may have moved on since it sent the request. */
export const isTrustedRendererSender = (request: PageRequest): boolean =>
  isMainFrame(request) && isRendererAddress(request.senderFrame!.url)

/** Arguments for the page process, from which the bridge scripts learn what an own page is. */
export const rendererUrlArguments = (): string[] => [
  `--ondrel-renderer-file-url=${pageProgram.href}`,
  `--ondrel-configuration=${Buffer.from(JSON.stringify(configuration.pages)).toString('base64')}`,
]
