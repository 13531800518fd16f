/** Opens a link of a document as links in answers open. Other addresses than those of the web lead nowhere. */
export function openLink(address: string): void {
  if (/^https?:$/.test(URL.parse(address)?.protocol ?? '')) window.open(address, '_blank', 'noopener')
}
