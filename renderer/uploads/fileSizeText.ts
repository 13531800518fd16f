import { sizeInWords } from '../shell/utilities/fileSize'

/** As lists of uploads show it: whole kilobytes or megabytes, from 1 KB up. What is in words already stays as it is. */
export function fileSizeText(size: number | string): string {
  const bytes = Number(size)
  if (size === '' || Number.isNaN(bytes)) return String(size)
  if (bytes === 0) return '0B'
  return sizeInWords(Math.max(bytes, 1024), { digits: 0, gap: '', least: 'KB', most: 'MB' })
}
