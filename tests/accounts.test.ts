/*
 * Follows what happens to the windows when an account is suspended or deleted, or a sign-in ends.
 * Each test borrows an application of its own and changes the account or makes requests fail
 * through `control`. A window then has to make a request to hear of it, so most tests go on by
 * opening, sending or saving something. What is checked is where the user ends up and which
 * half-written texts survive.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'
import { signIn } from './signIn'

const ACCOUNT = '13800138000'

let application: Application
let control: Application['control']

beforeEach(async () => {
  application = await borrowApplication()
  control = application.control
  // An entry in the history shows that the desk is signed in and has loaded, so no test starts too
  // early.
  await (await history()).waitFor()
})
afterEach(() => application.close())

/**
 * Looked up anew at each use, since a test may have replaced the page since the last one.
 */
const desk = () => application.page(/#\/?desk/)
const history = async () => (await desk()).getByRole('region', { name: '任务历史' }).getByRole('button').first()
const openConversation = async () => (await history()).click()
const welcome = async () => (await desk()).getByRole('heading', { name: '欢迎使用BranticOndrel' }).waitFor()

test('a suspended user is led to the appeal and back to the desk, signed out', async () => {
  await control.setAccount({ account: ACCOUNT, state: 'suspended' })
  // The desk learns of the suspension from the answer to this request.
  await openConversation()
  const page = await application.page('#/ban')
  await page.getByRole('button', { name: '申诉入口' }).click()
  await page.getByRole('textbox').fill('这是误会')
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('将在2个工作日返回申诉结果').waitFor()
  await page.getByRole('button', { name: '确定' }).last().click() // the first dialog is still fading
  await page.getByText(/后台正在审核中/).waitFor()

  await page.getByRole('button', { name: '重新注册' }).click()
  await page.getByRole('link', { name: '返回桌面端' }).click()
  await welcome()
})

test('a deleted account does nothing until it is reopened', async () => {
  await control.setAccount({ account: ACCOUNT, state: 'deleted' })
  await openConversation()
  const page = await desk()
  // Closing the question reopens nothing: after the reload it is asked again, and only the other
  // button brings the history back.
  await pressInDialog(page, '关闭')
  await page.evaluate(() => window.pageChannel!.send('session:reload-pages'))
  await pressInDialog(page, '立即开通')
  await (await history()).waitFor()
})

test('whoever deletes the account in the settings window is signed out everywhere, and what was typed is gone', async () => {
  await (await desk()).getByRole('textbox', { name: '任务要求' }).fill('还没交出去')
  const onDisk = () => readFileSync(join(application.dataFolder, 'typed-texts.json'), 'utf8')
  // Polled, as the text may reach the disk a little after it was typed. Without this step the last
  // check of the test would pass even if nothing had ever been stored.
  await expect.poll(onDisk).toContain('还没交出去')
  await (await desk()).evaluate(() => window.pageChannel!.invoke('feature-window:open', 'settings'))
  const settings = await application.page('#/settings')
  // the window closes with the question, so no answer comes
  await settings.evaluate(async () => {
    // The account's id is read first and handed over with the message that it was deleted.
    const account = await window.pageChannel!.invoke('store:get', 'account_id')
    void window.pageChannel!.invoke('session:account-deleted', account)
  })
  await welcome()
  const identity = await (
    await desk()
  ).evaluate(() =>
    Promise.all(['ssoSessionId', 'account_id'].map((key) => window.pageChannel!.invoke('store:get', key))),
  )
  expect(identity).toEqual(['', ''])
  expect(application.windows().filter((page) => page.url().includes('#/settings'))).toEqual([])
  // Read once, without polling: by now the text has to be gone from the disk.
  expect(onDisk()).not.toContain('还没交出去')
})

const openLauncher = async () => {
  // Pressed again and again for up to ten seconds, until the press is answered with true.
  await expect
    .poll(() => application.evaluate(({ standIn }) => standIn.pressShortcut('Alt+V')), { timeout: 10_000 })
    .toBe(true)
  return application.page('quickclient')
}
/**
 * Both helpers take the first window in Electron's list for the one that holds the desk.
 */
const isMinimized = () => application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]!.isMinimized())
const minimize = () => application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]!.minimize())

