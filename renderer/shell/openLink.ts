/** Whether an address leads to the web; others may run something or read files. */
export const isWebAddress = (address: string): boolean => /^https?:$/.test(URL.parse(address)?.protocol ?? '')

/** Opens a link in a tab of its own. Other addresses than those of the web lead nowhere. */
export function openLink(address: string): void {
  if (isWebAddress(address)) window.open(address, '_blank', 'noopener')
}
