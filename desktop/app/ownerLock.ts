import { linkSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { uptime } from 'node:os'
import { beginOf, isRunning } from '../../scripts/isRunning.mjs'

const SECOND = 1_000

/**
 * Takes a file that names its owner's process, unless that still runs.
 * @param hasEnded the caller knows that it doesn't
 */
export const takeLock = (file: string, hasEnded = false): boolean => create(file) || replaceDeadOwner(file, hasEnded)

export const releaseLock = (file: string): void => rmSync(file, { force: true })

function create(file: string): boolean {
  // linked when it is complete, so that nobody reads half a lock
  const draft = `${file}.${process.pid}`
  try {
    writeFileSync(draft, identityOf(process.pid))
    linkSync(draft, file)
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false
    throw error
  } finally {
    rmSync(draft, { force: true })
  }
}

function replaceDeadOwner(file: string, hasEnded: boolean): boolean {
  const owner = readFileSync(file, 'utf8')
  if (!hasEnded && isOwnerAlive(owner, file)) return false
  rmSync(file, { force: true })
  return create(file)
}

function isOwnerAlive(owner: string, file: string): boolean {
  const processId = Number.parseInt(owner)
  if (!isRunning(processId) || identityOf(processId) !== owner) return false
  // where the number alone names it, another program may have it since the computer was started again
  const hasBegin = owner.includes(' ')
  return hasBegin || statSync(file).mtimeMs > Date.now() - uptime() * SECOND
}

/** After a hard end the number may belong to somebody else, who began at another time. */
const identityOf = (processId: number): string => `${processId} ${beginOf(processId)}`.trim()
