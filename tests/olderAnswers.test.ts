/*
 * Asks questions on the desk and follows their answers through refusal, cutting, stopping, leaving
 * and reloading, mostly with the older protocol and with agents. Faults and agents are set on the
 * local service through `control`, and messages from the main process open agents and
 * conversations. One application serves all tests and conversations keep what was asked, so some
 * tests compare with the questions found at their start or leave out earlier ones. Before a
 * question is asked, the view of the test before has to be gone.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'
import { sendQuestion } from './sendQuestion'

const ASK = 'zidezeze-chat/u/chat_message/chat'

let application: Application
let control: Application['control']
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  control = application.control
  desk = await application.page(/#\/?desk/)
})
afterAll(() => application.close())
// A fault may be set for more calls than a test makes; what is left of it must not reach the next
// test.
afterEach(() => control.clearFaults())

const button = (name: string) => desk.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
const history = () => desk.getByRole('region', { name: '任务历史' })
const questions = () => desk.getByRole('group', { name: '提问' }).allTextContents()
/**
 * The name is matched exactly because the group 回答版本 contains it, too. The locator is resolved
 * anew at each use, so after another question it means the new answer.
 */
const lastAnswer = () => desk.getByRole('group', { name: '回答', exact: true }).last()
/**
 * While an answer runs there is a button to stop it; the send button is back once the answer has
 * ended.
 */
const answered = () => button('发送').waitFor()

const ask = (question: string) => sendQuestion(input(), question)

test('a conversation of the older protocol goes on, can be stopped, left and returned to', async () => {
  await history().getByRole('button', { name: '搬家清单' }).click()
  // The stored conversation has seven questions. Reading `before` while it still loads would give
  // a shorter list.
  await expect.poll(async () => (await questions()).length).toBe(7)
  const before = await questions()
  await ask('旧式回答')
  await answered()
  const whole = await lastAnswer().innerText()
  expect(whole.length).toBeGreaterThan(20)

  // The low speed leaves time to press stop after the first ten characters.
  await ask('旧式回答?speed=0.3')
  await expect.poll(async () => (await lastAnswer().innerText()).length).toBeGreaterThan(10)
  await button('停止生成').click()
  await lastAnswer().getByText('已停止回答').waitFor()
  await answered()

  await history().getByRole('button').nth(2).click()
  // Without waiting for the other conversation, the last comparison could pass on the view that
  // was never left.
  await expect.poll(questions).not.toContain('旧式回答')
  await history().getByRole('button', { name: '搬家清单' }).click()
  // The stopped question is stored like the finished one: nine in all, in the order they were
  // asked.
  await expect.poll(questions).toEqual([...before, '旧式回答', '旧式回答?speed=0.3'])
})

test.each<[string, object, string]>([
  ['refused with a reason', { code: 20001, desc: '今日次数已用完' }, '今日次数已用完'],
  ['refused without one', { status: 500 }, '网络连接异常，请稍后再试。'],
])('an answer that was %s says so once, and the next question works', async (_how, fault, text) => {
  await control.fail({ path: ASK, times: 1, ...fault })
  // Reconnecting fails as well, so the page can't fetch the answer that way and has to show the
  // fault.
  await control.fail({ path: 'zidezeze-chat/u/chat_message/reconnect', times: 3, drop: true })
  await ask('旧式回答')
  await lastAnswer().getByText(text).waitFor()
  await answered()
  // The wait above is content with the first match; this one finds a text that is shown twice.
  await expect.poll(() => lastAnswer().getByText(text).count()).toBe(1)
  // Fewer than three reconnections may have been tried, and the rest would hit the next question.
  await control.clearFaults()
  await ask('坏掉的块')
  await answered()
  await expect.poll(() => lastAnswer().getByRole('alert').count()).toBe(0)
  await expect.poll(async () => (await lastAnswer().innerText()).length).toBeGreaterThan(5)
})

test('an answer that was cut becomes whole by itself', async () => {
  // The answer breaks off after six frames, and the first three attempts to reconnect are dropped,
  // too.
  await control.fail({ path: ASK, times: 1, cutAfterFrames: 6 })
  await control.fail({ path: 'zidezeze-chat/u/chat_message/reconnect', times: 3, drop: true })
  const before = await questions()
  await ask('旧式回答?speed=2')
  // More than sixty characters stand for the whole answer here.
  await expect.poll(async () => (await lastAnswer().innerText()).length).toBeGreaterThan(60)
  await expect.poll(() => lastAnswer().getByText('网络好像出了个小差').count()).toBe(0)
  // Recovery must not show the question a second time.
  expect(await questions()).toEqual([...before, '旧式回答?speed=2'])
})

test.each([
  ['要求验证', /验证/],
  ['智能体下架', /该智能体已下架/],
  ['模拟出错', /.+/],
])('what the service says to "%s" stands in its answer', async (question, text) => {
  await ask(question)
  await lastAnswer().getByRole('alert').getByText(text).waitFor()
  await answered()
})