test('whichever window hears that the account has ended, the desk comes forward and tells it', async () => {
  const launcher = await openLauncher()
  const box = launcher.getByRole('textbox')
  // Minimized first, so that a window that is no longer minimized proves that the desk came
  // forward.
  await minimize()
  await control.setAccount({ account: ACCOUNT, state: 'deleted' })
  await box.fill('讲一个故事')
  // The launcher's question, not the desk, is what meets the deleted account here.
  await box.press('Enter')
  await expect.poll(isMinimized).toBe(false)
  await pressInDialog(await desk(), '立即开通')
  await (await history()).waitFor()

  await openLauncher()
  await minimize()
  await control.setAccount({ account: ACCOUNT, state: 'suspended' })
  // The question was never cleared from the box, so Enter alone sends it again; the end of the
  // test finds it there even after a new sign-in.
  await box.press('Enter')
  await application.page('#/ban')
  await expect.poll(isMinimized).toBe(false)
  // Made active before the new sign-in, which the suspension would get in the way of.
  await control.setAccount({ account: ACCOUNT, state: 'active' })
  await (await application.page(/index\.html(#\/)?$/)).evaluate(() => window.pageChannel!.invoke('open:home', 'reload'))
  await signIn(application)
  expect(await box.inputValue()).toBe('讲一个故事')
})

test('a sign-in that has ended drops nothing half-written in the windows beside the desk', async () => {
  const launcher = await openLauncher()
  await launcher.getByRole('textbox').fill('半句提问')
  await (await desk()).evaluate(() => window.pageChannel!.send('settings:open'))
  const settings = await application.page('#/settings')
  await settings.getByRole('button', { name: '记忆管理' }).click()
  await settings.getByRole('button', { name: '新增记忆' }).click()
  await settings.getByRole('textbox', { name: '记忆内容' }).fill('半句记忆')
  // The path `*` makes every request fail as if nobody were signed in. The fault is cleared before
  // the new sign-in.
  await control.fail({ path: '*', code: 80000, desc: '尚未登录，请重新登录' })
  await settings.getByRole('button', { name: '保存' }).click()
  const again = settings.getByRole('button', { name: '重新登录' })
  await again.waitFor()
  await control.clearFaults()

  // Lays an answer ready for the next question, so it has to be called before the press that
  // brings the question up. Here 0 means to stay and 1 to leave.
  const answer = (response: number) =>
    application.evaluate(({ standIn }, response) => void standIn.preparedAnswers.push({ response }), response)
  await answer(0)
  await again.click()
  // Waits until the question was really asked; otherwise the text would be found unchanged simply
  // because nothing had happened yet.
  await expect
    .poll(() => application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls)))
    .toContain('要离开这个页面，重新登录吗？')
  expect(await settings.getByRole('textbox', { name: '记忆内容' }).inputValue()).toBe('半句记忆')
  await answer(1)
  await again.click()
  await welcome()
  // The settings window goes with the old session, while the launcher keeps its half sentence
  // beyond the next sign-in.
  await expect.poll(() => application.windows().some((page) => page.url().includes('#/settings'))).toBe(false)
  await signIn(application)
  await openLauncher()
  expect(await launcher.getByRole('textbox').inputValue()).toBe('半句提问')
})

test('a new sign-in asks about all that is being written before it ends the session, and who stays can go on', async () => {
  const page = await desk()
  await page.evaluate(() => window.pageChannel!.invoke('feature-window:open', 'job'))
  const site = await application.page('/jobs/entrance')
  // Gives the site a field that objects to leaving while it holds text, as a half-filled form
  // would.
  await site.evaluate(() => {
    const field = document.body.appendChild(document.createElement('textarea'))
    window.addEventListener('beforeunload', (event) => field.value && event.preventDefault())
  })
  // Chromium heeds `beforeunload` only in a page that the user has touched, and `fill` alone is no
  // such gesture. The click into the opinion's field below serves the same end.
  await site.getByRole('textbox').click()
  await site.getByRole('textbox').fill('半份简历')
  await page.getByRole('button', { name: '个人账户' }).click()
  await page.getByRole('menuitem', { name: '意见反馈' }).click()
  const opinion = page.getByRole('textbox', { name: '反馈内容' })
  await opinion.click()
  await opinion.fill('半句意见')
  await control.fail({ path: '*', code: 80000, desc: '尚未登录，请重新登录' })
  await page.getByRole('button', { name: '提交' }).click()
  const again = page.getByRole('button', { name: '重新登录' })
  await again.waitFor()
  await control.clearFaults()

  const answer = (...responses: number[]) =>
    application.evaluate(
      ({ standIn }, all) => void standIn.preparedAnswers.push(...all.map((response) => ({ response }))),
      responses,
    )
  // Counts how often the question was asked so far: a text split at two occurrences has three
  // parts, less one is 2.
  const questions = () =>
    application.evaluate(
      ({ standIn }) => JSON.stringify(standIn.recordedCalls).split('要离开这个页面，重新登录吗？').length - 1,
    )
  // The first page is let go, the second is not. Both texts must still be there afterwards, so
  // nothing may be closed before all questions are answered.
  await answer(1, 0)
  await again.click()
  await expect.poll(questions).toBe(2)
  expect([await site.getByRole('textbox').inputValue(), await opinion.inputValue()]).toEqual(['半份简历', '半句意见'])
  await answer(1, 1)
  await again.click()
  await welcome()
  // Two from the attempt that was broken off and two from this one: every page is asked anew.
  expect(await questions()).toBe(4)
  await expect.poll(() => site.isClosed()).toBe(true)
})
