/** Neighbouring sites where the user is signed in at once. */
import { configuration } from './configuration'
import { ask } from './host'
import { openLink } from './openLink'

const { resume, research } = configuration.partners
/** Nobody else gets the identity, whatever address the service names. */
const partners = new Set([resume, research].map((address) => new URL(address).origin))

const textOf = (value: unknown): string => (typeof value === 'string' || typeof value === 'number' ? `${value}` : '')

/** Opens a site in a tab; a partner's with the identity of who is signed in now. */
export async function openPartnerSite(address: string, query: Record<string, string> = {}): Promise<void> {
  const target = URL.parse(address)
  if (!target || !partners.has(target.origin)) return openLink(address)
  try {
    const [uid, sid] = await Promise.all([ask('store:get', 'account_id'), ask('store:get', 'ssoSessionId')])
    for (const [name, value] of Object.entries({ uid: textOf(uid), sid: textOf(sid), ...query })) {
      target.searchParams.set(name, value)
    }
  } catch (error) {
    console.warn('The identity was not read', error)
    return openLink(address)
  }
  openLink(target.href)
}

/** For texts, which others may come to read: whoever has the whole address is signed in there. */
export function withoutIdentity(address: string): string {
  const target = URL.parse(address)
  if (!target || !partners.has(target.origin)) return address
  for (const name of ['uid', 'sid']) target.searchParams.delete(name)
  return target.href
}
