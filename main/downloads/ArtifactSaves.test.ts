/*
 * Follows a save from the page's request to its result: the address and name are checked, the user
 * is asked for a place, the page starts the download, and take matches the arriving item to the
 * waiting save. Page, item and surroundings are fakes, so each test plays the download's part
 * itself by calling take, finish or emitting updates. The tables cover the rules for addresses,
 * names and kinds.
 */
import { EventEmitter } from 'node:events'
import type { DownloadItem } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PageRequest } from '../pages'
import { ArtifactSaves } from './ArtifactSaves'
import { artifactKind } from './artifactRules'
import { cleanFileName } from './fileNames'

const FILE = 'https://files.test/a.docx'
const downloadURL = vi.fn<(address: string) => void>()
const request = { sender: { id: 7, downloadURL } } as unknown as PageRequest
const mayAsk = vi.fn(() => true)
const askPath = vi.fn<(name: string) => Promise<string | undefined>>()
const results = vi.fn()
const create = (): ArtifactSaves =>
  new ArtifactSaves({ mayAsk, askPath, trackResult: () => results, ownOrigin: 'http://127.0.0.1:8787' })

class Item extends EventEmitter {
  cancel = vi.fn()
  isPaused = vi.fn(() => false)
  constructor(private readonly address: string) {
    super()
  }
  /**
   * Differs from the address asked for, so a save is found only through the chain of redirects.
   */
  getURL = () => 'https://files.test/after-a-redirect'
  getURLChain = () => [this.address, this.getURL()]
}
const item = (address = FILE) => new Item(address) as unknown as Item & DownloadItem

beforeEach(() => void askPath.mockResolvedValue('/home/a.docx'))
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

// Only the missing address is denied as a request; the others are strings and fail as addresses.
// Port 9999 is refused because the own origin is on 8787.
test.each([
  ['http://files.test/a', 'artifact_url_invalid'],
  ['https://files.test:8443/a', 'artifact_url_invalid'],
  ['https://me@files.test/a', 'artifact_url_invalid'],
  ['https://localhost/a', 'artifact_url_invalid'],
  ['https://10.1.2.3/a', 'artifact_url_invalid'],
  ['https://2130706433/a', 'artifact_url_invalid'],
  ['https://172.20.0.1/a', 'artifact_url_invalid'],
  ['https://[::1]/a', 'artifact_url_invalid'],
  ['http://127.0.0.1:9999/a', 'artifact_url_invalid'],
  ['file:///etc/passwd', 'artifact_url_invalid'],
  [`https://files.test/${'a'.repeat(8192)}`, 'artifact_url_invalid'],
  ['no address', 'artifact_url_invalid'],
  [undefined, 'artifact_access_denied'],
])('%s is refused: %s', async (url, reason) => {
  await expect(create().save(request, { url, name: 'a' })).rejects.toThrow(reason)
  // A refusal comes before the user is bothered with a dialog.
  expect(askPath).not.toHaveBeenCalled()
})

// Only the last part of a path counts, with either slash. The long name keeps its extension: in
// UTF-8, 78 × 3 + 5 makes 239 bytes, and one more character would make 242.
test.each([
  ['dir\\sub\\a:b?.txt', 'a_b_.txt'],
  ['../../.bashrc', '.bashrc'],
  ['/', undefined],
  ['a/..', undefined],
  ['.. ', undefined],
  ['报告.pdf. ', '报告.pdf'],
  ['报告 终稿.DOCX', '报告 终稿.DOCX'],
  ['报告\u202excod.exe', '报告xcod.exe'],
  [`${'长'.repeat(300)}.docx`, `${'长'.repeat(78)}.docx`],
])('the name %j becomes %j', (name, cleaned) => expect(cleanFileName(name)).toBe(cleaned))

test('a name of any length is cut at once', () =>
  expect(cleanFileName(`a${'. '.repeat(200_000)}b`)).toBe(`a${'. '.repeat(119)}b`))

test('kinds are told by the extension', () =>
  expect(['a.b.PNG', 'a.docx', 'png', 'x.bin'].map(artifactKind)).toEqual(['image', 'document', 'other', 'other']))

test('the page hears when its file has arrived at the chosen place, and can save it again then', async () => {
  const saves = create()
  const [saved, arriving] = [saves.save(request, { url: FILE, name: 'a.docx' }), item()]
  // The download starts only after the awaited choice of a place, not within the call to save.
  await vi.waitFor(() => expect(downloadURL).toHaveBeenCalledWith(FILE))
  await expect(saves.save(request, { url: FILE, name: 'a.docx' })).rejects.toThrow('artifact_download_in_progress')

  // An item with another address must leave the waiting save free for its own.
  expect(saves.take(item('https://files.test/other'), request.sender)).toBeUndefined()
  const save = saves.take(arriving, request.sender)
  expect(save).toMatchObject({ path: '/home/a.docx', name: 'a.docx' })
  save?.finish({ status: 'success', downloadId: 'd1' })
  await expect(saved).resolves.toEqual({ status: 'success', downloadId: 'd1' })
  // The refused second save is tracked first, then the one that arrived.
  expect(results.mock.calls).toEqual([['failed'], ['success']])

  askPath.mockResolvedValueOnce(undefined)
  await expect(saves.save(request, { url: FILE, name: 'a.docx' })).resolves.toEqual({ status: 'cancelled' })
})

test('nothing is fetched for a page that moved on while the user chose a place', async () => {
  // The first answer admits the request, the second is asked for after the choice. By then the
  // save ends as failed instead of throwing.
  mayAsk.mockReturnValueOnce(true).mockReturnValueOnce(false)
  await expect(create().save(request, { url: FILE, name: 'a' })).resolves.toEqual({ status: 'failed' })
  expect(downloadURL).not.toHaveBeenCalled()
})

test('a download is given up after five minutes without a byte, unless the user has paused it', async () => {
  vi.useFakeTimers()
  const saves = create()
  const [saved, slow] = [saves.save(request, { url: 'http://127.0.0.1:8787/a', name: 'a' }), item()]
  slow.getURLChain = () => ['http://127.0.0.1:8787/a']
  // Lets the choice of a place settle, so that the save is waiting when take looks for it.
  await vi.advanceTimersByTimeAsync(0)
  saves.take(slow, request.sender)
  await vi.advanceTimersByTimeAsync(299_000)
  // Bytes at 299 s move the limit from 300 to 599 s.
  slow.emit('updated', {}, 'progressing')
  await vi.advanceTimersByTimeAsync(299_000)
  // Holds for one question only: at 599 s the paused item gets another 300 s, so the limit is 899
  // s. The next step ends at 897 s, the last one at 899 s, where the item no longer counts as
  // paused.
  slow.isPaused.mockReturnValueOnce(true)
  await vi.advanceTimersByTimeAsync(299_000)
  expect(slow.cancel).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2_000)
  await expect(saved).resolves.toEqual({ status: 'failed' })
  expect(slow.cancel).toHaveBeenCalled()
})
