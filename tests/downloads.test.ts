/*
 * Follows downloads from a link on a page to the file on the disk, the panel and the record in the
 * settings, and ends with the search for a conversation. One application, the desk and a page of
 * links are shared by the tests in order, and the files go to a temporary folder that is removed
 * at the end. `begin` starts one download at a time and `isWhole` checks the bytes that arrived.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApplication, type Application } from './application'
import { signIn } from './signIn'

const folder = mkdtempSync(join(tmpdir(), 'journey-downloads-'))
let application: Application
let desk: Page
let site: Page

beforeAll(async () => {
  application = await launchApplication()
  await application.control.setSpeed(50)
  // Must come before the first download, so that the files land where the tests look for them and
  // can be removed.
  await application.evaluate(({ app }, path) => app.setPath('downloads', path), folder)
  desk = await signIn(application)
  // `void` drops the promise, so the call doesn't wait for the tab; looking up the page below
  // does.
  await desk.evaluate((address) => void window.tabAPI!.createTab(address), `${application.service}/downloads/`)
  site = await application.page(/\/downloads\/$/)
})
afterAll(async () => {
  await application.close()
  rmSync(folder, { recursive: true })
})

const listed = () =>
  desk.evaluate(async () => {
    // Active and ended downloads are counted together, so one that ends quickly moves from one
    // list to the other without lowering the sum on which `begin` relies.
    const [active, ended] = await Promise.all([window.downloadAPI!.getDownloads(), window.downloadAPI!.getHistory()])
    return active.length + ended.length
  })
/** Before the server has answered, the next link would take the place of this one, as in any browser. */
async function begin(download: () => Promise<void>): Promise<void> {
  const before = await listed()
  await download()
  await expect.poll(listed).toBe(before + 1)
}
/** Every byte follows from its place. */
const isWhole = (path: string, size: number): boolean => {
  const bytes = readFileSync(path)
  // Place 250 holds 1750 % 256 = 214, and place 251 holds (1757 + 1) % 256 = 222. The added
  // quotient keeps the pattern from repeating every 256 bytes, so a shifted or missing block shows
  // up.
  return bytes.length === size && bytes.every((byte, place) => byte === (place * 7 + Math.floor(place / 251)) % 256)
}
const row = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })

test('files arrive whole side by side, one is cancelled, and the panel keeps out of the way', async () => {
  const links = ['slow', 'same-1', 'same-2', 'broken', 'moved'].map((name) => `[href$=${name}]`)
  // Begun one after another, though the transfers themselves overlap.
  for (const link of [...links, '#made', '[target]']) await begin(() => site.locator(link).click({ noWaitAfter: true }))
  const panel = await application.page('download-panel')
  await row(panel, '会中断.bin').getByText('已中断').waitFor()
  await row(panel, '普通文件 (1).bin').getByText('已完成').waitFor()
  await row(panel, '页面生成.txt').getByText('已完成').waitFor()
  const isPanelFocused = await application.evaluate(({ BrowserWindow }) =>
    BrowserWindow.getAllWindows().some((window) => window.isFocused() && window.getTitle().startsWith('下载 ·')),
  )
  expect(isPanelFocused).toBe(false)

  await row(panel, '很慢.bin').getByRole('button', { name: '暂停下载' }).click()
  await row(panel, '很慢.bin').getByText('已暂停').waitFor()
  // half a file is under no name that looks whole, and isn't given up without a word
  expect(existsSync(join(folder, '很慢.bin'))).toBe(false)
  // A download is merely paused, so quitting must bring the message about it, and the application
  // must go on running for the steps below.
  await application.evaluate(({ app }) => app.quit())
  await expect
    .poll(() => application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls)))
    .toContain('没有下载完')
  await row(panel, '很慢.bin').getByRole('button', { name: '取消下载' }).click()
  await row(panel, '很慢.bin').getByText('已取消，文件已删除').waitFor()
  expect(existsSync(join(folder, '很慢.bin'))).toBe(false)
  for (const [name, size] of Object.entries({ '普通文件.bin': 1_000_000, '普通文件 (1).bin': 1_000_000 }))
    expect(isWhole(join(folder, name), size)).toBe(true)
  const reports = ['报告.txt', '报告 (1).txt'].map((name) => readFileSync(join(folder, name)).length)
  // Two files of the same name: the different lengths show that the second got its own name and
  // didn't overwrite the first.
  expect(reports).toEqual([1000, 2000])
  // the tab that was opened for a file alone has gone, the others stay
  await expect.poll(() => desk.evaluate(async () => (await window.tabAPI!.getTabs()).length)).toBe(2)
})

