/*
 * Drives the agent center and the desk of one borrowed application through whole journeys: an
 * agent or a character is opened, asked and left again. The locators read `tab` at each call;
 * `open` points it at the desk and `goBack` at the center, so a test has to use them in pairs or
 * set `tab` itself. What the pages show is compared with the requests that the local service has
 * recorded. Faults ordered for one test are cleared after it, so that none reaches the next.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import type { OutsideScripts } from '../shared/service/outsideScripts'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'

let application: Application
let control: Application['control']
let desk: Page
let center: Page
/** Where the user is: in the agent center, or on the desk, where its conversations open. */
let tab: Page

beforeAll(async () => {
  application = await borrowApplication()
  control = application.control
  desk = await application.page(/#\/?desk/)
  await desk.getByRole('radio', { name: '对话' }).click()
})
// from the welcome, unless it is still open
beforeEach(async () => {
  // An open center is used again and `tab` stays as it was, so a test that others follow has to
  // end with `goBack` or with the center closed.
  if (center?.isClosed() === false) return
  await desk.getByRole('button', { name: '更多智能体' }).click()
  tab = center = await application.page(/#\/?botcenter/)
})
afterAll(() => application.close())
afterEach(() => control.clearFaults())

/**
 * Playwright heeds `exact` for a string only; an expression has to bring its own anchors.
 */
const button = (name: string | RegExp) => tab.getByRole('button', { name, exact: true })
const input = () => tab.getByRole('textbox', { name: '提问题，找答案' })
const answered = () => button('发送').waitFor()

/**
 * The question must first appear in the conversation: the send button may still stand there from
 * before, and waiting for it alone could end too early.
 */
async function ask(question: string): Promise<void> {
  await input().fill(question)
  await input().press('Enter')
  await tab.getByRole('group', { name: '提问' }).getByText(question).last().waitFor()
  await answered()
}

/**
 * Ends as soon as the agent's picture or the message of a failed load is there, so that a test can
 * also open an agent whose data it lets fail.
 */
async function open(name: RegExp, category = '精选'): Promise<void> {
  await tab.getByRole('radio', { name: category }).click()
  await button(name).first().click()
  tab = desk
  // until then it shows its former conversation
  await tab.getByRole('img', { name }).or(tab.getByText('没能加载智能体的信息')).first().waitFor()
  await input().waitFor()
}

async function goBack(): Promise<void> {
  await button('返回').click()
  tab = center
  await tab.getByRole('heading', { name: '智能体广场' }).waitFor({ state: 'attached' })
}

test('from the welcome to an agent and a character, who can both be asked, and back', async () => {
  // Only the first request fails: `open` ends at the error message, and the retry gets the real
  // data.
  await control.fail({ path: 'zidezeze/bot/getBotInfo', times: 1, status: 500 })
  await open(/^日记小助手/, 'AI写作')
  await button(/^重\s?试$/).click()
  await tab.getByRole('heading', { name: '日记小助手' }).first().waitFor()
  await ask('今天写什么？')
  await goBack()
  // both the market and the agent go on where they were left
  // without a focus the whole page counts as active, and its text holds every name
  const focused = () => tab.evaluate(() => document.querySelector('button:focus')?.textContent ?? '')
  await expect.poll(focused).toContain('日记小助手')
  // The card still has the focus, so Enter opens the agent a second time. `open` isn't used here,
  // which is why `tab` is set by hand.
  await tab.keyboard.press('Enter')
  tab = desk
  await tab.getByRole('group', { name: '提问' }).getByText('今天写什么？').waitFor()
  await goBack()
  const begun = await control.requests('zidezeze-laptop/u/chat-list/v1/create-chat-list')
  // Two visits, but one conversation created: the second visit went on with the first.
  expect(begun.filter(({ fields }) => fields.botId)).toHaveLength(1)

  await open(/^阿宁/)
  // The number matters, not just the presence: 0 while the nickname is typed but not confirmed, 1
  // after that, 2 once the poster has been downloaded.
  const greetings = () => tab.getByText('你今天过得怎么样').count()
  await tab.getByRole('textbox', { name: '昵称' }).fill('小雨')
  expect(await greetings()).toBe(0)
  await button(/确认修改/).click()
  await tab.getByRole('dialog').waitFor({ state: 'hidden' })
  await expect.poll(greetings).toBe(1)
  await ask('有点累')
  await ask('工作太多')
  await button('看看适合我的职业').click()
  const poster = tab.getByRole('dialog').getByRole('img', { name: /：/ })
  await poster.waitFor()
  // A picture has a natural width of 0 until its data has loaded, so this tells a drawn poster
  // from an empty frame.
  const size = () => poster.evaluate((picture: HTMLImageElement) => picture.naturalWidth)
  await expect.poll(size).toBeGreaterThan(300)
  await button('下载海报').click()
  await tab.getByRole('dialog').waitFor({ state: 'hidden' })
  await expect.poll(greetings).toBe(2)
  await goBack()

  const titleBar = await application.page(/index\.html$/)
  await titleBar.getByRole('button', { name: /关闭页面/ }).click()
  await desk.getByRole('button', { name: '全部历史' }).click()
  const character = desk.getByRole('region', { name: '历史对话' }).getByRole('listitem').filter({ hasText: '阿宁' })
  await character.getByRole('button', { name: /更多操作$/ }).click()
  await desk.getByRole('menuitem', { name: '删除' }).click()
  await desk.getByText('将重置您与阿宁的所有记忆').waitFor()
  await pressInDialog(desk, /删\s*除/)
  await character.waitFor({ state: 'detached' })
  await desk.getByRole('radio', { name: '对话', exact: true }).first().click()
})

test('where a conversation with a character has ended, a topic begins a new one with it', async () => {
  await open(/^老周/)
  await tab.getByText('外头风大').waitFor()
  await input().fill('到此为止')
  await input().press('Enter')
  const topic = tab.getByRole('region', { name: '新话题推荐' }).getByRole('button').first()
  // Read before the click, as the same words are looked for in the input afterwards.
  const text = await topic.innerText()
  // a service may hand out the ended one again
  const [asked] = (await control.requests('zidezeze-chat/u/chat_message/chat')).slice(-1)
  // The id comes from the latest chat request, so it is that of the conversation just ended. The
  // next `addPersonality` is answered with it once.
  const ended = { id: Number(asked?.fields.chatId), personalityId: '502' }
  await control.fail({ path: 'zidezeze/personality/addPersonality', times: 1, code: 0, data: ended })
  await topic.click()
  await tab.getByText('这段对话已经结束，不能继续提问').waitFor()
  await expect.poll(() => input().inputValue()).toBe(text)

  // The topic was kept in the input. The ordered reply is used up by now, so this second attempt
  // can get a new conversation, in which the old question must not appear.
  await input().press('Enter')
  await tab.getByRole('group', { name: '提问' }).getByText(text).waitFor()
  await answered()
  expect(await tab.getByText('到此为止').count()).toBe(0)
  await tab.getByText('八几年有位客人').waitFor()
  await goBack()
})

test('a character that somebody shared speaks to whoever opens the link', async () => {
  await open(/^阿宁/)
  await button('分享角色').click()
  const copied = () => application.evaluate(({ clipboard }) => clipboard.readText())
  await expect.poll(copied).toContain(`${application.service}/desk?shareKey=`)
  // The clipboard may hold words around the link; the match runs from `http` to the next white
  // space. The poll before it makes sure that there is one.
  const address = /http\S+/.exec(await copied())![0]
  await tab.goto('about:blank')
  await tab.evaluate((link) => location.assign(link), address)
  await tab.getByText('你今天过得怎么样').waitFor()
  await expect.poll(() => tab.url()).not.toContain('shareKey')
  await goBack()
})

test('options, other persons and roles lead on in the conversations that offer them', async () => {
  await open(/^出行规划/)
  await ask('周末去哪儿？')
  // stopped while the device is still being judged, it can be picked again
  await desk.evaluate(() => {
    // The first call only puts the original function back and reports nothing, so the first pick
    // hangs until it is stopped. The second pick then calls the original.
    const page: OutsideScripts = window as Window & OutsideScripts
    const judge = page.initGeeGuard
    page.initGeeGuard = () => void (page.initGeeGuard = judge)
  })
  await button('坐高铁，少走路').click()
  await button('停止生成').click()
  expect(await input().inputValue()).toBe('')
  await button('坐高铁，少走路').click()
  await tab.getByText('好的，就按这个来').waitFor()
  await answered()
  // Takes the latest request to a path, or undefined when there was none. `toMatchObject` then
  // compares just the named fields.
  const fields = async (path: string) => (await control.requests(path)).at(-1)?.fields
  expect(await fields('zidezeze-chat/u/chat_message/chat')).toMatchObject({ workflowOperation: ['resume'] })
  await ask('再来一次')
  await button('聊别的').click()
  await tab.getByRole('separator', { name: '全新的开始' }).waitFor()
  await goBack()

  await open(/^人物资料/, '学习')
  await ask('林小满')
  await button('全部展开').click()
  await button(/船长/).click()
  await tab.getByText('每天五点四十分').waitFor()
  await answered()
  expect(await fields('zidezeze-chat/u/chat_message/politician-chat')).toMatchObject({ personId: ['9103'] })
  await goBack()

  await open(/^绘本/, '绘画')
  await button('狐狸').click()
  await button('开始共创').click()
  await tab.getByText('本篇角色').waitFor()
  await ask('写第一页')
  expect(await fields('zidezeze-chat/u/chat_message/story/chat')).toMatchObject({ roles: ['狐狸'] })
  await tab.getByText('这一页没能画出来，请再试一次').waitFor()
  await button('重新画图').click()
  await button('放大图片').waitFor()
  // The redraw must name the same role as the page before it, and be marked as an edit.
  expect(await fields('zidezeze-chat/u/bot/story/draw')).toMatchObject({ role: ['狐狸'], edit: [true] })
  await goBack()
})

test('a recommended agent shows the conversation that it comes from, and leads back there', async () => {
  await open(/^推荐而来/, '职场')
  // The first load of the quoted conversation fails, so the dialog has to offer a retry, which
  // then succeeds.
  await control.fail({ path: 'zidezeze/recommend_bot_chat/normal_history', times: 1, status: 500 })
  await button('查看引用上下文').click()
  const viewer = tab.getByRole('dialog')
  await pressInDialog(tab, /重.?试/)
  await viewer.getByText('第一次养猫要准备什么').waitFor()
  await button('返回原始对话').click()
  await viewer.waitFor({ state: 'hidden' })
  await tab.getByRole('heading', { name: '第一次养猫要准备什么' }).first().waitFor()
})
