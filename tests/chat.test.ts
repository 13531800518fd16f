/*
 * Signs in once and then plays one long conversation through stopped, broken, refused and
 * abandoned answers. The tests depend on their order: the first signs in, begins the conversation
 * 讲一个故事 and keeps its full answer in `story`, with which later ones compare theirs. Faults are set
 * through `application.control`. After a failed test `afterEach` brings the desk back to that
 * conversation. The last test restarts the application and replaces `application` and `desk`,
 * which the helpers read anew at each call.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import type { OutsideScripts } from '../shared/service/outsideScripts'
import { launchApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'

const ACCOUNT = '13800138000'
const ANSWERS = 'zidezeze-chat/u/chat_message'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await launchApplication()
  await application.control.setAccount({ account: ACCOUNT, agreed: true, conversations: 2 })
  desk = await application.page(/#\/?desk/)
})
afterAll(() => application.close())

const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
const history = () => desk.getByRole('region', { name: '任务历史' })
/**
 * `allTextContents` returns what is there at the moment without waiting, hence the polling around
 * it in the tests.
 */
const questions = () => desk.getByRole('group', { name: '提问' }).allTextContents()
const answers = () => desk.getByRole('group', { name: '回答' })
const lastAnswer = () => answers().last().locator('.markdown-body').last()

const ask = (question: string) => sendQuestion(input(), question)
const answered = () => button('发送').waitFor()

// the next test begins in the same conversation, whatever a failed one has left
afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return
  // Faults go first, as a lasting one would still be in force after the reload.
  await application.control.clearFaults()
  await desk.reload()
  await history().getByRole('button', { name: '讲一个故事' }).click()
  // Which button comes depends on whether an answer is still running; `or` waits for either, and
  // `first` keeps the locator to one match should both be there.
  await button('停止生成').or(button('发送')).first().waitFor()
  if (await button('停止生成').isVisible()) await button('停止生成').press('Enter')
  await answered()
  await input().fill('')
})

/** The whole answer to a question, which is always the same. */
let story = ''

test('after the sign-in a question is answered piece by piece', async () => {
  await desk.getByPlaceholder('请输入手机号').fill(ACCOUNT)
  await desk.getByPlaceholder('请输入验证码').fill('123456')
  await desk.getByRole('checkbox').click()
  await button('登录').click()
  await desk.getByRole('radio', { name: '对话' }).click()

  await ask('讲一个故事')
  await expect.poll(questions).toEqual(['讲一个故事'])
  await lastAnswer().getByText('末班车').first().waitFor()
  // Read in mid-answer: the finished text must be longer, which an answer arriving in one piece
  // wouldn't satisfy.
  const begun = await lastAnswer().innerText()
  await answered()
  await lastAnswer().getByText('肯定也没吃').waitFor()
  story = await lastAnswer().innerText()
  expect(story.length).toBeGreaterThan(begun.length)
  await expect.poll(() => input().inputValue()).toBe('')
  await history().getByRole('button', { name: '讲一个故事' }).waitFor()
})

test('a stopped answer keeps what had come, and another one can be asked for', async () => {
  await ask('再讲一个故事')
  await lastAnswer().getByText('末班车').first().waitFor()
  await button('停止生成').click()
  await answered()
  const stopped = await lastAnswer().innerText()
  // The last character is left out of the comparison, so only the text before it has to stand in
  // the story word for word.
  expect(story).toContain(stopped.slice(0, -1))
  expect(stopped.length).toBeLessThan(story.length)

  await button('重新回答').last().click()
  await answered()
  await expect.poll(() => lastAnswer().innerText()).toBe(story)
  // One answer from the test before, the stopped one and the new one make three: asking again adds
  // an answer and leaves the stopped one in place.
  await expect.poll(() => answers().count()).toBe(3)
})

