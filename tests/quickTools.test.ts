/*
 * Drives the launcher window (quickclient) and the screen capture window (screenshot) from start
 * to finish in one borrowed application. Global keys are pressed through the host and window sizes
 * are read there, while clicks and typing go through the Playwright pages. The tests share the
 * application, its fault control and the desk page, and they run in file order: the last test
 * starts signed out because the one before it ends the session. Many texts are polled because the
 * host and the pages answer each other with a delay.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import type { OutsideScripts } from '../shared/service/outsideScripts'
import { type Application, borrowApplication } from './application'
import { signIn } from './signIn'

let application: Application
let control: Application['control']
let desk: Page

// Both pages are awaited here, so no test begins before the desk and the launcher exist. The
// launcher page itself is not kept, since each test that needs it looks it up again.
beforeAll(async () => {
  application = await borrowApplication()
  control = application.control
  await control.setSpeed(5)
  desk = await application.page(/#\/?desk/)
  await application.page('quickclient')
})
afterAll(() => application.close())
// A fault set without a number of times stays until it is cleared. Without this, a test that fails
// halfway would leave the next one with a broken service.
afterEach(() => control.clearFaults())

/**
 * The callback runs in the host's process and can't see variables of this file, so the keys travel
 * as an argument. The result tells whether the press was taken, which the first test polls for.
 */
const press = (keys: string) => application.evaluate(({ standIn }, text) => standIn.pressShortcut(text), keys)
/** Size of the visible window that shows the route, as "550×160"; empty when it is hidden. */
const sizeOf = (route: string) =>
  application.evaluate(({ BrowserWindow }, text) => {
    // A window that doesn't exist and one that is hidden both give the empty string, so polling
    // for '' also holds after a window has been closed.
    const window = BrowserWindow.getAllWindows().find((one) => one.webContents.getURL().includes(text))
    return window?.isVisible() ? window.getSize().join('×') : ''
  }, route)
/**
 * Drags from (400, 200) to (900, 500), which marks a region of 500 by 300. The crop and the texts
 * expected further down use these same numbers, so they must change together. The canvas is
 * awaited first because a drag before it exists would mark nothing.
 */
async function selectRegion(capture: Page): Promise<void> {
  await capture.locator('canvas').first().waitFor()
  await capture.mouse.move(400, 200)
  await capture.mouse.down()
  await capture.mouse.move(900, 500, { steps: 4 })
  await capture.mouse.up()
}
/**
 * Takes the focus from whichever window of the application has it, and does nothing when none has.
 */
const clickElsewhere = () => application.evaluate(({ BrowserWindow }) => BrowserWindow.getFocusedWindow()?.blur())

test('a question in between is answered in the launcher, and its conversation is on the desk afterwards', async () => {
  const launcher = await application.page('quickclient')
  const input = launcher.getByRole('textbox')
  const button = (name: string) => launcher.getByRole('button', { name, exact: true })
  const questions = () => launcher.getByRole('group', { name: '提问' }).allTextContents()

  // the host registers its keys a moment after the start
  await expect.poll(() => press('Alt+V')).toBe(true)
  // Without a conversation the launcher is 160 high and hides as soon as it loses the focus.
  // Further down it has grown to 600 and stays open in the same situation.
  await expect.poll(() => sizeOf('quickclient')).toBe('550×160')
  await clickElsewhere()
  await expect.poll(() => sizeOf('quickclient')).toBe('')

  await press('Alt+V')
  // nobody clicks into the box first
  await launcher.keyboard.type('讲一个故事')
  // right after a sign-in the host may not know the session yet, and the question stays in the box
  const isAnswered = async (): Promise<boolean> => {
    // Enter is pressed only while the box still holds text. Once the question has been taken the
    // box is empty, so further rounds of the poll only look for the answer and don't ask twice.
    if (await input.inputValue()) await launcher.keyboard.press('Enter')
    return launcher.getByText('末班车').first().isVisible()
  }
  await expect.poll(isAnswered).toBe(true)
  await expect.poll(() => sizeOf('quickclient')).toBe('550×600')
  await expect.poll(() => input.inputValue()).toBe('')
  await clickElsewhere()
  // The send button is back when the answer has ended. Waiting for it also gives a wrongly hiding
  // launcher the time to do so before its size is checked.
  await button('发送').waitFor()
  await expect.poll(() => sizeOf('quickclient')).toBe('550×600')

  await control.setSpeed(1) // there is time to stop it
  await button('重新回答').click()
  // Answering again replaces the old answer under the same question. A second entry in the list
  // would mean the question had been sent as a new one.
  await expect.poll(questions).toEqual(['讲一个故事'])
  await launcher.getByText('末班车').first().waitFor()
  await button('停止生成').click()
  await control.setSpeed(5)
  await button('发送').waitFor()
  await launcher.keyboard.press('Escape')
  await expect.poll(() => sizeOf('quickclient')).toBe('')

  // The history on the desk names the conversation after its question, though it was asked in the
  // other window.
  await desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name: '讲一个故事' }).first().click()
  await desk.getByRole('group', { name: '回答' }).getByText('末班车').first().waitFor()
})

