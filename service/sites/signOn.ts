import { endSession } from '../account/accounts'
import type { Call } from '../http/Call'
import { readCookies } from '../http/cookies'
import type { Route } from '../http/routes'
import { ownAddress } from './ownAddress'

/** The sign-on site keeps the identity in cookies of its own. */
export const signOnRoutes: Route[] = [
  {
    method: 'GET',
    path: 'sso/SSOService/login/do-logout',
    answer: (call) =>
      endSession(call.text('ssoSessionId') || (readCookies(call.request.headers.cookie).ssoSessionId ?? '')),
  },
  { method: 'GET', path: 'sso/SSOService/login/setcookies', answer: setCookies },
]

/** Returns to the given page, but only to one of this service: a browser leads no web page to a file. */
function setCookies(call: Call) {
  const cookies = ['ssoSessionId', 'account_id'].map(
    (name) => `${name}=${encodeURIComponent(call.text(name))}; Path=/; SameSite=Lax`,
  )
  const back = ownAddress(call, call.text('url'))
  call.response.writeHead(back ? 302 : 204, { 'Set-Cookie': cookies, ...(back && { Location: back }) }).end()
}
