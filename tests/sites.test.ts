/*
 * Drives the running application against small web servers on loopback addresses and checks what a
 * site may do to it, and what a tab shows when an address, a certificate, a connection or a form
 * goes wrong. The tests share one application and run in order; `titleBar` opens, lists and closes
 * tabs, `desk` is the first tab, and `application.page` finds the page behind a tab. The
 * application reaches its service through a relay, which `cable.pull()` cuts and `cable.plug()`
 * restores. A test that pulls the cable or changes the network has to undo it, or the tests after
 * it start without a connection.
 */
import { createServer, type Server } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import { connect, createServer as createRelay, type AddressInfo, type Socket } from 'node:net'
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test } from 'vitest'
import '../shared/bridgeObjects'
import { type Application, launchApplication } from './application'
import { type LocalService, startLocalService } from './localService'
import { readLog } from './readLog'
import { signIn } from './signIn'
import { untrustedCertificate } from './untrustedCertificate'

let application: Application
let titleBar: Page
let desk: Page
let service: LocalService
let cable: Awaited<ReturnType<typeof layCable>>
let site: Server
/** Not 127.0.0.1, so that it counts as any site in the world. */
let siteAddress: string

// The order matters: the relay needs the port of the running service, and the application is given
// the relay's address at launch. Signing in comes last because it needs the started desk.
beforeAll(async () => {
  site = createServer(({ url = '' }, response) => {
    // For `/redirect?to=ms-msdt:/id` this gives `ms-msdt:/id`, which goes out as the location of a
    // 302. Without `?to=` the target is undefined and the location stays empty.
    const [, target] = url.split('?to=')
    // The path doubles as the title by which tests recognise a tab. It is cut to 20 characters, so
    // that an address of thousands still has a title that can be compared.
    const path = url.split('?')[0]!.slice(0, 20)
    if (path === '/redirect') response.writeHead(302, { location: decodeURIComponent(target ?? '') }).end()
    else {
      // The policy forbids style sheets and inline styles, so the button for selected text is
      // tried on a page that is strict about them.
      response.writeHead(200, { 'content-type': 'text/html', 'content-security-policy': "style-src 'none'" })
      response.end(`<title>${path}</title><p>Some words</p><input>`)
    }
  })
  // Port 0 lets the system pick a free one, which is why the address is read only after listening.
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.2', resolve))
  siteAddress = `http://127.0.0.2:${(site.address() as AddressInfo).port}`
  service = await startLocalService()
  cable = await layCable(Number(new URL(service.origin).port))
  application = await launchApplication({ service: cable.address })
  titleBar = await application.page(/index\.html$/)
  desk = await signIn(application)
})
afterAll(async () => {
  // The optional calls matter when the setup failed halfway and some of these were not assigned.
  // Connections that are kept alive would hold the site's server open, so they are ended as well.
  await application?.close()
  site.close().closeAllConnections()
  cable?.pull()
  await service?.stop()
})
afterEach(async () => {
  // The first tab is the desk, which later tests still need. Others must go, since tests find
  // their own tab as the last one.
  for (const { id } of (await getTabs()).slice(1)) {
    await titleBar.evaluate((tab) => window.browserAPI!.closeTab(tab), id)
  }
})

/** A line to the service that can be pulled out and put in again. */
async function layCable(port: number) {
  // Holds both ends of each connection, so that `pull` can cut the ones that are already open.
  const sockets = new Set<Socket>()
  const relay = createRelay((socket) => {
    const end = connect(port, '127.0.0.1')
    for (const [one, other] of [
      [socket, end],
      [end, socket],
    ] as const) {
      sockets.add(one)
      // An `error` event without a listener would end the test run, and cutting lines causes such
      // errors. Destroying the other end passes the break on, so neither side waits for a peer
      // that is gone.
      one.on('error', () => other.destroy()).on('close', () => sockets.delete(one))
      one.pipe(other)
    }
  })
  const plug = (at: number) => new Promise<void>((resolve) => relay.listen(at, '127.0.0.1', resolve))
  // The first call takes a free port, and `own` keeps it. Later calls listen on that same port,
  // because the application knows no other address.
  await plug(0)
  const own = (relay.address() as AddressInfo).port
  return {
    address: `http://127.0.0.1:${own}`,
    plug: () => plug(own),
    pull() {
      // Closing a server only stops new connections; those in use would go on working until they
      // are destroyed one by one.
      relay.close()
      for (const socket of sockets) socket.destroy()
    },
  }
}