const openOnDesk = (name: string, value: object) =>
  application.evaluate(
    ({ webContents }, message) => {
      // Picks the desk among all pages by its address. If there is none, nothing is sent and the
      // waits that follow in the test fail.
      const page = webContents.getAllWebContents().find((one) => /#\/?desk/.test(one.getURL()))
      page?.send(message.name, message.value)
    },
    { name, value },
  )

test('a character speaks first, and answers', async () => {
  await openOnDesk('desk:open-character-chat', { personalityId: '501' })
  // it would like to know the user's name, and greets without one, too
  await pressInDialog(desk, '关闭')
  await desk.getByText('你今天过得怎么样').waitFor()
  await answered()
  // The greeting is an answer without a question before it.
  await expect.poll(questions).toEqual([])
  await ask('你好')
  await answered()
  await expect.poll(questions).toEqual(['你好'])
})

test('an agent gives another version of its answer, and the versions can be leafed through', async () => {
  await control.setAgent({ botId: 2442299, channel: 'zdm', version: 1 })
  await openOnDesk('desk:agent-dialog', { botId: 2442299 })
  // An empty list shows that the agent's conversation has replaced the one before; a question
  // asked earlier could land in the old one.
  await expect.poll(questions).toEqual([])
  await ask('推荐一款耳机')
  await answered()
  // The answers carry the path that was called, which tells the first version (cus/chat) from the
  // repeated one (cus/reAnswer).
  await lastAnswer().getByText('cus/chat').first().waitFor()
  await button('重新回答').last().click()
  await answered()
  await lastAnswer().getByText('cus/reAnswer').first().waitFor()
  // Another version belongs to the same question and adds none.
  await expect.poll(questions).toEqual(['推荐一款耳机'])
  await desk.getByRole('group', { name: '回答版本' }).getByText('2 / 2').waitFor()
  await button('上一个回答').click()
  await lastAnswer().getByText('cus/chat').first().waitFor()
})

test('a question into a closed conversation begins a new one with the same agent', async () => {
  await control.setAgent({ botId: 2442299, channel: 'zdm', version: 1 })
  await openOnDesk('desk:agent-dialog', { botId: 2442299 })
  await expect.poll(questions).toEqual([])
  // This question makes the service close the conversation. The next one is then the only question
  // in view, not the second.
  await ask('到此为止')
  await answered()
  await ask('还在吗？')
  await lastAnswer().getByText('cus/chat').first().waitFor()
  await answered()
  await expect.poll(questions).toEqual(['还在吗？'])
})

test('an agent that analyses data wants files first', async () => {
  await control.setAgent({ botId: 2442299, channel: 'dataAnalysis', version: 1 })
  await openOnDesk('desk:agent-dialog', { botId: 2442299 })
  await expect.poll(questions).toEqual([])
  await input().fill('哪个月最多？')
  await input().press('Enter')
  await desk.getByText('请先上传文档后再开始对话').waitFor()
  // The question is turned down but not lost: it stays in the input.
  await expect.poll(() => input().inputValue()).toBe('哪个月最多？')
})

test('a report goes on while the user is elsewhere', async () => {
  await control.setAgent({ botId: 2442299, channel: 'deep_report', version: 1 })
  await openOnDesk('desk:agent-dialog', { botId: 2442299 })
  // nothing was asked before either, but something was typed
  await expect.poll(() => input().inputValue()).toBe('')
  await expect.poll(questions).toEqual([])
  await ask('四十章')
  await lastAnswer().waitFor()
  await desk.reload()
  // The page has just been reloaded, so the number of the conversation is taken from the latest
  // request for a report.
  const chatId = (await control.requests('zidezeze-longcontext/u/chat_message/web/deep_report/chat')).at(-1)?.fields
    .chatId
  // The history shows that the reloaded desk is up; a message sent before that could find no
  // listener.
  await history().getByRole('button').first().waitFor()
  await openOnDesk('desk:open-conversation', { id: Number(chatId), botId: 2442299, __originRoute: 'botcenter' })
  // The stop button proves that the report still runs, rather than being shown from storage.
  await button('停止生成').waitFor()
  await expect.poll(questions).toEqual(['四十章'])
  // from its outline on it may be left by a click, too
  await desk.getByRole('region', { name: '研究过程' }).waitFor()
  await history().getByRole('button', { name: '黄山两日游' }).click()
  await expect.poll(questions).not.toContain('四十章')
  await openOnDesk('desk:open-conversation', { id: Number(chatId), botId: 2442299, __originRoute: 'botcenter' })
  await expect.poll(questions).toEqual(['四十章'])
  // Ends the long report here instead of letting it run on beneath the next test.
  await button('停止生成').click()
  await answered()
})

test('an answer that went on while the page was away is there when it is whole', async () => {
  await history().getByRole('button', { name: '合同里的三个疑问' }).click()
  await expect.poll(questions).not.toEqual([])
  await ask('旧式回答?speed=0.5')
  // Some words of the answer must have come before the reload, so that it is cut off in the
  // middle.
  await lastAnswer()
    .getByText(/搬家|换个/)
    .first()
    .waitFor()
  await desk.reload()
  await history().getByRole('button', { name: '合同里的三个疑问' }).click()
  await expect.poll(async () => (await questions()).at(-1)).toContain('旧式回答?speed=0.5')
  await expect.poll(async () => (await lastAnswer().innerText()).length).toBeGreaterThan(60)
  // The question is known both to the page and to the service, and must still be shown once.
  await expect.poll(async () => (await questions()).filter((text) => text.startsWith('旧式回答'))).toHaveLength(1)
})

test('a conversation goes on with its plugin', async () => {
  const trees = [{ chatId: 1, historyList: [], enabledPluginIds: 'plugin-mail-2023102401' }]
  // Only the first load of the history gets this tree, which has a plugin but no questions.
  await control.fail({ path: 'zidezeze/u/chat_history/all/*', code: 0, data: trees, times: 1 })
  await history().getByRole('button', { name: '搬家清单' }).click()
  // those that were refused above still stand there
  const refused = ['旧式回答', '要求验证', '智能体下架']
  await expect.poll(async () => (await questions()).filter((question) => !refused.includes(question))).toEqual([])
  await ask('给房东写一封邮件')
  await answered()
  // The typed question went to the plugin's own path, and just once.
  expect(await control.requests('zidezeze-chat/u/chat_message/mail_chat')).toHaveLength(1)
})
