import { afterAll, beforeAll, expect, test } from 'vitest'
import { hears, openStage, sees, type Stage } from './stage'

let stage: Stage
beforeAll(async () => {
  stage = await openStage()
})
afterAll(() => stage.close())

test('two people see and hear each other by camera and microphone', async () => {
  const pages = [await stage.openPage(), await stage.openPage()] as const
  const { address } = stage.server
  for (const [index, page] of pages.entries())
    await page.evaluate(
      async ([server, userId]) => {
        await tools.watchRoom(server, userId, 'talk')
        const stream = tools.TELVO.createStream({ userId, audio: true, video: true })
        await stream.initialize()
        await client.publish(stream)
      },
      [address, ['anna', 'ben'][index]!] as const,
    )
  await sees(pages[0], 'ben')
  await sees(pages[1], 'anna')
  await hears(pages[0], 'ben')
  await hears(pages[1], 'anna')
  expect(stage.server.streams('talk').length).toBe(4)
})
