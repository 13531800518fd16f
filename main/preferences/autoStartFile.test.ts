import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { autoStartFile } from './autoStartFile'

const folder = mkdtempSync(join(tmpdir(), 'autostart-'))
afterAll(() => rmSync(folder, { recursive: true }))

test.each([
  ['/opt/Brantic Ondrel/ondrel', '"/opt/Brantic Ondrel/ondrel"'],
  ['/opt/$HOME "100%"', String.raw`"/opt/\\$HOME \\"100%%\\""`],
])('%s starts with the system, until that is switched off', (program, command) => {
  const item = autoStartFile(folder, program)
  expect(item.isEnabled()).toBe(false)
  item.setEnabled(true)
  expect(item.isEnabled()).toBe(true)
  expect(readFileSync(join(folder, 'autostart/BranticOndrel.desktop'), 'utf8')).toContain(`\nExec=${command}\n`)
  item.setEnabled(false)
  expect(item.isEnabled()).toBe(false)
})
