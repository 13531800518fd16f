/** What was typed and not sent comes back, however its page has ended. */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Application, borrowApplication } from './application'
import { pressInDialog } from './pressInDialog'
import { sendQuestion } from './sendQuestion'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page('#/desk')
})
afterAll(() => application.close())

/**
 * Turns the page to the mode first, as each mode has a box with a name of its own. Reading and
 * writing therefore also change what the page shows.
 */
async function composer(page: Page, mode: '对话' | '工作') {
  await page.getByRole('radio', { name: mode }).click()
  return page.getByRole('textbox', { name: mode === '对话' ? '提问题，找答案' : '任务要求' })
}
const write = async (page: Page, mode: '对话' | '工作', text: string) => (await composer(page, mode)).fill(text)
const read = async (page: Page, mode: '对话' | '工作') => (await composer(page, mode)).inputValue()

/**
 * Restarting ends the old pages, so both shared variables are set anew; a page or locator held
 * from before is of no use.
 */
async function restart(what?: { withService: boolean }): Promise<void> {
  application = await application.restart(what)
  desk = await application.page('#/desk')
}

/**
 * A file not written yet counts as no text, so polling can begin before the first save.
 */
function onDisk(): string {
  const file = join(application.dataFolder, 'typed-texts.json')
  return existsSync(file) ? readFileSync(file, 'utf8') : ''
}

test('a desk leaves the texts of another alone, and those of a closed tab go to the next desk', async () => {
  await write(desk, '工作', '第一张桌子')
  // A reload must not make the desk's text look abandoned: the desk opened next starts empty.
  await desk.reload()
  const second = await application.openDesk()
  expect(await read(second, '工作')).toBe('')
  await write(second, '工作', '第二张桌子')
  const tabId = await second.evaluate(() => window.pageChannel!.invoke('tab:own-id'))
  // The first desk closes the second, since a page that closes itself could not return from
  // evaluate.
  await desk.evaluate((id) => window.pageChannel!.invoke('tab:close', id), tabId)
  expect(await read(await application.openDesk(), '工作')).toBe('第二张桌子')
})

test('after quitting at once, the texts of both desks are there, each of them once', async () => {
  await write(
    application.windows().findLast((page) => page.url().includes('#/desk'))!,
    '对话',
    '刚写完就退出',
  )
  await restart()
  // One desk is left and holds the texts of both, a line each. Their order isn't promised, hence
  // the sorting; a text restored twice would make the list three long.
  expect((await read(desk, '工作')).split('\n').toSorted()).toEqual(['第一张桌子', '第二张桌子'])
  expect(await read(desk, '对话')).toBe('刚写完就退出')
})

test('a killed application has kept what was typed, and not what was sent', async () => {
  await write(desk, '对话', '已经发出')
  // Seen on disk first, so that its absence after sending means removal and not a save still to
  // come.
  await expect.poll(onDisk).toContain('已经发出')
  await sendQuestion(await composer(desk, '对话'))
  await desk.getByRole('group', { name: '回答' }).waitFor()
  await desk.getByRole('button', { name: '发送', exact: true }).waitFor()
  await write(desk, '工作', '写完就崩溃')
  await expect.poll(onDisk).toContain('写完就崩溃')
  expect(onDisk()).not.toContain('已经发出')
  // No handler runs on SIGKILL, so what comes back was saved while the page was alive.
  application.process().kill('SIGKILL')
  await restart()
  expect(await read(desk, '工作')).toBe('写完就崩溃')
})

test('text waits for its own conversation, which the local service still knows after a restart, and goes with it', async () => {
  const open = () =>
    desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name: '记住这个对话' }).click()
  const box = () => desk.getByRole('textbox', { name: '提问题，找答案' })
  await write(desk, '对话', '记住这个对话')
  await sendQuestion(box())
  await open()
  await desk.getByRole('group', { name: '回答' }).waitFor()
  await desk.getByRole('button', { name: '发送', exact: true }).waitFor()
  await box().fill('没有写完的追问')
  // The service restarts as well; if it had forgotten the conversation, open() would find nothing
  // to press.
  await restart({ withService: true })
  // The new conversation must not show the follow-up, which belongs to the named one.
  expect(await read(desk, '对话')).toBe('')
  await open()
  await desk.getByRole('group', { name: '回答' }).waitFor()
  expect(await box().inputValue()).toBe('没有写完的追问')
  await expect.poll(onDisk).toContain('没有写完的追问')
  await desk.getByRole('button', { name: '全部历史' }).click()
  const entry = desk.getByRole('region', { name: '历史对话' }).getByRole('listitem').filter({ hasText: '记住这个对话' })
  await entry.getByRole('button', { name: /更多操作$/ }).click()
  await desk.getByRole('menuitem', { name: '删除' }).click()
  await pressInDialog(desk, /删\s*除/)
  await expect.poll(onDisk).not.toContain('没有写完的追问')
})

test('a document that had no file at the end is offered when the next editor opens', async () => {
  const button = (name: string | RegExp) => desk.getByRole('button', { name })
  await desk.evaluate(() => window.pageChannel!.invoke('navigate:local', 'desk', { buttonsName: 'general_write' }))
  await button(/^手册/).click()
  await sendQuestion(desk.getByRole('textbox').first(), '你好')
  const text = desk.getByRole('textbox', { name: '正文' })
  await text.and(desk.locator('[contenteditable=true]')).fill('没有文件的几句话')
  await expect.poll(onDisk).toContain('没有文件的几句话')
  // The text was seen on disk just before, so the kill can't come too early for it.
  application.process().kill('SIGKILL')
  await restart()
  await button('搬家清单').first().click()
  await button(/^编辑$/)
    .last()
    .click()
  await desk.getByText('没有文件的几句话').waitFor()
  await button(/^放\s?弃$/).click()
  await restart()
})

test('a question and a task that were sent, but had not gone yet, are back in their composers', async () => {
  // Holds back the creation of a conversation for a minute, so both messages are still on their
  // way when the restart and the reload cut them off.
  await application.control.fail({ path: 'zidezeze-laptop/u/chat-list/v1/create-chat-list', wait: 60_000 })
  await sendQuestion(await composer(desk, '工作'), '还没交出去')
  await restart()
  await sendQuestion(await composer(desk, '对话'), '还没发出去')
  await desk.reload()
  expect([await read(desk, '工作'), await read(desk, '对话')]).toEqual(['还没交出去', '还没发出去'])
})
