/*
 * Plays films in the desk of a running application and checks what the user sees against the
 * requests that `control` has recorded. The tests build on each other in order: the first makes
 * the conversation whose film the next four tests play, and later ones count on the films already
 * there. `control` also sets the speed and plants faults, so a test can catch a film or an answer
 * halfway. The last tests turn to a linked film and to picture books.
 */
import { once } from 'node:events'
import type { Locator, Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import WebSocket from 'ws'
import { takeCensus } from '../rtc/journeys/census'
import { type Application, borrowApplication } from './application'
import { pressInDialog } from './pressInDialog'
import { sendQuestion } from './sendQuestion'

/**
 * Request paths, used both to look up what was sent and to choose which request a planted fault
 * meets.
 */
const START = 'zidezeze-chat/u/vms/start'
const GOING = 'zidezeze-chat/u/vms/going'
const MAKING = 'zidezeze-chat/u/chat_message/bot-debug'
const POSTED = 'zidezeze-chat/u/vms/toBot'
const KEPT = 'zidezeze-chat/u/vms/nextSave'

/**
 * The helpers below read `application` and `page` when they are called, because the first test
 * restarts the application and assigns both anew.
 */
let application: Application
let control: Application['control']
/** The desk, or the tab of an agent. */
let page: Page

beforeAll(async () => {
  application = await borrowApplication()
  control = application.control
  page = await application.page(/#\/?desk/)
  await page.getByRole('radio', { name: '对话' }).click()
})
afterAll(() => application.close())
// A fault that a failing test left unused would otherwise strike in the next one.
afterEach(() => control.clearFaults())

/**
 * With a string the whole name has to match. Playwright ignores `exact` for a RegExp, so the
 * patterns used here bring their own anchors.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const input = () => page.getByRole('textbox', { name: '提问题，找答案' })
const dialog = () => page.getByRole('dialog')
/**
 * Playwright refuses to act on a locator that matches several elements, so a bare `films()` works
 * while the conversation has one such button; later ones are picked with `nth`.
 */
const films = () => button('播放视频')
const person = () => page.locator('#virtualman-live video')
/**
 * Gives undefined when nothing was sent to the path, which makes `toMatchObject` fail. Each field
 * holds a list of values, hence `['1001']` in the expectations.
 */
const lastFields = async (path: string) => (await control.requests(path)).at(-1)?.fields

async function ask(question: string): Promise<void> {
  await sendQuestion(input(), question)
  // 发送 is back when the answer has ended. A test that needs the answer still running calls
  // `sendQuestion` itself.
  await button('发送').waitFor()
}

/** New pictures come, and the sound's element plays. */
async function seesAndHears(): Promise<void> {
  // An element can be there without playing anything; a `currentTime` above 0 shows that its film
  // has moved on.
  await expect.poll(() => person().evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  const isHeard = () => page.locator('#virtualman-live audio').evaluate((audio: HTMLAudioElement) => !audio.paused)
  await expect.poll(isHeard).toBe(true)
}

/** They speak slowly, so that they are still there on a busy machine. */
async function watch(film: Locator): Promise<void> {
  // The low speed has to be in force before the film starts. It is put back afterwards because it
  // would also slow whatever the caller does next.
  await control.setSpeed(0.1)
  await film.press('Enter')
  await seesAndHears()
  await control.setSpeed(1)
}

/** From the agent center, which stays in its tab. The desk behind it shows its former conversation until the agent is there. */
async function openAgent(name: RegExp, category: string): Promise<void> {
  const center = await application.page(/#\/?botcenter/)
  await center.getByRole('radio', { name: category }).click()
  await center.getByRole('button', { name }).first().click()
  // The input proves nothing by itself, as the former conversation may have one too, and a
  // question typed there would go to the wrong place. So the agent's picture is awaited first.
  await page.getByRole('img', { name }).waitFor()
  await input().waitFor()
}

test('the person of a film speaks and leaves; the next time, also after a restart, they do the same again', async () => {
  await ask('拍一段')
  await page.getByRole('list', { name: '可以接着问' }).waitFor()
  // How far the conversation reaches below the visible part: with a `scrollHeight` of 1000, a
  // `scrollTop` of 400 and a `clientHeight` of 600 it is 0. It is rounded because `scrollTop` can
  // be a fraction.
  const belowScreen = () =>
    page
      .locator('[data-conversation-scroll]')
      .evaluate(({ scrollHeight, scrollTop, clientHeight }) => Math.round(scrollHeight - scrollTop - clientHeight))
  await expect.poll(belowScreen).toBe(0)
  await films().press('Enter')
  await person().waitFor()
  // Nothing is pressed here: the dialog has to go by itself when the person has finished.
  await dialog().waitFor({ state: 'hidden' })
  expect(await lastFields(START)).toMatchObject({ scene: ['在窗边的书桌前'], ava: [expect.stringContaining('小雨')] })
  // The first play saves once. The count is still 1 at the end of the test, so neither replay
  // saves again.
  expect(await control.requests(KEPT)).toHaveLength(1)

  await watch(films())
  await page.keyboard.press('Escape')
  await dialog().waitFor({ state: 'hidden' })
  // A replay sends something else than the first play: `ava` was a text with 小雨 and is now '1001',
  // and `editMode` is set.
  expect(await lastFields(START)).toMatchObject({ editMode: [true], ava: ['1001'] })

  // What a replay needs has to outlast the process. The old page ended with it, so the desk is
  // fetched anew and the conversation is opened by its question.
  application = await application.restart()
  page = await application.page(/#\/?desk/)
  await button('拍一段').click()
  await watch(films())
  await pressInDialog(page, '关闭')
  expect(await lastFields(START)).toMatchObject({ editMode: [true], ava: ['1001'] })
  expect(await control.requests(KEPT)).toHaveLength(1)
})

test('a film closed at any moment leaves no room, timer, sound or request behind', async () => {
  await page.evaluate(takeCensus)
  const running = () =>
    page.evaluate(() => {
      // The order matters, since the moments below pick by index: 1 is WebSocket, 2 is
      // RTCPeerConnection. A kind that the census doesn't list counts as 0, so that two results
      // can be compared.
      const { setInterval = 0, WebSocket = 0, RTCPeerConnection = 0, AudioContext = 0 } = census()
      const sounds = [...document.querySelectorAll('audio, video')].filter((one) => !(one as HTMLMediaElement).paused)
      return [setInterval, WebSocket, RTCPeerConnection, AudioContext, sounds.length]
    })
  // The desk may have timers or sockets of its own, so the measure is this state and not zero.
  const before = await running()
  const starts = await control.requests(START)
  // Each moment is a later stage of opening: request sent, socket made, peer connection made,
  // picture and sound there. `starts` was read just once, which suffices because the first round
  // alone uses it.
  const moments: (() => Promise<unknown>)[] = [
    () => expect.poll(async () => (await control.requests(START)).length).toBeGreaterThan(starts.length),
    () => expect.poll(async () => (await running())[1]).toBeGreaterThan(before[1]!),
    () => expect.poll(async () => (await running())[2]).toBeGreaterThan(before[2]!),
    seesAndHears,
  ]
  await control.setSpeed(0.1)
  // The answer to the first start is held back, so that the dialog closes while the request is
  // still open. The other three rounds meet no delay.
  await control.fail({ path: START, wait: 500, times: 1 })
  for (const moment of moments) {
    await films().press('Enter')
    await moment()
    await pressInDialog(page, '关闭')
    await dialog().waitFor({ state: 'hidden' })
    // Things may be released a little after the dialog has gone, hence the poll. The next round
    // starts from the same numbers again.
    await expect.poll(running).toEqual(before)
  }
})

test('a film closes when its room throws the user out', async () => {
  // Listens before the key is pressed, because Playwright doesn't repeat an event that has passed.
  const opening = page.waitForEvent('websocket')
  await control.setSpeed(0.1)
  await films().press('Enter')
  const socket = await opening
  const { payload } = await socket.waitForEvent('framesent', (frame) => frame.payload.includes('"login"'))
  await seesAndHears()
  // The same login from a second socket is the same user arriving elsewhere. Nothing is pressed in
  // the page, so the film has to close because of what the room does then.
  const elsewhere = new WebSocket(socket.url())
  await once(elsewhere, 'open')
  elsewhere.send(payload)
  await dialog().waitFor({ state: 'hidden' })
  elsewhere.close()
})

test('nobody speaks on in a window that was closed', async () => {
  await watch(films())
  // The window outlives its closing, or the page could not be asked about its dialog afterwards.
  // So a film in it could go on speaking unless the closing ends it.
  await application.evaluate(({ BaseWindow }) => {
    const [window] = BaseWindow.getAllWindows()
    window!.close()
    window!.restore()
  })
  await dialog().waitFor({ state: 'hidden' })
})

test('a film that can not be played says so', async () => {
  await control.fail({ path: GOING, code: 500, desc: '人太多了', times: 1 })
  await films().press('Enter')
  await page.getByText('人太多了').waitFor()
  await dialog().waitFor({ state: 'hidden' })

  // what comes back is only for the next time
  await control.fail({ path: GOING, code: 0, data: '', times: 1 })
  await films().press('Enter')
  await seesAndHears()
  await pressInDialog(page, '关闭')

  // The code reports success, but the payload is empty and leaves nothing to connect to. Unlike
  // the refusal above, this keeps the dialog open, with a message and a way to try again.
  const nowhere = JSON.stringify({ header: { session: 's' }, payload: {} })
  await control.fail({ path: START, code: 0, data: nowhere, times: 1 })
  await films().press('Enter')
  await dialog().getByText('视频没能打开').waitFor()
  await pressInDialog(page, /^重\s?试$/)
  await seesAndHears()
  await pressInDialog(page, '关闭')
})

test('a wish becomes a film, which is changed and plays', async () => {
  await page.getByRole('radio', { name: '对话' }).click()
  await button('更多智能体').click()
  await openAgent(/^祝福视频/, '生活')
  await ask('给爷爷写一段新年祝福')
  await button('生成视频').press('Enter')
  await pressInDialog(page, '开始生成')
  await expect.poll(async () => (await control.requests(MAKING)).length).toBe(1)
  await pressInDialog(page, '关闭') // whoever closes it wants no film

  await button('生成视频').press('Enter')
  // `dispatchEvent` returns false when a listener has prevented the event, so the negation is true
  // when leaving the page would be held up. That is expected once the text has been changed, not
  // before.
  const isHeld = () => page.evaluate(() => !window.dispatchEvent(new Event('beforeunload', { cancelable: true })))
  expect(await isHeld()).toBe(false)
  await dialog().getByRole('textbox').fill('要求验证。祝您身体健康。')
  expect(await isHeld()).toBe(true)
  // With changed text a click outside must not close the dialog; the next press still needs it.
  await page.mouse.click(5, 300) // beside the dialog
  await pressInDialog(page, '开始生成')
  // Escape gives up this attempt but leaves the dialog usable; End takes the slider to its
  // greatest value, and the film is made.
  await page.getByRole('slider').press('Escape')
  await pressInDialog(page, '开始生成')
  await page.getByRole('slider').press('End')
  await films().waitFor()
  // Generation was begun three times and given up twice, with 关闭 and with Escape. Just the one
  // that was completed may be posted.
  expect(await control.requests(POSTED)).toHaveLength(1)

  await control.fail({ path: 'zidezeze-chat/u/vms/config-list', status: 500, times: 1 })
  await button('变更形象').press('Enter')
  await dialog().getByText('没能加载').waitFor()
  // `isDisabled` is read once, without a poll, so the wait for the message has to come first.
  expect(await dialog().getByRole('button', { name: '生成视频' }).isDisabled()).toBe(true)
  await pressInDialog(page, /^重\s?试$/)
  await dialog().getByRole('button', { name: '老林' }).click()
  await dialog().getByText('背景', { exact: true }).click()
  await dialog().getByRole('button', { name: '祝您身体健康' }).click()
  await dialog().getByRole('button', { name: '背景 3' }).click()
  await pressInDialog(page, '生成视频')
  // The unchanged film stays in the conversation, so the new one has index 1.
  await watch(films().nth(1))
  expect(await lastFields(START)).toMatchObject({ ava: ['1005'] })
  await pressInDialog(page, '关闭')
})

test('a film that is made while an answer comes follows that answer', async () => {
  // Slow enough that the answer is still coming when the film is ordered; the speed of 1 below
  // then lets it end.
  await control.setSpeed(0.01)
  await sendQuestion(input(), '给奶奶也写一段')
  await button(/^停止/).waitFor()
  await button('变更形象').first().press('Enter')
  await pressInDialog(page, '生成视频')
  await control.setSpeed(1)
  // Two films are left from the test before, so index 2 is the new one.
  await films().nth(2).waitFor()
  await button('发送').waitFor()
  const said = await page.getByRole('group', { name: /^(提问|回答)$/ }).allTextContents()
  // Of eight groups this takes those at 4 to 7 and names the first three: question, answer, and
  // the message about the film. Had the film cut in, 新视频 would stand where the answer is expected.
  const [question, answer, aboutFilm] = said.slice(-4)
  expect([question, aboutFilm]).toEqual([expect.stringContaining('给奶奶'), expect.stringContaining('新视频')])
  expect(answer).toContain('生日快乐')
  await button('返回').click()
})

test('a linked film plays whole in its frame, also as the first one of its page', async () => {
  await openAgent(/^风景短片/, '绘画')
  await ask('海边')
  await page.locator('[data-answertype="hidream_video"]').click()
  const film = dialog().locator('video')
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  await dialog().getByText('视频加载中').waitFor({ state: 'hidden' })
  // `offsetWidth` includes the video's border and `clientWidth` leaves out the frame's, so equal
  // numbers mean that the video fills the inside of its frame.
  const fits = (video: HTMLElement) => video.offsetWidth === video.parentElement!.clientWidth
  expect(await film.evaluate(fits)).toBe(true)
  await pressInDialog(page, '关闭')
  await button('返回').click()
})

test('chosen pages become a book that can be leafed through, renamed, shared and deleted', async () => {
  await openAgent(/^绘本/, '绘画')
  await button('小船').click()
  await control.fail({ path: 'zidezeze-chat/u/bot/story/save-roles', wait: 1000, times: 1 })
  await button('开始共创').click()
  for (const [index, question] of ['从前', '然后呢', '后来呢'].entries()) {
    await ask(question) // the first one waits until the role is saved
    await expect.poll(() => button('创建绘本').count()).toBe(index + 1) // while a page is drawn, none can be asked for
  }
  await button('创建绘本').last().press('Enter')
  await page.getByText('请选择您想生成绘本的图文').waitFor()
  await button('生成绘本').press('Enter')
  await dialog().getByText('1/3').waitFor()
  // One press leads from 1/3 straight to 3/3.
  await pressInDialog(page, '下一页')
  await dialog().getByText('3/3').waitFor()
  await pressInDialog(page, '收藏绘本')
  await dialog().getByRole('heading', { name: '绘本夹', exact: true }).waitFor()

  await pressInDialog(page, '重命名新增绘本故事一')
  await dialog().getByRole('textbox').fill('小船的旅行')
  await dialog().getByRole('textbox').press('Enter')
  await pressInDialog(page, '分享小船的旅行')
  await page.getByText('分享链接已复制！').waitFor()
  // One rename makes one request, although Enter and the loss of focus could each save, and
  // sharing adds none.
  expect(await control.requests('zidezeze-chat/u/bot/story/update-book')).toHaveLength(1)
  await pressInDialog(page, '打开小船的旅行')
  await dialog().getByText('2/3').waitFor()
  await pressInDialog(page, '<返回绘本夹')
  await pressInDialog(page, '删除小船的旅行')
  await button(/^确\s?定$/).click()
  await dialog().getByText('还没有绘本').waitFor()
  await pressInDialog(page, '关闭')

  // a book that is saved late doesn't end the choice of pages for the next one
  await page.getByText('收藏成功！').waitFor({ state: 'hidden' })
  const choose = () => button('创建绘本').last().press('Enter')
  await choose()
  await button('生成绘本').press('Enter')
  // The save is held back so that the dialog is closed, the choice cancelled and a new one begun
  // before it is answered.
  await control.fail({ path: 'zidezeze-chat/u/bot/story/save-book', wait: 1000, times: 1 })
  await pressInDialog(page, '收藏绘本')
  await pressInDialog(page, '关闭')
  await button(/^取\s?消$/).press('Enter')
  await choose()
  // The notice of the first book was waited away above, so this one belongs to the late save. The
  // ticks are counted after it, when the save could have cleared them.
  await page.getByText('收藏成功！').waitFor()
  expect(await page.getByRole('checkbox', { name: '选择绘本页', checked: true }).count()).toBe(3)
})