test('whoever double-clicks the send button gets the answer', async () => {
  await input().fill('讲一个故事')
  await button('发送').dblclick({ delay: 100 })
  await button('停止生成').waitFor()
  await answered()
  // Had the second click stopped the answer, its text would fall short of the story.
  await expect.poll(() => lastAnswer().innerText()).toBe(story)
})

test('a question can be taken back while the device is still being judged', async () => {
  await desk.evaluate(() => {
    const page: OutsideScripts = window as Window & OutsideScripts
    Object.assign(window, { judge: page.initGeeGuard })
    // With an empty function no verdict comes, so the question stays at this stage until it is
    // stopped.
    page.initGeeGuard = () => {}
  })
  const before = await questions()
  await ask('不问了')
  await expect.poll(questions).toHaveLength(before.length + 1)
  await button('停止生成').click()
  await expect.poll(questions).toEqual(before)
  await expect.poll(() => input().inputValue()).toBe('不问了')
  // Puts the real function back; without it later questions on this page would hang in the same
  // way.
  await desk.evaluate(() => Object.assign(window, { initGeeGuard: (window as unknown as { judge: unknown }).judge }))
})

test.each([
  ['before the first event', { cutAfterFrames: 0 }],
  ['in mid-answer', { cutAfterFrames: 40 }],
  ['within an event', { cutAfterBytes: 9000 }],
])('an answer whose connection breaks %s ends whole', async (_where, cut) => {
  // `times: 1` limits the fault to one request, so the rest of the answer can still come after the
  // break.
  await application.control.fail({ path: `${ANSWERS}/chat`, times: 1, ...cut })
  await ask('讲一个故事')
  await answered()
  await expect.poll(() => lastAnswer().innerText()).toBe(story)
})

test('the conversation can be left in mid-answer and has all of it when the user returns', async () => {
  await ask('讲一个故事?speed=0.3')
  await lastAnswer().getByText('末班车').first().waitFor()
  await history().getByRole('button').nth(1).click()
  // Once the question has vanished, the other conversation is really open; going back sooner might
  // test nothing.
  await expect.poll(questions).not.toContain('讲一个故事?speed=0.3')
  await history().getByRole('button', { name: '讲一个故事' }).click()
  await button('停止生成').waitFor()
  await answered()
  await expect.poll(() => lastAnswer().innerText()).toBe(story)
  await expect.poll(async () => (await questions()).filter((text) => text.includes('speed'))).toHaveLength(1)
})

test('who leaves right after Enter finds the answer on their return', async () => {
  await application.control.fail({ path: `${ANSWERS}/chat`, times: 1, wait: 500 })
  await ask('随便聊聊')
  await history().getByRole('button').nth(1).click()
  await expect.poll(questions).not.toContain('随便聊聊')
  await history().getByRole('button', { name: '讲一个故事' }).click()
  await expect.poll(questions).toContain('随便聊聊')
  await answered()
  await lastAnswer().getByText('示例助手').waitFor()
})

test('a new conversation that is left right after Enter is there, also while another one is being answered', async () => {
  await ask('随便聊聊?speed=0.3')
  await lastAnswer().getByText('收到').waitFor()
  await desk.getByRole('radio', { name: '对话' }).click()
  await expect.poll(questions).toEqual([])
  // The request that creates the conversation is held up, so the click on the other one falls
  // while it is still under way.
  await application.control.fail({ path: 'zidezeze-laptop/u/chat-list/v1/create-chat-list', times: 1, wait: 300 })
  await input().fill('问完就走')
  await input().press('Enter')
  await history().getByRole('button', { name: '讲一个故事' }).click()
  await history().getByRole('button', { name: '问完就走' }).waitFor()
  await expect.poll(questions).toContain('随便聊聊?speed=0.3')
  await answered()
})

