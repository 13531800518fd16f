/*
 * Lets two viewers follow one hand-made page, where the second finishes a picture only when the
 * test calls hearAgain. Frames are fed in by hand, and what the page is told and what each viewer
 * sees are compared.
 */
import { expect, test } from 'vitest'
import type { WebContents } from '../contents/webContents'
import { followPictures } from './pictures'

const settle = () => new Promise((resolve) => setTimeout(resolve))

test('a viewer that has stopped hearing holds up no other, and gets the newest picture when it hears again', async () => {
  let draw: (frame: { data: string; metadata: { timestamp: number }; sessionId: number }) => void
  const told: string[] = []
  const contents = {
    isDestroyed: () => false,
    listenToPage: (handlers: Record<string, typeof draw>) => {
      // Each new viewer starts the film anew, so the latest handler serves both.
      draw = handlers['Page.screencastFrame']!
      return () => {}
    },
    page: { tell: (command: string) => void told.push(command) },
  } as unknown as WebContents

  const seen = { quick: [] as string[], deaf: [] as string[] }
  let hearAgain = (): void => {}
  followPictures(async (_page, picture) => void seen.quick.push(picture)).set([contents])
  followPictures((_page, picture) => {
    seen.deaf.push(picture)
    return new Promise((resolve) => (hearAgain = resolve))
  }).set([contents])
  // Forgets the commands that started and stopped the film.
  told.length = 0

  // one comes too late
  for (const timestamp of [1, 2, 3, 2]) {
    draw!({ data: `${timestamp}`, metadata: { timestamp }, sessionId: 1 })
    await settle()
  }
  expect(told).toEqual(Array(4).fill('Page.screencastFrameAck'))
  // The late frame is acknowledged but shown to nobody.
  expect(seen).toEqual({ quick: ['1', '2', '3'], deaf: ['1'] })
  hearAgain()
  await settle()
  // Picture 2 was replaced by 3 while the viewer was busy.
  expect(seen.deaf).toEqual(['1', '3'])
})
