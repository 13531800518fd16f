/*
 * Tests the lock with real processes, since it tells owners apart by process number. Both tests
 * share one lock path, which each turn leaves free.
 */
import { execFile, spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { afterAll, expect, test } from 'vitest'
import { takeTurn } from './takeTurn.mjs'

const folder = mkdtempSync(join(tmpdir(), 'turns-'))
const [lock, diary] = [join(folder, 'lock'), join(folder, 'diary')]
afterAll(() => rmSync(folder, { recursive: true }))

test('commands that begin together work one after the other', async () => {
  // The pause between the brackets gives the others time to break in: overlapping turns would
  // write something like `(()())`.
  const command = `
    import { appendFileSync } from 'node:fs'
    import { takeTurn } from '${new URL('takeTurn.mjs', import.meta.url).href}'
    const [, lock, diary] = process.argv
    takeTurn(lock, () => {
      appendFileSync(diary, '(')
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 300)
      appendFileSync(diary, ')')
    })`
  const start = () => promisify(execFile)(process.execPath, ['--input-type=module', '-e', command, lock, diary])
  await Promise.all([start(), start(), start()])
  expect(readFileSync(diary, 'utf8')).toBe('()()()')
})

test('a command that was killed at its work holds up nobody', () => {
  // `spawnSync` returns after its process has ended, so the lock names an owner that no longer
  // runs, and `takeTurn` removes it.
  writeFileSync(lock, String(spawnSync(process.execPath, ['--version']).pid))
  expect(takeTurn(lock, () => 'done')).toBe('done')
})
