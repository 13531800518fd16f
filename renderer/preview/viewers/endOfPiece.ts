/**
 * Where a piece of a long text ends that has room for so many letters: best behind a space, and never within a sign of two
 * units.
 */
export function endOfPiece(text: string, from: number, most: number): number {
  const limit = from + most
  if (text.length <= limit) return text.length
  const space = text.lastIndexOf(' ', limit)
  if (space > from + most / 2) return space + 1
  return /[\ud800-\udbff]/.test(text[limit - 1] ?? '') ? limit - 1 : limit
}
