/*
 * Checks how takeLock judges a lock that holds only a process number. With every process reported
 * as running, the file's age alone decides: one written before the computer's start is taken over.
 */
import { mkdtempSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir, uptime } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { takeLock } from './ownerLock'

// as on Windows and macOS, where a process is known by its number alone
vi.mock('../../scripts/isRunning.mjs', () => ({ isRunning: () => true, beginOf: () => '' }))

test.each([
  ['since the computer was started', 1, false],
  ['before that, when the number belonged to another process', uptime() + 60, true],
])('a lock that was taken %s', (_when, age, isTaken) => {
  const file = join(mkdtempSync(join(tmpdir(), 'owner-lock-')), 'owner.lock')
  writeFileSync(file, String(process.ppid))
  // In seconds, as utimesSync expects.
  const taken = Date.now() / 1000 - age
  utimesSync(file, taken, taken)
  expect(takeLock(file)).toBe(isTaken)
})
