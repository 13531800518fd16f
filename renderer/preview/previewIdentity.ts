import type { PreviewFile } from './previewTabs'

/** Query keys that only say who may read a file, and until when. */
const SIGNING = /^(sign|signature|expires|token|auth_key|security-token|(oss|aws)accesskeyid|x-(oss|amz)-.*)$/i

/** The same for every link to a file: links are signed anew each time. */
function plainLink(link: string): string {
  const address = URL.parse(link)
  if (!address) return link
  const asked = new URLSearchParams([...address.searchParams].filter(([key]) => !SIGNING.test(key)))
  asked.sort()
  address.search = asked.toString()
  address.hash = ''
  return address.href
}

export const linkOf = ({ downloadUrl, previewUrl }: PreviewFile): string => downloadUrl || previewUrl || ''

/** Equal for two records of one file. */
export const previewIdentity = (file: PreviewFile): string => file.fileKey || `${file.name}\n${plainLink(linkOf(file))}`