test('a saved file of a task lies where the user wants it, and stands among the downloads', async () => {
  // Lies within the temporary folder and so is removed with it. The name on the disk differs from
  // the one given to `saveArtifact`, which is the name that the records show.
  const filePath = join(mkdtempSync(join(folder, 'chosen-')), '我的报告.pdf')
  await application.evaluate(({ dialog }, path) => {
    // Replaces the dialog for the rest of the run, so later saves would go to this path too.
    dialog.showSaveDialog = async () => ({ canceled: false, filePath: path })
  }, filePath)
  // Runs inside the page: it can use its argument and the page's globals, but no variable of this
  // test.
  const save = (url: string) => window.downloadAPI!.saveArtifact(url, '报告 终稿.pdf')
  expect(await desk.evaluate(save, `${application.service}/downloads/blank`)).toMatchObject({ status: 'success' })
  expect(isWhole(filePath, 1000)).toBe(true)

  const panel = await application.page('download-panel')
  await panel.getByRole('button', { name: '完整的下载记录' }).click()
  const settings = await application.page(/#\/?settings/)
  await settings.getByRole('heading', { name: '数据管理' }).waitFor()
  await row(settings, '报告 终稿.pdf').getByText('已完成').waitFor()
  // Deleted behind the application's back; the record shows it once the user asks for the folder.
  rmSync(filePath)
  await row(settings, '报告 终稿.pdf').getByRole('button', { name: '打开文件夹' }).click()
  await row(settings, '报告 终稿.pdf').getByText('文件已删除').waitFor()
  await row(settings, '报告 终稿.pdf').getByRole('button', { name: '删除记录' }).click()
  await row(settings, '报告 终稿.pdf').waitFor({ state: 'detached' })
  // Deleted in the settings, the record must leave the panel as well, though that is another page.
  await row(panel, '报告 终稿.pdf').waitFor({ state: 'detached' })
})

test('Ctrl+K, three letters, Enter: the conversation is open, and one can type', async () => {
  const [tab] = await desk.evaluate(() => window.tabAPI!.getTabs())
  // The desk's tab comes first in the list; it is activated because the test before has left the
  // settings in front.
  await desk.evaluate((id) => window.tabAPI!.activateTab(id), tab!.id)
  const history = desk.getByRole('region', { name: '任务历史' }).getByRole('button')
  const wanted = (await history.nth(2).textContent()) ?? ''
  // it is there before anybody asks for it, so that no letter goes elsewhere
  const search = await application.page('task-search')
  // Either text will do, as the history may have been loaded before this line is reached.
  await search.getByText('正在加载历史对话').or(search.getByText('输入关键字进行检索')).waitFor()
  await desk.keyboard.press('Control+k')
  // Three letters must be enough to have the wanted entry selected, as Enter opens the selected
  // one.
  await search.getByRole('combobox').pressSequentially(wanted.slice(0, 3))
  await search.getByRole('option', { name: wanted, selected: true }).waitFor()
  await search.keyboard.press('Enter')
  await desk.getByRole('group', { name: '提问' }).first().waitFor()
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await titleBar.getByText(wanted).waitFor()
  await desk.locator('textarea:focus').waitFor()
  // A focused text box says little while another page of the window has the keyboard, so the host
  // is asked as well.
  expect(await application.evaluate(({ webContents }) => webContents.getFocusedWebContents()?.getURL())).toBe(
    desk.url(),
  )
})
