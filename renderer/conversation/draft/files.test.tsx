/*
 * Runs uploads of the chat draft and of the personal space against a fake service and a fake
 * XMLHttpRequest. A picked file first needs a conversation, then a signed address, then its
 * upload, and at last it is saved with the service. Uploads stop at send and wait in a shared list
 * until the test answers them, so each test decides what happens in between. That list, the
 * service's answers and the open conversation are set anew before every test.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { FILE_STATUS } from '../../../shared/files'
import { keepSpare, startNewConversation } from '../../conversationList'
import { currentChatId, dialogListAtom } from '../../conversationList/state'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { personalUploadFilesAtom, spaceUploads } from '../../uploads'
import { ENUM_SPACE_FILE } from '../../uploads/uploadTables'
import { chatUploadFilesAtom, openDraft } from './drafts'

const { get, set } = getDefaultStore()
const { SUCCESS, FAIL, UPLOAD } = FILE_STATUS

/** Uploads that have begun; a test ends them. */
let sent: { answer: (text?: string) => void; isAborted: boolean }[] = []
/**
 * Returns undefined unless told otherwise, so that the service answers with the file id 70.
 */
const saved = vi.fn()
const cancelled = vi.fn()
/**
 * Tests replace single answers while uploads are under way, and the next request gets the new one.
 */
const answers: Record<string, (body: Record<string, unknown>) => unknown> = {}
const original = window.XMLHttpRequest

/**
 * Does nothing by itself after send. The code under test puts its own handlers in place of onload
 * and onabort, and the test triggers them through the handle in the list.
 */
class FakeUpload extends EventTarget {
  upload = {}
  status = 200
  responseText = ''
  open = vi.fn()
  setRequestHeader = vi.fn()
  onload = (): void => {}
  onabort = (): void => {}
  private own = {
    isAborted: false,
    answer: (text = '{"code":0,"data":{"link":"http://store.test/a"}}') => this.end(text),
  }
  private end(text: string): void {
    this.responseText = text
    this.onload()
  }
  send(): void {
    sent.push(this.own)
  }
  abort(): void {
    this.own.isAborted = true
    this.onabort()
  }
}

beforeEach(() => {
  vi.clearAllMocks()
  sent = []
  window.XMLHttpRequest = FakeUpload as never
  fakeHost()
  // Puts back the answers that an earlier test may have replaced; those for other paths stay as
  // they were left.
  Object.assign(answers, {
    '/create-chat-list': () => ({ id: 8 }),
    '/oss/sign': () => ({ url: 'http://store.test/?a=1', authorization: 'x', date: 'd', host: 'h' }),
    '/saveFile': (body: object) => saved(body) ?? 70,
    '/cancelFile': cancelled,
  })
  fakeService(answers)
  startNewConversation()
})
afterEach(() => {
  window.XMLHttpRequest = original
  startNewConversation({ newSession: true })
})

const pick = (...names: string[]) =>
  openDraft().files.pick(
    'AllFiles',
    names.map((name) => new File(['x'], name)),
  )
const states = () => get(chatUploadFilesAtom).map(({ fileName, uploadStatus }) => [fileName, uploadStatus])
/**
 * Counts every upload sent since the test began, also aborted and repeated ones. It has to be
 * awaited before an upload is answered, as its place in the list is empty until then.
 */
const begun = (count: number) => expect.poll(() => sent.length).toBe(count)

test('files go one after another into the conversation that they create; a removed one holds up nobody', async () => {
  pick('a.pdf', 'b.jpeg', 'c.xlsx')
  await begun(1)
  expect(get(currentChatId)).toBe(8)
  sent[0]!.answer()
  await begun(2)
  // Removed in the middle of its upload: the request is aborted, the service is told once, and
  // c.xlsx moves up. It is never saved, so only two files reach the conversation.
  openDraft().files.discard(get(chatUploadFilesAtom)[1]!.fileUid, false)
  expect(sent[1]!.isAborted).toBe(true)
  await begun(3)
  sent[2]!.answer()
  await expect.poll(states).toEqual([
    ['a.pdf', SUCCESS],
    ['c.xlsx', SUCCESS],
  ])
  expect(saved.mock.calls.map(([{ chatId, fileName }]) => [chatId, fileName])).toEqual([
    [8, 'a.pdf'],
    [8, 'c.xlsx'],
  ])
  expect(cancelled).toHaveBeenCalledOnce()
})

test('a file is the beginning of a conversation that was left without a question', async () => {
  set(dialogListAtom, [{ id: 5, name: '新对话', createTime: '', updateTime: '' }])
  // The spare conversation 5 is taken up, where otherwise 8 would have been created.
  keepSpare(5)
  pick('a.pdf')
  await begun(1)
  expect(get(currentChatId)).toBe(5)
})

