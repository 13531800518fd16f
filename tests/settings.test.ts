/*
 * Changes settings as a user would and checks that they reach the other pages, survive a restart
 * and end with the session. The settings can be open as a tab and as a window at once, and both
 * are found by the same address. The tests build on each other: the restart replaces the shared
 * application, and the last test signs in again because the one before it has signed out. Pages
 * are therefore looked up when needed and not kept between tests.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'
import { signIn } from './signIn'

/**
 * Reassigned by the restart below. The helpers read it at each call, so they follow to the new
 * application, while pages taken before the restart are of no more use.
 */
let application: Application
beforeAll(async () => {
  application = await borrowApplication({ agreed: true, conversations: 2 })
})
afterAll(() => application.close())

const desk = () => application.page(/#\/?desk/)
const settings = () => application.page('#/settings')
const isOn = (page: Page, name: string) => page.getByRole('switch', { name, exact: true }).isChecked()

async function openFromMenu(entry: string): Promise<Page> {
  const page = await desk()
  await page.getByRole('button', { name: '个人账户' }).click()
  await page.getByRole('menuitem', { name: entry, exact: true }).click()
  return settings()
}
/**
 * While a shortcut is being entered the global keys are suspended, so that the combination reaches
 * the page instead of starting its action.
 */
const areKeysLeftToPage = () => application.evaluate(({ globalShortcut }) => globalShortcut.isSuspended())
const openSection = (page: Page, name: string) =>
  page.getByRole('navigation', { name: '设置分类' }).getByRole('button', { name }).click()

/**
 * The option is searched for in the whole page, because Ant Design draws the open list outside of
 * the box it belongs to.
 */
async function choose(page: Page, list: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: list }).press('Enter')
  await page.locator('.ant-select-item-option', { hasText: option }).click()
}

test('every entry of the account menu leads to its section, in one window', async () => {
  // Pairs of menu entry and expected heading, as two of them differ: the plain settings entry
  // leads to the general section, and the last entry has a shorter heading.
  for (const [entry, heading] of [
    ['个人资料', '个人资料'],
    ['设置', '通用'],
    ['外观', '外观'],
    ['关于与更新', '关于'],
  ] as const) {
    const page = await openFromMenu(entry)
    await page.getByRole('heading', { name: heading, level: 1 }).waitFor()
  }
  // Four entries were opened one after the other, and all of them must have used the same page.
  expect(application.windows().filter((page) => page.url().includes('#/settings'))).toHaveLength(1)
})

