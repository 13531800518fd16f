/*
 * Runs the manager and the history against a real temporary folder, with an emitter in place of
 * the shell's item and a Map in place of the stored file. `start` tracks an item, its events drive
 * the download to its end, and the tests compare the history, the running downloads and the
 * folder. An ending that waits for an answer or a deletion is recorded later, hence `vi.waitFor`.
 * Folder, store and manager are new for each test, so no path stays held.
 */
import { EventEmitter } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { DownloadItem } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DownloadRecord } from '../../shared/channels/downloads'
import { DownloadHistory } from './DownloadHistory'
import { DownloadWindowManager } from './DownloadWindowManager'

/**
 * `pause` and `resume` are mere spies and `getState` stays at 'progressing', so what a test sees
 * of a pause comes from the manager's record.
 */
class Item extends EventEmitter {
  savePath = ''
  received = 0
  total = 100
  constructor(private readonly name: string) {
    super()
  }
  getFilename = () => this.name
  getURL = () => `https://site.test/${this.name}`
  getMimeType = () => ''
  getTotalBytes = () => this.total
  getReceivedBytes = () => this.received
  getState = () => 'progressing'
  pause = vi.fn()
  resume = vi.fn()
  /**
   * Emits within the call, so the manager must have set marks such as `isUnwanted` before it
   * cancels.
   */
  cancel = () => void this.emit('done', {}, 'cancelled')
  setSavePath(path: string) {
    this.savePath = path
    writeFileSync(path, 'half')
  }
  /**
   * A whole file contains the item's name, which tells the tests whose file lies at a path.
   */
  arrive(state: 'completed' | 'interrupted' = 'completed') {
    if (state === 'completed') writeFileSync(this.savePath, this.name)
    this.emit('done', {}, state)
  }
}

let folder: string
let writes: number
let history: DownloadHistory
let manager: DownloadWindowManager
const onChanged = vi.fn<(record: DownloadRecord) => void>()

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'downloads-'))
  writes = 0
  const stored = new Map<string, unknown>()
  const store = {
    get: (key: string) => structuredClone(stored.get(key)),
    set: (key: string, value: unknown) => void (writes++, stored.set(key, value)),
  }
  history = new DownloadHistory(store)
  manager = new DownloadWindowManager({ folder: () => folder, history, onChanged })
})
afterEach(() => {
  // One test fakes the clock, and must not leave it to the next, even when it fails.
  vi.useRealTimers()
  rmSync(folder, { recursive: true })
})

function start(name: string, ...more: [Parameters<DownloadWindowManager['track']>[1]?]): Item & { id: string } {
  const item = new Item(name)
  manager.track(item as unknown as DownloadItem, ...more)
  return Object.assign(item, { id: manager.getDownloads().at(-1)!.id })
}
const names = (): string[] => history.list().map(({ filename, state }) => `${filename} ${state}`)

test.each([
  [true, 'completed', ['small.exe']],
  [false, 'cancelled', []],
])('a file that is whole before the user answers %s is %s', async (isWanted, state, files) => {
  const item = new Item('small.exe')
  let answer!: (isWanted: boolean) => void
  manager.track(item as unknown as DownloadItem, undefined, new Promise((resolve) => (answer = resolve)))
  item.arrive()
  // Whole, but still under its provisional name: `end` waits for the answer before it calls
  // `takePlace`.
  expect(readdirSync(folder)).toEqual(['small.exe.part'])
  answer(isWanted)
  await vi.waitFor(() => expect(names()).toEqual([`small.exe ${state}`]))
  expect(readdirSync(folder)).toEqual(files)
  // `end` has set `finishTime` by then, and `holdUntil` leaves an ended item alone.
  expect(item.resume).not.toHaveBeenCalled()
})

test('downloads of one name never share a file, and cancelling one leaves the others', async () => {
  // Takes the plain name on the disk, so the first download gets (1). The second finds (1) only
  // among the held paths, since the disk has just its .part file, and gets (2).
  writeFileSync(join(folder, 'a.b.c'), '')
  const [, , third] = [start('a.b.c'), start('a.b.c'), start('README')]
  const fourth = start('readme')
  expect(manager.getDownloads().map(({ filename }) => filename)).toEqual([
    'a.b (1).c',
    'a.b (2).c',
    'README',
    'readme (1)',
  ])
  third.arrive()
  expect(manager.cancelDownload(fourth.id)).toEqual({ success: true })
  await vi.waitFor(() => expect(names()).toEqual(['readme (1) cancelled', 'README completed']))
  expect(history.list()[0]).toMatchObject({ isUserCancelled: true, fileDeleted: true })
  expect(readdirSync(folder).filter((name) => /readme/i.test(name))).toEqual(['README'])
})

test('a name too long for the disk is cut before its extension, and stays apart from others', async () => {
  // 120 characters of three bytes and 4 for '.pdf' make 364 bytes, over the limit of 240. The
  // first path keeps 78 characters, 234 + 4 = 238; the second needs 8 bytes for ' (1).pdf' and
  // keeps 77, 231 + 8 = 239.
  const name = `${'报告'.repeat(60)}.pdf`
  for (const item of [start(name), start(name)]) item.arrive()
  await vi.waitFor(() => expect(names()).toHaveLength(2))
  const paths = history.list().map(({ savePath }) => savePath)
  expect(new Set(paths).size).toBe(2)
  for (const path of paths) expect([path.slice(-4), readFileSync(path, 'utf8')]).toEqual(['.pdf', name])
})

