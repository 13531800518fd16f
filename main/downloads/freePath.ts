import { existsSync } from 'node:fs'
import { join, parse } from 'node:path'
import { fitFileName } from './fileNames'

/** The path itself, or the next free one: "report (1).pdf". `isHeld` knows the files that are still on their way. */
export function freePath(path: string, isHeld: (path: string) => boolean, exists = existsSync): string {
  const { dir, base } = parse(path)
  let free = join(dir, fitFileName(base))
  for (let count = 1; isHeld(free) || exists(free); count++) free = join(dir, fitFileName(base, ` (${count})`))
  return free
}
