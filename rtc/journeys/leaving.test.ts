/*
 * Checks that a client which leaves, is thrown out or has its page closed gives back what it held
 * in the browser and its place on the server. openBusyPage sets up a page with much going on,
 * running adds the browser's worker count to the page's census, and expectQuiet asks until nothing
 * but a worker count of 0 remains. The tests share one stage, so the server is healed and the
 * pages are closed after each of them.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { openStage, sees, type Stage } from './stage'

let stage: Stage
beforeAll(async () => {
  stage = await openStage()
})
afterEach(() => {
  stage.server.heal()
  return stage.closePages()
})
afterAll(() => stage.close())

/** Everything at once: camera and microphone on, somebody cut out on the page, levels measured. */
async function openBusyPage(roomId: string) {
  const [anna, ben] = [await stage.openPage(), await stage.openPage()]
  await stage.allowDevices()
  const place = [stage.server.address, roomId] as const
  // anna sends through the bare client, not the library, and with a packed picture: the mask in it
  // is what gives ben's page somebody to cut out.
  await anna.evaluate(async ([server, room]) => {
    const { send } = await tools.enterBare(server, room, 'anna', { packed: true })
    await send(tools.drawSample({ packed: true }).stream)
  }, place)
  await ben.evaluate(async ([server, room]) => {
    await tools.watchRoom(server, 'ben', room)
    const stream = tools.TELVO.createStream({ userId: 'ben', audio: true, video: true })
    await stream.initialize()
    await client.publish(stream)
    await stream.play(document.body)
    client.enableAudioVolumeEvaluation(100)
  }, place)
  await sees(ben, 'anna')
  return ben
}

const running = async (page: Page) => ({ ...(await page.evaluate(() => census())), workers: page.workers().length })

/**
 * toEqual refuses extra keys, and the census names only kinds that still run, so one forgotten
 * timer, as in { setInterval: 1, workers: 0 }, fails it. It is polled, since some things may end
 * shortly after leaving.
 */
const expectQuiet = (page: Page) => expect.poll(() => running(page)).toEqual({ workers: 0 })

test('after leaving nothing runs on, and the same room can be entered again', async () => {
  const ben = await openBusyPage('leave')
  // the census sees what there is
  expect(await running(ben)).toMatchObject({ WebSocket: 1, RTCPeerConnection: 4, capture: 2, workers: 1 })
  expect(await ben.evaluate(async () => [await client.leave(), client.getClientState()])).toEqual([true, 'Leaved'])
  await expectQuiet(ben)
  expect(stage.server.members('leave')).toEqual(['anna'])
  expect(await ben.evaluate(() => client.join({ roomId: 'leave' }))).toBe(true)
  await sees(ben, 'anna')
})

test('after being thrown out nothing runs on', async () => {
  const ben = await openBusyPage('ban')
  // Nobody calls leave here: the client has to tidy up by itself on the server's word.
  stage.server.drop('ben', 'kicked')
  await expectQuiet(ben)
  expect(await ben.evaluate(() => [events.at(-1), client.getClientState()])).toEqual(['client-banned', 'Leaved'])
})

test('who closes the page leaves at once', async () => {
  const [anna, ben] = [await stage.openPage(), await stage.openPage()]
  for (const [page, name] of [
    [anna, 'anna'],
    [ben, 'ben'],
  ] as const)
    await page.evaluate(([server, user]) => tools.watchRoom(server, user, 'close'), [
      stage.server.address,
      name,
    ] as const)
  const began = Date.now()
  // Without this flag Playwright closes a page without running its beforeunload handlers.
  await ben.close({ runBeforeUnload: true })
  await expect.poll(() => stage.server.members('close')).toEqual(['anna'])
  // the server keeps lost members for 8 s
  expect(Date.now() - began).toBeLessThan(7_000)
})

test('when one of two clients leaves, the log of the other goes on, and so does a volume report', async () => {
  const page = await stage.openPage()
  const { server } = stage
  await page.evaluate(async (address) => {
    const { client: staying } = tools.makeClient(address, 'staying')
    globalThis.client = staying
    const reports = new Promise((resolve) => staying.on('audio-volume', resolve))
    staying.enableAudioVolumeEvaluation(100)
    await staying.join({ roomId: 'not a room' }).catch(() => {})
    await reports
    await staying.join({ roomId: 'log' })
    const { client: leaving } = tools.makeClient(address, 'leaving')
    await leaving.join({ roomId: 'log' })
    await leaving.leave()
    for (let line = 0; line < 10; line++) tools.TELVO.Logger.info('after the other has left')
  }, server.address)
  const mine = () =>
    server.uploads.filter((body) => body.includes('"uid":"staying"') && body.includes('after the other'))
  await expect.poll(mine).not.toEqual([])
})

test.each([
  ['before the room is entered', 'login'],
  ['while the connection is lost', 'cut'],
  ['between the way back and its answer', 'relogin'],
])('leaving ends %s', async (roomId, moment) => {
  const { server } = stage
  const page = await stage.openPage()
  const place = [server.address, 'cleo', moment] as const
  if (moment === 'login') {
    server.fail('login', 'silence')
    await page.evaluate(([address, user]) => {
      const { client: made } = tools.makeClient(address, user)
      globalThis.client = made
      // Kept under a name instead of being returned, since evaluate would wait for a returned
      // promise, and this join gets no answer. The catch turns its rejection into the text that
      // the last check reads.
      Object.assign(globalThis, { joining: made.join({ roomId: 'login' }).catch((error: Error) => error.message) })
    }, place)
  } else {
    await page.evaluate(([address, user, room]) => tools.watchRoom(address, user, room), place)
    // Silenced only after the first login has gone through, so it is the one after the cut that
    // gets no answer.
    if (moment === 'relogin') server.fail('login', 'silence')
    server.cut('cleo')
  }
  const logins = () => server.messages.filter(({ method, userId }) => method === 'login' && userId === 'cleo').length
  // Counted in the same turn as the cut, before another login can come in: with 1 before,
  // "relogin" waits for a second. For "login" the first request may already be counted here, hence
  // the comparison with 0.
  const before = logins()
  if (moment !== 'cut') await expect.poll(logins).toBeGreaterThan(moment === 'login' ? 0 : before)
  expect(await page.evaluate(() => client.leave())).toBe(true)
  await expectQuiet(page)
  if (moment === 'login')
    expect(await page.evaluate(() => (globalThis as unknown as { joining: Promise<string> }).joining)).toBe(
      'the client has left the room',
    )
})
