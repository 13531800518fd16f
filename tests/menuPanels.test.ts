/*
 * Drives the panels that lie over the main window through the page's own channel and checks them
 * from two sides: Electron's main process tells which windows are visible, and each panel's page
 * tells what it contains. The single test is a chain. The account panel that the first toggle
 * opens is later switched, configured and at last closed by signing out.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Application, borrowApplication } from './application'
import { pressInDialog } from './pressInDialog'

let application: Application
beforeAll(async () => {
  application = await borrowApplication()
})
afterAll(() => application.close())

/**
 * The inner function runs in the main process, where variables of this file don't exist, so the
 * title travels along as an argument.
 */
const isShown = (title: string) =>
  application.evaluate(
    ({ BrowserWindow }, title) =>
      BrowserWindow.getAllWindows().some((window) => window.isVisible() && window.getTitle().startsWith(title)),
    title,
  )

test('panels over the main window open when a page asks, and lead on', async () => {
  const desk = await application.page(/#\/?desk/)
  await desk.evaluate(() => window.pageChannel!.invoke('menu-panel:open', 'history'))
  const history = await application.page('#/history-panel')
  await history.getByRole('button', { name: '黄山两日游' }).click()
  await expect.poll(() => isShown('历史对话')).toBe(false)
  await expect.poll(() => isShown('黄山两日游')).toBe(true)

  const ask = (...message: [string, ...unknown[]]) =>
    desk.evaluate((sent) => window.pageChannel!.invoke(...sent), message)
  await ask('menu-panel:toggle', 'account', 'feedback')
  const account = await application.page('#/settings-panel')
  const card = account.locator('section[aria-label=账号]')
  // The hidden card has to be awaited as attached, since the default wait is for a visible element
  // and would time out.
  await card.and(account.locator('[hidden]')).waitFor({ state: 'attached' })
  // Toggling with another section switches the open panel instead of closing it.
  await ask('menu-panel:toggle', 'account', 'settings')
  await card.waitFor()

  await ask('account-panel:set-position', 'left')
  await ask('account-panel:set-config', { autoHide: false })
  // The position from the call before last is still there: a partial config is merged, not put in
  // place of the whole.
  expect(await ask('account-panel:get-config')).toMatchObject({ position: 'left', offset: { x: 10 }, autoHide: false })
  await ask('account-panel:set-preferences', { dense: true })
  expect(await ask('account-panel:get-preferences')).toEqual({ dense: true })
  await ask('account-panel:reset-preferences')
  expect(await ask('account-panel:get-preferences')).toEqual({})
  await ask('account-panel:copy', '一句话')
  expect(await application.evaluate(({ clipboard }) => clipboard.readText())).toBe('一句话')

  await account.getByRole('menuitem', { name: '退出登录' }).click()
  await pressInDialog(account, '退出登录')
  await expect.poll(() => application.windows().some((page) => page.url().includes('settings-panel'))).toBe(false)
})
