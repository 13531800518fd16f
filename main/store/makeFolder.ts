import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

/**
 * With its parents, for the user alone: sign-in, addresses and logs lie there. Node's own recursive call never comes back
 * where the system takes no folders, as in /proc.
 */
export function makeFolder(folder: string): void {
  if (existsSync(folder)) return
  makeFolder(dirname(folder))
  try {
    mkdirSync(folder, { mode: 0o700 })
  } catch (error) {
    if (!existsSync(folder)) throw error // else another start was quicker
  }
}

/** Whether something can really be written there: the disk may be full. */
export function isWritableDirectory(directory: string): boolean {
  const probe = join(directory, '.write-test')
  try {
    makeFolder(directory)
    writeFileSync(probe, '权限测试')
    return true
  } catch {
    return false
  } finally {
    try {
      rmSync(probe, { force: true })
    } catch {
      // there is no folder
    }
  }
}
