/**
 * Decides the media type of a file from its first bytes and, when they match no signature, from
 * the extension of its name. The keys here are lower-case because the extension is lowered before
 * the lookup.
 */
const TYPES: Record<string, string> = {
  pdf: 'application/pdf',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  xls: 'application/vnd.ms-excel',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  csv: 'text/csv; charset=utf-8',
  md: 'text/markdown; charset=utf-8',
  txt: 'text/plain; charset=utf-8',
  json: 'application/json',
  html: 'text/html; charset=utf-8',
  svg: 'image/svg+xml',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  webp: 'image/webp',
  bmp: 'image/bmp',
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  mp4: 'video/mp4',
  webm: 'video/webm',
}

const BEGINNINGS: [hex: string, type: string][] = [
  ['89504e47', 'image/png'],
  ['ffd8ff', 'image/jpeg'],
  ['47494638', 'image/gif'],
  ['25504446', 'application/pdf'],
]

/**
 * Only the part after the last dot counts: "a.tar.GZ" gives "gz", while a name without a dot gives
 * an empty string.
 */
export const extensionOf = (name: string) => (/\.([^.]+)$/.exec(name)?.[1] ?? '').toLowerCase()

/** A compressed picture keeps the name that it had: what the bytes say counts first. */
export function typeOf(name: string, beginning: Uint8Array): string {
  // Four bytes make eight hex digits, as many as the longest signature has.
  const hex = Buffer.from(beginning.subarray(0, 4)).toString('hex')
  const [, known] = BEGINNINGS.find(([start]) => hex.startsWith(start)) ?? []
  return known ?? TYPES[extensionOf(name)] ?? 'application/octet-stream'
}
