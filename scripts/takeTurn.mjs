/** Commands that run at the same time in one checkout install and build one after the other. */
import { readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { uptime } from 'node:os'
import { isRunning } from './isRunning.mjs'

const LOOK_EVERY_MS = 200
/** How long a new lock may be empty before its owner's number stands in it. */
const WRITING_MS = 5_000

/** Ctrl+C and a power cut leave the lock behind. */
function removeIfAbandoned(lock) {
  try {
    const owner = Number(readFileSync(lock, 'utf8'))
    const age = Date.now() - statSync(lock).mtimeMs
    const isHeld = owner ? owner !== process.pid && isRunning(owner) && age < uptime() * 1000 : age < WRITING_MS
    if (!isHeld) rmSync(lock)
    return !isHeld
  } catch (error) {
    if (error.code !== 'ENOENT') throw error
    return true
  }
}

function take(lock) {
  try {
    writeFileSync(lock, String(process.pid), { flag: 'wx' })
    return true
  } catch (error) {
    if (error.code !== 'EEXIST') throw error
    return removeIfAbandoned(lock) && take(lock)
  }
}

/** Does the work once no other process holds the lock file. That one may have done it meanwhile: the work looks again. */
export function takeTurn(lock, work) {
  if (!take(lock)) {
    console.log('• Another command is preparing this checkout: waiting for it …')
    const nothing = new Int32Array(new SharedArrayBuffer(4))
    while (!take(lock)) Atomics.wait(nothing, 0, 0, LOOK_EVERY_MS)
  }
  try {
    return work()
  } finally {
    rmSync(lock, { force: true })
  }
}
