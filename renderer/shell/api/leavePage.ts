import { ask, hasHost } from '../host'

/**
 * Shows a route of the page program ("desk", "ban") in the calling page's tab and tells whether that worked.
 * Pages without a host, and failed requests, use the fallback address.
 */
export async function safeNavigateToRoute(route: string, fallback?: string): Promise<boolean> {
  if (!hasHost()) {
    window.location.href = fallback ?? `#/${route}`
    return true
  }
  try {
    const answer = await ask('navigate:route', route)
    return answer?.success ?? false
  } catch (error) {
    console.error('Failed to navigate to route:', error)
  }
  if (!fallback) return false
  try {
    window.location.href = fallback
    return true
  } catch (error) {
    console.error('Failed fallback navigation:', error)
    return false
  }
}

const STORED_IDENTITY = ['recoil-persist', 'ssoSessionId', 'account_id', 'access_token', 'refresh_token']

/** Forgets who is signed in and tells whether that worked. */
export async function clearUserAuth(): Promise<boolean> {
  try {
    if (hasHost()) return (await ask('session:clear'))?.success ?? false
    for (const key of STORED_IDENTITY) localStorage.removeItem(key)
    sessionStorage.clear()
    return true
  } catch (error) {
    console.error('Failed to clear user authentication data:', error)
    return false
  }
}
