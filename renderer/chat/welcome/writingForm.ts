/** A writing form's template: {topic} and (text) are filled blanks, 【readers】 and [anything] are empty ones. */

const BLANK = /(\{[^}]*\}|【[^】]*】|\([^)]*\)|\[[^\]]*\])/

function showBlank(blank: string): string {
  const words = blank.slice(1, -1)
  return words && '{('.includes(blank[0]!) ? words : `[${words}]`
}

/** For the composer: empty blanks show their label. `blank`: where the first one lies. */
export function toQuestion(template: string): { text: string; blank?: [number, number] } {
  // plain text and blanks take turns
  const pieces = template.split(BLANK).map((piece, index) => (index % 2 === 1 ? showBlank(piece) : piece))
  const [before = '', first] = pieces
  return { text: pieces.join(''), blank: first ? [before.length, before.length + first.length] : undefined }
}
