import { isWebAddress } from '../../../shell/openLink'

export interface WebSource {
  title: string
  /** Empty: it leads nowhere. */
  url: string
}

/** What an answer draws on, as the service lists it. */
export function readWebSources(results: readonly unknown[]): WebSource[] {
  return results.flatMap((result) => {
    if (typeof result !== 'object' || result === null) return []
    const { title, url } = result as { title?: unknown; url?: unknown }
    const address = typeof url === 'string' && isWebAddress(url) ? url : ''
    const name = typeof title === 'string' && title.trim() ? title : hostOf(address)
    return name ? [{ title: name, url: address }] : []
  })
}

export const hostOf = (address: string): string => URL.parse(address)?.host ?? ''

/** Of its host, in place of a symbol. */
export const letterOf = ({ url, title }: WebSource): string =>
  (hostOf(url).replace(/^www\./, '') || title).charAt(0).toUpperCase()
