/*
 * Breaks sockets, sessions and media connections of two people in a room and checks that sound and
 * picture come back. openTalk brings both in, lets the first one send and returns once the second
 * has seen new frames, so that each loss hits a running talk. The tests run at the same time
 * against one server; cuts and refusals are aimed at user ids, which begin with the room's name to
 * keep the talks apart.
 */
import { afterAll, beforeAll, test, type TestContext, vi } from 'vitest'
import { hears, openStage, sees, type Stage } from './stage'

// browsers take 15 s to give a connection up, and more when they are busy
vi.setConfig({ testTimeout: 120_000 })

let stage: Stage
beforeAll(async () => {
  stage = await openStage()
})
afterAll(() => stage.close())

/** Two people in a room, whose names begin with its own: the first one sends. They stay until the test is over. */
async function openTalk(roomId: string, onTestFinished: TestContext['onTestFinished']) {
  const enter = async (name: string) => {
    const [page, userId] = [await stage.openPage(), `${roomId}-${name}`]
    // Closed per test: a common afterEach would also close the pages of tests that still run.
    onTestFinished(() => page.close())
    const place = [stage.server.address, userId, roomId] as const
    await page.evaluate(([server, user, room]) => tools.watchRoom(server, user, room), place)
    return { page, userId }
  }
  const [anna, ben] = [await enter('anna'), await enter('ben')]
  await anna.page.evaluate(() => tools.sendSample())
  await sees(ben.page, anna.userId)
  return { anna, ben }
}

test.concurrent.for([
  ['kept', false],
  ['dropped', true],
] as const)(
  'sound and picture go on after a loss for which the session was %s',
  async ([roomId, isLost], { onTestFinished }) => {
    const { anna, ben } = await openTalk(roomId, onTestFinished)
    // Updates may come with the recovery, but a stream that is removed, added or subscribed again
    // makes the lists differ.
    const events = () => ben.page.evaluate(() => globalThis.events.filter((name) => name !== 'stream-updated').join())
    const before = await events()
    stage.server.cut(ben.userId, isLost)
    // asked during the loss: done after it
    await ben.page.evaluate(() => tools.sendSample())
    await sees(ben.page, anna.userId)
    await hears(ben.page, anna.userId)
    await sees(anna.page, ben.userId)
    if ((await events()) !== before) throw new Error(`the page had to do something: ${await events()}`)
  },
)

test.concurrent('whoever sends is seen again after the server has dropped the session', async ({
  expect,
  onTestFinished,
}) => {
  const { anna, ben } = await openTalk('sender', onTestFinished)
  stage.server.cut(anna.userId, true)
  await anna.page.evaluate(() => own.muteAudio())
  await expect.poll(() => stage.server.streams('sender').length).toBe(2)
  await sees(ben.page, anna.userId)
  // The mute was asked for after the cut, so it has to be part of what is published anew.
  expect(stage.server.streams('sender').filter(({ info }) => info.audio?.muted)).toHaveLength(1)
})

test.concurrent('media connections that fail are replaced', async ({ onTestFinished }) => {
  const { anna, ben } = await openTalk('media', onTestFinished)
  await ben.page.evaluate(() => tools.sendSample())
  await sees(anna.page, ben.userId)
  // the first attempt to replace one is refused
  for (const method of ['publish', 'subscribe']) {
    // Declared per method, so one publish and one subscribe are refused. Calls by others or
    // without this text pass and don't use the refusal up; after the first match isFirst stays
    // false.
    let isFirst = true
    stage.server.fail(method, 'refuse', (params, userId) => {
      const isMeant = isFirst && userId === ben.userId && JSON.stringify(params).includes('video 9')
      isFirst &&= !isMeant
      return isMeant
    })
  }
  stage.server.breakMedia(ben.userId)
  await ben.page.evaluate(() => new Promise((resolve) => client.on('error', resolve)))
  await sees(ben.page, anna.userId)
  await sees(anna.page, ben.userId)
})