test('a question that cannot go stays with the user, and so does the answer before it', async () => {
  const launcher = await application.page('quickclient')
  const input = launcher.getByRole('textbox')
  const button = (name: string) => launcher.getByRole('button', { name, exact: true })
  const questions = () => launcher.getByRole('group', { name: '提问' }).allTextContents()
  const ask = async (question: string): Promise<void> => {
    await input.fill(question)
    await input.press('Enter')
  }
  await press('Alt+V')
  // The connection is dropped for each chat request until the faults are cleared, so all attempts
  // up to there end with the network message.
  await control.fail({ path: 'zidezeze-chat/u/chat_message/chat', drop: true })
  await ask('没有网络')
  await launcher.getByText('网络连接异常').first().waitFor()
  // one that can't go either leaves it where it is
  await control.fail({ path: 'zidezeze-laptop/u/chat-list/v1/create-chat-list', code: 5000, times: 1 })
  // Here the conversation can't even be created, and only once. The question therefore returns to
  // the box, and the list still shows the earlier one.
  await ask('还是没有')
  await expect.poll(() => input.inputValue()).toBe('还是没有')
  await expect.poll(questions).toEqual(['没有网络'])
  // The single fault is used up, so the same text goes now. It takes the place of the earlier
  // question, which never got an answer and comes back into the box instead of being lost.
  await input.press('Enter')
  await expect.poll(questions).toEqual(['还是没有'])
  await expect.poll(() => input.inputValue()).toBe('没有网络')
  await launcher.getByText('网络连接异常').first().waitFor()
  // The box is emptied first, because a returning question is joined with text that stands there.
  // Only so can the new conversation leave exactly the unanswered question in it.
  await input.fill('')
  await button('重新回答').click()
  await launcher.getByText('网络连接异常').first().waitFor()
  await button('新建对话').click()
  await expect.poll(() => input.inputValue()).toBe('还是没有')
  await control.clearFaults()
  await input.fill('没有网络')
  await input.press('Enter')
  // This button comes with a finished answer, so the list read next is a settled one. It serves as
  // the reference for the failures that follow.
  await button('朗读').waitFor()
  const before = await questions()
  expect(before).toEqual(['没有网络'])

  // Marks the desk as still answering, by a value both pages share. The launcher must then refuse
  // the question and leave it in the box.
  await application.evaluate(({ webContents }) => {
    const page = webContents.getAllWebContents().find((one) => one.getURL().includes('#/desk'))
    return page?.executeJavaScript(`pageChannel.setStoreValue('is-answer-complete', false)`)
  })
  await ask('桌面还在回答')
  await launcher.getByText('回答生成中，请稍后再试').waitFor()
  await expect.poll(() => input.inputValue()).toBe('桌面还在回答')
  await desk.evaluate(() => window.pageChannel!.setStoreValue!('is-answer-complete', true))

  // The failure comes after a second, which leaves time to type something else meanwhile. The
  // failed question is then put before the new text on a line of its own, and neither overwrites
  // the other.
  await control.fail({ path: 'zidezeze-laptop/u/chat-list/v1/create-chat-list', code: 5000, times: 1, wait: 1000 })
  await ask('没有对话')
  await expect.poll(() => input.inputValue()).toBe('')
  await input.fill('再说一句')
  await launcher.getByText('创建对话失败，请重试').waitFor()
  await expect.poll(() => input.inputValue()).toBe('没有对话\n再说一句')
  await expect.poll(questions).toEqual(before)

  // the judge of the device doesn't answer; Enter again takes the question back instead of asking another one
  await launcher.evaluate(() => {
    const page: OutsideScripts = window as Window & OutsideScripts
    const judge = page.initGeeGuard
    // The replacement puts the original back on its first call and reports nothing, so exactly one
    // question hangs and later ones are judged as usual.
    page.initGeeGuard = () => void (page.initGeeGuard = judge)
  })
  await ask('等不到')
  await expect.poll(questions).toEqual(['等不到'])
  await button('停止生成').click()
  await expect.poll(questions).toEqual(before)
  await expect.poll(() => input.inputValue()).toBe('等不到')

  // an address is no question: it opens, and leaves the box
  await input.fill(`${application.service}/downloads/`)
  await input.press('Enter')
  await application.page(/\/downloads\/$/)
  await expect.poll(() => input.inputValue()).toBe('')
  await expect.poll(() => sizeOf('quickclient')).toBe('')
  // The address opened a tab of its own. The first tab is brought forward again because the
  // following tests work on the desk.
  const [tab] = await desk.evaluate(() => window.tabAPI!.getTabs())
  await desk.evaluate((id) => window.tabAPI!.activateTab(id), tab!.id)
})

