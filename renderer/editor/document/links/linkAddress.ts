const SCHEME = /^https?:\/\//i
/** As `URL` writes a host: in lower case, and other scripts in their "xn--" form. */
const DOMAIN = /^(?:[\w-]+\.)+(?:[a-z]{2,}|xn--[\w-]+)\.?$/
const MACHINE = /^(?:localhost|[\d.]+|\[.+\])$/

/** People leave the scheme out. */
export const withScheme = (text: string): string => (SCHEME.test(text) ? text : `https://${text}`)

/** Whether a text is an address of the web with a plausible host. */
export function isValidLinkUrl(text: string): boolean {
  const address = text.trim()
  const url = URL.parse(withScheme(address))
  // without a scheme, a name before "@" is that of a mail address
  if (!url || (url.username && !SCHEME.test(address))) return false
  // `URL` makes the address 3.0.0.14 of the number 3.14
  return MACHINE.test(url.hostname) ? address.toLowerCase().includes(url.hostname) : DOMAIN.test(url.hostname)
}
