/*
 * Walks through the desk, the agents and the settings while the local service is set to nulls, and
 * looks for traces of a null that was taken for a value. Each test only has to bring a view up;
 * the check after it, repeated within a test before a view is replaced, reads the visible text,
 * the requests sent and the errors thrown. It reads the page in `shown`, so a test that moves to
 * another page has to change that first. All tests share one application and its conversations.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { articles } from '../shared/service/plugins'
import { writing } from '../shared/service/prompts'
import { type Application, borrowApplication } from './application'
import { sendQuestion } from './sendQuestion'

/** What stands where a null was taken for a value, or a pane has broken. */
const FAULT = /\bnull\b|undefined|NaN|1970|Invalid Date|这里出错了/g

let application: Application
let desk: Page
/** The page that the running test looks at. */
let shown: Page
/**
 * Errors thrown in watched pages since the last check that got as far as emptying this list.
 */
const uncaught: Error[] = []
/**
 * Adds a listener and makes the page the one being checked. Calling it twice for one page would
 * record each error twice, so a return to the desk is a plain assignment to `shown`.
 */
const watch = (page: Page): Page => (shown = page.on('pageerror', (error) => uncaught.push(error)))

beforeAll(async () => {
  application = await borrowApplication()
  await application.control.setNulls(true)
  await application.control.setSpeed(100)
  desk = watch(await application.page(/#\/?desk/))
  // The desk was loaded before nulls were switched on. Loading it again, with the listener already
  // in place, covers its start as well.
  await desk.reload()
})
afterAll(async () => {
  await application.control.setNulls(false)
  await application.close()
})

async function expectNoFault(): Promise<void> {
  // Fields are searched as JSON, so {"id":null} is found, and so is a null or undefined that was
  // pasted into a longer string.
  const sent = (await application.control.requests())
    // a film without backgrounds says so by a null
    .filter(({ path }) => !path.endsWith('vms/going'))
    .map(({ path, fields }) => `${path} ${JSON.stringify(fields)}`)
  // With the global flag, match returns every hit, so a failure lists all of them; without a hit
  // it returns null.
  expect((await shown.locator('body').innerText()).match(FAULT)).toBeNull()
  expect(sent.filter((request) => /\bnull\b|undefined/.test(request))).toEqual([])
  // Emptying the list while comparing keeps an error from failing the checks of later tests, too.
  expect(uncaught.splice(0)).toEqual([])
}
afterEach(expectNoFault)

/**
 * Looks in whichever page is shown at the time of the call, while the helpers below stay with the
 * desk.
 */
const button = (name: string | RegExp) => shown.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
const openConversation = (name: string) =>
  desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name }).first().click()
const chooseWriting = () =>
  desk.evaluate(() => window.pageChannel!.invoke('navigate:local', 'desk', { buttonsName: 'general_write' }))
const editor = () => desk.getByRole('dialog', { name: '写作编辑器' })

test('a task, as it runs and as it is stored', async () => {
  await sendQuestion(desk.getByRole('textbox', { name: '任务要求' }), '写一份调研报告')
  await button(/任务已/).waitFor()
  await expectNoFault()
  await desk.reload()
  await openConversation('写一份调研报告')
  await button(/任务已/).waitFor()
})

test('a new chat with writing forms, one section of which has none', async () => {
  // Of this tree only 周报 can be used: 空的 has no children, the next section is itself null, and 办公
  // holds a null beside the form. The form's own hint and rule are null as well, yet its button
  // must put 写周报 into the input.
  const form = { id: 3, name: '周报', hint: null, prompts: [{ promptTemplate: '写周报', completionRule: null }] }
  const children = [{ id: 1, name: '空的', children: null }, null, { id: 2, name: '办公', children: [null, form] }]
  await application.control.fail({ path: writing.prompts.path, code: 0, data: [{ children }] })
  await chooseWriting()
  await button('周报').click()
  await expect.poll(() => input().inputValue()).toBe('写周报')
  await expectNoFault()
  await button('清除对话能力').click()
})

