/*
 * Checks the naming, continuing and removal of log files on real files in a temporary folder, with
 * a date that the tests set.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, truncateSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LogFile, weekOf } from './logFile'

// The Thursday decides: that of 2027-01-03, a Sunday, is 2026-12-31, 364 days after 1 January, so
// the week is 1 + 364 / 7 = 53.
test.each([
  ['2026-01-01', '2026-01'],
  ['2027-01-03', '2026-53'],
  ['2025-12-29', '2026-01'],
  ['2026-07-05', '2026-27'],
  ['2026-07-06', '2026-28'],
])('%s lies in week %s', (day, week) => expect(weekOf(new Date(`${day}T12:00:00`))).toBe(week))

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'log-'))
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-07-06T12:00:00') })
})
afterEach(() => {
  vi.useRealTimers()
  rmSync(folder, { recursive: true })
})

test('a full file, a new week and a new start begin or continue the right file; old ones go', () => {
  for (const [name, day] of [
    ['info-2026-24.log', '2026-06-15'],
    ['info-2026-27.log', '2026-07-05'],
    ['notes-2026-24.log', '2026-06-15'],
  ] as const) {
    writeFileSync(join(folder, name), 'old\n')
    // On 6 July the file of 15 June is 21 days old and goes, as the limit is 14. The notes file is
    // as old but belongs to another log, so it stays.
    utimesSync(join(folder, name), new Date(day), new Date(day))
  }
  new LogFile(folder, 'info').write('1\n')
  truncateSync(join(folder, 'info-2026-28.log'), 20 * 1024 * 1024)
  // A new LogFile is needed: the size is read from the disk only on opening, so the first one
  // wouldn't notice the enlarged file.
  const log = new LogFile(folder, 'info')
  log.write('2\n')
  vi.setSystemTime(new Date('2026-07-13T12:00:00'))
  log.write('3\n')
  expect(readdirSync(folder).sort()).toEqual([
    'info-2026-27.log',
    'info-2026-28.1.log',
    'info-2026-28.log',
    'info-2026-29.log',
    'notes-2026-24.log',
  ])
  expect(readFileSync(join(folder, 'info-2026-29.log'), 'utf8')).toBe('3\n')
})

test('only the newest parts of a log are kept, and the next one follows them', () => {
  for (let part = 1; part <= 11; part++) {
    new LogFile(folder, 'info').write('line\n')
    const newest = part === 1 ? 'info-2026-28.log' : `info-2026-28.${part - 1}.log`
    truncateSync(join(folder, newest), 20 * 1024 * 1024)
  }
  // Opening keeps the newest three and adds one. Part 10 comes first here only because names sort
  // as text.
  expect(readdirSync(folder).sort()).toEqual([10, 7, 8, 9].map((part) => `info-2026-28.${part}.log`))
})
