/*
 * Starts applications of its own and checks what they do around their pages: windows, tray, a
 * second start, stored preferences, the log and the end. A function given to `evaluate` of the
 * application runs in its main process, where `standIn` holds the recorded trays and calls, while
 * `ask` takes a page's way through its channel. The tests in the group share one application and
 * build on its state. The others launch theirs and close it with `onTestFinished`, which also runs
 * after a failure.
 */
import { execFile } from 'node:child_process'
import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { Page } from 'playwright'
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest'
import '../shared/bridgeObjects'
import { type Application, dist, launchApplication } from './application'
import { readLog } from './readLog'
import { realShell } from './realShell'
import { signIn } from './signIn'

/**
 * `exitCode` is null while the process runs and stays null if a signal ends it, so this is true
 * just for a process that has exited by itself.
 */
const hasEnded = (running: Application): boolean => running.process().exitCode !== null

/** The request's answer, or why it was refused. */
const ask = (page: Page, name: string, ...values: unknown[]) =>
  page.evaluate(
    (question) => window.pageChannel!.invoke(question.name, ...question.values).catch((error: Error) => error.message),
    { name, values },
  )

describe('with a damaged store and without a folder for logs', () => {
  let application: Application
  beforeAll(async () => {
    const dataFolder = mkdtempSync(join(tmpdir(), 'application-'))
    // The text breaks off inside a string, so it can't be parsed as JSON.
    writeFileSync(join(dataFolder, 'rirodo_dez.json'), '{ "ssoSessionId": "a')
    // A file already has the name, so no folder can be made there.
    writeFileSync(join(dataFolder, 'logs'), 'a file where the folder should be')
    application = await launchApplication({ dataFolder, attach: false })
  })
  afterAll(() => application.close())
  const isShown = () => application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]?.isVisible())
  const closeWindow = () => application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]?.close())

  test('the window shows and the damaged file is kept', async () => {
    await expect.poll(isShown).toBe(true)
    const files = readdirSync(application.dataFolder)
    // The damaged file is kept under a longer name with the same beginning, and just once.
    expect(files.filter((name) => name.startsWith('rirodo_dez.json.damaged'))).toHaveLength(1)
  })

  test('the closed window comes back from the tray', async () => {
    await expect.poll(() => application.evaluate(({ standIn }) => standIn.trays.length)).toBe(1)
    await closeWindow()
    // Closing hides the window and doesn't destroy it: without a window `isShown` would give
    // undefined, and the test would fail.
    expect(await isShown()).toBe(false)
    await application.evaluate(({ standIn }) => standIn.trays[0]!.emit('click'))
    expect(await isShown()).toBe(true)
  })

  test('a second start brings the window forward and opens its first address', async () => {
    await closeWindow()
    const [program, ...words] = realShell
      ? [realShell]
      : [process.execPath, '--require', join(dist, 'desktop/hook.cjs')]
    const addresses = ['user-agreement', 'privacy'].map((name) => `${application.service}/documents/${name}`)
    // The same data folder makes this a second start of the running application. 'a-file' is no
    // address and has to be passed over.
    const switches = [`--user-data-dir=${application.dataFolder}`, 'a-file', ...addresses]
    // Resolves when the second process has ended with code 0, so that process must not stay beside
    // the first.
    await promisify(execFile)(program, [...words, join(dist, 'main/index.cjs'), ...switches])
    await expect.poll(isShown).toBe(true)
    const getOpened = () =>
      application.evaluate(({ webContents }) =>
        webContents.getAllWebContents().flatMap((page) => /documents.*/.exec(page.getURL()) ?? []),
      )
    await expect.poll(getOpened).toEqual(['documents/user-agreement'])
  })
})