const getTabs = () => titleBar.evaluate(() => window.browserAPI!.getTabs())
const getTitles = async () => (await getTabs()).map(({ title }) => title)

/**
 * Works for plain paths of at most 20 characters, as it waits until the newest tab has the path as
 * its title. That wait shows that the site's answer has arrived before the page is looked up.
 */
async function openSite(path: string): Promise<Page> {
  await titleBar.evaluate((address) => window.browserAPI!.createTab(address), siteAddress + path)
  await expect.poll(async () => (await getTitles()).at(-1)).toBe(path)
  return application.page(siteAddress + path)
}

/** The reasons in the security log, from the given number on. */
const getReasons = (from = 0): string[] =>
  Array.from(readLog(application, 'warn').matchAll(/\[安全事件\] (.*)/g), ([, event]) => {
    // What follows the mark on a log line is JSON, and its `details` field holds the reason that
    // the tests compare.
    return (JSON.parse(event!) as { details: string }).details
  }).slice(from)

/**
 * The texts are compared exactly, and two of them are close: 不允许 and 不支持 are different refusals.
 * The line break in `java\nscript:` moves that address from the first to the second, although
 * parsing drops the break and names the protocol `javascript:` both times. The last address is
 * well formed and is refused for its length.
 */
const HOSTILE: Array<[address: string, reason: string]> = [
  ['SheLL:startup', '不允许的协议: shell:'],
  ['FILE:///etc/passwd', '不允许的协议: file:'],
  [' \tjavascript:alert(1)', '不允许的协议: javascript:'],
  ['java\nscript:alert(1)', '不支持的协议: javascript:'],
  ['data:text/html,<h1>', '不允许的协议: data:'],
  ['ms-msdt:/id', '不允许的协议: ms-msdt:'],
  ['zoommtg:x', '不支持的协议: zoommtg:'],
  ['http://site test/', 'URL格式无效'],
  [`http://site.test/${'a'.repeat(2_200_000)}`, 'URL格式无效'],
]

