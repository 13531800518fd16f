/*
 * Checks the tabs, the side panel, the task search and the windows of a borrowed application,
 * against a small site that is served here. Pages are steered through their own bridges or by key
 * and mouse; results are read from the tab list, the title bar or, through application.evaluate,
 * the main process. The first tab is the desk and outlives the tests: the others are closed after
 * each test, so the next one starts with the desk alone. Signing out stands last, as the tests
 * before it use the signed-in desk.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import '../shared/bridgeObjects'
import type { TaskSearchRow } from '../shared/channels/workbench'
import { type Application, borrowApplication } from './application'

let application: Application
let titleBar: Page
let site: Server
let siteAddress: string

/** Every page has its path as title, and holds a frame that can't be loaded. */
beforeAll(async () => {
  site = createServer(({ url }, response) => {
    response.writeHead(200, { 'content-type': 'text/html' })
    response.end(`<title>${url}</title><h1>${url}</h1><iframe src="http://127.0.0.1:1/"></iframe>`)
  })
  // Port 0 takes a free port, which address() tells once the server listens.
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  siteAddress = `http://127.0.0.1:${(site.address() as AddressInfo).port}`
  application = await borrowApplication()
  titleBar = await application.page(/index\.html$/)
})
afterAll(async () => {
  await application.close()
  // Connections kept alive by pages would otherwise hold the server open.
  site.close().closeAllConnections()
})
afterEach(async () => {
  for (const { id } of (await getTabs()).slice(1))
    await titleBar.evaluate((tab) => window.browserAPI!.closeTab(tab), id)
})

const getTabs = () => titleBar.evaluate(() => window.browserAPI!.getTabs())

async function openSite(path: string): Promise<Page> {
  await titleBar.evaluate((address) => window.browserAPI!.createTab(address), siteAddress + path)
  // The site titles its pages with their path, so the last tab can be told by it; the title also
  // shows that the page has arrived.
  await expect.poll(async () => (await getTabs()).at(-1)).toMatchObject({ title: path, active: true })
  const page = await application.page(siteAddress + path)
  // where a page leads before it is complete takes its place in the history
  await page.waitForLoadState('load')
  return page
}

/** What the main window shows below its title bar, as "address x width". */
const getPlaces = () =>
  application.evaluate(({ BrowserWindow }) => {
    const views = BrowserWindow.getAllWindows()[0]!.contentView.children as Electron.WebContentsView[]
    // A view that isn't shown has no width. The rest are sorted because the order of the children
    // is how they are stacked, and that changes with what comes forward.
    const shown = views.filter((view) => view.getBounds().width > 0)
    return shown.map((view) => `${view.webContents.getURL()} ${view.getBounds().x} ${view.getBounds().width}`).sort()
  })

test('a site opens above the desk, and its page is gone with its tab', async () => {
  await openSite('/first')
  // One entry with x 0 and the full 1280 pixels: the desk still has its tab but isn't shown.
  await expect.poll(getPlaces).toEqual([`${siteAddress}/first 0 1280`])
  const [desk, opened] = await getTabs()
  await titleBar.evaluate((tab) => window.browserAPI!.closeTab(tab), opened!.id)
  await expect.poll(getTabs).toMatchObject([{ id: desk!.id, active: true }])
  const getAddresses = () =>
    application.evaluate(({ webContents }) => webContents.getAllWebContents().map((page) => page.getURL()))
  // Hiding the view is not enough: its page must be gone from the process, or closed tabs would go
  // on running.
  await expect.poll(getAddresses).not.toContain(`${siteAddress}/first`)
})

