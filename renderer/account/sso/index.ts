import { SsoClient } from './SsoClient'

/** Cleans the page's address when it is made: the entry loads this module. */
export const SSO = new SsoClient()

declare global {
  interface Window {
    SSO?: SsoClient
  }
}
window.SSO = SSO