test('a region is saved pixel for pixel, read, and asked about on the desk', async () => {
  await press('Alt+X')
  const capture = await application.page('screenshot')
  const button = (name: string) => capture.getByRole('button', { name, exact: true })
  const select = () => selectRegion(capture)
  await select()
  await expect.poll(() => sizeOf('screenshot')).toBe('1920×1080')
  // it would open behind the picture, and take what is typed
  await press('Alt+V')
  expect(await sizeOf('quickclient')).toBe('')
  // once more: the open capture must not be in the new picture
  await press('Alt+X')
  // The buttons of the first capture must be gone before the next drag, or the drag could land on
  // the old picture.
  await button('标记').waitFor({ state: 'detached' })
  await select()
  const file = join(application.dataFolder, 'region.png')
  // The path has to be ready before the click on save, since that click is what asks for it.
  await application.evaluate(({ standIn }, filePath) => {
    standIn.preparedAnswers.push({ canceled: false, filePath })
  }, file)
  await button('标记').click()
  await button('保存').click()
  await expect.poll(() => sizeOf('screenshot')).toBe('')
  // Taken after the capture has gone, so it shows the plain screen. The thumbnail is as large as
  // the display, which lets the crop use screen coordinates: 500 by 300 from (400, 200), as in
  // selectRegion. Base64 is used because the result has to cross between processes.
  const expected = await application.evaluate(async ({ desktopCapturer, screen }) => {
    const thumbnailSize = screen.getPrimaryDisplay().size
    const [source] = await desktopCapturer.getSources({ types: ['screen'], thumbnailSize })
    return source!.thumbnail.crop({ x: 400, y: 200, width: 500, height: 300 }).toBitmap().toString('base64')
  })
  // the screen is free before the file is complete
  await expect.poll(() => existsSync(file) && readFileSync(file).includes('IEND')).toBe(true)
  // The saved PNG is decoded again, so pixels are compared and differences in compression don't
  // matter.
  const saved = await application.evaluate(
    ({ nativeImage }, png) => nativeImage.createFromBuffer(Buffer.from(png, 'base64')).toBitmap().toString('base64'),
    readFileSync(file).toString('base64'),
  )
  // Compared outside of expect to keep a failure readable: 500 × 300 pixels of 4 bytes make
  // 600,000 bytes, or 800,000 characters of base64.
  expect(saved === expected).toBe(true)

  await press('Alt+X')
  await select()
  await button('提取').click()
  // The reply names the size of the picture it was given, which shows that the region was sent and
  // not the whole screen.
  await capture.getByText('这里是一张 500 × 300 的图片。').waitFor()
  await expect.poll(() => sizeOf('screenshot')).toBe('500×350')
  await button('继续提问').click()
  await expect.poll(() => sizeOf('screenshot')).toBe('')
  const input = desk.getByRole('textbox', { name: '提问题，找答案' })
  await expect.poll(() => input.inputValue()).toContain('500 × 300')

  // The text carried over from the last step would otherwise become part of the next question.
  await input.fill('')
  await press('Alt+X')
  await select()
  await button('问问Ondrel').click()
  // The picture must be attached before the question is sent, or the question would go without it.
  await desk
    .getByText(/屏幕截图\d+/)
    .first()
    .waitFor()
  await input.fill('这是什么？')
  await desk.getByRole('button', { name: '发送', exact: true }).click()
  await desk.getByRole('group', { name: '回答' }).last().locator('.markdown-body').waitFor()
})

