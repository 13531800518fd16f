import { encode } from 'js-base64'
import { config } from '../shell/environment'
import { SSO } from './sso'

interface Callbacks {
  beforCallBack?: () => void
  afterCallBack?: () => void
}

/** Signs out at the sign-on site. `afterCallBack` runs only when that site has answered. */
export function logout({ beforCallBack, afterCallBack }: Callbacks = {}): void {
  beforCallBack?.()
  SSO.setOrigin({ ssoOrigin: config.AUTH_SITE })
  SSO.logout(() => afterCallBack?.())
}

/** Leaves for the passport site's sign-in page, which returns to the address. */
export function tologinWithPath(address: string): void {
  window.location.href = `${config.PASSPORT}/login?jump=${encode(address)}&website_name=ondreldesk`
}

export function jumpToForgetPW(): void {
  window.open(`${config.PASSPORT}/forget`)
}