test('no message of a page, new window, link, redirect or second start opens a hostile address', async () => {
  const page = await openSite('/hostile')
  const before = await getTabs()
  const getAddresses = async () => (await getTabs()).map(({ url }) => url)
  // Marks how much of the log has been dealt with. Each step compares only what was added after
  // it, so an entry too many makes that step or the next one fail.
  let logged = getReasons().length
  const expectReasons = async (reasons: string[]): Promise<void> => {
    // pages and windows report side by side
    await expect.poll(() => getReasons(logged).toSorted()).toEqual(reasons.toSorted())
    // Moves on only after the comparison has succeeded, so that the next step doesn't meet the
    // same entries again.
    logged += reasons.length
  }
  const addresses = HOSTILE.map(([address]) => address)
  const reasons = HOSTILE.map(([, reason]) => reason)

  // Only rejections are collected. An address that was let through would leave the list one short
  // and fail the comparison below.
  const refusals = await desk.evaluate(async (all) => {
    const refused: string[] = []
    for (const address of all) {
      await window.tabAPI!.createTab(address).catch((error: Error) => refused.push(error.message))
    }
    return refused
  }, addresses)
  expect(refusals).toEqual(reasons.map((reason) => `安全验证失败: ${reason}`))
  await expectReasons(reasons)

  // `navigate` answers with a result instead of rejecting, and its reasons are worded differently
  // from those of `createTab`. The id is that of the site's tab, which must stay where it is.
  const moves = await desk.evaluate(
    ({ all, id }) => Promise.all(all.map((address) => window.tabAPI!.navigate(id, address))),
    { all: ['java\nscript:alert(1)', 'FILE:///etc/passwd', 'http://site test/'], id: before.at(-1)!.id },
  )
  const errors = ['Unsupported protocol', 'Unsupported protocol', 'Invalid URL']
  expect(moves).toEqual(errors.map((error) => ({ success: false, error })))
  await expectReasons(errors)

  // Imitates a second start of the program with the address as its argument.
  await application.evaluate(({ app }, words) => {
    for (const word of words) app.emit('second-instance', {}, ['program', word])
  }, addresses)
  // Just the two addresses that begin with `http` leave an entry here. The other seven are
  // expected to add nothing, and an entry from one of them would break the comparison.
  await expectReasons(HOSTILE.filter(([address]) => address.startsWith('http')).map(([, reason]) => reason))

  await page.evaluate(() => ['FILE:///etc/passwd', 'SheLL:startup'].forEach((address) => window.open(address)))
  await expectReasons(['不允许的协议: file:', '不允许的协议: shell:'])

  const follow = (address: string): Promise<void> =>
    page.evaluate((target) => {
      // A real link in the document is clicked, so that the move starts in the page itself and not
      // through a bridge of the application.
      const link = Object.assign(document.createElement('a'), { href: target })
      document.body.append(link)
      link.click()
    }, address)
  for (const address of ['FILE:///etc/passwd', 'data:text/html,<h1>', 'ms-msdt:/id']) await follow(address)
  await expectReasons(['不允许的协议: file:', '不允许的协议: data:', '不允许的协议: ms-msdt:'])
  // The link is an ordinary address of the site; the protocol to refuse appears only in the
  // server's answer. A check of the clicked address alone would miss it.
  await follow('/redirect?to=ms-msdt:/id')
  await expectReasons(['不允许的协议: ms-msdt:'])
  // Has to come before the next redirect, which ends on an error page. Up to here no tab may have
  // been added or moved.
  expect(await getAddresses()).toEqual(before.map(({ url }) => url))
  await follow('/redirect?to=file:///etc/passwd')
  await expectReasons(['ERR_UNSAFE_REDIRECT'])
  await page.getByText('ERR_UNSAFE_REDIRECT').waitFor()

  // A refusal in the log doesn't prove that nothing was started, so the recorded calls are
  // searched for any name with "open" in it.
  const started = await application.evaluate(({ standIn }) => standIn.recordedCalls.map(({ name }) => name))
  expect(started.filter((name) => /open/i.test(name))).toEqual([])
})

test('what only looks dangerous opens as what it is', async () => {
  const { host } = new URL(siteAddress)
  // In order: a protocol in capitals, a host name that is really the user name before the `@`, a
  // service address inside a query, a tab character that parsing removes, and a path of 12,001
  // characters. The last one gets the title `/longlonglonglonglon`, its first 20 characters.
  const addresses = [
    `HTTP://${host}/capitals`,
    `http://www.ondrel.example@${host}/user-name`,
    `${siteAddress}/shared?url=${cable.address}/desk?chatId=1`,
    `${siteAddress}/\tbreak`,
    `${siteAddress}/${'long'.repeat(3000)}`,
  ]
  // One after the other, because the titles are compared in the order in which the tabs were
  // opened.
  for (const address of addresses) await desk.evaluate((target) => window.tabAPI!.createTab(target), address)
  await expect
    .poll(async () => (await getTitles()).slice(1))
    .toEqual(['/capitals', '/user-name', '/shared', '/break', '/longlonglonglonglon'])
})

