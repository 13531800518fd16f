/** What the real shell does other than a plain browser, and where people put the application. */
import { cpSync, mkdtempSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import '../shared/bridgeObjects'
import { type Application, dist, launchApplication } from './application'
import { readLog } from './readLog'

let application: Application
let titleBar: Page
let site: Server
let siteAddress: string

beforeAll(async () => {
  // Any path gets a page whose title is that path, so a tab can be recognised by its title. The
  // input, the video and the closing button serve the different tests below.
  site = createServer(({ url }, response) => {
    response.writeHead(200, { 'content-type': 'text/html' })
    response.end(`<title>${url}</title><input><video></video><button onclick="window.close()">Close</button>`)
  })
  // Port 0 lets the system choose a free port, so the address can be read only once the server
  // listens.
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  siteAddress = `http://127.0.0.1:${(site.address() as AddressInfo).port}`
  // The folder name holds characters with a meaning in addresses: an unescaped `#` would begin the
  // fragment, and `%]` is no valid escape. A file address built by plain joining would miss the
  // folder.
  const folder = join(mkdtempSync(join(tmpdir(), 'application-')), '~PROGR~1 [100%]')
  cpSync(dist, folder, { recursive: true, filter: (path) => !path.endsWith('.map') })
  application = await launchApplication({ folder })
  titleBar = await application.page(/index\.html$/)
})
afterAll(async () => {
  await application.close()
  // `close` alone stops new connections but waits for those that are kept open, so these are ended
  // too.
  site.close().closeAllConnections()
})

const getTabs = () => titleBar.evaluate(() => window.browserAPI!.getTabs())
const getTitles = async (): Promise<string[]> => (await getTabs()).map(({ title }) => title)

/**
 * Opens a path of the test server in a new tab and returns its page. It waits until the last tab
 * bears the path as its title and is active, so `/video` is loaded and in front before a test acts
 * on it.
 */
async function openSite(path: string): Promise<Page> {
  await titleBar.evaluate((address) => window.browserAPI!.createTab(address), siteAddress + path)
  await expect.poll(async () => (await getTabs()).at(-1)).toMatchObject({ title: path, active: true })
  return application.page(siteAddress + path)
}

test('own pages are known as such wherever the application lies', async () => {
  const panel = await application.page('#/ai-chat-manager')
  // Covers both a page without a route and one with a route, since either address contains the odd
  // folder name.
  for (const page of [titleBar, panel])
    expect(await page.evaluate(() => window.pageChannel!.invoke('preferences:get'))).toHaveProperty('fontSizeLevel')
  expect(readLog(application, 'error')).toBe('')
})

/** Such a page may be gone before its click is reported. */
const pressToClose = (page: Page) => Promise.any([page.waitForEvent('close'), page.click('button')])

test('a page that closes itself takes its tab along, and the last one leaves a desk', async () => {
  const [desk] = await getTabs()
  await pressToClose(await openSite('/closing'))
  await expect.poll(getTitles).toEqual([desk!.title])

  const page = await openSite('/last')
  // With the desk's tab closed first, `/last` is the only tab left. Its closing must therefore
  // bring a new tab with the desk's title, not just uncover the old one.
  await titleBar.evaluate((tab) => window.browserAPI!.closeTab(tab), desk!.id)
  await pressToClose(page)
  await expect.poll(getTitles).toEqual([desk!.title])
  await application.page('#/desk')
})

test('a page with unsaved input is left only when the user agrees', async () => {
  const page = await openSite('/unsaved')
  // The listener belongs to the loaded document and is lost with a reload, which is why it is
  // added again further down.
  await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()))
  await page.fill('input', 'half a letter')
  page.on('dialog', () => {}) // the host answers
  const answerWith = async (response: number, act: () => Promise<unknown>): Promise<void> => {
    // The answer is queued before the act that raises the question. An empty queue afterwards
    // proves that the question was really asked, even where the page then stays as it was.
    await application.evaluate(({ standIn }, response) => void standIn.preparedAnswers.push({ response }), response)
    await act()
    await expect.poll(() => application.evaluate(({ standIn }) => standIn.preparedAnswers.length)).toBe(0)
  }
  const reload = () => titleBar.getByRole('button', { name: '刷新' }).click()
  const close = () => titleBar.getByRole('button', { name: '关闭页面' }).click()
  const getText = () => page.inputValue('input')
  // Answer 0 keeps the page, whether it was to be reloaded or closed; answer 1 lets it go.
  for (const act of [reload, close]) await answerWith(0, act)
  expect(await getText()).toBe('half a letter')
  await answerWith(1, reload)
  // The fresh document has an empty input, which shows that the reload took place.
  await expect.poll(getText).toBe('')

  await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()))
  await page.fill('input', 'another one')
  const { length } = await getTabs()
  await answerWith(1, close)
  await expect.poll(async () => (await getTabs()).length).toBe(length - 1)
})

test('a video fills the whole screen, and afterwards everything is as before', async () => {
  const page = await openSite('/video')
  // Reads the place from the host, as the page can't tell where its view lies in the window. The
  // view is found by the page's address; if none matches, `y` is undefined and `fills` is false,
  // so the poll goes on.
  const getPlace = () =>
    application.evaluate(({ BrowserWindow, screen }, address) => {
      const [window] = BrowserWindow.getAllWindows()
      const views = window!.contentView.children as Electron.WebContentsView[]
      const view = views.find(({ webContents }) => webContents.getURL() === address)
      const { width, height } = screen.getPrimaryDisplay().bounds
      const bounds = view?.getBounds()
      return { y: bounds?.y, fills: bounds?.width === width && bounds.height === height }
    }, page.url())
  await expect.poll(getPlace).toEqual({ y: 64, fills: false })
  // Browsers grant `requestFullscreen` only after a user's gesture, which this click supplies.
  await page.click('input')
  await page.evaluate(() => document.querySelector('video')!.requestFullscreen())
  await expect.poll(getPlace).toEqual({ y: 0, fills: true })
  await page.evaluate(() => document.exitFullscreen())
  await expect.poll(getPlace).toEqual({ y: 64, fills: false })
})
