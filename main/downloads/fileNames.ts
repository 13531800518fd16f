/** Names of files that sites and tasks suggest. */

/** Bytes. Disks take no name of more than 255, and a Chinese character has three. */
const MOST_BYTES = 240
/** Bytes; what is longer behind the last dot is no kind of file. */
const LONGEST_EXTENSION = 20

/** What turns the direction of a text: with it "xcod.exe" looks like "exe.docx". */
const TURNS = /[\u200e\u200f\u202a-\u202e\u2066-\u2069]/g

/** A plain file name, which leads to no other folder; undefined when nothing of the text can be one. */
export function cleanFileName(text: string): string | undefined {
  const last = text
    .replaceAll('\\', '/')
    .split('/')
    .at(-1)!
    .replaceAll(TURNS, '')
    // oxlint-disable-next-line no-control-regex
    .replaceAll(/[\u0000-\u001f<>:"|?*]/g, '_')
  let end = last.length
  while (end > 0 && '. '.includes(last[end - 1]!)) end-- // Windows leaves them out by itself
  return fitFileName(last.slice(0, end)) || undefined
}

/** The name with an addition before its extension; what is too long for a disk loses the end of its first part. */
export function fitFileName(base: string, addition = ''): string {
  const dot = base.lastIndexOf('.')
  const hasExtension = dot > 0 && Buffer.byteLength(base.slice(dot)) <= LONGEST_EXTENSION
  const end = addition + (hasExtension ? base.slice(dot) : '')
  // one character more than can fit: the last one may be half an emoji, and goes
  const name = (hasExtension ? base.slice(0, dot) : base).slice(0, MOST_BYTES + 1)
  // never half an emoji
  const characters = Array.from(new Intl.Segmenter().segment(name), ({ segment }) => segment)
  while (Buffer.byteLength(characters.join('') + end) > MOST_BYTES) characters.pop()
  return characters.join('') + end
}
