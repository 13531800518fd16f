/*
 * Takes tasks in work mode from the question to the finished document, through restarts, broken
 * streams, refusals, early stops and a change of account. The tests share one application and its
 * history: the second reopens the report the first one made. The pace of the service and its
 * faults outlast a test as well, so tests set the speed they need and clear lasting faults. `desk`
 * is replaced after a restart or a sign-in, and the helpers follow because they read it at each
 * call.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { taskAssistant } from '../shared/service/taskAssistant'
import { borrowApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'
import { signIn } from './signIn'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
})
afterAll(() => application.close())

const button = (name: string | RegExp) => desk.getByRole('button', { name })
const input = () => desk.getByRole('textbox', { name: '任务要求' })
/**
 * Takes the first match, as a name may fit more than one button in the history.
 */
const open = (name: string | RegExp) =>
  desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name }).first().click()
/**
 * A button that is not there counts as hidden too, so this proves an end only once the task is
 * known to have started.
 */
const ended = () => button('停止生成').waitFor({ state: 'hidden' })
const answers = () => desk.getByRole('group', { name: '回答' })
/** The whole way to the answer and the answer, without the first page on its card, which comes later. */
async function wholeAnswer(): Promise<string> {
  const way = answers()
    .last()
    .getByRole('button', { name: /任务已/ })
  // Clicks only when the way is folded, because a click on an open one would close it.
  if ((await way.getAttribute('aria-expanded')) === 'false') await way.click()
  await answers().last().getByRole('listitem').first().waitFor()
  // Drops what may differ between two readings of the same answer: the time taken, such as "共用时 1
  // m 5 s", and everything from "点击查看" on, across line breaks.
  return ((await answers().last().textContent()) ?? '').replace(/共用时( \d+ [hms])+/, '').replace(/点击查看.*/s, '')
}

test('a suggestion leads to a document that opens beside the conversation', async () => {
  await application.control.setSpeed(20)
  // Counts the input only while it has the focus, so 1 means that it was focused without a click.
  await expect.poll(() => input().and(desk.locator(':focus')).count()).toBe(1)
  await desk.getByRole('radio', { name: '写报告' }).click()
  const suggestion = desk.getByRole('region', { name: '推荐任务' }).getByRole('button', { name: /老街夜市/ })
  await suggestion.click()
  await expect.poll(() => input().inputValue()).toBe('写一份老街夜市的调研报告')
  await sendQuestion(input())
  await ended()
  await button(/老街夜市的调研报告\.docx/)
    .first()
    .click()
  const page = desk.getByRole('article', { name: '第 1 页' })
  await page.getByRole('heading', { name: '老街夜市的调研报告' }).waitFor()
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await titleBar.getByText('老街夜市的调研报告.docx').waitFor()
})

