/*
 * Drives the application through an update: a newer version is announced, its download is made to
 * break off, and the window that offers it is followed to the installation. The tests share one
 * application and one temporary folder, which stands in for the downloads directory. They need
 * their order: the last one presses the install button in the update window that the second one
 * left with a finished download.
 */
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApplication, type Application } from './application'
import { signIn } from './signIn'

/**
 * The random suffix gives each run an empty folder, so a file found there later was fetched in
 * this run.
 */
const folder = mkdtempSync(join(tmpdir(), 'journey-update-'))
let application: Application

beforeAll(async () => {
  // there is no updater on Linux otherwise
  application = await launchApplication({ environment: { ONDREL_MISSING: '' } })
  // The callback runs in the main process and cannot see `folder`, which is why the path is passed
  // as an argument.
  await application.evaluate(({ app }, path) => app.setPath('downloads', path), folder)
  await signIn(application)
})
afterAll(async () => {
  await application.close()
  // Comes after closing, so that the application is no longer writing into the folder.
  rmSync(folder, { recursive: true })
})

test('a newer version is fetched again after its download broke off, offered, and installed by hand where it must', async () => {
  const upgradeNote =
    '<b>更快</b><img src="x" onerror="document.title = \'ran\'"><script>document.title = "ran"</script>'
  await application.control.setNewerVersion({ latestVersion: '9.1', upgradeNote })
  // Just one fetch is dropped; the one after the second reload gets through.
  await application.control.fail({ path: 'updates/ondrel-9.1.exe', times: 1, drop: true })
  const titleBar = await application.page(/index\.html$/)
  await titleBar.reload()
  await expect
    .poll(() => application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls)))
    .toContain('下载提示')

  await titleBar.reload()
  await titleBar.getByRole('button', { name: '更新Ondrel' }).click()
  const update = await application.page(/#\/update$/)
  await update.getByText('更快').waitFor()
  await update.getByText('V9.1').waitFor()
  // The title would be "ran" if either the image's error handler or the script in the note had
  // been executed. The note is already drawn here, since its text was awaited.
  expect(await update.title()).not.toBe('ran')
  expect(existsSync(join(folder, 'rerovuzuzu/ondrel-9.1.exe'))).toBe(true)

  await update.getByRole('button', { name: '开始安装' }).click()
  await update.getByRole('alert').waitFor()
  expect(await application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls))).toContain(
    `${folder}/rerovuzuzu`,
  )
  await update.keyboard.press('Escape')
  const isShown = () =>
    application.evaluate(({ BrowserWindow }) =>
      BrowserWindow.getAllWindows().some((window) => window.getTitle().startsWith('更新') && window.isVisible()),
    )
  await expect.poll(isShown).toBe(false)
})

test('who asks for a newer version is told of it at once, and of the download that breaks off', async () => {
  const desk = await application.page(/#\/?desk/)
  await application.control.setNewerVersion({ latestVersion: '9.2', upgradeNote: '更稳' })
  await application.control.fail({ path: 'updates/ondrel-9.2.exe', times: 1, drop: true })
  await desk.getByRole('button', { name: '个人账户' }).click()
  await desk.getByRole('menuitem', { name: '关于与更新', exact: true }).click()
  const settings = await application.page('#/settings')
  await settings.getByRole('button', { name: '检查更新' }).click()
  const update = await application.page(/#\/update$/)
  await update.getByText('V9.2').waitFor()
  await update.getByRole('button', { name: '开始更新' }).click()
  await update.getByRole('alert').getByText('下载出现了一点小问题').waitFor()
  await update.getByRole('button', { name: '重新下载' }).click()
  await update.getByRole('button', { name: '开始安装' }).waitFor()
  // `existsSync` looks once and does not wait, hence the wait for the install button before it.
  expect(existsSync(join(folder, 'rerovuzuzu/ondrel-9.2.exe'))).toBe(true)
})

test('what is being written is asked about before an installation begins, and who stays can go on', async () => {
  const desk = await application.page(/#\/?desk/)
  const update = await application.page(/#\/update$/)
  // The listener makes the page object to being closed, and it stays for both attempts below.
  await desk.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()))
  // Queued before the click, because the question takes its answer from this list: 0 stays, 1
  // leaves.
  await application.evaluate(({ standIn }) => void standIn.preparedAnswers.push({ response: 0 }))
  await update.getByRole('button', { name: '开始安装' }).click()
  await update.getByRole('alert').getByText('已取消安装').waitFor()
  expect(await application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls))).toContain('退出Ondrel吗')

  // who leaves reads how the installation goes
  await application.evaluate(({ standIn }) => void standIn.preparedAnswers.push({ response: 1 }))
  await update.getByRole('button', { name: '开始安装' }).click()
  await update.getByRole('alert').getByText('powershell').waitFor()
  const isShown = () =>
    application.evaluate(({ BrowserWindow }) =>
      BrowserWindow.getAllWindows().some((one) => one.webContents.getURL().endsWith('#/update') && one.isVisible()),
    )
  expect(await isShown()).toBe(true)
})
