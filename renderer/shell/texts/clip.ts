/** Shortened texts. */

export function clipLine(text: string, limit = 180): string {
  const line = text.replaceAll(/\s+/g, ' ').trim()
  // The dots come on top of the limit: 183 characters at most by default.
  return line.length > limit ? `${line.slice(0, limit)}...` : line
}

export function clipBlock(text: string, limit = 1600): string {
  const block = text.trim()
  // 1700 characters give 1600 and a note of 100.
  return block.length > limit ? `${block.slice(0, limit)}\n\n...已省略 ${block.length - limit} 字` : block
}
