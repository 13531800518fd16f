import type { PermissionRequest, Session as RealSession } from 'electron'
import { browser } from '../chromium/browser'
import type { WebContents } from '../contents/webContents'

export type RequestHandler = Parameters<RealSession['setPermissionRequestHandler']>[0]
export type CheckHandler = Parameters<RealSession['setPermissionCheckHandler']>[0]
type Permission = Parameters<NonNullable<RequestHandler>>[1]

interface Wish {
  permission: string
  mediaTypes?: string[]
  /** Of the frame that asks. */
  url: string
  isMainFrame: boolean
  /** What an "openExternal" opens. */
  externalURL?: string
}

const CHROMIUM_NAMES: Partial<Record<Permission, string[]>> = {
  'display-capture': ['display-capture'],
  notifications: ['notifications'],
  geolocation: ['geolocation'],
  'clipboard-read': ['clipboard-read'],
}

const DEVICES: Record<string, string> = { audio: 'microphone', video: 'camera' }

export class Permissions {
  onRequest: RequestHandler = null
  /** Only kept: Chromium asks nobody before it checks. */
  onCheck: CheckHandler = null

  constructor(private readonly contextId: () => Promise<string | undefined>) {}

  /** Asks the host; without a handler everything is granted, as in the real shell. */
  async ask(contents: WebContents, { permission, mediaTypes, url, isMainFrame, externalURL }: Wish): Promise<boolean> {
    const granted = await this.decide(
      contents,
      permission as Permission,
      {
        requestingUrl: url,
        isMainFrame,
        mediaTypes,
        externalURL,
      } as PermissionRequest,
    )
    const permissions = mediaTypes?.map((type) => DEVICES[type]!) ?? CHROMIUM_NAMES[permission as Permission]
    if (granted && permissions) {
      // a frame uses the permissions of the page around it
      const { origin, protocol } = new URL(isMainFrame ? url : contents.mainFrame.url)
      // without one it would be given to every site
      const receiver = protocol === 'file:' ? 'file:///' : origin
      if (receiver === 'null') return false
      const browserContextId = await this.contextId()
      for (const name of permissions) {
        // one by one: `grantPermissions` takes all others away
        await browser.send('Browser.setPermission', {
          permission: { name },
          setting: 'granted',
          browserContextId,
          origin: receiver,
        })
      }
    }
    return granted
  }

  private decide(contents: WebContents, permission: Permission, details: PermissionRequest): Promise<boolean> {
    const handler = this.onRequest as ((...values: unknown[]) => void) | null
    return handler ? new Promise((resolve) => handler(contents, permission, resolve, details)) : Promise.resolve(true)
  }
}
