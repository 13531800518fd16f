/*
 * Drives the application's side panel from outside: a small local web server supplies the page
 * being read, and the control object injects faults and reports the requests the service got.
 * Outcomes are read from three places: the panel's own elements, the bounds and addresses of the
 * views in the main process, and those recorded requests. One application, server and panel serve
 * the whole run, so the tests depend on their order. The first opens the tab that later ones sum
 * up, and conversations, panel width and open tabs carry over from one test to the next.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { type Application, borrowApplication } from './application'
import { pressInDialog } from './pressInDialog'
import { sendQuestion } from './sendQuestion'
import { signIn } from './signIn'

const MIND_MAP = 'zidezeze-laptop/u/chat_message/summary-content-mind'
/**
 * The onclick value holds a ">" inside its quotes. Text extraction that ended the tag there would
 * leave stray characters before 脚踝, and the mind map test below would no longer match.
 */
const GUIDE = `<title>夜骑指南</title><h1>夜骑指南</h1>
<h2>灯光</h2><p>反光条贴在<b onclick="() => {}">脚踝</b>更显眼。</p><h2>路线</h2><ul><li>优先走有独立自行车道的路。</li><li>避开施工路段。</li></ul>`

let application: Application
let control: Application['control']
let site: Server
let address: string
let panel: Page

beforeAll(async () => {
  site = createServer((_request, response) => {
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
    response.end(GUIDE)
  })
  // Port 0 lets the system pick a free port, so the address can be read only once listening has
  // begun.
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  address = `http://127.0.0.1:${(site.address() as AddressInfo).port}/`
  application = await borrowApplication()
  control = application.control
  panel = await application.page('ai-chat-manager')
})
afterAll(async () => {
  await application.close()
  // close() alone would wait for connections that are still open; closeAllConnections() ends them.
  site.close().closeAllConnections()
})
// Faults set without a times count stay in force until cleared, so they must not leak into the
// next test.
afterEach(() => control.clearFaults())

const button = (name: string) => panel.getByRole('button', { name, exact: true })
const input = () => panel.getByRole('textbox')
const questions = () => panel.getByRole('group', { name: '提问' })
/**
 * The exact match keeps out groups whose names merely contain 回答. The locator is resolved anew at
 * each use, so after another question it means the newer answer.
 */
const lastAnswer = () => panel.getByRole('group', { name: '回答', exact: true }).last()
/**
 * Sends a message to the panel from the main process, as the application itself would. The
 * callback runs in that process and cannot see local variables, so name and value travel as an
 * argument. If no panel is found nothing is sent, and the test fails only at a later wait.
 */
const tellPanel = (name: string, value: unknown) =>
  application.evaluate(
    ({ webContents }, message) => {
      const page = webContents.getAllWebContents().find((one) => one.getURL().includes('ai-chat-manager'))
      page?.send(message.name, message.value)
    },
    { name, value },
  )
/**
 * The summary button's presence is taken as the sign that no answer is running.
 */
const answered = () => button('网页总结').waitFor()

const ask = (question: string) => sendQuestion(input(), question)

/** What the main window shows below its title bar, as "width address". */
const getPlaces = () =>
  application.evaluate(({ BrowserWindow }) => {
    const views = BrowserWindow.getAllWindows()[0]!.contentView.children as Electron.WebContentsView[]
    return views.map((view) => `${view.getBounds().width} ${view.webContents.getURL()}`)
  })