test('without a place for its data the application says so, and the user stays signed in', async () => {
  // `/dev/null` is not a folder, so nothing can be created below it.
  const running = await launchApplication({ args: ['--user-data-dir=/dev/null/data'] })
  onTestFinished(() => running.close())
  await signIn(running)
  const getBoxes = () =>
    running.evaluate(({ standIn }) =>
      standIn.recordedCalls.flatMap(({ name, values }) =>
        name === 'dialog.message' ? [(values[0] as { message: string }).message] : [],
      ),
    )
  await expect.poll(getBoxes).toEqual(['数据无法保存'])
  const desk = await running.page(/#\/?desk/)
  // Nothing could be written to the folder, so the value has to come from what the running
  // application holds.
  expect(await desk.evaluate(() => window.pageChannel!.getStoreValue('account_id'))).toBeTruthy()
})

test('preferences and appearance reach every open page and last', async () => {
  const first = await launchApplication()
  onTestFinished(() => first.close())
  const titleBar = await first.page(/index\.html$/)
  const panel = await first.page('#/ai-chat-manager')
  await titleBar.waitForLoadState()
  await panel.waitForLoadState()
  // The listeners have to be there before the panel changes anything, as a message sent earlier
  // isn't repeated. `heard` is hung on the window so that a later `evaluate` can read it.
  await titleBar.evaluate(() => {
    const heard: unknown[] = []
    Object.assign(window, { heard })
    for (const name of ['preferences:changed', 'appearance:changed']) {
      window.pageChannel!.receive(name, (_event, value) => heard.push(value))
    }
  })
  await ask(panel, 'preferences:set', 'fontSizeLevel', 5)
  await ask(panel, 'appearance:set', 'dark')
  const heard = () => titleBar.evaluate(() => (window as unknown as { heard: unknown[] }).heard)
  await expect.poll(heard).toContainEqual(expect.objectContaining({ fontSizeLevel: 5 }))
  await expect.poll(heard).toContainEqual({ preference: 'dark', resolved: 'dark' })

  await ask(panel, 'preferences:activity', true)
  // While a page reports a running task, the proxy can't be changed; the title bar isn't even
  // allowed to report one.
  expect(await ask(panel, 'preferences:set', 'proxyMode', 'direct')).toContain('请等待当前任务结束后再切换网络代理')
  expect(await ask(titleBar, 'preferences:activity', true)).toContain('desktop_activity_denied')
  await panel.reload() // the task ends with its page
  // The end of the page may be noticed a little later. Until then the answer is the text of the
  // refusal, which doesn't match, and the question is put again.
  await expect
    .poll(() => ask(titleBar, 'preferences:set', 'proxyMode', 'direct'))
    .toMatchObject({ proxyMode: 'direct' })
  // The first has to be gone before the second starts on the same folder, or that start would just
  // bring the first one forward.
  await first.close()

  const second = await launchApplication({ dataFolder: first.dataFolder })
  onTestFinished(() => second.close())
  const page = await second.page(/index\.html$/)
  await page.waitForLoadState()
  expect(await ask(page, 'preferences:get')).toMatchObject({ fontSizeLevel: 5, proxyMode: 'direct' })
  // Both the window's own colour and the appearance handed to the page at its start have to follow
  // from the saved 'dark'.
  const colours = await second.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]!.getBackgroundColor())
  expect(colours.toLowerCase()).toBe('#141414')
  expect(await page.evaluate(() => window.desktopAppearance!.initial.resolved)).toBe('dark')
})

test('a failure that nobody caught is logged, and a page that hangs does not hold up the end', async () => {
  const running = await launchApplication()
  onTestFinished(() => running.close())
  // The promise is rejected in a timer, after `evaluate` has returned; rejected inside it, the
  // error would come back to this test and not count as uncaught.
  await running.evaluate(() => void setTimeout(() => Promise.reject(new Error('nobody caught this'))))
  await expect.poll(() => readLog(running, 'error')).toContain('nobody caught this')
  await expect.poll(() => readLog(running, 'info')).toContain('[启动性能] windowShown')

  const desk = await running.page('#/desk')
  // Not awaited, because the loop never returns. It blocks the page, which therefore can't answer
  // anything while the application quits.
  desk
    .evaluate(() => {
      for (;;);
    })
    .catch(() => {}) // ends with the page
  const began = Date.now()
  // The second call comes while the first is still at work and must not disturb it.
  await running.evaluate(({ app }) => {
    app.quit()
    app.quit()
  })
  await expect.poll(() => hasEnded(running)).toBe(true)
  expect(Date.now() - began).toBeLessThan(5000)
})
