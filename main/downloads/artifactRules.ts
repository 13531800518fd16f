/** What a page may have saved of a task's answer. Its address is foreign text. */

const MAX_ADDRESS = 8192
/** Addresses inside this machine or its network, and every address in numbers of the longer kind. */
const INNER_HOST = /^(localhost$|127\.|10\.|192\.168\.|169\.254\.|172\.(1[6-9]|2\d|3[01])\.|\[)/

/** The address as the shell names it; undefined when nothing may be fetched from there. */
export function readArtifactAddress(text: string, ownOrigin?: string): string | undefined {
  const address = URL.parse(text)
  if (!address || address.href.length > MAX_ADDRESS || address.username || address.password) return undefined
  if (address.origin === ownOrigin) return address.href
  const isOutside = address.protocol === 'https:' && !address.port && !INNER_HOST.test(address.hostname)
  return isOutside ? address.href : undefined
}

const KINDS = {
  image: ['png', 'jpg', 'jpeg', 'gif', 'webp', 'svg'],
  document: ['pdf', 'doc', 'docx', 'txt', 'md', 'csv', 'xls', 'xlsx', 'ppt', 'pptx'],
  audio: ['mp3', 'wav', 'm4a'],
  video: ['mp4', 'mov', 'avi'],
} as const

export function artifactKind(name: string): keyof typeof KINDS | 'other' {
  const [, extension = ''] = /\.([^.]*)$/.exec(name.toLowerCase()) ?? []
  const kinds = Object.keys(KINDS) as (keyof typeof KINDS)[]
  return kinds.find((kind) => (KINDS[kind] as readonly string[]).includes(extension)) ?? 'other'
}
