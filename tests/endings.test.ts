/** Processes of pages that end by themselves, and the end of the whole application. */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import '../shared/bridgeObjects'
import { type Application, launchApplication } from './application'
import { signIn } from './signIn'

let application: Application
let desk: Page
beforeAll(async () => {
  application = await launchApplication()
  desk = await signIn(application)
  // From here on message boxes stay in `openBoxes` until `answerBox` answers them. A restarted
  // application has to be told again.
  await application.evaluate(({ standIn }) => standIn.attendBoxes())
})
afterAll(() => application.close())

/** Of the page whose address ends so, or undefined when there is none. Playwright lets go of a page that has crashed. */
const textOf = (ending: string) =>
  application.evaluate(async ({ webContents }, ending) => {
    const page = webContents.getAllWebContents().find((one) => one.getURL().endsWith(ending))
    // A crashed page can't run the script. Returning undefined also means that any text found
    // after `endProcess` comes from a new process.
    if (!page || page.isCrashed()) return undefined
    return (await page.executeJavaScript('document.body.innerText')) as string
  }, ending)
const endProcess = async (ending: string): Promise<void> => {
  await application.evaluate(async ({ webContents }, ending) => {
    const page = webContents.getAllWebContents().find((one) => one.getURL().endsWith(ending))!
    // Listens before the crash is caused, so that the event can't be missed. The caller goes on
    // only when the process has really ended.
    const isGone = new Promise<void>((resolve) => page.once('render-process-gone', () => resolve()))
    page.forcefullyCrashRenderer()
    await isGone
  }, ending)
}
/**
 * As text, so that a test can look for a part of the message without knowing the shape of the box.
 */
const boxes = () => application.evaluate(({ standIn }) => standIn.openBoxes.map(({ box }) => JSON.stringify(box)))
/**
 * Answers the box that has been open longest; the caller must have seen one, or there is nothing
 * at index 0.
 */
const answerBox = (response: number) =>
  application.evaluate(({ standIn }, response) => standIn.openBoxes[0]!.answer({ response }), response)

test('who stays when the application is to end finds every page as it was; a shutdown asks nothing', async () => {
  await desk.evaluate(() => window.pageChannel!.invoke('feature-window:open', 'settings', 'general'))
  const settings = await application.page('section=general')
  const press = () => application.evaluate(({ standIn }) => standIn.pressShortcut('Alt+V'))
  await expect.poll(press).toBe(true)
  // While a page records a shortcut, pressing one does nothing. The page is then reloaded without
  // having said that the recording is over, and the shortcuts must work again all the same.
  await settings.evaluate(() => window.pageChannel!.send('shortcuts:recording', true))
  await expect.poll(press).toBe(false)
  await settings.reload()
  await expect.poll(press).toBe(true)

  await settings.getByText('意见反馈').click()
  const opinion = settings.getByRole('textbox', { name: '反馈内容' })
  await opinion.fill('半句话')
  await desk.evaluate((address) => void window.tabAPI!.createTab(address), `${application.service}/documents/privacy`)
  const site = await application.page('/documents/privacy')
  await site.evaluate(() => {
    // A bare input with its own `beforeunload` stands for a foreign form that objects to being
    // left.
    document.body.innerHTML = '<input>'
    addEventListener('beforeunload', (event) => event.preventDefault())
  })
  await site.fill('input', 'half a form')

  const quit = () => application.evaluate(({ app }) => app.quit())
  const question = [expect.stringContaining('退出Ondrel吗')]
  await quit()
  // A single quit leads to two questions, one after the other: 1 goes on to the next, 0 calls the
  // whole thing off. Both pages must then still hold their input, although one question had been
  // answered with 1.
  for (const answer of [1, 0]) {
    await expect.poll(boxes).toEqual(question)
    await answerBox(answer)
  }
  await expect.poll(boxes).toEqual([])
  expect(await site.inputValue('input')).toBe('half a form')
  expect(await opinion.inputValue()).toBe('半句话')

  await quit()
  await expect.poll(boxes).toEqual(question)
  const host = application.process()
  // The question is still open and unanswered here; the signal must end the process nevertheless,
  // with exit code 0.
  host.kill('SIGINT')
  await expect.poll(() => host.exitCode).toBe(0)
})

test('a page of ours comes back after its process has ended, and a panel is made anew', async () => {
  // The test before has ended the process, so application and desk are both replaced, and this
  // test can't run without that one.
  application = await application.restart()
  desk = await application.page(/#\/?desk/)
  await application.evaluate(({ standIn }) => standIn.attendBoxes())
  const openPanel = (page: Page) => page.evaluate(() => window.pageChannel!.invoke('menu-panel:open', 'history'))
  await openPanel(desk)
  await expect.poll(() => textOf('#/history-panel')).toContain('历史')
  // The end of each page's address with a text that it shows when it works.
  const pages = { 'renderer/index.html': '新任务', '#/ai-chat-manager': '每个人的AI助理', '#/desk': '懂我的AI助手' }
  for (const [ending, text] of Object.entries(pages)) {
    await expect.poll(() => textOf(ending)).toContain(text)
    await endProcess(ending)
    await expect.poll(() => textOf(ending)).toContain(text)
  }
  await endProcess('#/history-panel')
  expect(await textOf('#/history-panel')).toBeUndefined()
  // Opened from another page, since the `desk` object is of no use after the crash in the loop.
  await openPanel(await application.page('quickclient'))
  await expect.poll(() => textOf('#/history-panel')).toContain('历史')

  // the second end within a minute may have a lasting reason
  await endProcess('#/desk')
  // The loop has already ended the desk once, so this is its second end: the user is asked before
  // the page is loaded again.
  await expect.poll(boxes).toEqual([expect.stringContaining('停止了响应')])
  await answerBox(0)
  await expect.poll(() => textOf('#/desk')).toContain('懂我的AI助手')
})
