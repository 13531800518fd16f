import { existsSync, mkdirSync } from 'node:fs'
import { dirname } from 'node:path'

/** With its parents. Node's own recursive call never comes back where the system takes no folders, as in /proc. */
export function makeFolder(folder: string): void {
  if (existsSync(folder)) return
  makeFolder(dirname(folder))
  try {
    mkdirSync(folder, { mode: 0o700 })
  } catch (error) {
    if (!existsSync(folder)) throw error // else another start was quicker
  }
}