test('writing forms that can’t be read break alone', async () => {
  // The answer set by the test before has no limit of times, so it is removed before the same path
  // gets another.
  await application.control.clearFaults()
  // A number where a list belongs can't be skipped like a null, so the pane with the forms has to
  // break.
  await application.control.fail({ path: writing.prompts.path, code: 0, data: [{ children: [{ children: 7 }] }] })
  await chooseWriting()
  await desk.getByText('这里出错了').waitFor()
  await input().fill('还能写')
  // The message of the broken pane is one of the texts in FAULT. The pane must be gone before the
  // check that follows the test, and the last wait makes sure of that.
  await button('清除对话能力').click()
  await button('更多智能体').waitFor()
})

test('a conversation in the newer protocol, as it comes and as it is stored', async () => {
  await sendQuestion(input(), '今天的新闻')
  await button('复制回答').waitFor()
  await expectNoFault()
  await openConversation('一次讲清楚')
  await desk.getByRole('group', { name: '提问' }).nth(1).waitFor()
  await expectNoFault()
  await openConversation('今天的新闻')
  await desk.getByRole('group', { name: '提问' }).getByText('今天的新闻').waitFor()
  await button('复制回答').waitFor()
})

test('the person of a film', async () => {
  // at full speed it would end before its picture is there
  await application.control.setSpeed(3)
  await sendQuestion(input(), '拍一段')
  await button('播放视频').press('Enter')
  await desk.locator('#virtualman-live video').waitFor()
  await desk.getByRole('dialog').waitFor({ state: 'hidden' })
  // The tests below count on full speed again.
  await application.control.setSpeed(100)
})

test('a document in the older protocol; the editor with a question, and again with its history', async () => {
  await openConversation('搬家清单')
  await sendQuestion(input(), '写成样例对话')
  await button('发送').waitFor()
  await button('编辑').last().click()
  await editor().getByRole('group', { name: '提问' }).first().waitFor()
  // Waits until the text has the focus, not just until it is there; only then is the question box
  // filled.
  await editor().getByRole('textbox', { name: '正文' }).and(desk.locator(':focus')).waitFor()
  const question = editor().getByRole('textbox', { name: '输入消息...' })
  await question.fill('写一篇渡口的早晨')
  await question.press('Enter')
  await editor().getByRole('textbox', { name: '正文' }).getByText('第 1 节').waitFor()
  // The first section shows only that writing has begun; the end is when the stop button goes.
  await button('停止输出').waitFor({ state: 'detached' })
  await expectNoFault()
  await editor().getByRole('button', { name: '关闭', exact: true }).click()
  await editor().waitFor({ state: 'detached' })
})

test('all conversations, and the personal space', async () => {
  await button(/全部历史/).click()
  await desk.getByRole('main').getByText('城市夜市调研').waitFor()
  // The personal space is opened next, so the list is checked while it still stands there.
  await expectNoFault()
  await button(/Ondrel空间/).click()
  await desk
    .getByText(/\.docx/)
    .first()
    .waitFor()
})

test('the agents, and the dialog for articles without its choices and examples', async () => {
  // Two kinds of nothing: here an object whose lists are null, below no object at all.
  await application.control.fail({ path: articles.choices.path, code: 0, data: { cateList: null, styleList: null } })
  await application.control.fail({ path: articles.examples.path, code: 0, data: null })
  await desk.evaluate(() => window.pageChannel!.invoke('open:agent-center'))
  // From here `button` and the check look at the agents' page.
  watch(await application.page(/#\/?botcenter/))
  await shown.getByRole('radio', { name: '职场' }).click()
  await button(/^内容运营/)
    .first()
    .waitFor()
  await expectNoFault()
  await button(/^内容运营/)
    .first()
    .click()
  // The dialog opens on the desk, not on the page where the agent was clicked.
  shown = desk
  await desk.getByRole('dialog').getByRole('textbox').first().fill('写渡口')
  await button('高级功能设置').click()
  await desk.getByRole('combobox', { name: '文案类型' }).waitFor()
})

test('every section of the settings', async () => {
  await desk.evaluate(() => window.pageChannel!.invoke('tab:create-route', 'settings', null))
  watch(await application.page(/#\/?settings/))
  const sections = shown.getByRole('navigation').getByRole('button')
  // `all` takes the buttons that are there and doesn't wait, so without this the loop could run
  // over none.
  await sections.first().waitFor()
  for (const section of await sections.all()) {
    await section.click()
    await shown.getByRole('status', { name: /加载/ }).first().waitFor({ state: 'detached' })
    // Each click replaces the section before it, so one check after the loop would see only the
    // last.
    await expectNoFault()
  }
})