test('a site reaches its tab, notifications and the side panel, and nothing else', async () => {
  const page = await openSite('/powers')
  const allowed = await page.evaluate(async () => {
    const { tabAPI, downloadAPI, aiChat, pageChannel } = window
    const names: string[] = []
    for (const bridge of [tabAPI, downloadAPI, aiChat, pageChannel]) {
      for (const [name, call] of Object.entries(bridge!)) {
        // these only listen; what is sent is judged by its name
        if (/receive|remove|once|^on|^send/i.test(name)) continue
        // The same argument goes to each function, and for one that takes a channel it names a
        // channel. Only a rejection that begins with "Access denied" counts as refused; any other
        // error means that the call got past the check, so its name is noted too.
        await (call as (value: string) => Promise<unknown>)('tab:list').then(
          () => names.push(name),
          (error: Error) => error.message.startsWith('Access denied') || names.push(name),
        )
      }
    }
    return names
  })
  // The order is that of the bridges in the loop and of the functions within each. A function
  // added to a bridge and open to sites makes this fail until it is listed.
  expect(allowed).toEqual(['getTabId', 'showNotification', 'toogleAiChat', 'setAiChatWidth'])
})

test('selected text goes to the side panel, once, by mouse or by keyboard', async () => {
  const page = await openSite('/selection')
  const panel = await application.page('#/ai-chat-manager')
  // The list lives in the panel's window because the listener runs there; `heard` fetches it anew
  // for each poll. A quote that was sent twice would show up as a second entry.
  await panel.evaluate(() => {
    const heard: unknown[] = []
    Object.assign(window, { heard })
    window.pageChannel!.receive('side-panel:quote', (_event, text) => heard.push(text))
  })
  const heard = () => panel.evaluate(() => (window as unknown as { heard: unknown[] }).heard)
  const button = page.locator('#ondrel-ai-text-button')

  // Three clicks select the whole paragraph, while two, further down, select just the word under
  // the pointer.
  await page.getByText('Some words').click({ clickCount: 3 })
  await button.click()
  await expect.poll(heard).toEqual(['Some words'])
  await button.waitFor({ state: 'hidden' })
  // the page has made room for the panel, which hides the button too
  await page.waitForFunction(() => innerWidth < 1280)

  // Puts the keyboard into the site's page first. Finding it in the panel at the end is then an
  // effect of the second quote and not left over from the first.
  await application.evaluate(({ webContents }) =>
    webContents
      .getAllWebContents()
      .find((one) => one.getURL().endsWith('/selection'))!
      .focus(),
  )
  await page.getByText('Some words').dblclick({ position: { x: 10, y: 8 } })
  await button.focus()
  await page.keyboard.press('Enter')
  await expect.poll(heard).toEqual(['Some words', 'Some'])
  await button.waitFor({ state: 'hidden' })
  const focused = () => application.evaluate(({ webContents }) => webContents.getFocusedWebContents()?.getURL())
  await expect.poll(focused).toMatch(/ai-chat-manager$/)

  // 11 + 1000 × 19 = 19,011 characters, well above the 10,000 at which a quote is cut.
  await page.evaluate(() => void (document.body.textContent = `Some words ${'of a long contract '.repeat(1000)}`))
  await page.getByText('Some words').click({ clickCount: 3, position: { x: 10, y: 8 } })
  await button.click()
  await panel.getByText('选中的内容太长，只引用了前 10000 字').waitFor()
})

// The first column only names the case. Names under `.invalid` are reserved and don't resolve; the
// second address relies on nothing listening at port 1234.
test.each([
  [
    'an unknown host',
    'http://nowhere.invalid/a',
    '检查 nowhere.invalid/a 中是否有错误。',
    'DNS_PROBE_FINISHED_NXDOMAIN',
  ],
  ['a refused connection', 'http://127.0.0.2:1234/', '检查 127.0.0.2:1234/ 中是否有错误。', 'ERR_CONNECTION_REFUSED'],
])('%s is explained', async (_why, address, advice, code) => {
  await titleBar.evaluate((target) => window.browserAPI!.createTab(target), address)
  const page = await application.page('chrome-error:')
  await page.getByText(advice).waitFor()
  await page.getByText(code).waitFor()
  // The page itself is at a `chrome-error:` address, yet the tab must go on showing the one that
  // was asked for.
  expect((await getTabs()).at(-1)).toMatchObject({ url: address, title: '网页无法访问' })
})