test('it is there after a restart, and a running task goes on', async () => {
  // Kept to be compared with the same answer after the restart.
  const before = await wholeAnswer()
  await application.control.setSpeed(1)
  await desk.getByRole('radio', { name: '工作' }).click()
  await input().fill('写一份晚会方案')
  await input().press('Enter')
  await answers().getByText('查找资料').waitFor()
  await application.control.setSpeed(0.1) // the task must outlast the restart, on a busy machine too
  // it may be left, and is taken up again
  await open('写一份老街夜市的调研报告')
  await button(/调研报告\.docx/)
    .first()
    .waitFor()
  await open('写一份晚会方案')
  await button('停止生成').waitFor()

  // The restart yields a new application with new pages; both variables must be replaced before
  // any helper is used.
  application = await application.restart()
  desk = await application.page(/#\/?desk/)
  await open('写一份晚会方案')
  await button('停止生成').waitFor()
  await application.control.setSpeed(20)
  await ended()
  await button(/晚会方案\.docx/)
    .first()
    .waitFor()
  const resumed = await wholeAnswer()

  await open('写一份老街夜市的调研报告')
  await answers().first().waitFor()
  await expect.poll(wholeAnswer).toBe(before)
  await open('写一份晚会方案')
  await expect.poll(wholeAnswer).toBe(resumed)
})

test('after a task, a chat opens with what was said in it, and the next task leaves it alone', async () => {
  await application.control.setSpeed(50)
  await desk.getByRole('radio', { name: '工作' }).click()
  await sendQuestion(input(), '整理春游的想法')
  await ended()
  await desk.getByRole('radio', { name: '对话' }).click()
  await button('更多智能体').waitFor()
  await open('黄山两日游')
  await desk.getByRole('group', { name: '提问' }).first().waitFor()
  await desk.getByRole('radio', { name: '工作' }).click()
  await sendQuestion(input(), '整理秋游的想法')
  await ended()
  await open('黄山两日游')
  // The name of this peak belongs to the chat's own answer, so finding it shows that the later
  // task did not take the chat's place.
  await answers().getByText('始信峰').first().waitFor()
})

test.each([
  ['taken up again', {}],
  ['found in the history', { path: taskAssistant.reconnect.path, status: 500 }],
])('a long answer whose stream breaks is %s: whole, and there once', async (how, fault) => {
  await application.control.setSpeed(100)
  await application.control.fail({ path: taskAssistant.start.path, cutAfterFrames: 2700, times: 1 })
  // The first row has no second fault. In the second row reconnecting fails until the faults are
  // cleared, which leaves the history as the way to the answer.
  if ('path' in fault) await application.control.fail(fault)
  await desk.getByRole('radio', { name: '工作' }).click()
  await input().fill(`长任务，${how}`)
  await sendQuestion(input())
  await ended()
  // Picks the number before each "钟声", so "1.023 钟声" gives "1.023". `match` returns null when
  // nothing fits, hence the empty list.
  const lines = async () => (await wholeAnswer()).match(/\d\.\d{3}(?= 钟声)/g) ?? []
  // a long text is drawn piece by piece
  await expect.poll(async () => new Set(await lines()).size).toBe(3 * 155)
  // The set above ignores repeats. 465 different numbers and 465 in total together mean that no
  // line is missing or doubled.
  expect(await lines()).toHaveLength(3 * 155)
  await application.control.clearFaults()
})

test.each([
  ['signed out', { status: 401 }, '会话已过期'],
  ['refused', { code: 20001, desc: '今日次数已用完' }, '今日次数已用完'],
  ['never arrived', { drop: true }, '网络好像出了个小差'],
])('a question that is %s stays, with the reason, and can be sent again', async (what, fault, text) => {
  const question = `整理思路，${what}`
  await desk.getByRole('radio', { name: '工作' }).click()
  // Without `times` the fault holds until it is cleared, so the question cannot slip through on a
  // second try.
  await application.control.fail({ path: taskAssistant.start.path, ...fault })
  await input().fill(question)
  await input().press('Enter')
  await answers().getByText(text).waitFor()
  expect(await desk.getByRole('group', { name: '提问' }).allTextContents()).toEqual([question])
  await application.control.clearFaults()
  await open('黄山两日游')
  // Waits until the other conversation has replaced this one; otherwise the question could be
  // found in the old view.
  await desk.getByRole('group', { name: '提问' }).getByText(question).waitFor({ state: 'detached' })
  await open(question)
  await expect.poll(() => input().inputValue()).toBe(question)
  await button('发送').click()
  await answers().getByText('清单写好了').waitFor()
  await ended()
})

test('tasks that are stopped before the service has said anything end there, too', async () => {
  await application.control.setSpeed(1)
  await application.control.fail({ path: taskAssistant.start.path, wait: 2000 })
  // With two tasks, the four cancel requests awaited below come to two for each.
  const tasks = ['写一份早会方案', '写一份午会方案']
  for (const task of tasks) {
    await desk.getByRole('radio', { name: '工作' }).click()
    await sendQuestion(input(), task)
    // The request must have reached the service before the stop is pressed, or the test would stop
    // something that was not yet sent.
    await expect
      .poll(async () => (await application.control.requests(taskAssistant.start.path)).at(-1)?.fields.text)
      .toEqual([task])
    await button('停止生成').click()
  }
  // each is told again once it has begun
  await expect.poll(async () => (await application.control.requests(taskAssistant.cancel.path)).length).toBe(4)
  await application.control.clearFaults()
  for (const task of tasks) {
    await open(task)
    await answers().getByText('任务已完成').waitFor()
  }
  await application.control.setSpeed(50)
})

test('a skill from the catalog and a dropped file go along with the next task', async () => {
  await desk.getByRole('radio', { name: '对话' }).click()
  await button('技能与连接器').click()
  await desk.getByText('连接器', { exact: true }).click()
  await button('使用日历').click()
  await button('移除 日历').waitFor()

  // A `DataTransfer` exists only inside the page. The handle lets both drag events carry the same
  // object.
  const dropped = await desk.evaluateHandle(() => {
    const transfer = new DataTransfer()
    transfer.items.add(new File(['周一开会'], '安排.txt', { type: 'text/plain' }))
    return transfer
  })
  await desk.dispatchEvent('main', 'dragenter', { dataTransfer: dropped })
  await desk.getByText('将文件拖拽到此处上传').waitFor()
  await desk.dispatchEvent('main', 'drop', { dataTransfer: dropped })
  // The task is sent once the file's button is enabled, so that the attachment can go along.
  await expect.poll(() => button('预览 安排.txt').isEnabled()).toBe(true)

  await input().fill('整理日程')
  await input().press('Enter')
  const sent = async () => (await application.control.requests(taskAssistant.start.path)).at(-1)?.fields
  // Other fields may be present, but the lists must have exactly these entries. The storage key is
  // checked for being a string, as its value is not known beforehand.
  await expect.poll(sent).toMatchObject({
    text: ['整理日程'],
    skillSelections: [[{ name: 'calendar', type: 'mcp' }]],
    attachments: [[{ filename: '安排.txt', storageKey: expect.any(String) as string }]],
  })
  const question = desk.getByRole('group', { name: '提问' })
  await question.getByLabel('连接器：日历').waitFor()
  await question.getByText('安排.txt').waitFor()
})

test('a conversation that a file begins in work mode leaves alone the chat that was opened meanwhile', async () => {
  await desk.getByRole('radio', { name: '工作' }).click()
  // Holds back the creation of the conversation once, which leaves time to open the chat while it
  // is pending.
  await application.control.fail({ path: 'zidezeze-laptop/u/chat-list/v1/create-chat-list', times: 1, wait: 600 })
  await button('更多操作').click()
  const [chooser] = await Promise.all([desk.waitForEvent('filechooser'), button('添加文件').press('Enter')])
  await chooser.setFiles({ name: '名单.txt', mimeType: 'text/plain', buffer: Buffer.from('小周') })
  await open('黄山两日游')
  // Left unsent on purpose: the same words must still be in the chat's input at the end.
  await desk.getByRole('textbox', { name: '提问题，找答案' }).fill('那里冷吗？')
  await desk.getByRole('radio', { name: '工作' }).click()
  await button('重试上传 名单.txt').waitFor()
  await open('黄山两日游')
  await expect.poll(() => desk.getByRole('textbox', { name: '提问题，找答案' }).inputValue()).toBe('那里冷吗？')
})

test('a task that is being written waits while another account is signed in', async () => {
  await desk.getByRole('radio', { name: '工作' }).click()
  await input().fill('写到一半的任务')
  // Signing in returns the desk to go on with. The unfinished task must be absent for this account
  // and back for the first one.
  desk = await signIn(application, '13900139000')
  await expect.poll(() => input().inputValue()).toBe('')
  desk = await signIn(application)
  await expect.poll(() => input().inputValue()).toBe('写到一半的任务')
})
