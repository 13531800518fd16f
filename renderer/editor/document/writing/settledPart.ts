import { codeBeforeClosing, type Fence, openingFence } from '../formats'

/** Can't belong to what stands above, however it goes on: neither item, row, quote nor tag. */
const APART = /^(?:#{1,6} |\*\*\S|[^\s\d*+>|<`~#-])/

/**
 * How much of a growing Markdown text can be read by itself, since nothing that follows can change it. At most `most`
 * characters if possible; 0 if nothing is settled yet.
 */
export function settledPart(text: string, most: number): number {
  let [cut, start] = [0, 0]
  let fence: Fence | undefined
  let isAfterBlank = false
  while (start < text.length) {
    const end = text.indexOf('\n', start)
    const line = text.slice(start, end < 0 ? undefined : end)
    if (!fence && isAfterBlank && APART.test(line)) {
      if (start > most && cut > 0) return cut
      cut = start
      if (cut > most) return cut
    }
    if (!fence) fence = openingFence(line)
    else if (codeBeforeClosing(line, fence) !== undefined) fence = undefined
    isAfterBlank = !line.trim()
    if (end < 0) break
    start = end + 1
  }
  return cut
}
