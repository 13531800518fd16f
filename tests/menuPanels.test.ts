import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Application, borrowApplication } from './application'
import { pressInDialog } from './pressInDialog'

let application: Application
beforeAll(async () => {
  application = await borrowApplication()
})
afterAll(() => application.close())

const isShown = (title: string) =>
  application.evaluate(
    ({ BrowserWindow }, title) =>
      BrowserWindow.getAllWindows().some((window) => window.isVisible() && window.getTitle().startsWith(title)),
    title,
  )

test('panels over the main window open when a page asks, and lead on', async () => {
  const desk = await application.page(/#\/?desk/)
  await desk.evaluate(() => window.pageChannel!.send('menu-panel:open', 'history'))
  const history = await application.page('#/history-panel')
  await history.getByRole('button', { name: '黄山两日游' }).click()
  await expect.poll(() => isShown('历史对话')).toBe(false)
  await expect.poll(() => isShown('黄山两日游')).toBe(true)

  await desk.evaluate(() => window.pageChannel!.send('menu-panel:toggle', 'account'))
  const account = await application.page('#/settings-panel')
  await account.getByRole('menuitem', { name: '退出登录' }).click()
  await pressInDialog(account, '退出登录')
  await expect.poll(() => application.windows().some((page) => page.url().includes('settings-panel'))).toBe(false)
})
