/*
 * Drives one application through its desk and its title bar, two pages of the same window that are
 * found by their addresses. The tests share the application and depend on their order: the first
 * counts requests from the start, the third ends the session and signs in again, and the last
 * signs out. Faults are set through `application.control`, and results are read from what the
 * pages show or from the requests that the service recorded.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'
import { signIn } from './signIn'

const ACCOUNT = '13800138000'

let application: Application
beforeAll(async () => {
  application = await borrowApplication({ agreed: true, conversations: 3 })
})
afterAll(() => application.close())

/**
 * Looked up anew on each call, because a page object from before a sign-in need not be the desk
 * that is shown after it.
 */
const desk = () => application.page(/#\/?desk/)
/**
 * The end anchor matters: without it the pattern would also match an address that goes on with a
 * route, such as `index.html#/desk`.
 */
const titleBar = () => application.page(/index\.html(#\/)?$/)

test('the desk asks for recommended agents, and opens while the answer is still missing', async () => {
  const page = await desk()
  const asked = () => application.control.requests('rec/agent_rec')
  // The first load must have asked before the fault is set, or its request would use up the single
  // `times: 1` meant for the reload.
  await expect.poll(asked).toHaveLength(1)
  await application.control.fail({ path: 'rec/agent_rec', wait: 60_000, times: 1 })
  await page.reload()
  await page.getByRole('textbox', { name: '任务要求' }).waitFor()
  await expect.poll(asked).toHaveLength(2)
  const { fields, headers } = (await asked())[1]!
  // A field holds a list of values, here one number. `String([5])` is "5", so the pattern below
  // becomes `^account_id=5;ssoSessionId=.+` and ties the header to the same account.
  expect(fields.uid).toEqual([expect.any(Number)])
  expect(headers.usercookie).toMatch(new RegExp(`^account_id=${String(fields.uid)};ssoSessionId=.+`))
})

test('the title bar goes on above the desk: title, sidebar and theme', async () => {
  const [page, band] = [await desk(), await titleBar()]
  await band.getByText('新任务').waitFor()

  const conversation = page.getByRole('region', { name: '任务历史' }).getByRole('button').first()
  const name = (await conversation.getAttribute('title')) ?? ''
  await conversation.click()
  await band.getByText(name).waitFor()

  await band.getByRole('button', { name: '收起侧栏' }).click()
  await page.getByRole('complementary').waitFor({ state: 'hidden' })
  await band.getByRole('button', { name: '展开侧栏' }).click()
  await page.getByRole('complementary').waitFor()

  // Set on the desk alone; the loop then expects the theme in each window.
  await page.evaluate(() => window.desktopAppearance!.set('dark'))
  for (const each of application.windows()) {
    await expect.poll(() => each.evaluate(() => document.documentElement.dataset.theme)).toBe('dark')
  }
})

test('a sign-in that has ended is told once, with the way to a new one, and what was typed is there again', async () => {
  const page = await desk()
  const composers = [
    ['工作', '任务要求'],
    ['对话', '提问题，找答案'],
  ] as const
  for (const [mode, name] of composers) {
    await page.getByRole('radio', { name: mode }).click()
    await page.getByRole('textbox', { name }).fill(`${mode}里写了很久`)
  }
  const { control } = application
  // The star makes calls to any path fail from here on, so several may fail together and still
  // lead to one alert.
  await control.fail({ path: '*', code: 80000, desc: '尚未登录，请重新登录' })
  await page.getByRole('region', { name: '任务历史' }).getByRole('button').last().click()
  await page.getByText('登录已失效').waitFor()
  await expect.poll(() => page.getByRole('alert').count()).toBe(1)

  // Must come before the new sign-in, whose own calls would otherwise fail as well.
  await control.clearFaults()
  await page.getByRole('button', { name: '重新登录' }).click()
  await (await desk()).getByRole('heading', { name: '欢迎使用BranticOndrel' }).waitFor()
  await signIn(application, ACCOUNT)
  const again = await desk()
  for (const [mode, name] of composers) {
    await again.getByRole('radio', { name: mode }).click()
    await expect.poll(() => again.getByRole('textbox', { name }).inputValue()).toBe(`${mode}里写了很久`)
  }
})

test('signing out from the account menu leads back to the sign-in page', async () => {
  const page = await desk()
  await page.getByRole('button', { name: '个人账户' }).click()
  const entry = page.getByRole('menuitem', { name: '退出登录' })
  // beside its button, not somewhere to which the click would scroll
  await expect.poll(async () => (await entry.boundingBox())?.x).toBeLessThan(100)
  await entry.click()
  // The menu entry merely opens a dialog; the button of the same name in it confirms.
  await pressInDialog(page, '退出登录')
  await (await desk()).getByRole('heading', { name: '欢迎使用BranticOndrel' }).waitFor()
})
