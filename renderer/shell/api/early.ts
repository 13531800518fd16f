import { encode } from 'js-base64'
import { account } from '../../../shared/service/account'
import { requestTo } from './requestTo'
import { sendEarly } from './send'

function pageAddress(): string {
  try {
    return encode(window.location.href)
  } catch {
    return ''
  }
}

export const signInQuestion = () => ({ headers: { Referorigin: pageAddress() }, mayBeSignedOut: true })

/** Asks what the desk needs first, while its program is still on its way. */
export function askEarlyForDesk(): void {
  sendEarly(requestTo(account.signInState, signInQuestion()))
  sendEarly(requestTo(account.userInfo))
}
