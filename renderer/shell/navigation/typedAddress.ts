const IPV4 = /^(\d{1,3}\.){3}\d{1,3}(:\d+)?$/
const HOST_NAME = /^[a-z\d][a-z\d-]{0,61}[a-z\d](\.[a-z]{2,})+$/i
/** Many sites have figures and hyphens behind the first point, too: "www.1688.com" */
const NUMBERED_HOST = /^[a-z\d][a-z\d-]{0,61}[a-z\d](\.[a-z\d]([a-z\d-]*[a-z\d])?)+\.[a-z]{2,}$/i
/** So have versions and files, "v2.0.beta" and "data.2024.xlsx". What `HOST_NAME` takes is an address in any case. */
const NO_HOST = /\d\.\d|\.(docx?|xlsx?|pptx?|pdf|txt|csv)$/i
const SCHEME = /^https?:\/\//
/** Chinese punctuation, or a Chinese word that begins right behind a Latin one: a question follows the address. */
const QUESTION = /[\s，。？！]|[a-z\d]\p{Script=Han}/iu

/** Whether a typed text is a web address and nothing else; a question that holds one isn't. */
export function isTypedAddress(text: string): boolean {
  if (SCHEME.test(text)) return !QUESTION.test(text) && URL.canParse(text)
  return IPV4.test(text) || HOST_NAME.test(text) || (NUMBERED_HOST.test(text) && !NO_HOST.test(text))
}

export const withScheme = (address: string): string => (SCHEME.test(address) ? address : `https://${address}`)