test('the way back is offered within a page and from an address that leads nowhere', async () => {
  const page = await openSite('/first')
  const back = titleBar.getByRole('button', { name: '后退' })
  // Chromium may pass over history entries that a page adds before the user has touched it, so the
  // page is clicked first.
  await page.getByText('Some words').click()
  // Adds an entry without loading anything. The title stays `/first`, which is why the address is
  // polled after going back.
  await page.evaluate(() => history.pushState(0, '', '/second'))
  await back.click()
  await expect.poll(() => page.url()).toBe(`${siteAddress}/first`)
  await page.evaluate(() => void (location.href = 'http://nowhere.invalid/'))
  await expect.poll(async () => (await getTitles()).at(-1)).toBe('网页无法访问')
  await back.click()
  await expect.poll(async () => (await getTitles()).at(-1)).toBe('/first')
})

test('a certificate that nobody signed keeps the site away', async () => {
  const secureSite = createSecureServer(untrustedCertificate, (_request, response) => response.end('secret'))
  // Registered before the server listens, so that it is closed even if a later step fails.
  onTestFinished(() => secureSite.close().closeAllConnections())
  await new Promise<void>((resolve) => secureSite.listen(0, '127.0.0.2', resolve))
  const address = `https://127.0.0.2:${(secureSite.address() as AddressInfo).port}/`
  await titleBar.evaluate((target) => window.browserAPI!.createTab(target), address)
  const page = await application.page('chrome-error:')
  await page.getByText('您的连接不是私密连接').waitFor()
  // Any certificate error will do, as the exact code depends on what is wrong with the
  // certificate.
  await page.getByText(/^ERR_CERT_/).waitFor()
  expect((await getTabs()).at(-1)).toMatchObject({ url: address, title: '连接不安全' })
})

test('a tab that never got its page gets it as soon as the connection is back', async () => {
  await openSite('/late')
  const [deskTitle] = await getTitles()
  // Only the event of a failed load is imitated; the site answers all the time. A new attempt can
  // therefore succeed at once, with no connection to restore. The final `true` says that the main
  // frame failed.
  await application.evaluate(({ webContents }) => {
    const page = webContents.getAllWebContents().find((contents) => contents.getURL().endsWith('/late'))!
    page.emit('did-fail-load', {}, -106, 'ERR_INTERNET_DISCONNECTED', page.getURL(), true)
  })
  await expect.poll(getTitles).toEqual([deskTitle, '网络连接中断'])
  await expect.poll(getTitles).toEqual([deskTitle, '/late'])
})

/** Whether the computer itself has one. */
const setNetwork = (isThere: boolean) =>
  application.evaluate(({ net }, isOnline) => void Object.assign(net, { isOnline: () => isOnline }), isThere)

test('without a connection every tab says so; afterwards each is as it was', { timeout: 120_000 }, async () => {
  const page = await openSite('/before')
  // The second address gives the tab something to go back to. Otherwise the refused `goBack`
  // further down would prove nothing.
  await page.evaluate(() => void (location.href = '/form'))
  await expect.poll(async () => (await getTitles()).at(-1)).toBe('/form')
  await page.getByRole('textbox').fill('typed before')
  // A property of the window is lost when the page is loaded again, so finding it at the end shows
  // that the desk was kept.
  await desk.evaluate(() => Object.assign(window, { mark: 'the same page' }))
  const tabs = await getTabs()

  // Only the desk depends on the service, so it alone reports the loss at first. The other tab
  // follows once the computer itself counts as offline.
  cable.pull()
  // the site can be reached all the same
  await expect.poll(getTitles).toEqual(['网络连接中断', '/form'])
  await setNetwork(false)
  await expect.poll(getTitles).toEqual(['网络连接中断', '网络连接中断'])
  const cover = await application.page('#/offline')
  await cover.getByText('未连接到互联网').waitFor()
  const getTopPage = () =>
    application.evaluate(({ BrowserWindow }) => {
      // Later children lie above earlier ones, so the last view is the one that the user sees.
      const views = BrowserWindow.getAllWindows()[0]!.contentView.children as Electron.WebContentsView[]
      return views.at(-1)!.webContents.getURL()
    })
  // Ends with the form's tab active, which is the page expected on top when the cover goes.
  for (const { id } of tabs) {
    await titleBar.evaluate((tab) => window.browserAPI!.activateTab(tab), id)
    await expect.poll(getTopPage).toContain('#/offline')
  }

  // what is pressed now isn't meant for the page below
  for (const key of ['F5', 'Control+r', 'Alt+ArrowLeft']) await cover.keyboard.press(key)
  await titleBar.getByRole('button', { name: '刷新' }).click()
  expect(await titleBar.evaluate((id) => window.browserAPI!.goBack(id), tabs[1]!.id)).toEqual({ success: false })

  // The network still counts as offline here. The service answering again must be enough to lift
  // the cover.
  await cable.plug()
  await expect.poll(getTabs).toEqual(tabs)
  await expect.poll(getTopPage).toBe(`${siteAddress}/form`)
  // A text that was typed and not sent would be gone if the page had been loaded again.
  expect(await page.getByRole('textbox').inputValue()).toBe('typed before')
  expect(await desk.evaluate(() => (window as unknown as { mark: string }).mark)).toBe('the same page')
  // The application is shared, so the tests that follow need this put back.
  await setNetwork(true)
})

