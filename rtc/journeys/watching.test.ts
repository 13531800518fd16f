/*
 * Puts a sender into a room first and lets ben enter afterwards, then checks what reaches his
 * page: picture and sound, the events told, and the transparency of a person cut out of the
 * background. The sender uses `enterBare`, the watcher the client that `watchRoom` leaves as a
 * global. Each case has its own room, as all of them share one server.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { hears, openStage, sees, type Stage } from './stage'

let stage: Stage
beforeAll(async () => {
  stage = await openStage()
})
afterEach(() => stage.closePages())
afterAll(() => stage.close())

const watch = (page: Page, roomId: string) =>
  page.evaluate(([server, room]) => tools.watchRoom(server!, 'ben', room!), [stage.server.address, roomId])

test.each([
  ['one stream', 'one', false],
  ['two streams', 'two', true],
])('whoever enters a room sees and hears who is there, sent as %s', async (_case, roomId, isSplit) => {
  const [sender, watcher] = [await stage.openPage(), await stage.openPage()]
  await sender.evaluate(
    async ([server, room, split]) => {
      const { send } = await tools.enterBare(server, room, 'anna')
      const { stream } = tools.drawSample()
      // Sends every track as a stream of its own, both at once.
      if (split) await Promise.all(stream.getTracks().map((track) => send(new MediaStream([track]))))
      else await send(stream)
    },
    [stage.server.address, roomId, isSplit] as const,
  )
  await watch(watcher, roomId)
  await sees(watcher, 'anna')
  await hears(watcher, 'anna')
  const events = await watcher.evaluate(() => globalThis.events)
  // Also with two streams on the server, the page is told of one person once: a second
  // `stream-added` would make the list longer.
  expect(events.filter((name) => ['stream-added', 'stream-subscribed'].includes(name))).toEqual([
    'stream-added',
    'stream-subscribed',
  ])
})

test('a person arrives cut out of their background', async () => {
  const [sender, watcher] = [await stage.openPage(), await stage.openPage()]
  await sender.evaluate(async (server) => {
    const { send } = await tools.enterBare(server, 'cut', 'anna', { packed: true })
    await send(tools.drawSample({ packed: true }).stream)
  }, stage.server.address)
  await watch(watcher, 'cut')
  await sees(watcher, 'anna')
  /** How opaque the frame is in its corner and in its middle. */
  const opacities = () =>
    watcher.evaluate(async () => {
      // The frame comes as an image address and has to be decoded before its size and pixels can
      // be read.
      const picture = new Image()
      picture.src = client.remoteStreams.get('anna')!.getVideoFrame()!
      await picture.decode()
      const canvas = Object.assign(document.createElement('canvas'), { width: picture.width, height: picture.height })
      const pen = canvas.getContext('2d')!
      pen.drawImage(picture, 0, 0)
      // poor pictures leave traces of the mask
      const opacity = (x: number, y: number) => Math.round(pen.getImageData(x, y, 1, 1).data[3]! / 25.5) / 10
      return [opacity(2, 2), opacity(picture.width / 2, picture.height / 2)]
    })
  // Opacity is rounded to tenths: an alpha of 5 gives 0.2, then 0, and one of 250 gives 9.8, then
  // 10, hence 1. Small errors of compression therefore don't matter. Polled, as early frames may
  // be worse.
  await expect.poll(opacities).toEqual([0, 1])
})

test('a page that forbids the worker which cuts people out tells so in their box', async () => {
  // The policy applies to the watcher's page alone; the sender has to work as usual.
  const [sender, watcher] = [await stage.openPage(), await stage.openPage("worker-src 'self'")]
  await sender.evaluate(async (server) => {
    const { send } = await tools.enterBare(server, 'policy', 'anna', { packed: true })
    await send(tools.drawSample({ packed: true }).stream)
  }, stage.server.address)
  await watch(watcher, 'policy')
  await watcher.getByText('the policy of this page forbids the worker').waitFor()
})
