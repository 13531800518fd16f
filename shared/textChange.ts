/** A line, told by how it differs from the line of the same number in a former text. */
interface LineChange {
  /** How many characters stay at the start of the former line. */
  head: number
  /** How many stay at its end. */
  tail: number
  /** What stands between them now. */
  middle: string
}

/** A text, told to somebody who has a former one. */
export type TextChange = LineChange[]

export function changeOf(former: string, text: string): TextChange {
  const lines = former.split('\n')
  return text.split('\n').map((line, index) => changeOfLine(lines[index] ?? '', line))
}

export function applyChange(former: string, change: TextChange): string {
  const lines = former.split('\n')
  return change.map((one, index) => applyToLine(lines[index] ?? '', one)).join('\n')
}

function changeOfLine(former: string, line: string): LineChange {
  const shared = Math.min(former.length, line.length)
  let head = 0
  while (head < shared && former.charCodeAt(head) === line.charCodeAt(head)) head++
  let tail = 0
  while (
    head + tail < shared &&
    former.charCodeAt(former.length - 1 - tail) === line.charCodeAt(line.length - 1 - tail)
  )
    tail++
  return { head, tail, middle: line.slice(head, line.length - tail) }
}

const applyToLine = (former: string, { head, tail, middle }: LineChange): string =>
  former.slice(0, head) + middle + former.slice(former.length - tail)