test('a pause counts for nothing in the time of a download, and only what runs can be paused', () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const { id } = start('slow')
  expect(manager.resumeDownload(id)).toEqual({ success: false, message: '下载状态不允许继续: progressing' })
  expect(manager.pauseDownload(id)).toEqual({ success: true })
  vi.advanceTimersByTime(5_000)
  expect(manager.pauseDownload(id)).toEqual({ success: false, message: '下载状态不允许暂停: paused' })
  vi.advanceTimersByTime(5_000)
  expect(manager.resumeDownload(id)).toEqual({ success: true })
  // Paused at 1,000,000 and resumed at 1,010,000, so the start moves by 10,000. Had the refused
  // second pause reset `pausedTime`, only 5,000 would count.
  expect(manager.find(id)).toMatchObject({ state: 'progressing', startTime: 1_010_000 })
  expect(manager.find(id)).not.toHaveProperty('pausedTime')
  expect(manager.pauseDownload('gone')).toEqual({ success: false, message: '未找到下载项' })
})

test('a broken connection ends as interrupted, whatever the shell tells afterwards', async () => {
  const item = start('broken')
  // The manager cancels the item itself here, which emits 'done' as 'cancelled'; `finishTime` is
  // already set, so the first state stands.
  item.emit('updated', {}, 'interrupted')
  await vi.waitFor(() => expect(names()).toEqual(['broken interrupted']))
  item.emit('updated', {}, 'progressing')
  expect(manager.getDownloads()).toEqual([])
  expect(names()).toEqual(['broken interrupted'])
})

test('progress is told, but writes nothing; the size is known in the end', async () => {
  const item = start('unknown')
  // Set after tracking, so the record starts with 100; a size of 0 doesn't overwrite that, and the
  // end puts in the 50 received.
  item.total = 0
  writes = 0
  for (item.received = 1; item.received < 50; item.received++) item.emit('updated', {}, 'progressing')
  expect(writes).toBe(0)
  item.arrive()
  await vi.waitFor(() => expect(history.list()).toMatchObject([{ totalBytes: 50, receivedBytes: 50 }]))
})

test("a task's file takes the place of another only when it is whole", async () => {
  const path = join(folder, 'mine.txt')
  writeFileSync(path, 'old')
  const finish = vi.fn()
  const save = () => start('new', { path, name: '报告.txt', finish })
  manager.cancelDownload(save().id)
  // Until this one has ended it holds the path, and the next save would be given 'mine (1).txt'.
  await vi.waitFor(() => expect(names()).toEqual(['报告.txt cancelled']))
  save().arrive('interrupted')
  await vi.waitFor(() => expect(names()).toEqual(['报告.txt interrupted', '报告.txt cancelled']))
  expect([readdirSync(folder), readFileSync(path, 'utf8')]).toEqual([['mine.txt'], 'old'])
  expect(finish).toHaveBeenCalledWith({ status: 'failed', downloadId: expect.any(String) as string })
  save().arrive()
  await vi.waitFor(() => expect(names()).toHaveLength(3))
  expect([readdirSync(folder), readFileSync(path, 'utf8')]).toEqual([['mine.txt'], 'new'])
})

test('a file that came to the place meanwhile stays', async () => {
  const item = start('a.txt')
  // Comes after the path was chosen, so `takePlace` has to look for a free name again and change
  // the record with it.
  writeFileSync(join(folder, 'a.txt'), 'of another program')
  item.arrive()
  await vi.waitFor(() => expect(names()).toEqual(['a (1).txt completed']))
  expect(readFileSync(join(folder, 'a.txt'), 'utf8')).toBe('of another program')
})

test('what runs at the end leaves no half file, but its record', () => {
  start('a.txt')
  // Works without waiting, so the result can be read straight after. `finishTime` is set before
  // the item is cancelled, which keeps the emitted 'done' from adding a second record.
  manager.dispose()
  expect([readdirSync(folder), names()]).toEqual([[], ['a.txt interrupted']])
})

test('a start after a killed one lists what was under way as interrupted, and removes its half file', async () => {
  start('done').arrive()
  start('half')
  await vi.waitFor(() => expect(names()).toEqual(['done completed']))
  // The earlier manager is not disposed, as after a kill. The first new one lists 'half' and
  // empties the noted list, so the second finds nothing to add.
  for (let count = 0; count < 2; count++) new DownloadWindowManager({ folder: () => folder, history, onChanged })
  expect(names()).toEqual(['half interrupted', 'done completed'])
  await vi.waitFor(() => expect(readdirSync(folder)).toEqual(['done']))
})

// '..' loses its trailing dots and nothing remains, so the fallback name is used. Of the other,
// the part behind the last backslash remains, without the character that turns the direction.
test.each([
  ['..', 'download'],
  ['..\\..\\run\u202efdp.exe', 'runfdp.exe'],
])('a site that calls its file %j gets it into the downloads folder', (name, filename) => {
  start(name)
  expect(manager.getDownloads()).toMatchObject([{ filename, savePath: join(folder, filename) }])
})

test('the history notes files that went and came back, and keeps a thousand', async () => {
  const item = start('here')
  item.arrive()
  await vi.waitFor(() => expect(names()).toHaveLength(1))
  const path = join(folder, 'here')
  rmSync(path)
  expect(await history.checkFiles()).toBe(true)
  expect(history.list()[0]?.fileDeleted).toBe(true)
  expect(await history.checkFiles()).toBe(false)
  writeFileSync(path, '')
  await history.checkFiles([item.id])
  expect(history.list()[0]?.fileDeleted).toBe(false)
  // With the first record that makes 1,001, so the oldest, that of `item`, falls out and `find`
  // has nothing to give below.
  for (let count = 0; count < 1000; count++) history.add({ ...history.list()[0]!, id: `${count}` })
  expect(history.list()).toHaveLength(1000)
  expect(manager.find(item.id)).toBeUndefined()
})
