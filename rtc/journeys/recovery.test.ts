import { afterAll, beforeAll, expect, test } from 'vitest'
import { hears, openStage, sees, type Stage } from './stage'

let stage: Stage
beforeAll(async () => {
  stage = await openStage()
})
afterAll(() => stage.close())

/** Anna and Ben in a room; Anna sends. */
async function openTalk(roomId: string) {
  const enter = async (userId: string) => {
    const page = await stage.openPage()
    const place = [stage.server.address, userId, roomId] as const
    await page.evaluate(([server, user, room]) => tools.watchRoom(server, user, room), place)
    return page
  }
  const [anna, ben] = [await enter('anna'), await enter('ben')]
  await anna.evaluate(async () => Object.assign(globalThis, { stream: await tools.sendSample() }))
  await sees(ben, 'anna')
  return { anna, ben }
}

test.each([
  ['kept', false],
  ['dropped', true],
])('sound and picture go on after a loss for which the session was %s', async (roomId, isLost) => {
  const { anna, ben } = await openTalk(roomId)
  const events = () => ben.evaluate(() => globalThis.events.filter((name) => name !== 'stream-updated'))
  const before = await events()
  stage.server.cut('ben', isLost)
  // asked during the loss: done after it
  await ben.evaluate(() => tools.sendSample())
  await sees(ben, 'anna')
  await hears(ben, 'anna')
  await sees(anna, 'ben')
  expect(await events()).toEqual(before)
})

test('whoever sends is seen again after the server has dropped the session', async () => {
  const { anna, ben } = await openTalk('sender')
  stage.server.cut('anna', true)
  await anna.evaluate(() =>
    (globalThis as unknown as { stream: MediaStream & { muteAudio(): void } }).stream.muteAudio(),
  )
  await expect.poll(() => stage.server.streams('sender').length, { timeout: 10_000 }).toBe(2)
  await sees(ben, 'anna')
  const muted = stage.server.streams('sender').filter(({ info }) => info.audio?.muted)
  expect(muted).toHaveLength(1)
})
