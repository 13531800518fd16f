/*
 * Drives the running desktop application with Playwright and checks that what is written in the
 * editor is there again after closing, leaving, failed saves, a restart and changes of sign-in.
 * The tests share one application and one page and build on each other: a later one starts with
 * the article, and the editor open or closed, as the one before left them, so their order matters.
 * The locators are functions that read the page variable at each call, so they follow it when a
 * restart or sign-in replaces it. Faults are set and stored requests read through the
 * application's control.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'
import { signIn } from './signIn'

const UPDATE = 'vedrix/article/file/update'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
  await history().getByRole('button', { name: '搬家清单' }).click()
})
// Reads the variable only when it runs, so it closes the application that the restart returned,
// not the one borrowed first.
afterAll(() => application.close())

/**
 * Without exact, Playwright would also take buttons whose names merely contain this one.
 */
const button = (name: string) => desk.getByRole('button', { name, exact: true })
const history = () => desk.getByRole('region', { name: '任务历史' })
const editor = () => desk.getByRole('dialog', { name: '写作编辑器' })
const text = () => editor().getByRole('textbox', { name: '正文' })
const tool = (name: string) => editor().getByRole('button', { name, exact: true })
const card = () => desk.getByRole('button', { name: /灯会志愿者手册.*Markdown/ })

async function writeAtStart(words: string): Promise<void> {
  // text is shown before it can be changed
  await text().and(desk.locator('[contenteditable=true]')).waitFor()
  // Words go before all earlier text, so each test can look for its own with ^ whatever the
  // previous ones wrote.
  await text().press('Control+Home')
  await text().pressSequentially(words)
}

/**
 * Sends the message from the main process, so the page is asked to leave without a click in it. If
 * no page has the hash nothing is sent, and the wait that follows in the test fails.
 */
const openSpaceFromElsewhere = () =>
  application.evaluate(({ webContents }) => {
    const page = webContents.getAllWebContents().find((one) => /#\/?desk/.test(one.getURL()))
    page?.send('desk:open-personal-space')
  })

test('the document of an answer opens, is written and formatted, closed, and there again', async () => {
  await sendQuestion(desk.getByRole('textbox', { name: '提问题，找答案' }), '写成文档')
  await desk.getByText('手册写好了').waitFor()
  await button('发送').waitFor()
  await button('编辑').last().click()
  await text().getByText('灯会').first().waitFor()
  await text().and(desk.locator(':focus')).waitFor()
  await writeAtStart('新写的开头。')
  await text().press('Shift+Control+ArrowLeft')
  await tool('加粗').waitFor()
  await text().press('Escape')
  await tool('加粗').waitFor({ state: 'detached' })
  // Collapses the selection to its end; otherwise the next Shift+Control+ArrowLeft could extend
  // the old one instead of selecting the last word afresh.
  await text().press('ArrowRight')
  await text().press('Shift+Control+ArrowLeft')
  await tool('加粗').click()
  await text().press('Control+Home')
  // Adds a paragraph that undo must take back: the checks after reopening need the first paragraph
  // to begin with the written words and to hold the bold ones.
  await text().press('Enter')
  await tool('撤销').click()
  await tool('关闭').click()
  await editor().waitFor({ state: 'detached' })

  await card().click()
  await expect.poll(() => text().innerText()).toMatch(/^新写的开头。/)
  await text().locator('p').first().locator('strong').first().waitFor()
})

test('whoever leaves the conversation finds the last word stored', async () => {
  await writeAtStart('最后一句。')
  // Leaves right after typing, without closing the editor first, so the last words must be stored
  // on the way out.
  await openSpaceFromElsewhere()
  await editor().waitFor({ state: 'detached' })
  await history().getByRole('button', { name: '搬家清单' }).click()
  await card().click()
  await expect.poll(() => text().innerText()).toMatch(/^最后一句。/)
})

test('a screenshot stands in the text at once; nobody leaves it behind unasked, and only the picture is stored', async () => {
  await application.control.fail({ path: 'vedrix/attachment/upload', status: 500 })
  await writeAtStart('截图：')
  await desk.evaluate(async () => {
    // convertToBlob gives PNG by default, which the type named in the ClipboardItem has to match.
    const picture = await new OffscreenCanvas(40, 30).getContext('2d')!.canvas.convertToBlob()
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })])
  })
  await text().press('Control+v')
  const retry = editor().getByRole('button', { name: /重试上传/ })
  await retry.waitFor()
  await openSpaceFromElsewhere()
  await desk.getByText(/请先提交或关闭正在填写的内容/).waitFor()
  await tool('关闭').click()
  await desk.getByText(/还有文件没有上传完成/).waitFor()
  await button('取消').click()
  // Must come before the retry, which would otherwise meet the same 500 again.
  await application.control.clearFaults()
  await retry.click()
  const picture = text().getByRole('img', { name: 'image.png' })
  await picture.waitFor()
  await tool('关闭').click()
  await editor().waitFor({ state: 'detached' })
  const stored = (await application.control.requests(UPDATE)).map(({ fields }) => fields.richContent?.[0] ?? '')
  expect(stored.at(-1)).toContain('alt="image.png"')
  // Looks into each stored text; a plain toContain on the array would only find an entry equal to
  // the whole string.
  expect(stored).not.toContainEqual(expect.stringContaining('on-way'))
  await card().click()
  await picture.waitFor()
})