test('what is typed while calls to the service fail is there afterwards', async () => {
  const [{ id } = { id: 0 }] = await getTabs()
  await titleBar.evaluate((tab) => window.browserAPI!.activateTab(tab), id)
  await desk.getByRole('textbox').click()
  // `typeFor` types into whatever has the focus, so the desk must have it at the start.
  await application.evaluate(({ webContents }, address) => {
    webContents
      .getAllWebContents()
      .find((page) => page.getURL() === address)!
      .focus()
  }, desk.url())
  const getFocused = () => application.evaluate(({ webContents }) => webContents.getFocusedWebContents()!.getURL())
  let typed = ''
  /** As a person does: into whatever has the keyboard. */
  const typeFor = async (seconds: number) => {
    for (const end = Date.now() + seconds * 1000; Date.now() < end;) {
      // Counts upwards: an empty text gives "1 ", and "1 " splits into two parts and gives "2 ". A
      // lost, doubled or misplaced number is then plain to see in the comparison.
      const text = `${typed.split(' ').length} `
      // The focus is asked for before each number. If something took the keyboard away during the
      // failure, the typing would land there and be missing from the desk.
      await (await application.page(await getFocused())).keyboard.type(text, { delay: 60 })
      typed += text
    }
  }
  await typeFor(1)
  cable.pull()
  await typeFor(16)
  await cable.plug()
  await typeFor(2)
  expect(await desk.getByRole('textbox').inputValue()).toBe(typed)
})

/** Answers how to ask which boxes the host has opened since. */
async function followBoxes() {
  // The replacement notes each box and resolves at once, so no real dialog waits for a click. Each
  // call of `followBoxes` begins with an empty list.
  await application.evaluate(({ dialog }) => {
    const boxes: unknown[] = []
    Object.assign(globalThis, { boxes })
    Object.assign(dialog, { showMessageBox: async (_window: unknown, box: unknown) => boxes.push(box) })
  })
  return () => application.evaluate(() => (globalThis as unknown as { boxes: { message: string }[] }).boxes)
}

