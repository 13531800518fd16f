/** Loading it fails at once, so the element reports an error as for any picture or film that isn't there. */
const NOTHING = 'data:,'

/**
 * Whether the page may load an address: one of the web, bytes that it holds itself, or a file of the page program. The
 * page is itself a file, so the browser would let it read any other file of this computer or of its network.
 */
export function isLoadable(address: string): boolean {
  const url = URL.parse(address, document.baseURI)
  if (!url) return false
  return /^(?:https?|data|blob):$/.test(url.protocol) || url.href.startsWith(new URL('.', document.baseURI).href)
}

/** For the `src` of a picture, sound or film whose address comes from the service. */
export const loadable = (address: string): string => (!address || isLoadable(address) ? address : NOTHING)