test('what cannot be saved is told, stays, and is asked about', async () => {
  await application.control.fail({ path: UPDATE, status: 500 })
  await writeAtStart('没存上。')
  await tool('关闭').click()
  await desk.getByText(/保存失败/).waitFor()
  await button('取消').click()
  await application.control.clearFaults()
  // Not polled: the editor never closed, so the words must still be there at once.
  expect(await text().innerText()).toMatch(/^没存上。/)
  await tool('关闭').click()
  await editor().waitFor({ state: 'detached' })
  await card().click()
  await expect.poll(() => text().innerText()).toMatch(/^没存上。/)
  await tool('关闭').click()
})

test('an article is asked for and a passage of it rewritten; both are there again', async () => {
  const question = editor().getByRole('textbox', { name: '输入消息...' })
  await editor().waitFor({ state: 'detached' })
  await card().click()
  await text().and(desk.locator(':focus')).waitFor()
  await question.fill('写一篇渡口的早晨')
  await question.press('Enter')
  await expect.poll(() => text().innerText()).toMatch(/^第 1 节/)
  await tool('停止输出').waitFor({ state: 'detached' })
  await text().and(desk.locator('[contenteditable=true]')).waitFor()
  expect(await editor().getByRole('textbox', { name: '标题' }).inputValue()).toBe('渡口的早晨')

  const passage = text().locator('p').first()
  const before = await passage.textContent()
  await passage.click({ clickCount: 3 })
  await tool('AI').click()
  await editor().getByText('优化文本表达和语言流畅度').click()
  await editor().getByRole('button', { name: '选择这个' }).first().click()
  await expect.poll(() => passage.textContent()).toMatch(/“润色”的版本/)
  await desk.keyboard.press('Control+z')
  expect(await passage.textContent()).toBe(before)
  // Redone so that the rewritten passage, not the original, is what closing stores and the last
  // check finds.
  await desk.keyboard.press('Control+Shift+z')

  await tool('关闭').click()
  await editor().waitFor({ state: 'detached' })
  await desk.getByRole('button', { name: /渡口的早晨.*Markdown/ }).click()
  await editor().getByRole('group', { name: '提问' }).getByText('写一篇渡口的早晨').waitFor()
  await expect.poll(() => passage.textContent()).toMatch(/“润色”的版本/)
})

test('what was typed right before the application ended is there again', async () => {
  await writeAtStart('刚写完就退出。')
  application = await application.restart()
  desk = await application.page(/#\/?desk/)
  await history().getByRole('button', { name: '搬家清单' }).click()
  await desk.getByRole('button', { name: /渡口的早晨.*Markdown/ }).click()
  await expect.poll(() => text().innerText()).toMatch(/^刚写完就退出。/)
  // The text on screen alone would not show that it reached the service, so the latest update
  // request is polled too.
  const saved = async () => (await application.control.requests(UPDATE)).at(-1)?.fields.content?.[0]
  await expect.poll(saved).toContain('刚写完就退出。')
})

test('whose sign-in ends while writing can sign in again from there, and stay', async () => {
  await application.control.fail({ path: '*', code: 80000, desc: '尚未登录，请重新登录' })
  await writeAtStart('登录失效了。')
  await text().press('Control+s')
  await button('重新登录').click()
  // The question is looked for among the calls recorded in the main process, not in the page; as
  // one string it is found at any depth.
  const calls = () => application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls))
  await expect.poll(calls).toContain('要离开这个页面，重新登录吗？')
  // letters are keys, which go where the focus is; Chinese signs would come without one
  await desk.keyboard.type('still')
  expect(await text().innerText()).toMatch(/^登录失效了。still/)
  await application.control.clearFaults()
})

test('what was typed when another account signed in waits for its own', async () => {
  await writeAtStart('换了账户。')
  await signIn(application, '13900139000')
  desk = await signIn(application)
  await history().getByRole('button', { name: '搬家清单' }).click()
  await desk.getByRole('button', { name: /渡口的早晨.*Markdown/ }).click()
  await expect.poll(() => text().innerText()).toMatch(/^换了账户。/)
})