test.each([
  ['its own address', '/order', ''],
  ['a new window', '/pay', '_blank'],
])('a form for %s that gets no answer stays, and is never visited in its place', async (_why, action, target) => {
  const received: string[] = []
  const shop = createServer((request, response) => {
    // Browsers ask for this icon on their own, and it would disturb the comparison of requests at
    // the end.
    if (request.url === '/favicon.ico') return void response.writeHead(404).end()
    received.push(`${request.method} ${request.url}`)
    // the connection drops before the answer
    if (request.method === 'POST') return void request.socket.destroy()
    // A browser may repeat a request when a reused connection turns out to be dead. Closing after
    // each answer gives the form a new connection, so that a lost answer is really lost.
    response.writeHead(200, { 'content-type': 'text/html', connection: 'close' })
    response.end(`<title>Order</title><form method="post" action="${action}" target="${target}">
      <textarea name="wish"></textarea><button>Buy</button></form>`)
  })
  onTestFinished(() => shop.close().closeAllConnections())
  await new Promise<void>((resolve) => shop.listen(0, '127.0.0.3', resolve))
  const address = `http://127.0.0.3:${(shop.address() as AddressInfo).port}`
  const getBoxes = await followBoxes()

  await titleBar.evaluate((page) => window.browserAPI!.createTab(page), `${address}/order`)
  const page = await application.page(`${address}/order`)
  await page.getByRole('textbox').click()
  await page.keyboard.type('two books')
  await page.getByRole('button', { name: 'Buy' }).click()
  await expect.poll(getBoxes).toMatchObject([{ message: '刚才提交的内容可能没有送达' }])

  // The shop isn't behind this cable. Cutting and restoring it sets off the recovery of tabs,
  // which must not fetch the form's target or load the order page again.
  cable.pull()
  await expect.poll(async () => (await getTitles())[0]).toBe('网络连接中断')
  await cable.plug()
  await expect.poll(async () => (await getTitles())[0]).not.toBe('网络连接中断')
  // One tab is left besides the desk, also in the case where the form was sent to a new window.
  expect((await getTitles()).slice(1)).toEqual(['Order'])
  expect(await page.getByRole('textbox').inputValue()).toBe('two books')
  expect(received).toContain(`POST ${action}`)
  // A second entry would mean that an address was visited in place of the lost answer: `GET /pay`
  // in one case, another `GET /order` in the other.
  expect(received.filter((request) => request.startsWith('GET'))).toEqual(['GET /order'])
})

test('the way back leads over an answer that its site lets nobody keep, and sends no form again', async () => {
  const received: string[] = []
  const pages: Record<string, string> = {
    '/search': '<form method="post" action="/hits"><input name="words"><button>Search</button></form>',
    '/hits': '<a href="/hit">The first hit</a>',
    '/hit': '',
  }
  const library = createServer(({ method, url = '' }, response) => {
    if (!(url in pages)) return void response.writeHead(404).end()
    received.push(`${method} ${url}`)
    // `no-store` keeps the answer to the form out of the cache, so going back to it would take
    // sending the form again.
    response.writeHead(200, { 'content-type': 'text/html', ...(url === '/hits' && { 'cache-control': 'no-store' }) })
    response.end(`<title>${url}</title>${pages[url]}`)
  })
  onTestFinished(() => library.close().closeAllConnections())
  await new Promise<void>((resolve) => library.listen(0, '127.0.0.4', resolve))
  const address = `http://127.0.0.4:${(library.address() as AddressInfo).port}`
  const boxes = await followBoxes()
  const expectTitle = (title: string) => expect.poll(async () => (await getTitles()).at(-1)).toBe(title)

  await titleBar.evaluate((page) => window.browserAPI!.createTab(page), `${address}/search`)
  const page = await application.page(`${address}/search`)
  await page.getByRole('textbox').fill('birds')
  await page.getByRole('button').click()
  await page.getByRole('link').click()
  await expectTitle('/hit')
  const back = titleBar.getByRole('button', { name: '后退' })
  // Lands on the answer that wasn't kept. An error page must appear instead of a second POST, and
  // the next step back must lead past it.
  await back.click()
  await page.getByRole('heading', { name: '无法访问此网站' }).waitFor()
  await back.click()
  await expectTitle('/search')
  expect(await page.getByRole('textbox').inputValue()).toBe('birds')
  expect(await boxes()).toEqual([])
  // Compares just the beginning, since going back to the search may or may not fetch it again.
  expect(received.slice(0, 3)).toEqual(['GET /search', 'POST /hits', 'GET /hit'])
  // Counts requests of either method, so neither a repeated POST nor a GET in its place would
  // pass.
  expect(received.filter((request) => request.endsWith('/hits'))).toHaveLength(1)
})
