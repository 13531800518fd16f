/*
 * Types while a conversation is still opening and checks that the words, the cursor, Enter and an
 * unfinished composition arrive in that conversation's composer. Each test starts from 搬家清单 with
 * an empty, focused composer, and only then are calls slowed down. Drafts stay with their
 * conversations from test to test, so the order of the tests matters.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'

/** Milliseconds that each call takes: long enough to type meanwhile. */
const SLOW = 400

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
})
afterAll(() => application.close())
beforeEach(async () => {
  // The slowness of the test before is lifted first, so that this conversation opens at once; it
  // returns as the last step.
  await application.control.clearFaults()
  await open('搬家清单')
  await expect.poll(() => composer().inputValue()).toBe('')
  await application.control.fail({ path: '*', wait: SLOW })
})

const history = () => desk.getByRole('region', { name: '任务历史' })
const open = (name: string) => history().getByRole('button', { name, exact: true }).click()
/**
 * Matches only while it has the focus, so each wait for its value also checks that typing would go
 * there.
 */
const composer = () => desk.getByRole('textbox', { name: '提问题，找答案' }).and(desk.locator(':focus'))
const type = (words: string) => desk.keyboard.type(words, { delay: 20 })

test('what is typed while a conversation opens stands in its composer, with cursor and undo', async () => {
  await open('换一盏书桌灯')
  await type('多少钱')
  // The cursor now stands before 钱, so the next character gives 多少的钱. At the end it would give
  // 多少钱的.
  await desk.keyboard.press('ArrowLeft')
  await expect.poll(() => composer().inputValue()).toBe('多少钱')
  await type('的')
  expect(await composer().inputValue()).toBe('多少的钱')
  const undo = async () => {
    await desk.keyboard.press('Control+z')
    return composer().inputValue()
  }
  // Each round of the poll presses undo once more, until nothing is left.
  await expect.poll(undo).toBe('')
  await open('搬家清单')
  await expect.poll(() => composer().inputValue()).toBe('')
})

test('Enter asks there once it is open, and what follows is the next question', async () => {
  await open('换一盏书桌灯')
  await type('讲一个谜题')
  await desk.keyboard.press('Enter')
  // Sent right after Enter, while the conversation still opens, so it must not become part of the
  // question.
  await desk.keyboard.insertText('再来一个')
  await desk.getByRole('region', { name: '普通对话' }).getByText('讲一个谜题').waitFor()
  await desk.getByRole('heading', { name: '换一盏书桌灯' }).waitFor()
  expect(await desk.getByRole('textbox', { name: '提问题，找答案' }).inputValue()).toBe('再来一个')
  await desk.getByRole('button', { name: '发送', exact: true }).waitFor()
})

test('a word that is being composed is finished first', async () => {
  // The keyboard of Playwright can't leave a composition open; the browser's own protocol can.
  const keys = await desk.context().newCDPSession(desk)
  await open('换一盏书桌灯')
  // This box takes the words until the conversation is there.
  await desk.getByRole('textbox', { name: '先写下问题' }).and(desk.locator(':focus')).waitFor()
  await keys.send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 })
  // its answer is there beneath
  await desk.getByText('收拾一个角落').waitFor()
  await keys.send('Input.insertText', { text: '你' })
  // 再来一个 is the draft that the test before left in this conversation; the composed character is
  // added to it.
  await expect.poll(() => composer().inputValue()).toBe('再来一个你')
})

test('what was typed for a conversation that didn’t open waits there', async () => {
  await application.control.clearFaults()
  // Replaces the general delay by one call that is slow and then fails.
  await application.control.fail({ path: 'zidezeze/u/quick-prompt/query', wait: SLOW, status: 500 })
  await open('给奶奶的生日信')
  await desk.keyboard.insertText('再写一封')
  await open('合同里的三个疑问')
  await desk.keyboard.insertText('哪天')
  await desk.getByText('历史记录加载失败，请重试').waitFor()
  await application.control.clearFaults()
  await desk.getByRole('button', { name: '重试' }).click()
  // Two drafts were typed before either conversation opened, and each has to wait in its own.
  await expect.poll(() => composer().inputValue()).toBe('哪天')
  await open('给奶奶的生日信')
  await expect.poll(() => composer().inputValue()).toBe('再写一封')
})

test('a task gets its next question in the same way', async () => {
  await application.control.clearFaults()
  await desk.getByRole('radio', { name: '工作' }).click()
  const task = desk.getByRole('textbox', { name: '任务要求' })
  await task.fill('列出步骤')
  await task.press('Enter')
  await desk.getByRole('button', { name: '发送', exact: true }).waitFor()
  await open('搬家清单')
  await composer().waitFor()
  // The task could be asked and answered quickly; only coming back to it is slow.
  await application.control.fail({ path: '*', wait: SLOW })
  // The task was asked last and stands first in the history.
  await history().getByRole('button').first().click()
  await type('再短一些')
  await desk.keyboard.press('Enter')
  await desk.getByRole('region', { name: '工作对话' }).getByText('再短一些').waitFor()
})
