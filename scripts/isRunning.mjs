import { readFileSync } from 'node:fs'

/** Whether there is a process of this number. One that has ended, but whose parent hasn't noticed, doesn't count. */
export function isRunning(pid) {
  try {
    process.kill(pid, 0)
  } catch (error) {
    if (error.code !== 'EPERM') return false
  }
  return statusOf(pid)[0] !== 'Z'
}

/** When it began, as far as the system tells: its number may have belonged to another one before. */
export const beginOf = (pid) => statusOf(pid)[19] ?? ''

/** Linux's fields of a process from its state on; none elsewhere. */
function statusOf(pid) {
  try {
    const status = readFileSync(`/proc/${pid}/stat`, 'utf8')
    return status.slice(status.lastIndexOf(')') + 2).split(' ')
  } catch {
    return []
  }
}
