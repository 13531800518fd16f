const SCHEME = /^https?:\/\//i
const PORT_AND_PATH = String.raw`(?::\d+)?(?:\/.*)?`
const FORMS = [
  /^[\da-z.-]+\.[a-z.]{2,6}(?:\/[/\w .-]*)?$/i,
  new RegExp(String.raw`^(?:\d{1,3}\.){3}\d{1,3}${PORT_AND_PATH}$`),
  new RegExp(`^localhost${PORT_AND_PATH}$`, 'i'),
]

/** People leave the scheme out. */
export const withScheme = (text: string): string => (SCHEME.test(text) ? text : `https://${text}`)

export function isValidLinkUrl(text: string): boolean {
  const address = text.trim()
  return (
    address !== '' && URL.canParse(withScheme(address)) && FORMS.some((form) => form.test(address.replace(SCHEME, '')))
  )
}