test('a lost network is told, and the question can be asked again', async () => {
  // No `times` here: the fault holds for the paths under `ANSWERS` until it is cleared, which has
  // to happen before asking again.
  await application.control.fail({ path: `${ANSWERS}/*`, drop: true })
  await ask('还在吗')
  await answers().getByText('网络连接异常，请稍后再试。').waitFor()
  await application.control.clearFaults()
  await button('重新回答').last().click()
  await answered()
  await expect.poll(async () => (await questions()).at(-1)).toBe('还在吗')
})

test('a question that never arrived waits in its conversation while the user looks elsewhere', async () => {
  await application.control.fail({ path: `${ANSWERS}/chat`, times: 1, code: 20001, desc: '今日次数已用完' })
  await ask('这句没送到')
  await answers().getByText('今日次数已用完').waitFor()
  await history().getByRole('button').nth(1).click()
  await expect.poll(questions).not.toContain('这句没送到')
  await history().getByRole('button', { name: '讲一个故事' }).click()
  await expect.poll(questions).toContain('这句没送到')
  await button('重新回答').last().click()
  await answered()
  await expect.poll(async () => (await questions()).filter((text) => text === '这句没送到')).toHaveLength(1)
})

test('a question goes to the service at once, and one that it never answers ends with the stop', async () => {
  await application.control.fail({ path: `${ANSWERS}/chat`, times: 1, silentAfterFrames: 0 })
  await desk.evaluate(() => {
    const fetch = window.fetch.bind(window)
    let asked: string[] = []
    window.fetch = (address, init) => {
      asked.push(address instanceof Request ? address.url : String(address))
      return fetch(address, init)
    }
    // The capture phase on the window comes before handlers further down the page, so each key
    // press empties the list first. What stands at index 0 afterwards is the first request since
    // the last key.
    window.addEventListener('keydown', () => (asked = []), { capture: true })
    Object.assign(window, { getAsked: () => asked })
  })
  await ask('有人吗')
  const firstAsked = () => desk.evaluate(() => (window as unknown as { getAsked(): string[] }).getAsked()[0])
  await expect.poll(firstAsked).toContain(`${ANSWERS}/chat`)
  await button('停止生成').click()
  await answers().last().getByText('已停止回答').waitFor()
  await history().getByRole('button').nth(1).click()
  await expect.poll(questions).not.toContain('有人吗')
  await history().getByRole('button', { name: '讲一个故事' }).click()
  await expect.poll(questions).toContain('有人吗')
})

/** How often each of these stands in the conversation. What is far from the screen counts as well. */
async function tally(): Promise<Record<string, number>> {
  const text = (await desk.locator('#out-wrap').textContent()) ?? ''
  const texts = ['讲一个故事', '再讲一个故事', '最后讲', 'speed=0.3', '还在吗', '肯定也没吃', '示例助手']
  // Splitting by a text gives one part more than it occurs. Texts may contain each other: 讲一个故事
  // and 再讲一个故事 together count 2 for the first and 1 for the second.
  return Object.fromEntries(texts.map((known) => [known, text.split(known).length - 1]))
}

test('after a restart in mid-answer the conversation goes on, with nothing lost and nothing twice', async () => {
  await ask('最后讲一个故事?speed=0.05')
  await lastAnswer().getByText('末班车').first().waitFor()
  // Counted while the answer runs, so its later words 肯定也没吃 aren't in yet. After the restart it
  // therefore has to be stopped before it gets there, or the counts would differ.
  const [conversation, begun] = [await tally(), await lastAnswer().innerText()]
  // Both variables are replaced, since the old page is gone and `afterAll` closes whatever
  // `application` holds by then.
  application = await application.restart()
  desk = await application.page(/#\/?desk/)
  await history().getByRole('button', { name: '讲一个故事' }).click()
  await button('停止生成').waitFor()
  await expect.poll(async () => (await lastAnswer().innerText()).length).toBeGreaterThan(begun.length)
  await button('停止生成').click()
  await answered()
  expect(story).toContain(begun)
  await expect.poll(tally).toEqual(conversation)
})
