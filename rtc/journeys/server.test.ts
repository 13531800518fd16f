/*
 * Sends a drawn picture from one page to another with `enterBare` and checks its proportions on
 * arrival.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openStage, type Stage } from './stage'

let stage: Stage
beforeAll(async () => {
  stage = await openStage()
})
afterAll(() => stage.close())

test('the local media server carries a picture from one page to another', async () => {
  const [sender, watcher] = [await stage.openPage(), await stage.openPage()]
  const { address } = stage.server
  await sender.evaluate(async (server) => {
    const { send } = await tools.enterBare(server, 'bare', 'anna')
    await send(tools.pictureWithTone().stream)
  }, address)
  // The sender has finished `send` by now, so the room already lists a stream when the watcher
  // enters, and the first entry can be taken without waiting.
  const size = await watcher.evaluate(async (server) => {
    const { room, watch } = await tools.enterBare(server, 'bare', 'ben')
    const { track } = await watch(room.streams![0]!)
    const video = document.createElement('video')
    video.muted = true
    video.srcObject = new MediaStream([track])
    await video.play()
    return [video.videoWidth, video.videoHeight]
  }, address)
  // Compares the ratio because the size itself may shrink on the way: 640 by 480 and 320 by 240
  // both give 1.333.
  expect(size[0]! / size[1]!).toBeCloseTo(4 / 3)
})
