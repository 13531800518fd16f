/*
 * Runs the real font installation in a throwaway checkout, where shell scripts play `fc-list`,
 * `apt-get` and `sudo`. These note their calls in the files `installed` and `asked`, from which
 * the tests read what happened. PATH holds only their folder, so the computer's own programs
 * aren't reached by name.
 */
import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

let folder
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'checkout-'))
  for (const name of ['scripts', 'node_modules', 'bin']) mkdirSync(join(folder, name))
  // `prepare.mjs` derives its root from its own place, so the copy keeps its stamps and lock in
  // this folder.
  for (const name of ['prepare.mjs', 'takeTurn.mjs', 'isRunning.mjs'])
    copyFileSync(new URL(name, import.meta.url), join(folder, 'scripts', name))
  // `fc-list` finds a font if FONTS contains the pattern. `apt-get` fails if the word after `-qq`
  // is REFUSED. `sudo` notes a question only without `-n`.
  const programs = {
    'fc-list': 'case "$FONTS" in *"$1"*) echo "a font" ;; esac',
    'apt-get': `[ "$1" = --version ] || echo "$@" >> ${folder}/installed; [ "$2" != "$REFUSED" ]`,
    sudo: `[ "$1" = -n ] && shift || [ "$1" = --version ] || echo "$@" >> ${folder}/asked; [ "$1" = --version ] || "$@"`,
  }
  for (const [name, script] of Object.entries(programs))
    writeFileSync(join(folder, 'bin', name), `#!/bin/sh\n${script}\n`, { mode: 0o755 })
})
afterEach(() => rmSync(folder, { recursive: true }))

function installFonts(fonts) {
  // The answer travels as the exit code: 1 for true.
  const command = `import { installFonts } from '${folder}/scripts/prepare.mjs'; process.exitCode = installFonts() ? 1 : 0`
  const env = { PATH: join(folder, 'bin'), FONTS: fonts }
  return spawnSync(process.execPath, ['--input-type=module', '-e', command], { env }).status === 1
}

test.runIf(process.platform === 'linux').each([
  ['none', '', ['fonts-noto-cjk fonts-noto-color-emoji']],
  ['no emoji', ':lang=zh-cn', ['fonts-noto-color-emoji']],
  ['all', ':lang=zh-cn :charset=2705', []],
])('a computer with %s gets the missing fonts, once', (_name, fonts, expected) => {
  // The first call answers true even if no font is missing, as it tells whether the stamp was; the
  // second finds the stamp.
  expect([installFonts(fonts), installFonts(fonts)]).toEqual([true, false])
  const log = join(folder, 'installed')
  const calls = existsSync(log) ? readFileSync(log, 'utf8') : ''
  const installed = Array.from(calls.matchAll(/install .*recommends (.*)/g), ([, names]) => names)
  expect(installed).toEqual(expected)
})

const TERMINAL = '/usr/bin/script'
/** Starts it as somebody who has to give a password, on one of two days: it is never the same in both places. */
function startInTerminal(day, { offline = false, inBackground = false } = {}) {
  writeFileSync(
    join(folder, 'start.mjs'),
    `process.getuid = () => 1000; (await import('./scripts/prepare.mjs')).installFonts()`,
  )
  const start = `${process.execPath} ${folder}/start.mjs`
  // These zones lie 26 hours apart: at 10:30 UTC on the 5th it is the 4th in one and the 6th in
  // the other.
  const TZ = day === 'today' ? 'Etc/GMT+12' : 'Etc/GMT-14'
  // `script` provides a terminal; `set -m` gives the background job a process group of its own,
  // which is not the foreground one.
  spawnSync(TERMINAL, ['-qec', inBackground ? `set -m; ${start} & wait` : start, '/dev/null'], {
    env: { PATH: join(folder, 'bin'), SHELL: '/bin/sh', FONTS: '', TZ, REFUSED: offline ? 'update' : '' },
  })
}
const callsOf = (log) => (existsSync(log) ? readFileSync(log, 'utf8').split('\n').length - 1 : 0)

test.runIf(process.platform === 'linux' && existsSync(TERMINAL))(
  'fonts that could not be installed are tried again on another day, and nobody is asked for a password twice',
  () => {
    const calls = () => ['installed', 'asked'].map((name) => callsOf(join(folder, name)))
    startInTerminal('today', { offline: true, inBackground: true })
    expect(calls()).toEqual([1, 0])
    startInTerminal('today')
    expect(calls()).toEqual([1, 0])
    // The note bears another day, so `update` is tried again, now with a question.
    startInTerminal('tomorrow', { offline: true })
    expect(calls()).toEqual([2, 1])
    // The note ends with "asked", so `sudo -n` runs both `update` and `install`: two more calls,
    // no question.
    startInTerminal('today')
    expect(calls()).toEqual([4, 1])
  },
)
