import { existsSync } from 'node:fs'
import { join, parse } from 'node:path'

/** Bytes. Disks take no name of more than 255, and a Chinese character has three. */
const MOST_BYTES = 240
/** Bytes; what is longer behind the last dot is no kind of file. */
const LONGEST_EXTENSION = 20

/**
 * The path itself, or the next free one: "report (1).pdf". `isHeld` knows the files that are still on their way and may
 * not have begun on the disk.
 */
export function freePath(path: string, isHeld: (path: string) => boolean, exists = existsSync): string {
  const { dir, base } = parse(path)
  let free = join(dir, fitFileName(base))
  for (let count = 1; isHeld(free) || exists(free); count++) free = join(dir, fitFileName(base, ` (${count})`))
  return free
}

/** The name with an addition before its extension; what is too long for a disk loses the end of its first part. */
export function fitFileName(base: string, addition = ''): string {
  const dot = base.lastIndexOf('.')
  const hasExtension = dot > 0 && Buffer.byteLength(base.slice(dot)) <= LONGEST_EXTENSION
  const end = addition + (hasExtension ? base.slice(dot) : '')
  const name = hasExtension ? base.slice(0, dot) : base
  // never half an emoji
  const characters = Array.from(new Intl.Segmenter().segment(name), ({ segment }) => segment)
  while (Buffer.byteLength(characters.join('') + end) > MOST_BYTES) characters.pop()
  return characters.join('') + end
}
