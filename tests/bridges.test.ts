/*
 * Checks what a page can do through the objects it finds on `window`, and which headers its
 * requests carry. Two local servers run the same code: the application is given the address of one
 * as its service, while the other stands for an outside site. Both note request headers in `seen`,
 * which the tests read afterwards by path. One application serves the whole run. Its tab returns
 * to the desk before each test, but the stored sign-in stays, and the last test needs the one made
 * just before it.
 */
import { createServer, type IncomingHttpHeaders, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import '../shared/bridgeObjects'
import { type Application, launchApplication } from './application'

let application: Application
let service: Server
let site: Server
let tab: Page
let desk: string
const seen = new Map<string, IncomingHttpHeaders>()

const addressOf = (server: Server): string => `http://127.0.0.1:${(server.address() as AddressInfo).port}`

/** Keeps the headers of each request; `/stream` waits in its middle for `/read`, `/away` leads to the other site. */
function startServer(): Promise<Server> {
  let stream: ServerResponse | undefined
  const server = createServer((request, response) => {
    const { method, url = '' } = request
    // The key is path and query without the host, so both servers share one set of keys and a
    // repeated path overwrites. OPTIONS is left out because a preflight alone would otherwise look
    // like a request that arrived.
    if (method !== 'OPTIONS') seen.set(url, request.headers)
    if (url === '/away') return response.writeHead(302, { location: `${addressOf(site)}/landed` }).end()
    if (url === '/stream') {
      response.writeHead(200, { 'content-type': 'text/event-stream' }).write('1')
      stream = response
      return
    }
    if (url === '/read') stream?.end('2')
    // `site` is compared when a request comes, as it is assigned only after this function has
    // delivered its server. For the service the comparison gives false, and spreading false adds
    // no header.
    response.writeHead(200, {
      'content-type': 'text/html',
      ...(server === site && { 'access-control-allow-origin': '*' }),
    })
    // The inline script runs while the page is parsed, so `atFirst` tells whether `tabAPI` was
    // already there for the page's very first script.
    response.end('<script>window.atFirst = typeof tabAPI</script><h1>A page</h1>')
  })
  return new Promise((resolve) => server.listen(0, '127.0.0.1', () => resolve(server)))
}

beforeAll(async () => {
  site = await startServer()
  service = await startServer()
  application = await launchApplication({ service: addressOf(service) })
  tab = await application.page(/#\/desk/)
  desk = tab.url()
})
afterAll(async () => {
  await application.close()
  // `close` alone would leave connections in use open, so these are ended as well.
  for (const server of [service, site]) server.close().closeAllConnections()
})
beforeEach(async () => {
  await tab.goto(desk)
})

/** What a page gets from each of its calls, refusals included. */
const useBridge = (page: Page) =>
  page.evaluate(async () => {
    // A refusal becomes its message, so one denied call doesn't end the survey, and a method that
    // is absent gives undefined. A refused `getTabId` would therefore show as 'string' under
    // `ownTab`, not as 'number'.
    const attempt = (call: Promise<unknown> | undefined) => call?.catch((error: Error) => error.message)
    const { pageChannel, tabAPI, rerovuZuzutopStatistics: statistics } = window
    return {
      atFirst: (window as unknown as { atFirst?: string }).atFirst,
      ownTab: typeof (await attempt(tabAPI?.getTabId?.())),
      tabs: await attempt(tabAPI?.getTabs()),
      read: await attempt(pageChannel?.getStoreValue('ssoSessionId', 'nobody')),
      write: await attempt(pageChannel?.setStoreValue?.('of-a-page', 'kept')),
      appearance: window.desktopAppearance?.initial.resolved,
      setAppearance: await attempt(window.desktopAppearance?.set('light')),
      configuration: typeof window.desktopConfiguration,
      context: typeof (await statistics?.context())?.generation,
      decision: await statistics?.chatDecision(1, 'chat'),
      report: await statistics?.track(1, 'copy_button_click', {}),
    }
  })

test('a tab loses its powers on an outside site and regains them on the desk', async () => {
  const own = { ownTab: 'number', read: 'nobody', configuration: 'object', context: 'number', appearance: 'light' }
  expect(await useBridge(tab)).toMatchObject(own)

  const logged: string[] = []
  tab.on('console', (message) => logged.push(message.text()))
  await tab.goto(addressOf(site))
  const denied = (what: string): string => `Access denied: ${what} is not allowed for external pages`
  expect(await useBridge(tab)).toEqual({
    atFirst: 'object',
    ownTab: 'number',
    tabs: denied('Channel "tab:list"'),
    read: denied('getStoreValue'),
    write: denied('setStoreValue'),
    appearance: 'light',
    setAppearance: 'appearance_denied',
    configuration: 'undefined',
    context: 'undefined',
    decision: { route: 'v2' },
    report: false,
  })
  expect(logged).toContain(`[Security] Blocked IPC invoke to channel "tab:list" from: ${addressOf(site)}/`)

  await tab.goto(desk)
  expect(await useBridge(tab)).toMatchObject(own)
})

test('a listener is removed by the callback that added it, and one that throws stops no other', async () => {
  // Sends from the main process to whichever contents show exactly the tab's address. That address
  // is read in the test and passed in, since the function can't reach the test's variables there.
  const push = async (value: number): Promise<void> => {
    await application.evaluate(
      ({ webContents }, { address, value }) => {
        for (const page of webContents.getAllWebContents()) if (page.getURL() === address) page.send('a-push', value)
      },
      { address: tab.url(), value },
    )
  }
  await tab.evaluate(() => {
    const heard: unknown[] = []
    const removed = (_event: unknown, value: unknown): unknown => heard.push(`removed ${String(value)}`)
    const channel = window.pageChannel
    channel?.receive('a-push', () => {
      throw new Error('a fault of the page')
    })
    channel?.receive('a-push', removed)
    channel?.receive('a-push', (event, value) => heard.push(Object.keys(event as object).length, value))
    Object.assign(window, { heard, stop: () => channel?.removeListener('a-push', removed) })
  })
  const heard = () => tab.evaluate(() => (window as unknown as { heard: unknown[] }).heard)
  await push(1)
  await expect.poll(heard).toContain(1) // else the test's own call could overtake the message
  await tab.evaluate(() => (window as unknown as { stop(): void }).stop())
  await push(2)
  // The first push gives 'removed 1', then 0 and 1 from the last listener: the event it receives
  // has no keys of its own. After `stop` the second push adds just 0 and 2.
  await expect.poll(heard).toEqual(['removed 1', 0, 1, 0, 2])
})

test('the identity of a sign-in reaches the first tab only while that shows an own page', async () => {
  const panel = await application.page(/#\/ai-chat-manager/)
  const listen = (): Promise<void> =>
    tab.evaluate(() => {
      const heard: unknown[] = []
      window.pageChannel?.receive('session:identity', (_event, session) => heard.push(session))
      Object.assign(window, { heard })
    })
  const signIn = async (account_id: string): Promise<void> => {
    await panel.evaluate((id) => {
      window.pageChannel!.send('session:signed-in', { ssoSessionId: 'session', account_id: id })
    }, account_id)
    // `send` gives no answer to wait for, so the store is polled until it holds the new id.
    await expect.poll(() => panel.evaluate(() => window.pageChannel!.getStoreValue('account_id'))).toBe(account_id)
  }
  const heard = () => tab.evaluate(() => (window as unknown as { heard: unknown[] }).heard)
  await listen()
  await signIn('first')
  await expect.poll(heard).toEqual([{ ssoSessionId: 'session', account_id: 'first' }])
  // The outside address ends in the desk's own route, so a check of the hash alone would take it
  // for the desk.
  await tab.goto(`${addressOf(site)}/#/desk`)
  await listen()
  await signIn('second')
  // Absence can't be polled for, so the check comes after `signIn` has seen the new id in the
  // store.
  expect(await heard()).toEqual([])
})

test('identity and client go with requests to the service and to nobody else; answers still stream', async () => {
  await tab.evaluate(() =>
    window.pageChannel?.send('session:signed-in', { ssoSessionId: 'session', account_id: 'user' }),
  )
  await expect.poll(() => tab.evaluate(() => window.pageChannel?.getStoreValue('account_id'))).toBe('user')
  const pieces = await tab.evaluate(
    async ({ service, site }) => {
      await fetch(`${service}/stored?X-Amz-Signature=1`, { mode: 'no-cors' })
      await fetch(`${site}/other`)
      await fetch(`${service}/away`)
      const { body } = await fetch(`${service}/stream`, { headers: { 'X-Requested-With': 'page' } })
      const reader = body!.getReader()
      const next = async () => new TextDecoder().decode((await reader.read()).value)
      // `/read` is asked only once the first piece is here. If answers were held back until
      // complete, this read would wait for an end that nobody triggers.
      const first = await next()
      await fetch(`${service}/read`)
      return [first, await next()]
    },
    { service: addressOf(service), site: addressOf(site) },
  )
  expect(pieces).toEqual(['1', '2'])
  const identity = { cookie: 'ssoSessionId=session;account_id=user', clienttype: '8', version: '1.1.1' }
  expect(seen.get('/stream')).toMatchObject(identity)
  expect(seen.get('/away')).toMatchObject(identity)

  await tab.goto(addressOf(site))
  await tab.evaluate((address) => fetch(`${address}/from-site`, { mode: 'no-cors' }), addressOf(service))
  // The first goes to the service but has a signature in its query, the third is where the
  // service's redirect ends, and the last comes from a foreign page. A path never requested yields
  // the key `missing`, which the pattern matches, so the test fails instead of passing unnoticed.
  for (const address of ['/stored?X-Amz-Signature=1', '/other', '/landed', '/from-site']) {
    expect(Object.keys(seen.get(address) ?? { missing: '' }), address).not.toEqual(
      expect.arrayContaining([expect.stringMatching(/^(cookie|clienttype|version|biosuuid|missing)$/)]),
    )
  }
})

test('a site may lead the user to the service, but not act there in his name', async () => {
  const follow = async (path: string, method: 'get' | 'post'): Promise<IncomingHttpHeaders | undefined> => {
    await tab.goto(`${addressOf(site)}/starts`)
    const action = `${addressOf(service)}${path}`
    await tab.evaluate(
      (form) => {
        document.body.append(Object.assign(document.createElement('form'), form))
        document.forms[0]!.submit()
      },
      { action, method },
    )
    await tab.waitForURL(`${action}*`)
    // A form sent by GET replaces the query with its fields, and with no fields a bare `?`
    // remains: `/visit` is recorded as `/visit?`. The `*` awaited above admits it too.
    return seen.get(method === 'get' ? `${path}?` : path)
  }
  expect(await follow('/visit', 'get')).toMatchObject({
    cookie: expect.stringContaining('account_id=user') as string,
    referer: `${addressOf(site)}/`,
  })
  expect((await follow('/delete', 'post'))?.cookie).toBeUndefined()
})
