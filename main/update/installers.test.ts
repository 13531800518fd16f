/*
 * Runs both installers without touching the real system. The Windows one gets a mocked runner with
 * prepared answers, while the macOS one really starts small bash scripts. Electron is replaced by
 * an object that writes down opened folders and notices in `system`, and all files lie in one
 * temporary folder that is removed at the end.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { installMacApp } from './installMacApp'
import { installWinApp, type PowerShellEnd } from './installWinApp'

/**
 * Vitest moves `vi.mock` above the imports; what its factories refer to has to be hoisted with it.
 */
const system = vi.hoisted(() => ({ opened: [] as string[], notices: [] as string[] }))
vi.mock('../log/logger', () => ({ logger: { info() {}, warn() {}, error() {} } }))
vi.mock('electron', () => ({
  shell: { openPath: async (path: string) => (system.opened.push(path), '') },
  Notification: class {
    constructor(private readonly options: { title: string }) {}
    show = () => system.notices.push(this.options.title)
  },
}))

const folder = mkdtempSync(join(tmpdir(), 'installers-'))
/**
 * Quotes and `$(rm)` would break a script, or run in it, if the path were pasted into its text.
 * The word "new" serves as the trace to search for.
 */
const packagePath = join(folder, `it's "new" $(rm).exe`)
vi.stubEnv('TMPDIR', folder) // the scripts stay where they ran
// A refused package is deleted, so each case needs the file anew.
beforeEach(() => {
  writeFileSync(packagePath, '')
  system.opened = []
  system.notices = []
})
afterAll(() => rmSync(folder, { recursive: true }))

const end = (fields: Partial<PowerShellEnd>): PowerShellEnd => ({ status: 0, output: '', errors: '', ...fields })

test.each([
  ['trusted', end({ output: 'trusted' }), end({}), { ok: true }, true, 0],
  ['of an unsigned program', end({ output: 'unsigned-program' }), end({}), { ok: true }, true, 0],
  ['of another publisher', end({ output: 'other-publisher' }), end({}), { code: 'PACKAGE_NOT_FOUND' }, false, 0],
  ['forged', end({ output: 'invalid' }), end({}), { code: 'PACKAGE_NOT_FOUND' }, false, 0],
  [
    'refused by the user',
    end({ output: 'trusted' }),
    end({ status: 1, errors: '已取消' }),
    { code: 'INSTALL_LAUNCH_FAILED', message: '已取消' },
    true,
    1,
  ],
  ['without PowerShell', end({ status: undefined }), end({}), { code: 'INSTALL_LAUNCH_FAILED' }, true, 1],
])('a Windows package %s', async (_what, judged, started, result, isKept, opened) => {
  // The parameter has a default, so its type includes undefined; `& object` takes that away.
  const run = vi.fn<Parameters<typeof installWinApp>[1] & object>()
  // The second answer is used only if the first one lets the package pass.
  run.mockResolvedValueOnce(judged).mockResolvedValueOnce(started)
  expect(await installWinApp(packagePath, run)).toMatchObject(result)
  expect(existsSync(packagePath)).toBe(isKept)
  // Folder and notice belong to the same failure path, hence one number for both.
  expect([system.opened.length, system.notices.length]).toEqual([opened, opened])
  for (const [script, values] of run.mock.calls) {
    expect(script).not.toContain('new')
    expect(values.UPDATE_PACKAGE).toBe(packagePath)
  }
})

test('a macOS package whose check takes too long is given up, and what checks it ends', async () => {
  const mark = join(folder, 'went-on')
  // The script never reports itself ready. With a limit of 300 and a look every 200 ms, waiting
  // ends after about 400 ms, well before the script's second is over.
  const result = await installMacApp(packagePath, 'My App', `sleep 1; touch '${mark}'`, 300)
  expect(result).toMatchObject({ ok: false, code: 'INSTALL_FAILED', message: expect.stringContaining('校验超时') })
  // nobody else can have put a link in the log's place
  expect(result).toMatchObject({ message: expect.stringContaining(`请查看 ${join(folder, 'rerovuzuzu-update-')}`) })
  // By now the script would have made its mark, had it gone on after the timeout.
  await wait(1200)
  expect(existsSync(mark)).toBe(false)
  expect(await installMacApp(packagePath, 'My App', 'touch "$READY_FILE"')).toEqual({ ok: true })
  // The slash gets the name refused before any script is written or started.
  expect(await installMacApp(packagePath, '../My App', '')).toMatchObject({ message: '安装失败：应用名称无效' })
})
