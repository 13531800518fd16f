/** What a site may not do to the user, however it tries. */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import '../shared/bridgeObjects'
import { type Application, launchApplication } from './application'
import { signIn } from './signIn'

const PATIENCE = { timeout: 20_000, interval: 100 }

let application: Application
let titleBar: Page
let site: Server
let siteAddress: string

beforeAll(async () => {
  site = createServer(({ url }, response) => {
    response.writeHead(200, { 'content-type': 'text/html' })
    response.end(`<title>${url}</title><h1>${url}</h1><button>Press</button>`)
  })
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.2', resolve))
  siteAddress = `http://127.0.0.2:${(site.address() as AddressInfo).port}`
  application = await launchApplication()
  titleBar = await application.page(/index\.html$/)
  await signIn(application)
})
afterAll(async () => {
  await application.close()
  site.close().closeAllConnections()
})
afterEach(async () => {
  for (const { id } of (await getTabs()).slice(1)) {
    await titleBar.evaluate((tab) => window.browserAPI!.closeTab(tab), id)
  }
})

const getTabs = () => titleBar.evaluate(() => window.browserAPI!.getTabs())
const getAddresses = async () => (await getTabs()).map(({ url }) => url)

async function openSite(path: string): Promise<Page> {
  await titleBar.evaluate((address) => window.browserAPI!.createTab(address), siteAddress + path)
  await expect.poll(async () => (await getTabs()).at(-1), PATIENCE).toMatchObject({ title: path, active: true })
  return application.page(siteAddress + path)
}

test('a site that refuses to go never stands under the title of the desk', async () => {
  const page = await openSite('/stays')
  await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()))
  await page.getByRole('button').click()
  await page.evaluate(() => history.pushState(0, '', '/desk/read'))
  const desk = await application.page(/#\/?desk/)
  await desk.evaluate(() => window.pageChannel!.invoke('open:home', 'reload').catch(() => {}))
  const [, shown] = await getTabs()
  expect(shown).toMatchObject({ url: `${siteAddress}/desk/read`, title: '/stays', closable: true })
})

test('after the first tab was closed, what is meant for the desk still reaches it', async () => {
  const [first] = await getTabs()
  const before = await application.page(/#\/?desk/)
  await titleBar.evaluate((id) => window.browserAPI!.navigate(id, 'history'), first!.id)
  await expect.poll(getAddresses, PATIENCE).toEqual([expect.stringContaining('#/history')])
  await titleBar.getByRole('button', { name: '关闭页面' }).click()
  await expect.poll(() => before.isClosed(), PATIENCE).toBe(true)
  const desk = await application.page(/#\/?desk/)
  await desk.waitForLoadState()
  await desk.evaluate(() => {
    const heard: unknown[] = []
    Object.assign(window, { heard })
    window.pageChannel!.receive('desk:question', (_event, question) => heard.push(question))
  })
  await (
    await application.page('#/ai-chat-manager')
  ).evaluate(() => window.pageChannel!.send('question:ask', 'a question'))
  await expect
    .poll(() => desk.evaluate(() => (window as unknown as { heard: unknown[] }).heard), PATIENCE)
    .toHaveLength(1)
})
