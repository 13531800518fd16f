/*
 * Makes the local media server or the page itself fail, and checks which error code the caller
 * gets and what stays open afterwards. One server and browser serve the shared tests, while each
 * test gets a fresh page, so the globals of one test are gone in the next. Code given to
 * `evaluate` runs in the page, where `tools` and `client` are globals, and what it returns comes
 * back as plain data. A fault set with `server.fail` belongs to the server and not to a page, so
 * it has to be set after the calls that should still succeed and is healed after each test.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { untrustedCertificate } from '../../tests/untrustedCertificate'
import type { RtcClientConfig } from '../types/client'
import type { PublishRequest } from '../types/protocol'
import { openStage, sees, type Stage } from './stage'

let stage: Stage
let page: Page
beforeAll(async () => {
  stage = await openStage()
})
beforeEach(async () => {
  page = await stage.openPage()
})
afterEach(async () => {
  stage.server.heal()
  await stage.closePages()
})
afterAll(() => stage.close())

/**
 * Yields true for a join that worked, or a plain object with code and message. The rejection is
 * caught inside the page because one that left `evaluate` would arrive as Playwright's own error,
 * without the code. The client becomes a global before it joins, so a test can still examine it
 * after a failure.
 */
const join = (config: Partial<RtcClientConfig> = {}, roomId = 'refusals') =>
  page.evaluate(
    async ([server, more, room]) => {
      const { client: made } = tools.makeClient(server, 'anna', more)
      globalThis.client = made
      made.startWaterMark()
      return made.join({ roomId: room }).catch(({ code, message }) => ({ code, message }))
    },
    [stage.server.address, config, roomId] as const,
  )

// Each row holds the attempt, the expected code and text, and, where the server has to play a
// part, the method and the kind of fault. Rows without a fault fail through their own options: a
// bad room id or an empty signature gives 4097, a dead socket address 16388. The attempts are
// functions, so none of them starts while the table is built.
test.each([
  ['a room id with a blank', () => join({}, 'a room'), 4097, /roomId/],
  ['no signature', () => join({ userSig: '' }), 4097, /options is invalid/],
  ['a refused signature', () => join(), 16_388, /Authorization failed/, ['app/config/get', 'refuse']],
  ['a refused login', () => join(), 16_388, /login refused/, ['login', 'refuse']],
  ['a dead socket address', () => join({ wsUrl: 'ws://127.0.0.1:9/' }), 16_388, /WebSocket connect failed/],
] as const)('a join with %s fails and leaves nothing open', async (_case, attempt, code, message, fault?) => {
  if (fault) stage.server.fail(fault[0], fault[1])
  expect(await attempt()).toEqual({ code, message: expect.stringMatching(message) })
  // Runs in the page and may therefore use just the page's globals. The watermark was started
  // before the join and has to outlive its failure, unlike whatever the join itself opened.
  const left = () => [census(), client.getClientState(), client.waterMark !== undefined]
  expect(await page.evaluate(left)).toEqual([{}, 'New', true])
  // and doesn't spoil the next one
  stage.server.heal()
  // The same client joins again with another room id but its old options. Two rows carry their
  // fault in those options and fail once more; the blank was in the room id and the refusals have
  // been healed, so the other three get in.
  expect(await page.evaluate(() => client.join({ roomId: 'next' }).catch(() => false))).toBe(
    !['no signature', 'a dead socket address'].includes(_case),
  )
})

test('a browser without the codec stays outside', async () => {
  await page.evaluate(() => {
    // The offer is replaced before the client is made, so the join finds just VP8 in it. The
    // change lives in this page's prototype and goes away with the page.
    Object.assign(RTCPeerConnection.prototype, { createOffer: async () => ({ type: 'offer', sdp: 'VP8 alone' }) })
  })
  expect(await join()).toMatchObject({ code: 257 })
  expect(await page.evaluate(() => census())).toEqual({})
})

test('a dead first address leads to the next', async () => {
  const { address } = stage.server
  expect(await join({ wsUrl: 'http://127.0.0.1:9', backupWsUrlList: [address] })).toBe(true)
  // The next `join` makes a new client for the same user, so the first one leaves before that.
  await page.evaluate(() => client.leave())
  const sockets = { wsUrl: 'ws://127.0.0.1:9', backupWsUrlList: [`${address.replace('http', 'ws')}/`] }
  expect(await join(sockets)).toBe(true)
})

test('what the server refuses fails with its own code', async () => {
  const other = await stage.openPage()
  const { address } = stage.server
  await other.evaluate(async (server) => {
    await tools.watchRoom(server, 'ben', 'no')
    await tools.sendSample()
  }, address)
  await page.evaluate((server) => tools.watchRoom(server, 'anna', 'no'), address)
  // Waits until the first subscription really delivers. The faults are set after that, as they
  // would otherwise hit ben's publication or this subscription.
  await sees(page, 'ben')
  for (const method of ['publish', 'subscribe']) stage.server.fail(method, 'refuse')
  const outcomes = await page.evaluate(async () => {
    const stream = client.remoteStreams.get('ben')!
    // Without this the stream would still be subscribed, and the call below would not be a new
    // request to the server.
    await client.unsubscribe(stream)
    const asked = [client.subscribe(stream), tools.sendSample()]
    // `allSettled` keeps the order of the calls, so 16393 belongs to the subscription and 16391 to
    // the publication. A call that succeeded would show up as false.
    return (await Promise.allSettled(asked)).map((outcome) => outcome.status === 'rejected' && outcome.reason.code)
  })
  expect(outcomes).toEqual([16_393, 16_391])
})

