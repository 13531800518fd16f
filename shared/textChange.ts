/** A text, told by how it differs from a former one that the reader has. */
export interface TextChange {
  /** How many characters stay at the start of the former text. */
  head: number
  /** How many stay at its end. */
  tail: number
  /** What stands between them now. */
  middle: string
}

export function changeOf(former: string, text: string): TextChange {
  const shared = Math.min(former.length, text.length)
  let head = 0
  while (head < shared && former.charCodeAt(head) === text.charCodeAt(head)) head++
  let tail = 0
  while (
    head + tail < shared &&
    former.charCodeAt(former.length - 1 - tail) === text.charCodeAt(text.length - 1 - tail)
  )
    tail++
  return { head, tail, middle: text.slice(head, text.length - tail) }
}

export const applyChange = (former: string, { head, tail, middle }: TextChange): string =>
  former.slice(0, head) + middle + former.slice(former.length - tail)
