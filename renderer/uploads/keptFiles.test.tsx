/*
 * Checks that a failed file outlives the queue it was added to, and that old copies are dropped.
 * The first test takes one file through three queues that draw on the same database; their order
 * matters, as the second one's success removes the entry that the third one looks for. The second
 * test ages two entries by moving the clock.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { dropOldFiles, findKeptFile, keepFile } from './keptFiles'
import { canRetry, UploadQueue } from './UploadQueue'

/** The list of a page, whose service answers as the test says. */
const listOf = (store: (file: File) => Promise<string>) =>
  new UploadQueue({ outlivesPage: true, store: ({ file }) => store(file!) })
const refuse = () => Promise.reject(new Error('No connection'))

test('the next page can try a failed file again; one whose bytes are gone says so', async () => {
  const former = listOf(refuse)
  former.add([new File(['the text'], 'failed.txt')])
  await expect.poll(() => former.files.getState()[0]!.status).toBe('failed')
  // JSON keeps no bytes of a File, so what this queue stores must come from the database.
  const next = listOf((file) => file.text())
  // as it goes through the storage of the tab
  next.bringBack(JSON.parse(JSON.stringify([...former.unarrived, { id: 'unknown', name: 'gone.txt' }])))

  const [failed, gone] = next.files.getState()
  const now = () => next.files.getState()
  await expect.poll(() => now().map(canRetry)).toEqual([true, false])
  await expect.poll(() => now()[1]!.reason).toBe('原文件已不在，请重新添加')
  next.retry(failed!.id)
  await expect.poll(() => next.stored).toEqual(['the text'])

  // it has arrived: nothing of it stays on the disk
  next.remove(gone!.id)
  const third = listOf(refuse)
  third.bringBack([failed!])
  await expect.poll(() => third.files.getState()[0]!.reason).toBe('原文件已不在，请重新添加')
})

test('a file that nobody asks for any more goes with a start after a day', async () => {
  onTestFinished(() => void vi.useRealTimers())
  // Only Date is faked, because polling needs real timers.
  vi.useFakeTimers({ toFake: ['Date'] })
  await keepFile('left', new File(['old'], 'old.txt'))
  vi.setSystemTime(Date.now() + 20 * 3_600_000)
  await keepFile('new', new File(['new'], 'new.txt'))
  // Now 'left' is 25 hours old and 'new' is 5, on either side of the 24 hour limit.
  vi.setSystemTime(Date.now() + 5 * 3_600_000)
  await dropOldFiles()
  // dropOldFiles resolves once the cursor is requested, not when the deletion is done.
  await expect.poll(() => findKeptFile('left')).toBeUndefined()
  expect(await findKeptFile('new')).toBeDefined()
})
