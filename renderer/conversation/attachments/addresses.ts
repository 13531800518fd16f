import { firstText, type Fields } from '../values'

export const addressNames = [
  'previewUrl',
  'preview_url',
  'thumbnailUrl',
  'thumbnail_url',
  'downloadUrl',
  'download_url',
  'url',
  'fileUrl',
  'file_url',
  'attachmentUrl',
  'attachment_url',
  'sandboxPath',
  'sandbox_path',
]

export const firstOf = (entry: Fields, names: readonly string[]): string =>
  firstText(...names.map((name) => entry[name]))

/** Addresses without repetition, from a list or from texts joined by ",". */
export function splitAddresses(value: unknown): string[] {
  const texts: unknown[] = typeof value === 'string' ? value.split(',') : Array.isArray(value) ? value : []
  const addresses = texts.map((text) => firstText(text).trim()).filter((text) => text !== '')
  return [...new Set(addresses)]
}

/** The readable last piece of an address or path; empty when it has none. */
export function fileNameOf(address: string): string {
  const path = URL.canParse(address) ? new URL(address).pathname : address.replace(/[?#].*$/s, '')
  const name = path.split('/').findLast((segment) => segment !== '') ?? ''
  try {
    return decodeURIComponent(name)
  } catch {
    // a lone "%" is part of the name
    return name
  }
}
