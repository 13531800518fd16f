/*
 * Handles the floating ball with a mouse, from outside the application. `viewer` is a page in a
 * separate Chromium that shows the application's screen, so its mouse positions are positions on
 * that screen. What comes of it is read from the application itself: the ball's window through
 * `getBall`, the menu, settings and launcher as pages. The tests share one ball, and the second
 * takes it where the first has left it.
 */
import { chromium, type Browser, type Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findChromium } from '../desktop/chromium/findChromium'
import { type Application, launchApplication, waitFor } from './application'
import { signIn } from './signIn'

let application: Application
let browser: Browser
/** The screen as a person sees it. */
let viewer: Page

beforeAll(async () => {
  application = await launchApplication({ environment: { DESKTOP_VIEWER: 'on' } })
  await signIn(application)
  // The address is undefined until the application has printed it, so the output is searched again
  // until it is there.
  const address = await waitFor(
    () => /shown at (\S+)/.exec(application.output())?.[1],
    () => application.output(),
  )
  browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
  viewer = await browser.newPage({ viewport: { width: 1280, height: 900 } })
  await viewer.goto(address)
})
afterAll(async () => {
  await browser.close()
  await application.close()
})

const getBall = () =>
  application.evaluate(({ BrowserWindow }) => {
    const ball = BrowserWindow.getAllWindows().find(({ webContents }) =>
      webContents.getURL().endsWith('floating-ball'),
    )!
    const { x, y } = ball.getBounds()
    // Leads from the corner of the window to a point on the ball: a window at 1220, 376 gives
    // 1250, 500. On a screen 1280 wide that is 30 from the right edge.
    return { x: x + 30, y: y + 124, isVisible: ball.isVisible() }
  })

/** As a person does who sees no menu: away and back again. */
async function pointAt(x: number, y: number): Promise<void> {
  const menu = (await application.page('#/floating-ball')).getByRole('toolbar')
  for (let tries = 0; tries < 10; tries++) {
    await viewer.mouse.move(x, y)
    if (
      await menu.waitFor({ timeout: 2000 }).then(
        () => true,
        () => false,
      )
    )
      return
    // A pointer that already rests on the ball doesn't enter it again, so the next try has to come
    // from elsewhere. Ten tries of two seconds make about 20 seconds before the error.
    await viewer.mouse.move(640, 300)
  }
  throw new Error('The ball shows no menu')
}

test('the ball is moved by hand, glides to the nearer edge, and its menu and the settings agree', async () => {
  const page = await application.page('#/floating-ball')
  const menu = page.getByRole('toolbar')
  await expect.poll(async () => (await getBall()).x).toBe(1250) // the viewer brings the size of the screen
  const start = await getBall()
  await pointAt(start.x, start.y)
  await viewer.mouse.down()
  await viewer.mouse.move(500, 500, { steps: 10 })
  await expect.poll(getBall).toMatchObject({ x: 500, y: 500 })
  await viewer.mouse.up()
  // 500 is left of the middle, 640, so the ball glides to the left edge and keeps its height.
  await expect.poll(getBall).toMatchObject({ x: 30, y: 500 })

  await pointAt(30, 500)
  await page.getByRole('button', { name: '打开设置' }).click()
  const settings = await application.page('#/settings')
  const toggle = settings.getByRole('switch', { name: '桌面悬浮球' })
  await expect.poll(() => toggle.isChecked()).toBe(true)
  await viewer.mouse.move(300, 500)
  // `pointAt` would be content with a menu that is still open, so this one has to be gone first.
  await menu.waitFor({ state: 'hidden' })
  await pointAt(30, 500)
  await page.getByRole('button', { name: '关闭悬浮球' }).click()
  await expect.poll(() => toggle.isChecked()).toBe(false)
  await expect.poll(async () => (await getBall()).isVisible).toBe(false)
  await toggle.press('Space')
  await expect.poll(getBall).toEqual({ x: 30, y: 500, isVisible: true })
})

test('a double click opens the launcher and leaves it open', async () => {
  const { x, y } = await getBall()
  await pointAt(x, y)
  await viewer.mouse.dblclick(x, y)
  const launcher = await application.page('#/quickclient')
  const isShown = () =>
    application.evaluate(({ BrowserWindow }) =>
      BrowserWindow.getAllWindows().some(
        (window) => window.isVisible() && window.webContents.getURL().endsWith('quickclient'),
      ),
    )
  await expect.poll(isShown).toBe(true)
  await launcher.keyboard.press('Escape')
  await expect.poll(isShown).toBe(false)
})