test('an address typed as a question opens as a tab with the panel beside it', async () => {
  const desk = await application.page(/#\/?desk/)
  await desk.getByRole('radio', { name: '对话' }).click()
  await desk.getByRole('textbox', { name: '提问题，找答案' }).fill(address)
  await desk.getByRole('textbox', { name: '提问题，找答案' }).press('Enter')
  // The two widths share the window: 930 for the page and 350 for the panel make 1280, the width
  // the page has alone once the panel is closed.
  await expect
    .poll(getPlaces)
    .toEqual(expect.arrayContaining([`930 ${address}`, expect.stringMatching(/^350 .*ai-chat-manager$/)]))
})

test('its edge is dragged, and moved by keys', async () => {
  // parseInt reads the leading number and stops at the space, so "350 …ai-chat-manager" gives 350.
  const widthOfPanel = async () => parseInt((await getPlaces()).find((place) => place.endsWith('ai-chat-manager'))!)
  const pointAt = (fromRight: number) =>
    application.evaluate(({ BrowserWindow, standIn }, distance) => {
      const { x, y, width } = BrowserWindow.getAllWindows()[0]!.getContentBounds()
      standIn.moveCursor(x + width - distance, y + 300)
    }, fromRight)
  // The panel is 350 wide, so x = 3 inside it lies 347 from the window's right edge. Moving the
  // cursor to 417 from that edge is 70 further left, and 350 + 70 gives 420. The arrow key then
  // takes off 20.
  await pointAt(347)
  await panel.mouse.move(3, 300)
  await panel.mouse.down()
  await pointAt(417)
  await expect.poll(widthOfPanel).toBe(420)
  await panel.mouse.up()
  await panel.getByRole('separator').press('ArrowRight')
  await expect.poll(widthOfPanel).toBe(400)
  // Puts the width back to 350, since later tests expect the page at 930 again.
  await panel.evaluate(() => window.pageChannel!.invoke('side-panel:width', 350))
})

test('the page is summed up, and a question about it answered', async () => {
  await input().fill('反光条贴在哪里？')
  await button('网页总结').click()
  await lastAnswer().getByText('《夜骑指南》').waitFor()
  await answered()
  expect(await questions().allTextContents()).toEqual([
    `分析这个网页的主要内容：${address}，并根据网页分析的内容回答问题：反光条贴在哪里？`,
  ])
  await lastAnswer().getByText('反光条贴在脚踝更显眼。').first().waitFor()
  await expect.poll(() => input().inputValue()).toBe('')
})

test('a typed question streams its answer, which can be stopped and given anew', async () => {
  await ask('讲一个故事')
  await lastAnswer().getByText('末班车').first().waitFor()
  await button('停止输出').click()
  await lastAnswer().getByText('已停止回答').waitFor()
  await button('重新回答').click()
  // Wait for the stop button first: the summary button may still be showing from the stopped
  // answer, and answered() would then return before the new one has begun.
  await button('停止输出').waitFor()
  await answered()
  // One question from the summary and one typed here; answering anew adds none.
  await expect.poll(() => questions().count()).toBe(2)
  await lastAnswer().getByText('肯定也没吃').first().waitFor()
})

test('the page becomes a mind map; one that breaks off is told and can be drawn again', async () => {
  // The stream is cut after three frames, once only, so the second attempt can succeed.
  await control.fail({ path: MIND_MAP, times: 1, cutAfterFrames: 3 })
  await button('生成脑图').click()
  await lastAnswer().getByRole('alert').getByText('网络好像出了个小差').waitFor()
  await button('重新回答').click()
  const map = lastAnswer().getByRole('group', { name: '脑图' })
  await map.getByText('避开施工路段').waitFor()
  await answered()
  expect(await map.innerText()).toMatch(/^夜骑指南\s+灯光\s+反光条贴在脚踝更显眼\s+路线\s+优先走/)
  await expect.poll(() => questions().last().textContent()).toBe('生成脑图')
})

test('a map that is asked for again is that of its own page, whichever is in front by then', async () => {
  const titleBar = await application.page(/index\.html(#\/)?$/)
  const other = `${address}other`
  const { id } = await titleBar.evaluate((url) => window.browserAPI!.createTab(url), other)
  await expect.poll(getPlaces).toContainEqual(expect.stringContaining(other))
  // Earlier tests have already used this path, so only the increase over this count tells that the
  // new request has arrived.
  const before = (await control.requests(MIND_MAP)).length
  await button('重新回答').click()
  await expect.poll(async () => (await control.requests(MIND_MAP)).length).toBe(before + 1)
  await answered()
  expect((await control.requests(MIND_MAP)).at(-1)!.fields.url).toEqual([address])
  // Closing the extra tab brings the guide back to the front, where the next test needs it.
  await titleBar.evaluate((tab) => window.browserAPI!.closeTab(tab), id)
  await expect.poll(getPlaces).toContainEqual(expect.stringContaining(`930 ${address}`))
})

test('text selected in the page goes with the next question', async () => {
  await tellPanel('side-panel:quote', '避开施工路段。')
  await panel.getByTitle('避开施工路段。').waitFor()
  await ask('为什么？')
  await answered()
  await expect.poll(() => questions().last().textContent()).toBe('避开施工路段。为什么？')
  // A question with a quote goes to the same path as the mind map, told apart by its quote field.
  const [request] = (await control.requests(MIND_MAP)).slice(-1)
  expect(request).toMatchObject({ fields: { quote: ['避开施工路段。'], url: [address] } })

  await ask('讲一个故事')
  await lastAnswer().getByText('末班车').first().waitFor()
  await button('停止输出').click()
  await lastAnswer().getByText('已停止回答').waitFor()
})

test('what is asked here stands on the desk, too, where that shows the conversation, and the other way round', async () => {
  const created = async () => (await control.requests('zidezeze-laptop/u/chat-list/v1/create-chat-list')).length
  const before = await created()
  await button('新建对话').click()
  await tellPanel('side-panel:quote', '避开施工路段。')
  await ask('夜里骑车安全吗？')
  await answered()
  // Opening a new conversation, quoting and asking together create just one conversation on the
  // service.
  await expect.poll(created).toBe(before + 1)

  await panel.evaluate(() => window.pageChannel!.invoke('open:home', 'no-reload'))
  const desk = await application.page(/#\/?desk/)
  const asked = () => desk.getByRole('group', { name: '提问' }).allTextContents()
  await desk.getByRole('button', { name: '夜里骑车安全吗？' }).first().click()
  await expect.poll(asked).toEqual(['夜里骑车安全吗？'])
  await sendQuestion(desk.getByRole('textbox', { name: '提问题，找答案' }), '带什么灯？')
  // The panel shows the quote ahead of the question, while the desk shows the question alone.
  await expect.poll(() => questions().allTextContents()).toEqual(['避开施工路段。夜里骑车安全吗？', '带什么灯？'])
  // only the desk knows with what else that was asked
  await expect.poll(() => button('重新回答').count()).toBe(0)
  const titleBar = await application.page(/index\.html$/)
  await titleBar.getByRole('button', { name: '返回网页' }).click()
  await ask('那下雨呢？')
  await answered()
  await expect.poll(asked).toEqual(['夜里骑车安全吗？', '带什么灯？', '那下雨呢？'])

  // deleted there, it is gone here, too
  await desk.getByRole('button', { name: /^全部历史/ }).click()
  const entry = desk.getByRole('region', { name: '历史对话' }).getByRole('listitem').filter({ hasText: '夜里骑车' })
  await entry.getByRole('button', { name: /更多操作$/ }).click()
  await desk.getByRole('menuitem', { name: '删除' }).click()
  // A draft typed before the deletion must outlive it, though the questions disappear.
  await input().fill('还有')
  await pressInDialog(desk, /删\s*除/)
  await expect.poll(() => questions().count()).toBe(0)
  expect(await input().inputValue()).toBe('还有')
  await ask('讲一个故事')
  await answered()
  // The deleted conversation is not reused: the next question creates a second one. Those asked in
  // between, on the desk and here, created none.
  await expect.poll(created).toBe(before + 2)
})

test('a new conversation begins with what was typed for it, and the panel empty after it was closed', async () => {
  await input().fill('早先的')
  await button('新建对话').dblclick()
  // Typing starts before the success notice is awaited, so the text may arrive while the
  // conversation is still being made. It must be kept, and the older draft dropped.
  await input().press('End')
  await panel.keyboard.type('新的')
  await panel.getByText('新建成功！').waitFor()
  await expect.poll(() => questions().count()).toBe(0)
  expect(await input().inputValue()).toBe('新的')
  await ask('讲一个故事')
  await button('关闭').click()
  await expect.poll(getPlaces).toContain(`1280 ${address}`)
  const page = await application.page(address)
  // Turns a refused call into false, so that both outcomes can be compared as plain values.
  const toggle = () =>
    page.evaluate(() =>
      window.pageChannel!.invoke('side-panel:toggle').then(
        () => true,
        () => false,
      ),
    )
  expect(await toggle()).toBe(false) // it would take the keyboard from the page
  await page.getByRole('heading').first().click()
  expect(await toggle()).toBe(true)
  await panel.getByText('您好！有什么可以帮您的呢？').waitFor()
})

test('a question that never reached the service is in the ask box when the panel opens again', async () => {
  await control.fail({ path: 'zidezeze-chat/u/chat_message/chat', drop: true })
  await ask('没有网络')
  await button('重新回答').waitFor()
  await button('关闭').click()
  const titleBar = await application.page(/index\.html$/)
  await titleBar.getByRole('button', { name: 'AI助手', pressed: false }).click()
  await expect.poll(() => questions().count()).toBe(0)
  expect(await input().inputValue()).toBe('没有网络')

  // The second fault holds the request for ten seconds before dropping it, so the panel is closed
  // while the question is still under way rather than after it has failed.
  await control.clearFaults()
  await control.fail({ path: 'zidezeze-chat/u/chat_message/chat', drop: true, wait: 10_000 })
  const named = () => control.requests('zidezeze-laptop/u/chat-list/v2/rename-chat-list').then(({ length }) => length)
  const before = await named()
  await ask('还没有连上')
  await expect.poll(named).toBe(before + 1) // with that it has gone
  await button('关闭').click()
  await titleBar.getByRole('button', { name: 'AI助手', pressed: false }).click()
  await expect.poll(() => input().inputValue()).toBe('还没有连上')
})

test('a question that found no conversation comes back', async () => {
  // The one-second wait leaves time to type more before the refusal comes. The returned question
  // is then put ahead of that text, on a line of its own.
  await control.fail({
    path: 'zidezeze-laptop/u/chat-list/v1/create-chat-list',
    code: 500,
    wait: 1000,
    desc: '暂时无法新建对话',
  })
  await ask('还在吗？')
  await input().fill('再说一句')
  await panel.getByText('暂时无法新建对话').waitFor()
  await expect.poll(() => questions().count()).toBe(0)
  await expect.poll(() => input().inputValue()).toBe('还在吗？\n再说一句')

  // The fault still applies, so closing at once falls within its second of waiting, before any
  // refusal.
  await input().fill('还没有发出')
  await input().press('Enter')
  await button('关闭').click()
  const titleBar = await application.page(/index\.html$/)
  await titleBar.getByRole('button', { name: 'AI助手', pressed: false }).click()
  await expect.poll(() => input().inputValue()).toBe('还没有发出')
})

test('a change of the session ends the answer, not the panel', async () => {
  await ask('讲一个故事')
  await lastAnswer().getByText('末班车').first().waitFor()
  await tellPanel('statistics:session-changed', { generation: 99 })
  await answered()
  await lastAnswer().getByText('末班车').first().waitFor()
  await ask('再讲一个故事')
  await answered()
  // This change arrives when no answer is running, so it stops nothing: the notice count below
  // stays at 1, from the first change.
  await tellPanel('statistics:session-changed', { generation: 100 })
  await ask('谢谢')
  await answered()
  await expect.poll(() => questions().count()).toBe(3)
  await expect.poll(() => panel.getByText('已停止回答').count()).toBe(1)
})

test('what one account has typed is not shown to another, even if nothing was asked', async () => {
  await button('关闭').click()
  await expect.poll(() => questions().count()).toBe(0)
  await input().pressSequentially('secret')
  await signIn(application, '13900139000')
  await expect.poll(() => input().inputValue()).toBe('')
  // Emptying the box is not enough, as undo or redo could bring the earlier account's text back.
  for (const keys of ['Control+z', 'Control+Shift+z']) await input().press(keys)
  expect(await input().inputValue()).toBe('')
})
