/*
 * Pastes into the real composer in a browser and checks which files the draft takes. Each test
 * starts from a new conversation with a fake host and service, shows the window, and dispatches a
 * paste event with made-up clipboard data. Results are read from the files atom, the event bus or
 * the page. The draft lives in the default store and outlasts a test, so the capability and the
 * conversation are reset afterwards.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { chatUploadFilesAtom, openDraft } from '../../../conversation'
import { startNewConversation } from '../../../conversationList'
import { eventBus } from '../../../shell/eventBus'
import { fakeHost, fakeService } from '../../../shell/fakeSurroundings'
import { endShow, showForTest } from '../../../shell/showForTest'
import { AskWindow } from '../AskWindow'

const { get } = getDefaultStore()

/**
 * Passing false shows the composer as it is while an answer runs.
 */
function show(isAnswerComplete = true): void {
  const never = (): boolean => false
  showForTest(
    <AskWindow
      isAnswerComplete={isAnswerComplete}
      mergedList={[]}
      handleSendBtnClick={never}
      handleRecoverBySendMsg={never}
      stopAnswer={never}
    />,
  )
}

/** True when the browser is left to paste as it does. */
async function paste(texts: Record<string, string>, ...files: File[]): Promise<boolean> {
  const clipboardData = new DataTransfer()
  for (const [type, text] of Object.entries(texts)) clipboardData.setData(type, text)
  for (const file of files) clipboardData.items.add(file)
  const input = await page.getByRole('textbox', { name: '提问题，找答案' }).findElement()
  // dispatchEvent returns false once a handler has called preventDefault, which is how the tests
  // tell a paste that was taken over from one left to the browser.
  return input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
}

const picture = new File(['x'], 'image.png', { type: 'image/png' })
const names = () => get(chatUploadFilesAtom).map(({ fileName }) => fileName)

beforeEach(() => {
  fakeHost()
  // Creating a conversation never finishes, so uploads can't get past that step; the names are
  // checked as soon as the files are listed.
  fakeService({ '/create-chat-list': () => new Promise(() => {}) })
  startNewConversation()
})
afterEach(() => {
  endShow()
  openDraft().choose('')
  startNewConversation({ newSession: true })
})

// Columns: what is pasted, its texts by type, its files, and the names expected in the draft. A
// spreadsheet puts a picture beside its plain text, and then the text wins; HTML alone, as from a
// web page, doesn't stop the picture.
test.each<[string, Record<string, string>, File[], string[]]>([
  ['a picture', {}, [picture], ['image.png']],
  ['a picture of a web page', { 'text/html': '<img>' }, [picture], ['image.png']],
  ['files', {}, [new File(['x'], 'a.pdf'), new File(['x'], 'b.pdf')], ['a.pdf', 'b.pdf']],
  ['cells of a spreadsheet', { 'text/plain': '1\t2', 'text/html': '<table>' }, [picture], []],
  ['text', { 'text/plain': '你好' }, [], []],
])('%s pasted', async (_what, texts, files, taken) => {
  show()
  // An empty last column means that the browser must be left to paste, so the result is true for
  // cells and text, and false for the rest.
  expect(await paste(texts, ...files)).toBe(taken.length === 0)
  expect(names()).toEqual(taken)
})

test('a photo of exercises is cut first', async () => {
  openDraft().choose('answer_question')
  show()
  // Listens in place of the cutting dialog: the photo has to arrive on the bus once and must not
  // be listed as a file.
  const photos = vi.fn()
  const end = eventBus.on('drag-upload-image-for-math', photos)
  await paste({}, picture)
  end()
  expect(photos).toHaveBeenCalledOnce()
  expect(names()).toEqual([])
})

test('a question takes no fifth problem', async () => {
  openDraft().choose('answer_question')
  // Four ready pictures fill the limit, so the pasted one is the fifth.
  openDraft().pictures.put(['1', '2', '3', '4'].map((name) => ({ name, stored: name, status: 'ready' })))
  show()
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  await paste({}, picture)
  await expect.element(page.getByText('最多上传4张图片')).toBeVisible()
  // The warning must come instead of the cutting dialog, not together with it.
  expect(page.getByRole('dialog').elements()).toEqual([])
})

test('nothing is taken while an answer runs', async () => {
  show(false)
  // False although nothing is taken: the paste is stopped, not handed to the browser.
  expect(await paste({}, picture)).toBe(false)
  expect(names()).toEqual([])
})
