import { existsSync } from 'node:fs'
import { join, parse } from 'node:path'

/**
 * The path itself, or the next free one: "report (1).pdf". `isHeld` knows the files that are still on their way and may
 * not have begun on the disk.
 */
export function freePath(path: string, isHeld: (path: string) => boolean, exists = existsSync): string {
  const { dir, base } = parse(path)
  const dot = base.lastIndexOf('.')
  const [name, extension] = dot <= 0 ? [base, ''] : [base.slice(0, dot), base.slice(dot)]
  let free = path
  for (let count = 1; isHeld(free) || exists(free); count++) free = join(dir, `${name} (${count})${extension}`)
  return free
}