test('files for branded writing say so, also before their conversation belongs to it', async () => {
  openDraft().files.pick('AllFiles', [new File(['x'], 'a.pdf')], { isWriting: true })
  await begun(1)
  sent[0]!.answer()
  await expect.poll(() => saved.mock.lastCall?.[0]).toMatchObject({ specialType: 1 })
})

test('a store that answers without an address has failed', async () => {
  pick('a.pdf', 'b.pdf')
  await begun(1)
  // The code says success but there is no link, so the file fails while b.pdf is already on its
  // way.
  sent[0]!.answer('{"code":0}')
  await expect.poll(states).toEqual([
    ['a.pdf', FAIL],
    ['b.pdf', UPLOAD],
  ])
  // it goes again when it is its turn
  openDraft().files.retry(get(chatUploadFilesAtom)[0]!.fileUid)
  sent[1]!.answer()
  // The third upload is a.pdf again: the retry had to wait until b.pdf was through.
  await begun(3)
  sent[2]!.answer()
  await expect.poll(states).toEqual([
    ['a.pdf', SUCCESS],
    ['b.pdf', SUCCESS],
  ])
})

test('a film that is cancelled elsewhere while the service works on it has failed', async () => {
  onTestFinished(() => void vi.useRealTimers())
  // Only the interval is faked; promises and other timers run on, as the upload needs them.
  vi.useFakeTimers({ toFake: ['setInterval'] })
  // Filed under 70, the id that the service gave the saved file.
  answers['/getProgressV2'] = () => ({ 70: { fileStatus: FILE_STATUS.CANCELLED } })
  pick('a.mp4')
  await begun(1)
  sent[0]!.answer()
  // Every poll moves the clock 3.5 seconds on, so the interval also fires when it starts only
  // after some polls.
  await expect.poll(() => (vi.advanceTimersByTime(3_500), states())).toEqual([['a.mp4', FAIL]])
})

test('without a conversation the files have failed, and later ones get another', async () => {
  answers['/create-chat-list'] = () => {
    throw new Error('down')
  }
  pick('a.pdf', 'b.pdf')
  await expect.poll(states).toEqual([
    ['a.pdf', FAIL],
    ['b.pdf', FAIL],
  ])
  answers['/create-chat-list'] = () => ({ id: 9 })
  pick('c.pdf')
  // The first upload of this test: a.pdf and b.pdf failed before anything was sent.
  await begun(1)
})

test('the daily limit keeps what is there and lets go of what waits', async () => {
  pick('a.pdf', 'b.pdf', 'c.pdf')
  await begun(1)
  // Set after the upload has begun, so a.pdf reaches the store and is refused only when it is
  // saved. It stays as failed, while b.pdf and c.pdf leave the list.
  answers['/saveFile'] = () => {
    throw Object.assign(new Error('已达上限'), { code: 104003 })
  }
  sent[0]!.answer()
  await expect.poll(states).toEqual([['a.pdf', FAIL]])
  // The limit is known by now, so d.pdf isn't even listed.
  pick('d.pdf')
  expect(states()).toHaveLength(1)
})

test('a file goes on to its conversation while another one is shown', async () => {
  pick('a.pdf')
  await begun(1)
  startNewConversation()
  sent[0]!.answer()
  await expect.poll(() => saved.mock.lastCall?.[0]).toMatchObject({ chatId: 8, fileName: 'a.pdf' })
  // The list shown belongs to the new conversation's draft, which has no files.
  expect(states()).toEqual([])
})

test('the daily limit of the personal space holds for sound and films; documents go on', async () => {
  const spaceStates = () => get(personalUploadFilesAtom).map(({ fileName, uploadStatus }) => [fileName, uploadStatus])
  answers['/upLoadFile'] = ({ fileType }) => {
    // The refusal depends on the kind of file, so that one kind can reach its limit while
    // documents are still accepted.
    if (fileType === ENUM_SPACE_FILE.IMAGE) throw Object.assign(new Error('已达上限'), { code: 104003 })
    return 71
  }
  const names = ['a.mp3', 'b.mp4', 'c.pdf', 'd.mp4']
  spaceUploads.pick(
    'PersonalSpace',
    names.map((name) => new File(['x'], name)),
  )
  // All four are under way together here, unlike in the chat, where one waits for the other.
  await begun(4)
  // Answers b.mp4, which is refused on saving. d.mp4 disappears although its upload had begun, and
  // a.mp3 and c.pdf stay.
  sent[1]!.answer()
  await expect.poll(spaceStates).toEqual([
    ['a.mp3', UPLOAD],
    ['b.mp4', FAIL],
    ['c.pdf', UPLOAD],
  ])
  sent[2]!.answer()
  await expect.poll(spaceStates).toContainEqual(['c.pdf', SUCCESS])
  // The personal space has its own list; nothing of it may show up in the chat's draft.
  expect(get(chatUploadFilesAtom)).toEqual([])
})