test('a page over the desk has its way back in the title bar; the desk itself stays', async () => {
  const desk = await application.page(/#\/?desk/)
  const button = (name: string) => titleBar.getByRole('button', { name })
  const getTitles = async () => (await getTabs()).map(({ title }) => title)
  await desk.getByRole('radio', { name: '对话' }).click()
  // This text is the proof at the end that the desk was kept and not loaded anew.
  await desk.getByRole('textbox').fill('写到一半的问题')

  const page = await openSite('/start')
  // assign adds an entry to the history, which the keys and 前进 below go through: /start, /next,
  // /start, /next.
  await page.evaluate(() => location.assign('/next'))
  await titleBar.getByText('/next').waitFor()
  await page.keyboard.press('F6')
  const isTitleBarFocused = () =>
    application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]!.webContents.isFocused())
  await expect.poll(isTitleBarFocused).toBe(true)
  await page.keyboard.press('Alt+ArrowLeft')
  await titleBar.getByText('/start').waitFor()
  await button('前进').click()
  await titleBar.getByText('/next').waitFor()
  // the page may be gone before its key comes up
  await page.keyboard.press('Control+w').catch(() => {})
  await expect.poll(getTitles).toEqual(['BranticOndrel'])
  await desk.keyboard.press('Control+w')
  await button('关闭页面').waitFor({ state: 'detached' })
  await expect.poll(() => desk.getByRole('textbox').inputValue()).toBe('写到一半的问题')

  // with nothing below it, the page gives way to a desk
  const [only] = await getTabs()
  await titleBar.evaluate(({ id }) => window.browserAPI!.navigate(id, 'settings'), only!)
  await button('关闭页面').click()
  await expect.poll(getTitles).toEqual(['BranticOndrel'])
  await titleBar.getByRole('button', { name: '收起侧栏' }).waitFor()
})

test('what a site opens becomes a tab, unless its address is dangerous', async () => {
  const page = await openSite('/opener')
  const ownFile = (await getTabs())[0]!.url
  for (const address of [ownFile, 'file:///etc/passwd', '/opened']) {
    // An open uses up the press that allowed it, so each address gets a click of its own. The
    // desk's own file and the other file must bring no tab; /opened comes last, and its tab shows
    // that the two before it had their chance.
    await page.getByRole('heading').click()
    await page.evaluate((target) => void window.open(target), address)
  }
  await expect
    .poll(async () => (await getTabs()).map(({ title }) => title))
    .toEqual([expect.anything(), '/opener', '/opened'])
})

