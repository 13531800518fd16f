import { BUSINESS_CODE } from '../../../shared/service/envelope'
import { HostRefusal } from '../host'
import { CLIENT_ERROR, ClientError, isCancelled } from './clientError'
import { isSignInEnded } from './signInEnded'

/** Nothing to tell the user: the call was cancelled, or the whole application has told about it. */
export function isTold(error: unknown): boolean {
  if (!(error instanceof ClientError)) return isCancelled(error)
  const { code, detail } = error
  return detail?.code === BUSINESS_CODE.informationUnavailable || (code === CLIENT_ERROR.notSignedIn && isSignInEnded())
}

/** The service or the host refuses. Anything else is a fault of the page. */
export const isExpected = (error: unknown): boolean =>
  isCancelled(error) || error instanceof ClientError || error instanceof HostRefusal

/** What to tell the user about a failure, if anything. */
export function failureText(error: unknown, fallback: string): string | undefined {
  if (isTold(error)) return undefined
  if (error instanceof HostRefusal) return error.message
  return (error instanceof ClientError && error.msg) || fallback
}
