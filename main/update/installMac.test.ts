/** The script runs with small programs in the place of the system's own. */
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

const script = join(import.meta.dirname, 'installMac.sh')
/**
 * Each body stands in for one system program. The loops `for folder` and `for bundle` leave the
 * last argument in the variable: `attach` copies the image folder to that place, and `codesign`
 * fails if the bundle holds a file named `forged`. `xattr` fails each time, which the script has
 * to survive. `mv` fails just once, for the first target that ends in `MOVE_FAILS`; the file
 * `failed` lets later moves through.
 */
const tools = {
  hdiutil: `case "$1" in attach) for folder; do :; done; cp -R "$IMAGE/." "$folder" ;; detach) rm -rf "$2"/* ;; esac`,
  codesign: `for bundle; do :; done; [ ! -e "$bundle/forged" ]`,
  spctl: '',
  ditto: 'cp -R "$1" "$2"',
  xattr: 'exit 1',
  ps: 'echo /sbin/launchd',
  open: '',
  mv: 'case "$2" in *"$MOVE_FAILS") [ -e "$FOLDER/failed" ] || { touch "$FOLDER/failed"; exit 1; } ;; esac; /bin/mv "$@"',
}

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'install-'))
  mkdirSync(join(folder, 'tools'))
  for (const [name, body] of Object.entries(tools))
    writeFileSync(join(folder, 'tools', name), `#!/bin/bash\necho "${name} $1" >>"$FOLDER/calls"\n${body}\n`, {
      mode: 0o755,
    })
  // The package can be empty, since `attach` takes the contents from the folder `image`.
  writeFileSync(join(folder, 'new.dmg'), '')
  writeBundle('applications/My App.app', 'old')
})
afterEach(() => rmSync(folder, { recursive: true }))

/**
 * A bundle is a folder with one empty file, whose name tells the version.
 */
function writeBundle(path: string, version: string): void {
  mkdirSync(join(folder, path), { recursive: true })
  writeFileSync(join(folder, path, version), '')
}

function install(values: Record<string, string> = {}) {
  const { status } = spawnSync('/bin/bash', [script], {
    env: {
      PATH: `${join(folder, 'tools')}:${process.env.PATH}`,
      FOLDER: folder,
      IMAGE: join(folder, 'image'),
      MOVE_FAILS: 'nothing',
      APPLICATIONS_FOLDER: join(folder, 'applications'),
      DMG_PATH: join(folder, 'new.dmg'),
      PRODUCT_NAME: 'My App',
      READY_FILE: join(folder, 'ready'),
      LOG_FILE: join(folder, 'log'),
      ...values,
    },
  })
  const calls = existsSync(join(folder, 'calls')) ? readFileSync(join(folder, 'calls'), 'utf8').trim().split('\n') : []
  return {
    status,
    calls,
    isReady: existsSync(join(folder, 'ready')),
    installed: readdirSync(join(folder, 'applications')).flatMap((name) =>
      readdirSync(join(folder, 'applications', name)).map((version) => `${name}: ${version}`),
    ),
  }
}

test('checks the package twice before the running application may end, then takes its place', () => {
  writeBundle('image/My App.app', 'new')
  const { calls, ...end } = install()
  expect(end).toEqual({ status: 0, isReady: true, installed: ['My App.app: new'] })
  expect(calls.filter((call) => !call.startsWith('mv'))).toEqual([
    'hdiutil verify',
    'hdiutil attach',
    'codesign --verify',
    'spctl --assess',
    'ditto ' + calls.find((call) => call.startsWith('ditto'))!.slice(6),
    'xattr -dr',
    'codesign --verify',
    'spctl --assess',
    'ps -axo',
    'hdiutil detach',
    'open -n',
  ])
})

test('takes another bundle of the image under the old name', () => {
  // The bundle lies deeper in the image and has another name, yet it must end up under
  // `PRODUCT_NAME`.
  writeBundle('image/inside/Renamed.app', 'new')
  expect(install()).toMatchObject({ status: 0, installed: ['My App.app: new'] })
})

test.each([
  ['without a name', 10, () => {}, { PRODUCT_NAME: '' }],
  ['without a package', 11, () => {}, { DMG_PATH: '/nowhere.dmg' }],
  ['without an application in it', 12, () => writeBundle('image/Documents', 'text'), {}],
  ['with a broken signature', 1, () => writeBundle('image/My App.app', 'forged'), {}],
])('%s everything stays as it was, and the image is let go', (_why, status, prepare, values) => {
  prepare()
  const end = install(values)
  expect(end).toMatchObject({ status, isReady: false, installed: ['My App.app: old'] })
  // The first two cases stop before the image is attached, so neither call may appear; in the
  // others both must.
  expect(end.calls.includes('hdiutil detach')).toBe(end.calls.includes('hdiutil attach'))
})

test('the old application comes back when the new one cannot take its place', () => {
  writeBundle('image/My App.app', 'new')
  // The first move onto this path fails and the next one succeeds, which is what lets the script
  // put the old bundle back.
  const end = install({ MOVE_FAILS: 'applications/My App.app' })
  expect(end.status).toBe(13)
  expect(end.installed).toContain('My App.app: old')
})
