import { readlinkSync } from 'node:fs'
import { join } from 'node:path'

/** Chromium's lock is a link to "computer-process". */
export function isFolderInUse(folder: string): boolean {
  try {
    process.kill(Number(readlinkSync(join(folder, 'SingletonLock')).split('-').at(-1)), 0)
    return true
  } catch {
    return false
  }
}
