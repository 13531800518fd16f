import { SsoClient } from './SsoClient'

export const SSO = new SsoClient()
