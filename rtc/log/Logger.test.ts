/*
 * Runs the logger on a fake clock with an uploader that collects batches, and checks when entries
 * go out, in which order, and which are dropped. `makeLogger` sets the uploader and the server's
 * address but no room, so each test decides when uploading may begin.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { LogUploadBatch } from '../types/protocol'
import { BURIED_EVENT_CODES } from './eventCodes'
import { Logger } from './Logger'

const SERVER = { timeDiff: 1000, enableLog: true, enableEvent: true }

// Has to precede `new Logger()`, whose constructor already starts an interval. The fixed start
// makes the times of entries predictable.
beforeEach(() => void vi.useFakeTimers({ now: 100_000 }))
afterEach(() => void vi.useRealTimers())

function makeLogger() {
  const logger = new Logger()
  // Silences the console; lines are collected for upload regardless.
  logger.setLogLevel(logger.LogLevel.NONE)
  const batches: LogUploadBatch[] = []
  const upload = vi.fn(async (batch: LogUploadBatch) => void batches.push(batch))
  logger.uploader = { appKey: 'app', upload }
  logger.setServerUrl('server')
  return { logger, batches, upload }
}

test('lines wait for a room, then go out by tens or after 10 s', async () => {
  const { logger, batches } = makeLogger()
  logger.info('before')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(batches).toEqual([])
  logger.setRoomId('room')
  await vi.advanceTimersByTimeAsync(10_000)
  // The tenth line fills a batch and sends it at once, so the clock isn't moved again. The batch
  // of one is the line from before the room, sent by the timer.
  for (let line = 0; line < 10; line++) logger.warn('line', line)
  expect(batches.map(({ type, rid, list }) => [type, rid, list.length])).toEqual([
    ['normal', 'room', 1],
    ['normal', 'room', 10],
  ])
})

test('what could not be uploaded goes out first the next time', async () => {
  const { logger, batches, upload } = makeLogger()
  logger.setRoomId('room')
  upload.mockRejectedValueOnce(new Error('offline'))
  logger.info('first')
  await vi.advanceTimersByTimeAsync(10_000)
  logger.info('second')
  // The failed line went back to the front of the list, so one batch now carries both in their
  // order.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(batches[0]!.list).toMatchObject([{ msg: 'TELVO  first \r\n' }, { msg: 'TELVO  second \r\n' }])
})

test('of what nobody takes, the latest is kept', async () => {
  const { logger, batches } = makeLogger()
  for (let event = 0; event < 1_200; event++) logger.buriedLog({ c: event })
  logger.setAppConfig(SERVER)
  await vi.advanceTimersByTimeAsync(10_000)
  // Without a configuration nothing goes out, and beyond 1000 entries each new one pushes out the
  // oldest. The logger's own early events are therefore gone, too.
  expect(batches.map(({ type, list }) => [type, list.length])).toEqual([['point', 1_000]])
  expect(batches[0]!.list.at(-1)).toMatchObject({ c: 1_199 })
})

test("events carry the server's time, and none is kept where the server wants none", async () => {
  const { logger, batches } = makeLogger()
  logger.setAppConfig(SERVER)
  logger.setRoomUniqueId('stay')
  logger.buriedLog({ c: BURIED_EVENT_CODES.LEAVE }, true)
  expect(batches[0]).toMatchObject({ type: 'point', ruid: 'stay' })
  // The local clock is 1000 ms ahead: 100000 - 1000 = 99000.
  expect(batches[0]!.list.at(-1)).toEqual({ c: BURIED_EVENT_CODES.LEAVE, t: 99_000 })
  logger.setAppConfig({ ...SERVER, enableEvent: false })
  logger.buriedLog({ c: BURIED_EVENT_CODES.LEAVE }, true)
  // Two upload periods pass, so an event that had been kept would have gone out.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(batches).toHaveLength(1)
})
