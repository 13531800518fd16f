const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'] as const

/** 1536 gives "1.50KB". */
export function formatBytes(bytes: number): string {
  let unit = 0
  let size = bytes
  while (size >= 1024 && unit < UNITS.length - 1) {
    size /= 1024
    unit += 1
  }
  return (unit === 0 ? String(Math.round(size)) : size.toFixed(2)) + UNITS[unit]
}

/** "12.5 MB" gives 13107200; anything that is no size gives 0. */
export function parseFileSizeToBytes(text: string): number {
  const [, number, unit = 'B'] = /^(\d+(?:\.\d+)?)\s*([KMGT]?B)?$/.exec(text.trim().toUpperCase()) ?? []
  return number ? Math.floor(Number(number) * 1024 ** UNITS.indexOf(unit as (typeof UNITS)[number])) : 0
}