test('a setting of each kind reaches the open pages and is there after a restart', async () => {
  const page = await settings()
  await openSection(page, '通用')
  await choose(page, '链接打开方式', '客户端内打开')
  await page.getByRole('slider', { name: '字体大小' }).press('ArrowRight')
  // One switch is turned on by this and the other off, so both directions are checked after the
  // restart.
  for (const name of ['运行时防止系统休眠', '桌面悬浮球']) {
    await page.getByRole('switch', { name }).press('Space')
  }
  await openSection(page, '外观')
  await page.getByRole('button', { name: '深色' }).click()
  // Each open page must follow, not just the one where the setting was made. One step on the
  // slider gives the offset 1, while the slider itself reports 3 after the restart.
  for (const each of application.windows()) {
    await expect.poll(() => each.evaluate(() => document.documentElement.dataset.theme)).toBe('dark')
    const size = () =>
      each.evaluate(() => document.documentElement.style.getPropertyValue('--desktop-font-offset-global'))
    await expect.poll(size).toBe('1')
  }
  await openSection(page, '快捷键设置')
  await page.getByRole('textbox', { name: '截图提问' }).focus()
  // The focus is reported to the host with a delay. A combination pressed before the keys are
  // suspended might be taken as a global key.
  await expect.poll(areKeysLeftToPage).toBe(true)
  await page.getByRole('textbox', { name: '截图提问' }).press('Control+Shift+K')
  await page.getByText('快捷键设置成功').waitFor()
  await expect.poll(areKeysLeftToPage).toBe(false)
  await openSection(page, '划词工具')
  await page.getByRole('switch', { name: '划词工具栏', exact: true }).click()
  await openSection(page, '隐私与账户')
  await page.getByRole('switch', { name: '使用情况统计' }).click()
  await expect.poll(() => isOn(page, '使用情况统计')).toBe(false)
  await openSection(page, '个人资料')
  await page.getByRole('textbox', { name: '昵称' }).fill('小周')
  await page.getByRole('button', { name: '保存' }).click()
  // The new name shows on the desk without a reload, as part of the label of the account button.
  await (await desk()).getByRole('button', { name: '个人账户 小周' }).waitFor()
  await openSection(page, '记忆管理')
  await page.getByRole('switch', { name: '开启快捷指令' }).click()
  await page.getByRole('button', { name: '新增记忆' }).click()
  await page.getByRole('textbox', { name: '记忆内容' }).fill('用户喜欢短句')
  await page.getByRole('button', { name: '保存' }).click()
  await page.getByText('添加成功').waitFor()

  application = await application.restart()
  await (await desk()).getByRole('button', { name: '个人账户 小周' }).waitFor()
  const again = await openFromMenu('设置')
  await again.getByText('客户端内打开').waitFor()
  await expect.poll(() => again.getByRole('slider', { name: '字体大小' }).getAttribute('aria-valuenow')).toBe('3')
  await expect.poll(() => isOn(again, '运行时防止系统休眠')).toBe(true)
  await again.getByText('从源代码运行时暂不支持开机自动启动').waitFor()
  await again.getByRole('switch', { name: '开机自动启动', checked: false, disabled: true }).waitFor()
  await expect.poll(() => isOn(again, '桌面悬浮球')).toBe(false)
  await openSection(again, '外观')
  await again.getByText('当前使用深色主题。').waitFor()
  await openSection(again, '快捷键设置')
  // Pressed as Control+Shift+K, the combination is shown with the short name Ctrl.
  await expect.poll(() => again.getByRole('textbox', { name: '截图提问' }).inputValue()).toBe('Ctrl+Shift+K')
  // the next file that borrows this application presses the usual keys
  await again.getByRole('textbox', { name: '截图提问' }).focus()
  await expect.poll(areKeysLeftToPage).toBe(true)
  await again.getByRole('textbox', { name: '截图提问' }).press('Alt+X')
  await again.getByText('快捷键设置成功').waitFor()
  await openSection(again, '划词工具')
  await expect.poll(() => isOn(again, '划词工具栏')).toBe(false)
  await openSection(again, '隐私与账户')
  await expect.poll(() => isOn(again, '使用情况统计')).toBe(false)
  await openSection(again, '记忆管理')
  await again.getByText('用户喜欢短句').waitFor()
  await expect.poll(() => isOn(again, '开启快捷指令')).toBe(false)
})

test('a memory leads back to its conversation', async () => {
  const page = await settings()
  await page.getByRole('button', { name: '溯源' }).first().click()
  await page.getByRole('button', { name: '定位到原对话' }).click()
  const question = (await desk()).getByLabel('提问').first()
  await question.waitFor()
  // Going to the conversation also closes the settings.
  await expect.poll(() => application.windows().some((each) => each.url().includes('#/settings'))).toBe(false)
})

