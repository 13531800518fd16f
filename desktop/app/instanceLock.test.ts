/*
 * Checks InstanceLock against real files and processes: first that a second taker is refused and
 * its message arrives, then that locks left by dead owners are taken over. The second test reads
 * /proc and starts sh, so it needs Linux.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { InstanceLock, type SecondStart } from './instanceLock'

const newFolder = (): string => mkdtempSync(join(tmpdir(), 'instance-lock-'))

test('a second start is refused, and its arguments reach the first', async () => {
  const folder = newFolder()
  const heard = new Promise<SecondStart>((resolve) => {
    expect(new InstanceLock(folder, resolve).take(undefined)).toBe(true)
  })
  // Another object in the same process can play the second start, because the lock file names a
  // process that is still running.
  expect(new InstanceLock(folder, () => {}).take({ tab: 7 })).toBe(false)
  expect(await heard).toMatchObject({ arguments: process.argv, additionalData: { tab: 7 } })
})

test('the lock of a process that was killed is taken over, even when its number is in use or nobody has reaped it', async () => {
  const folder = newFolder()
  // its parent becomes a program that waits for nobody
  const parent = spawn('sh', ['-c', 'sleep 0 & echo $!; exec sleep 60'])
  const dead = String(await once(parent.stdout, 'data')).trim()
  const beginOfDead = () => readFileSync(`/proc/${dead}/stat`, 'utf8').split(' ')
  // The third field is the state; Z means ended but not reaped, so the number still exists.
  await expect.poll(() => beginOfDead()[2]).toBe('Z')
  // Among these, the parent's number runs but with a wrong begin, and the last names the unreaped
  // process with its right begin, field 22 of stat.
  for (const owner of ['', '4194999 1', `${process.ppid} 1`, `${dead} ${beginOfDead()[21]}`]) {
    writeFileSync(join(folder, 'instance.lock'), owner)
    const lock = new InstanceLock(folder, () => {})
    expect(lock.take(undefined)).toBe(true)
    expect(readFileSync(join(folder, 'instance.lock'), 'utf8')).toMatch(new RegExp(`^${process.pid}\\b`))
    lock.release()
  }
  parent.kill()
})
