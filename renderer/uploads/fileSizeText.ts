/** As lists of uploads show it: whole kilobytes or megabytes, from 1 KB up. What is in words already stays as it is. */
export function fileSizeText(size: number | string): string {
  const bytes = Number(size)
  if (size === '' || Number.isNaN(bytes)) return String(size)
  if (bytes === 0) return '0B'
  if (bytes <= 1024) return '1KB'
  return bytes < 1024 ** 2 ? `${Math.round(bytes / 1024)}KB` : `${Math.round(bytes / 1024 ** 2)}MB`
}
