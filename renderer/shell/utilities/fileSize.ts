const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'] as const

type Unit = (typeof UNITS)[number]

interface SizeStyle {
  /** Behind the point, but for bytes. */
  digits?: number
  /** Between number and unit. */
  gap?: string
  /** Smaller and larger ones aren't used. */
  least?: Unit
  most?: Unit
}

/** 1536 gives "1.5 KB". */
export function sizeInWords(
  bytes: number,
  { digits = 1, gap = ' ', least = 'B', most = 'TB' }: SizeStyle = {},
): string {
  let unit = UNITS.indexOf(least)
  while (bytes >= 1024 ** (unit + 1) && unit < UNITS.indexOf(most)) unit++
  return (bytes / 1024 ** unit).toFixed(unit === 0 ? 0 : digits) + gap + UNITS[unit]
}

/** 1536 gives "1.50KB". */
export const formatBytes = (bytes: number): string => sizeInWords(bytes, { digits: 2, gap: '' })

/** "12.5 MB" gives 13107200; anything that is no size gives 0. */
export function parseFileSizeToBytes(text: string): number {
  const [, number, unit = 'B'] = /^(\d+(?:\.\d+)?)\s*([KMGT]?B)?$/.exec(text.trim().toUpperCase()) ?? []
  return number ? Math.floor(Number(number) * 1024 ** UNITS.indexOf(unit as Unit)) : 0
}
