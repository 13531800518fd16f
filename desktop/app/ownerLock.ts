import { linkSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { beginOf, isRunning } from '../../scripts/isRunning.mjs'

/** Takes a file that names its owner's process, unless that still runs. */
export const takeLock = (file: string): boolean => create(file) || replaceDeadOwner(file)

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

function replaceDeadOwner(file: string): boolean {
  const owner = readFileSync(file, 'utf8')
  const processId = Number.parseInt(owner)
  if (isRunning(processId) && identityOf(processId) === owner) return false
  rmSync(file, { force: true })
  return create(file)
}

/** After a hard end the number may belong to somebody else, who began at another time. */
const identityOf = (processId: number): string => `${processId} ${beginOf(processId)}`.trim()