test('a capture that can’t be saved comes back with its marks', async () => {
  await press('Alt+X')
  const capture = await application.page('screenshot')
  const button = (name: string) => capture.getByRole('button', { name, exact: true })
  await selectRegion(capture)
  await button('标记').click()
  // The mark lies within the region: 500 to 700 across and 300 to 400 down.
  await capture.mouse.move(500, 300)
  await capture.mouse.down()
  await capture.mouse.move(700, 400, { steps: 4 })
  await capture.mouse.up()
  // Searches everything the host has been asked to do as one JSON text, so it doesn't matter which
  // call carried the message.
  const told = () => application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls))
  const save = async (folder: string): Promise<void> => {
    const filePath = join(application.dataFolder, folder, 'marked.png')
    await application.evaluate(({ standIn }, answer) => void standIn.preparedAnswers.push(answer), {
      canceled: false,
      filePath,
    })
    await button('保存').click()
  }
  // This folder doesn't exist below the data folder, so writing fails. The later '.' is the data
  // folder itself, where it succeeds.
  await save('not/there')
  await expect.poll(told).toContain('没能保存截图')
  await expect.poll(() => sizeOf('screenshot')).toBe('1920×1080')
  // Undo can be used only if the mark has survived the failed attempt.
  expect(await button('撤销').isEnabled()).toBe(true)
  await save('.')
  await expect.poll(() => sizeOf('screenshot')).toBe('')
  await button('撤销').waitFor({ state: 'detached' })
})

test('an address typed into the launcher brings the main window forward with its page', async () => {
  // The first window of the list is taken as the main one, here and when it is minimized.
  const isMinimized = () => application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]!.isMinimized())
  await application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]!.minimize())
  await expect.poll(isMinimized).toBe(true)
  await press('Alt+V')
  const launcher = await application.page('quickclient')
  await launcher.getByRole('textbox').fill(`${application.service}/documents/privacy`)
  await launcher.keyboard.press('Enter')
  await application.page('/documents/privacy')
  await expect.poll(isMinimized).toBe(false)
  await expect.poll(() => sizeOf('quickclient')).toBe('')
  // The page opened by this test is closed again, so the next one finds the tabs as before.
  await (await application.page(/index\.html(#\/)?$/)).getByRole('button', { name: '关闭页面' }).click()
})

// Three ends are tried in turn: the user leaves by key, the page of the capture crashes, and the
// session ends. In the last two the page can't hide its window itself, so the host has to.
test('whatever happens, the screen comes back', async () => {
  const isFrozen = async (): Promise<boolean> => (await sizeOf('screenshot')) !== ''
  const freeze = async (): Promise<void> => {
    await press('Alt+X')
    await expect.poll(isFrozen).toBe(true)
  }
  await freeze()
  const capture = await application.page('screenshot')
  await capture.keyboard.press('Escape')
  await expect.poll(isFrozen).toBe(false)

  await freeze()
  await application.evaluate(({ webContents }) => {
    webContents
      .getAllWebContents()
      .find((page) => page.getURL().includes('screenshot'))
      ?.forcefullyCrashRenderer()
  })
  await expect.poll(isFrozen).toBe(false)

  // the next one has a new page
  await freeze()
  // the page is replaced before it gets its answer
  await desk.evaluate(() => void window.pageChannel!.invoke('session:sign-out'))
  await expect.poll(isFrozen).toBe(false)
})

test('who is signed out is told why a region is not read, and nothing of that stays for the next user', async () => {
  const read = async (): Promise<Page> => {
    await press('Alt+X')
    const capture = await application.page('screenshot')
    await selectRegion(capture)
    await capture.getByRole('button', { name: '提取', exact: true }).click()
    return capture
  }
  // The session was ended by the test before. The capture closes here by itself, while asking on
  // the desk below leaves it open.
  await read()
  await expect
    .poll(() => application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls)))
    .toContain('还没有登录')
  await expect.poll(() => sizeOf('screenshot')).toBe('')
  // it can still be saved, and waits for nobody on the desk
  await press('Alt+X')
  const kept = await application.page('screenshot')
  await selectRegion(kept)
  await kept.getByRole('button', { name: '问问Ondrel', exact: true }).click()
  await expect
    .poll(() => application.evaluate(({ standIn }) => JSON.stringify(standIn.recordedCalls)))
    .toContain('登录后就能使用“问问Ondrel”')
  await expect.poll(() => sizeOf('screenshot')).toBe('1920×1080')
  await kept.keyboard.press('Escape')
  await expect.poll(() => sizeOf('screenshot')).toBe('')

  await signIn(application)
  // The fault covers all paths, so it is set after signing in and cleared before the next user
  // signs in.
  await control.fail({ path: '*', code: 80000, desc: '尚未登录，请重新登录' })
  const capture = await read()
  await capture.getByText('登录已失效').waitFor()
  await control.clearFaults()
  await signIn(application, '13900139000')
  // The same page is watched across the change of user: the message must vanish without a new
  // capture being started.
  await capture.getByText('登录已失效').waitFor({ state: 'detached' })
  await capture.keyboard.press('Escape')
  await expect.poll(() => sizeOf('screenshot')).toBe('')
})
