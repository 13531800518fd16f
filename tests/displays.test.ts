/*
 * Checks on which display the launcher and the capture window appear, and that a saved capture
 * equals the pixels shown there. Displays, pointer, shortcuts and permissions are simulated
 * through `standIn`, while windows and their bounds are read back from Electron. Each test
 * launches its own application, which is closed after it. Windows move some time after the input,
 * so most places are polled.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { type Application, launchApplication } from './application'
import { signIn } from './signIn'

let application: Application
afterEach(() => application.close())

const press = (keys: string) => application.evaluate(({ standIn }, text) => standIn.pressShortcut(text), keys)
const moveCursor = (x: number, y: number) =>
  application.evaluate(({ standIn }, point) => standIn.moveCursor(point.x, point.y), { x, y })
/** Bounds of the visible window that shows the route. */
const placeOf = (route: string) =>
  application.evaluate(({ BrowserWindow }, text) => {
    // A hidden window and a missing one both give undefined, so a test can ask for "not shown"
    // without caring which it is.
    const window = BrowserWindow.getAllWindows().find((one) => one.webContents.getURL().includes(text))
    return window?.isVisible() ? window.getBounds() : undefined
  }, route)

test('the tools come to the display with the pointer, and a capture has the pixels of that display', async () => {
  // Lies left of the main display, hence the negative x, and ends at 0 where that one begins. It
  // is connected with a scale of 2, so its 1000 × 800 points are 2000 × 1600 pixels.
  const left = { x: -1000, y: 100, width: 1000, height: 800 }
  application = await launchApplication()
  await application.evaluate(({ standIn }, bounds) => standIn.connectDisplay(bounds, 2), left)
  await signIn(application)
  const launcher = await application.page('quickclient')
  await moveCursor(-100, 500)
  await expect.poll(() => press('Alt+V')).toBe(true)
  // Centred on the left display: x is -1000 + (1000 - 550) / 2 = -775, and y is 100 + (800 - 160)
  // / 2 = 420.
  await expect.poll(() => placeOf('quickclient')).toEqual({ x: -775, y: 420, width: 550, height: 160 })
  await launcher.keyboard.type('讲一个故事?speed=9')
  await launcher.keyboard.press('Enter')
  await expect.poll(() => placeOf('quickclient')).toMatchObject({ x: -775, y: 166, height: 600 })
  await launcher.getByRole('button', { name: '发送', exact: true }).waitFor()
  const getShown = () =>
    application.evaluate(async ({ desktopCapturer }) => {
      // The full pixel size of the display, so that the thumbnail isn't scaled and can be compared
      // pixel by pixel.
      const thumbnailSize = { width: 2000, height: 1600 }
      const sources = await desktopCapturer.getSources({ types: ['screen'], thumbnailSize })
      const { thumbnail } = sources.find((source) => source.display_id === '2')!
      // The area dragged below, in pixels: the corner (300, 120) becomes (600, 240), and 301 × 200
      // points become 602 × 400.
      return thumbnail.crop({ x: 600, y: 240, width: 602, height: 400 }).toBitmap().toString('base64')
    })
  // what has just been answered still moves
  await expect.poll(async () => (await getShown()) === (await getShown())).toBe(true)

  await press('Alt+X')
  await expect.poll(() => placeOf('screenshot')).toEqual(left)
  const capture = await application.page('screenshot')
  // Counted from the corner of the capture page, not in the coordinates of the whole desktop.
  await capture.mouse.move(300, 120)
  await capture.mouse.down()
  await capture.mouse.move(601, 320, { steps: 4 })
  await capture.mouse.up()
  await capture.getByText('602 × 400').waitFor()
  const file = join(application.dataFolder, 'region.png')
  await application.evaluate(({ standIn }, filePath) => {
    standIn.preparedAnswers.push({ canceled: false, filePath })
  }, file)
  await capture.getByRole('button', { name: '标记', exact: true }).click()
  await capture.getByRole('button', { name: '保存', exact: true }).click()
  // IEND is the closing chunk of a PNG, so the file is read only when it has been written to its
  // end.
  await expect.poll(() => existsSync(file) && readFileSync(file).includes('IEND')).toBe(true)
  // Decoded to a bitmap, because two PNG files may differ in their bytes and still show the same
  // picture.
  const saved = await application.evaluate(
    ({ nativeImage }, png) => nativeImage.createFromBuffer(Buffer.from(png, 'base64')).toBitmap().toString('base64'),
    readFileSync(file).toString('base64'),
  )
  expect(saved === (await getShown())).toBe(true)

  // an open capture follows the pointer; one that was left doesn't come back
  await press('Alt+X')
  await expect.poll(() => placeOf('screenshot')).toEqual(left)
  await moveCursor(300, 300)
  await expect.poll(() => placeOf('screenshot')).toEqual({ x: 0, y: 0, width: 1920, height: 1080 })
  await capture.keyboard.press('Escape')
  await expect.poll(() => placeOf('screenshot')).toBeUndefined()
  await moveCursor(-300, 300)
  // A poll for undefined would pass at once; the pause gives a window that wrongly returns the
  // time to do so.
  await new Promise((resolve) => setTimeout(resolve, 500))
  expect(await placeOf('screenshot')).toBeUndefined()
})

test('where macOS forbids to record the screen, the user is told, and nothing lies over the screen', async () => {
  application = await launchApplication({ environment: { ONDREL_PLATFORM: 'darwin' } })
  // Both must be set before the shortcut: the refusal so that the capture meets it, the boxes so
  // that the message can be read from `openBoxes`.
  await application.evaluate(({ standIn }) => {
    standIn.denyAccess('screen')
    standIn.attendBoxes()
  })
  await expect.poll(() => press('Option+X')).toBe(true)
  const boxes = () => application.evaluate(({ standIn }) => JSON.stringify(standIn.openBoxes))
  await expect.poll(boxes).toContain('没有录制屏幕的权限')
  expect(await placeOf('screenshot')).toBeUndefined()
})