test('window and tab show the same, and end together with the session', async () => {
  // The first request opens the settings as one page and the second adds another with the same
  // address. All steps below depend on having these two side by side.
  await (await desk()).evaluate(() => window.pageChannel!.send('settings:open'))
  const tab = await settings()
  await tab.getByRole('heading', { name: '通用' }).waitFor()
  await tab.evaluate(() => window.pageChannel!.invoke('feature-window:open', 'settings', 'general'))
  const both = () => application.windows().filter((each) => each.url().includes('#/settings'))
  await expect.poll(() => both().length).toBe(2)
  const other = both().find((each) => each !== tab)!

  for (const name of ['运行时防止系统休眠', '桌面悬浮球']) {
    // The state is read first and its opposite expected, so the test doesn't depend on what
    // earlier tests have left. The switch is clicked in one page and watched in the other.
    const was = await isOn(tab, name)
    await other.getByRole('switch', { name }).click()
    await expect.poll(() => isOn(tab, name)).toBe(!was)
  }
  await openSection(tab, '快捷键设置')
  await tab.getByRole('textbox', { name: '截图提问' }).focus()
  await expect.poll(areKeysLeftToPage).toBe(true)
  // Both combinations are pressed while the shortcut box has the focus. The first must be refused
  // as a conflict and the second must leave the tab open, or the steps after them would have no
  // page to work on.
  await tab.keyboard.press('Control+q') // would end the application elsewhere
  await tab.getByText('快捷键冲突，请重新设置').waitFor()
  await tab.keyboard.press('Control+w') // would close the tab
  await openSection(tab, '隐私与账户')
  // The button only opens a dialog, and the button of the same name inside it confirms.
  await tab.getByRole('button', { name: '退出登录' }).click()
  await pressInDialog(tab, '退出登录')
  await (await desk()).getByRole('heading', { name: '欢迎使用BranticOndrel' }).waitFor()
  await expect.poll(both).toEqual([])
})

test('signing out asks about a half-written memory first, once, and then shows nothing of the account', async () => {
  const signedIn = await signIn(application)
  await signedIn.evaluate(
    (address) => void window.tabAPI!.createTab(address),
    `${application.service}/documents/privacy`,
  )
  const panel = await application.page('ai-chat-manager')
  // The half-written question is put here to follow it through the sign-out: it must be out of
  // sight while nobody is signed in, and back after the same user returns.
  await panel.evaluate(() => window.pageChannel!.invoke('side-panel:show'))
  await panel.getByRole('textbox').fill('半句提问')
  // behind another tab the desk draws hardly any frames, and each press there waits for some
  await signedIn.evaluate(() => window.pageChannel!.invoke('open:home', 'no-reload'))
  await signedIn.evaluate(() => window.pageChannel!.invoke('feature-window:open', 'settings', 'individuation'))
  const page = await settings()
  await page.getByRole('button', { name: '新增记忆' }).click()
  await page.getByRole('textbox', { name: '记忆内容' }).fill('半句记忆')

  // Signs out by the menu while the host's message boxes are replaced. They answer with the given
  // number and note their title. The list is made anew on each call, so the result holds only the
  // questions of this attempt.
  const signOut = async (response: number): Promise<string[]> => {
    await application.evaluate(({ dialog }, response) => {
      const asked: string[] = []
      Object.assign(globalThis, { asked })
      // The comma expression notes the title and then gives back the chosen number.
      const answer = (_window: unknown, { title }: Electron.MessageBoxOptions) => (asked.push(title!), response)
      // Both kinds of box are replaced, whichever one the host uses: one resolves to an object
      // with the response, the other returns the bare number.
      Object.assign(dialog, {
        showMessageBox: async (...box: Parameters<typeof answer>) => ({ response: answer(...box) }),
        showMessageBoxSync: answer,
      })
    }, response)
    await signedIn.getByRole('button', { name: '个人账户' }).click()
    await signedIn.getByRole('menuitem', { name: '退出登录' }).click()
    await pressInDialog(signedIn, '退出登录')
    await signedIn.getByRole('dialog').waitFor({ state: 'hidden' })
    return application.evaluate(() => (globalThis as unknown as { asked: string[] }).asked)
  }
  // Answer 0 calls the sign-out off and the draft stays. Answer 1 goes through with it. A list of
  // exactly one title shows that the user was asked once, not once for each page.
  expect(await signOut(0)).toEqual(['退出登录'])
  expect(await page.getByRole('textbox', { name: '记忆内容' }).inputValue()).toBe('半句记忆')
  expect(await signOut(1)).toEqual(['退出登录'])
  await signedIn.getByRole('heading', { name: '欢迎使用BranticOndrel' }).waitFor()
  await panel.getByRole('button', { name: '去登录' }).waitFor()
  await expect.poll(() => panel.getByRole('textbox').count()).toBe(0)
  await signIn(application)
  await expect.poll(() => panel.getByRole('textbox').inputValue()).toBe('半句提问')
})