test('a link that is pressed with the wheel or together with a key opens in a tab', async () => {
  const desk = await application.page(/#\/?desk/)
  await desk.evaluate(() => {
    const link = '<a href="#chapter-2" style="position:fixed;z-index:9999">place</a>' // as in a previewed file
    document.body.insertAdjacentHTML('afterbegin', link)
  })
  const place = desk.getByRole('link', { name: 'place' })
  // A place within the page isn't another page: had it opened a tab, the lists below would show
  // one before /links.
  await place.click({ button: 'middle' })
  await place.evaluate((link) => link.remove())

  const page = await openSite('/links')
  await page.evaluate(() => {
    document.body.innerHTML = '<a href="/by-wheel">wheel</a> <a href="/by-key" target="_blank">key</a>'
  })
  const getTitles = async () => (await getTabs()).slice(1).map(({ title }) => title)
  await page.getByText('wheel').click({ button: 'middle' })
  await expect.poll(getTitles).toEqual(['/links', '/by-wheel'])
  await page.getByText('key').click({ modifiers: ['Control'] })
  await expect.poll(getTitles).toEqual(['/links', '/by-wheel', '/by-key'])
})

test('a site may show the side panel and set its width; the desk has none', async () => {
  const page = await openSite('/panel')
  await page.locator('body').click()
  await page.evaluate(async () => {
    await window.pageChannel!.invoke('side-panel:toggle')
    await window.pageChannel!.invoke('side-panel:width', 'wide')
    // Neither a word nor a number far beyond the window may break the layout: the panel ends up
    // 500 wide and the site gets 1280 - 500 = 780. In a window of 900 the site is left with 400.
    await window.pageChannel!.invoke('side-panel:width', 9999)
  })
  await expect
    .poll(getPlaces)
    .toEqual([expect.stringMatching(/#\/ai-chat-manager 780 500$/), `${siteAddress}/panel 0 780`])
  await application.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]!.setSize(900, 700))
  await expect
    .poll(getPlaces)
    .toEqual([expect.stringMatching(/#\/ai-chat-manager 400 500$/), `${siteAddress}/panel 0 400`])
  const [desk] = await getTabs()
  await titleBar.evaluate((tab) => window.browserAPI!.activateTab(tab), desk!.id)
  // The panel vanishes with the site, though nobody closed it, and the desk takes the full 900.
  await expect.poll(getPlaces).toEqual([`${desk!.url} 0 900`])
})

/** The title bar's button works only once the desk has announced its controls. */
async function openTaskSearch(): Promise<Page> {
  await expect.poll(() => titleBar.evaluate(() => window.pageChannel!.invoke('workbench:get-controls'))).toBe(true)
  await titleBar.evaluate(() => window.pageChannel!.send('workbench:search-history'))
  const search = await application.page('#/task-search')
  // a page that is still asking the host while it starts can't ask it for more
  await search.waitForLoadState()
  return search
}

async function findConversations(): Promise<TaskSearchRow[]> {
  const search = await openTaskSearch()
  return (await search.evaluate(() => window.pageChannel!.invoke('task-search:list'))) as TaskSearchRow[]
}

test('the desk comes forward for what is asked beside a site, which waits as it is', async () => {
  // The three tests that use this list take the second, third and first row, so that a title left
  // by one can't satisfy the next.
  const [, wanted] = await findConversations()
  const desk = await application.page(/#\/?desk/)
  await openSite('/first')
  const site = await openSite('/reading')
  // Text typed into an added field would not survive a reload, so finding it later shows that the
  // same page came back.
  await site.evaluate(() => document.body.append(document.createElement('textarea')))
  await site.getByRole('textbox').fill('写到一半的留言')
  const sidePanel = await application.page('ai-chat-manager')
  await sidePanel.evaluate((row) => window.pageChannel!.invoke('open:conversation', row), wanted)
  await titleBar.getByRole('heading', { name: wanted!.title }).waitFor()
  await expect.poll(async () => (await getTabs())[0]).toMatchObject({ title: wanted!.title, active: true })
  // the window is named by what is open, not by what was
  await desk.getByRole('radio', { name: '工作' }).click()
  await expect.poll(async () => (await getTabs())[0]!.title).toBe('BranticOndrel')

  await titleBar.getByRole('button', { name: '返回网页' }).click()
  await expect.poll(() => site.getByRole('textbox').inputValue()).toBe('写到一半的留言')
  // A second way to the desk, and a second way back: with two sites open, /reading must return, as
  // it was in front, and not /first.
  await sidePanel.evaluate(() => window.pageChannel!.invoke('open:home', 'no-reload'))
  await titleBar.getByRole('button', { name: '返回网页' }).waitFor()
  await desk.keyboard.press('Alt+ArrowLeft')
  await titleBar.getByRole('heading', { name: '/reading' }).waitFor()
  expect(await site.getByRole('textbox').inputValue()).toBe('写到一半的留言')
})

test("a site's link to the service's desk opens the conversation on the local one", async () => {
  const [, , wanted] = await findConversations()
  const page = await openSite('/link')
  await page.getByRole('heading').click()
  // The address is the service's, but following it is not what should happen: the desk opens the
  // chat named in chatId, and the tab of the site still shows /link.
  await page.evaluate((address) => location.assign(address), `${application.service}/desk?chatId=${wanted!.id}`)
  await titleBar.getByRole('heading', { name: wanted!.title }).waitFor()
  await expect.poll(async () => (await getTabs()).map(({ title }) => title)).toEqual([wanted!.title, '/link'])
})

test('the task search opens a conversation on the desk and makes way', async () => {
  const [wanted] = await findConversations()
  const search = await application.page('#/task-search')
  const result = await search.evaluate((id) => window.pageChannel!.invoke('task-search:open', id), wanted!.id)
  expect(result).toEqual({ success: true })
  await titleBar.getByText(wanted!.title).waitFor()
  // The search window must go out of sight, leaving the main window as the one that shows.
  await expect.poll(getWindows).toEqual([expect.stringMatching(/index\.html$/)])
})

/** The addresses of the windows that show, beside the ball, which always does. */
const getWindows = () =>
  application.evaluate(({ BrowserWindow }) =>
    BrowserWindow.getAllWindows()
      .filter((window) => window.isVisible())
      .map((window) => window.webContents.getURL())
      .filter((address) => !address.endsWith('#/floating-ball')),
  )

test('signing out in the settings window closes it and asks for a new sign-in', async () => {
  const desk = await application.page(/#\/?desk/)
  // The section travels in the address of the window, in front of the hash.
  await desk.evaluate(() => window.pageChannel!.invoke('feature-window:open', 'settings', 'privacy'))
  await expect.poll(getWindows).toContainEqual(expect.stringContaining('?section=privacy#/settings'))
  const settings = await application.page('#/settings')
  // the answer is lost with the window
  await settings.evaluate(() => void window.pageChannel!.invoke('session:sign-out'))
  await desk.getByText('发送验证码').waitFor()
  await expect.poll(getWindows).toHaveLength(1)
})
