import { readlinkSync } from 'node:fs'
import { join } from 'node:path'
import { isRunning } from '../../scripts/isRunning.mjs'

/** Chromium's lock is a link to "computer-process". */
export function isFolderInUse(folder: string): boolean {
  try {
    return isRunning(Number(readlinkSync(join(folder, 'SingletonLock')).split('-').at(-1)))
  } catch {
    return false
  }
}
