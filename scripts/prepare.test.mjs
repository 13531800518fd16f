import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

let folder
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'checkout-'))
  for (const name of ['scripts', 'node_modules', 'bin']) mkdirSync(join(folder, name))
  for (const name of ['prepare.mjs', 'takeTurn.mjs', 'isRunning.mjs'])
    copyFileSync(new URL(name, import.meta.url), join(folder, 'scripts', name))
  const programs = {
    'fc-list': 'case "$FONTS" in *"$1"*) echo "a font" ;; esac',
    'apt-get': `[ "$1" = --version ] || echo "$@" >> ${folder}/installed; [ "$2" != "$REFUSED" ]`,
    sudo: '[ "$1" = -n ] && shift; [ "$1" = --version ] || "$@"',
  }
  for (const [name, script] of Object.entries(programs))
    writeFileSync(join(folder, 'bin', name), `#!/bin/sh\n${script}\n`, { mode: 0o755 })
})
afterEach(() => rmSync(folder, { recursive: true }))

function installFonts(fonts, more = {}) {
  const command = `import { installFonts } from '${folder}/scripts/prepare.mjs'; process.exitCode = installFonts() ? 1 : 0`
  const env = { PATH: join(folder, 'bin'), FONTS: fonts, ...more }
  return spawnSync(process.execPath, ['--input-type=module', '-e', command], { env }).status === 1
}

test.runIf(process.platform === 'linux').each([
  ['none', '', ['fonts-noto-cjk fonts-noto-color-emoji']],
  ['no emoji', ':lang=zh-cn', ['fonts-noto-color-emoji']],
  ['all', ':lang=zh-cn :charset=2705', []],
])('a computer with %s gets the missing fonts, once', (_name, fonts, expected) => {
  expect([installFonts(fonts), installFonts(fonts)]).toEqual([true, false])
  const log = join(folder, 'installed')
  const calls = existsSync(log) ? readFileSync(log, 'utf8') : ''
  const installed = Array.from(calls.matchAll(/install .*recommends (.*)/g), ([, names]) => names)
  expect(installed).toEqual(expected)
})

test.runIf(process.platform === 'linux')('fonts that could not be installed are tried again on another day', () => {
  // it is never the same day in both places
  const [today, tomorrow] = ['Etc/GMT+12', 'Etc/GMT-14'].map((TZ) => ({ TZ }))
  const offline = { ...today, REFUSED: 'update' }
  expect([installFonts('', offline), installFonts('', offline), installFonts('', tomorrow)]).toEqual([
    true,
    false,
    true,
  ])
  expect(readFileSync(join(folder, 'installed'), 'utf8')).toContain('install')
  expect(installFonts('', today)).toBe(false)
})
