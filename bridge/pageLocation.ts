import { isPageProgram } from '../shared/pageProgram'

interface OwnPages {
  /** The file address of the page program; without it no file is an own page. */
  pageProgramUrl: string | undefined
  webHosts: readonly string[]
}

/** Whether a page belongs to the system; every other page is an outside site with hardly any powers. */
export function isInternalPageLocation(address: string, own: OwnPages): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, hostname } = new URL(address)
  if (protocol === 'ondrel:') return true
  if (protocol === 'https:') return own.webHosts.includes(hostname.toLowerCase())
  return isPageProgram(address, own.pageProgramUrl)
}
