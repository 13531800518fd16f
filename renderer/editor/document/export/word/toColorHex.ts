let brush: OffscreenCanvasRenderingContext2D | null | undefined

/** A colour of CSS in the six digits that Word wants; black if it is none. */
export function toColorHex(color: string): string {
  brush ??= new OffscreenCanvas(1, 1).getContext('2d')
  if (!brush) return '000000'
  brush.fillStyle = '#000000'
  brush.fillStyle = color
  const written = brush.fillStyle
  if (written.startsWith('#')) return written.slice(1).toUpperCase()
  // transparent ones: the colour without its transparency
  const parts = written.match(/\d+/g) ?? []
  return parts
    .slice(0, 3)
    .map((part) => Number(part).toString(16).padStart(2, '0'))
    .join('')
    .toUpperCase()
}