test('when the picture is refused, the microphone goes off the air, too', async () => {
  const { server } = stage
  await page.evaluate((address) => tools.watchRoom(address, 'anna', 'half'), server.address)
  // The condition refuses just the request that carries video. The one for audio passes, so there
  // is something to take back when the whole publication fails.
  server.fail('publish', 'refuse', (params) => (params as PublishRequest).media.video !== undefined)
  expect(await page.evaluate(() => tools.sendSample().catch(({ code }) => code))).toBe(16_391)
  await expect.poll(() => server.streams('half')).toEqual([])
  server.heal()
  await page.evaluate(() => tools.sendSample())
  // One stream for sound and one for the picture: the failed attempt neither left a remainder nor
  // blocked the second one.
  expect(server.streams('half')).toHaveLength(2)
})

test("a page's handlers that throw stop nothing", async () => {
  const events = await page.evaluate(async (address) => {
    const { client: made, events: told } = tools.makeClient(address, 'anna')
    // Registered before the join, so that handlers already throw while it is under way.
    for (const name of ['members', 'connection-state-changed', 'stream-removed'] as const)
      made.on(name, () => {
        throw new Error('a fault of the page')
      })
    await made.join({ roomId: 'faults' })
    globalThis.client = made
    return new Promise<string[]>((resolve) => {
      // A throwing handler for the same event was registered earlier, so this one is reached just
      // when that error doesn't stop the handlers after it. It is in place before the connection
      // is cut, or the change of state could be missed.
      made.on('connection-state-changed', ({ state }) => state === 'RECOVERY' && resolve(told))
      void fetch(`${address}/control/cut`, { method: 'POST', body: '["anna"]' })
    })
  }, stage.server.address)
  expect(events).toEqual([])
})

test('a publication that is called off at any moment settles', async () => {
  await page.evaluate((server) => tools.watchRoom(server, 'anna', 'off'), stage.server.address)
  const codes = await page.evaluate(async () => {
    const stream = tools.TELVO.createStream({ userId: 'anna', audio: true, video: true })
    await stream.initialize(tools.drawSample().stream)
    const outcomes = []
    // Milliseconds between publishing and calling off, to meet the publication at different
    // stages. Which stage each one meets depends on the speed of the machine.
    for (const moment of [0, 5, 20, 60]) {
      const publishing = client.publish(stream).catch(({ code }) => code)
      await new Promise((resolve) => setTimeout(resolve, moment))
      await client.unpublish(stream)
      // A publication that never settled would hang here until the test times out.
      outcomes.push(await publishing)
    }
    return outcomes.filter((outcome) => typeof outcome === 'number')
  })
  // Publications that finished in time leave no number and are filtered out. At least one has to
  // have been called off, and no other code may occur.
  expect(new Set(codes)).toEqual(new Set([16_391]))
})

test('what waits for the server fails when the user is thrown out', async () => {
  await page.evaluate((server) => tools.watchRoom(server, 'anna', 'ban'), stage.server.address)
  stage.server.fail('publish', 'silence')
  const publishing = page.evaluate(() => tools.sendSample().catch(({ code }) => code))
  // The request has to have reached the server before the user is dropped; otherwise the
  // publication could fail without ever having waited for an answer.
  await expect.poll(() => stage.server.messages.at(-1)?.method).toBe('publish')
  stage.server.drop('anna', 'kicked')
  expect(await publishing).toBe(4097)
})

test('a bare host is reached over TLS, and no secret is told', async () => {
  // A stage of its own, because the shared one has no TLS. The hook at the top doesn't know it,
  // hence the `finally`.
  const secure = await openStage(untrustedCertificate)
  try {
    const [sender, watcher] = [await secure.openPage(), await secure.openPage()]
    const lines: string[] = []
    watcher.on('console', (line) => lines.push(line.text()))
    const host = secure.server.address.replace('https://', '')
    await sender.evaluate(async (server) => {
      const { send } = await tools.enterBare(server, 'live', 'anchor', { packed: true })
      await send(tools.drawSample({ packed: true }).stream)
    }, secure.server.address)
    await watcher.evaluate(async (wsUrl) => {
      const { client: made } = tools.makeClient(wsUrl, 'viewer', { mode: 'live', userSig: 'secret-signature' })
      // The anchor is already sending, so the handlers have to be there before the join announces
      // the stream.
      made.on('stream-added', ({ stream }) => void made.subscribe(stream, { audio: true, video: true }))
      const box = Object.assign(document.createElement('div'), { id: 'live' })
      document.body.append(box)
      made.on('stream-subscribed', ({ stream }) => {
        const timer = setInterval(async () => {
          const [first] = (await made.getRemoteVideoStats()).values()
          // Missing statistics and a count of 0 both mean that nothing has arrived yet; the timer
          // then looks again after 100 ms.
          if (!first?.bytesReceived) return
          clearInterval(timer)
          await stream.play('live')
        }, 100)
      })
      await made.join({ roomId: 'live', role: 'anchor', privateKey: 'secret-key' })
      globalThis.client = made
    }, host)
    await sees(watcher, 'anchor')
    await expect.poll(() => watcher.locator('#live canvas').count()).toBe(1)
    await watcher.evaluate(() => client.leave())
    // These two checks give the last one its meaning: with no lines or uploads at all, the search
    // for secrets would find nothing either. Signature and private key both contain the word
    // searched for.
    expect(lines.length).toBeGreaterThan(10)
    expect(secure.server.uploads.length).toBeGreaterThan(0)
    expect([...lines, ...secure.server.uploads].filter((line) => line.includes('secret'))).toEqual([])
  } finally {
    await secure.close()
  }
})
